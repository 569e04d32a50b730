import { Component, computed, type ElementRef, inject, signal, viewChild } from '@angular/core';
import { form, FormField, validate } from '@angular/forms/signals';
import { Moment } from '#core/moment';
import { PermissionService } from '#core/permission/permission.service';
import { ReferenceService } from '#core/translate/reference.service';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { realPhone } from '#model/owner';
import { AppSection } from '#model/worker';
import { FieldComponent } from '#shared/controls/field.component';
import { hasStayed } from '#shared/controls/lead-to';
import { markRefused } from '#shared/controls/mark-refused';
import { StartsHereDirective } from '#shared/controls/starts-here.directive';
import { SteadyTextDirective } from '#shared/controls/steady-text.directive';
import { DialogService } from '#shared/dialog/dialog.service';
import { IconButtonComponent } from '#shared/icon/icon-button.component';
import { LabelEditComponent } from '#shared/label-edit/label-edit.component';
import { PhoneInputComponent } from '#shared/phone/phone-input.component';
import { PhonePipe } from '#shared/phone/phone.pipe';
import { isNobody } from '../customer-rules';
import { CustomerStore } from '../customer-store';
import { LANGUAGE_CODES } from '../languages';
import type { PhoneChange, PhoneChangeComponent } from '../phone-change/phone-change.component';
import { ShopChoices } from '../shop-choices';
import { VehicleStore } from '../../vehicle/vehicle-store';

/** How the customer is reached, where they live, and their own prices. */
@Component({
  selector: 'kvx-customer-form',
  imports: [
    FieldComponent,
    FormField,
    IconButtonComponent,
    LabelEditComponent,
    PhoneInputComponent,
    PhonePipe,
    StartsHereDirective,
    SteadyTextDirective,
    TranslatePipe,
  ],
  templateUrl: './customer-form.component.html',
  styleUrl: './customer-form.component.scss',
  host: { class: 'card' },
})
export class CustomerFormComponent {
  protected readonly customers = inject(CustomerStore);
  protected readonly choices = inject(ShopChoices);
  private readonly vehicles = inject(VehicleStore);
  private readonly permissions = inject(PermissionService);
  private readonly dialogs = inject(DialogService);
  private readonly moment = inject(Moment);
  private readonly references = inject(ReferenceService);

  private readonly isSomebodyAsked = signal(false);
  protected readonly customerForm = form(this.customers.customer.value, (path) => {
    markRefused(path, this.customers.record);
    validate(path.ownerPhone, () =>
      this.isSomebodyAsked() && isNobody(this.customers.customer.value())
        ? { kind: 'refused', message: 'LBL.OWNER_VEHICLE.NOBODY' }
        : undefined,
    );
  });
  protected readonly pricesForm = form(this.customers.prices.value);
  /** The list of the shop may be missing; it comes first, though its languages stand among all others too. */
  protected readonly languages = computed(() => {
    const own = this.references.getReferences('LBL.CUSTOM.LANGUAGES');
    const preferred = this.choices.preferredLanguage();
    // A country that the shop only prefers isn't in its list, and BR would be Breton.
    const country = own.some(({ code }) => code === preferred)
      ? undefined
      : this.choices.countries().find(({ code }) => code === preferred);
    return [
      ...own,
      ...(country ? [{ code: preferred, label: country.nameNative ?? preferred }] : []),
      ...LANGUAGE_CODES,
    ];
  });
  protected readonly isWithoutPhone = computed(() => !!this.customers.phone() && !realPhone(this.customers.phone()));
  /** Of a stored customer it can go to another one. */
  protected readonly vehicle = computed(() => this.vehicles.current().stored());
  private readonly phoneInput = viewChild(PhoneInputComponent);
  private readonly email = viewChild.required<ElementRef<HTMLElement>>('email');

  askForSomebody(): void {
    this.isSomebodyAsked.set(true);
    this.phoneInput()?.focus();
  }

  protected searchByPhone(event: Event): void {
    event.preventDefault();
    const from = document.activeElement;
    void this.customers.getByPhone(`+${this.customers.customer.value().ownerPhone}`).then((isFound) => {
      // The phone field gives way to the number of a quote's customer.
      if (isFound && hasStayed(from)) this.email().nativeElement.focus();
    });
  }

  /** In the form of a stored customer Enter saves, here as in the other fields. */
  protected searchByEmail(event: Event): void {
    if (this.customers.stored()) return;
    event.stopPropagation();
    void this.customers.getByEmail(this.customers.customer.value().email);
  }

  protected async changePhone(): Promise<void> {
    if (!this.permissions.canUpdate(AppSection.CUSTOMERS_AND_VEHICLES)) return;
    this.moment.pass();
    const vehicle = this.vehicle();
    const answer = await this.dialogs.open<PhoneChangeComponent, PhoneChange>(
      () => import('../phone-change/phone-change.component').then((module) => module.PhoneChangeComponent),
      {
        size: 'modal-lg',
        inputs: {
          vehicle,
          customer: this.customers.customer.value(),
          phone: this.customers.phone(),
          country: this.customers.country?.id,
        },
      },
    );
    if (answer?.kind === 'phone') await this.customers.changePhone(answer.phone);
    else if (answer && vehicle) await this.customers.reassign(answer.phone, vehicle);
  }
}
