import { BreakpointObserver } from '@angular/cdk/layout';
import { Component, inject, input, output } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '#core/translate/translate.pipe';
import type { ResultLocation } from './offers';

/** The suppliers and stores that offer the parts; on a phone a list to choose from. */
@Component({
  selector: 'kvx-result-tabs',
  imports: [TranslatePipe],
  template: `
    @if (isPhone()?.matches) {
      <select
        [attr.aria-label]="'LBL.AUTOPART.SUPPLIER' | translate"
        [value]="selectedLocationId()"
        (change)="selectLocation.emit($any($event.target).value)"
      >
        @for (location of locations(); track location.id) {
          <option [value]="location.id" [selected]="location.id === selectedLocationId()">
            {{ location.nameShort }} ({{ location.count }})
          </option>
        }
      </select>
    } @else {
      @for (location of locations(); track location.id) {
        <button
          type="button"
          [class.active]="location.id === selectedLocationId()"
          [attr.aria-pressed]="location.id === selectedLocationId()"
          (click)="selectLocation.emit(location.id)"
        >
          @if (location.extra.extra.supplier.logoImage; as logo) {
            <img [src]="logo" alt="" />
          }
          {{ location.nameShort }} <small>{{ location.count }}</small>
        </button>
      }
    }
  `,
  styles: `
    :host {
      display: flex;
      flex-wrap: wrap;
      gap: 4px;
      padding: 8px 12px 0;
      background: var(--surf2);
    }
    button {
      color: var(--mute);

      &.active {
        background: var(--surf);
        color: var(--on-p-c);
      }
    }
    img {
      height: 24px;
    }
    small {
      font-size: 12.5px;
    }
    @media (max-width: 700px) {
      :host {
        padding: 8px 10px;
      }
    }
  `,
})
export class ResultTabsComponent {
  readonly locations = input.required<ResultLocation[]>();
  readonly selectedLocationId = input('');
  readonly selectLocation = output<string>();
  protected readonly isPhone = toSignal(inject(BreakpointObserver).observe('(max-width: 700px)'));
}
