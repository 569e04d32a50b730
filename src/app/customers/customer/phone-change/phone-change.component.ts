import { DialogRef } from '@angular/cdk/dialog';
import { afterNextRender, Component, computed, inject, input, signal, viewChild } from '@angular/core';
import { LocalStorageService } from '#core/storage/local-storage.service';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { realPhone } from '#model/owner';
import type { Vehicle } from '#model/vehicle';
import { DialogFrameComponent } from '#shared/dialog/dialog-frame.component';
import { LabelEditComponent } from '#shared/label-edit/label-edit.component';
import { PhoneInputComponent } from '#shared/phone/phone-input.component';
import { PhonePipe } from '#shared/phone/phone.pipe';
import { type CustomerFormValue, isPartialPhone } from '../customer-rules';

/** The dialog's answer: a new number of the customer, or that of another customer, who gets the vehicle. */
export interface PhoneChange {
  kind: 'phone' | 'owner';
  /** With the calling code. */
  phone: string;
}

class TypedPhone {
  private readonly countries = inject(LocalStorageService).getPhoneInfo() ?? [];
  readonly value = signal('');
  readonly isPartial = computed(() => !!this.value() && isPartialPhone(this.value(), this.countries));
}

@Component({
  selector: 'kvx-phone-change',
  imports: [DialogFrameComponent, LabelEditComponent, PhoneInputComponent, PhonePipe, TranslatePipe],
  templateUrl: './phone-change.component.html',
  styleUrl: './phone-change.component.scss',
})
export class PhoneChangeComponent {
  readonly customer = input.required<CustomerFormValue>();
  readonly phone = input.required<string>();
  /** Without one only the number can change. */
  readonly vehicle = input<Vehicle | null>(null);
  /** Id of the country that both numbers start on. */
  readonly country = input<number>();
  private readonly dialog = inject<DialogRef<PhoneChange>>(DialogRef);

  protected readonly realPhone = realPhone;
  protected readonly newPhone = new TypedPhone();
  protected readonly otherPhone = new TypedPhone();
  private readonly firstField = viewChild.required(PhoneInputComponent);

  constructor() {
    // After the dialog has put the focus on its cross.
    afterNextRender(() => queueMicrotask(() => this.firstField().focus()));
  }

  protected changePhoneNumber(event: Event, kind: PhoneChange['kind'], phone: string, field: PhoneInputComponent) {
    event.preventDefault();
    if (phone) this.dialog.close({ kind, phone });
    else field.focus();
  }
}
