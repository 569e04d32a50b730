import { Component, inject, signal } from '@angular/core';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { SupplierSetupStore } from '../supplier-setup.store';

/** What a supplier wants to know of the shop; it says itself what is wrong. */
@Component({
  selector: 'kvx-registration',
  imports: [TranslatePipe],
  template: `
    @for (field of store.regFields(); track field.internalName) {
      <div class="field">
        <label [htmlFor]="field.internalName">{{ field.label | translate }}</label>
        <input
          #value
          type="text"
          required
          maxlength="200"
          autocomplete="off"
          [id]="field.internalName"
          [disabled]="field.internalName === 'nearestStoreDistance'"
          [attr.aria-invalid]="field.status === 'ERROR' ? 'true' : null"
          [attr.aria-describedby]="field.status ? field.internalName + '-note' : null"
          [value]="field.value ?? ''"
          (input)="store.changeRegistration($index, value.value)"
        />
        @if (field.status === 'ERROR') {
          <span class="error" [id]="field.internalName + '-note'">{{ field.statusLabel ?? '' | translate }}</span>
        } @else if (field.status === 'WARN') {
          <label class="check warn" [id]="field.internalName + '-note'">
            <input type="checkbox" [checked]="warnCheck()" (change)="warnCheck.set(!warnCheck())" />
            {{ field.statusLabel ?? '' | translate }}
          </label>
        }
      </div>
    }
  `,
  styles: `
    :host {
      display: grid;
      gap: 14px;
    }
    .warn {
      min-height: 28px;
      color: var(--warn);
    }
  `,
})
export class RegistrationComponent {
  protected readonly store = inject(SupplierSetupStore);
  /** Only for the reader: a warning holds nothing back. */
  protected readonly warnCheck = signal(false);
}
