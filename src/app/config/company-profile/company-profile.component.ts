import { Component, computed, inject } from '@angular/core';
import { disabled, form, FormField } from '@angular/forms/signals';
import { ShopService } from '#core/clients/shop.service';
import { injectRead } from '#core/read';
import { ReferenceService } from '#core/translate/reference.service';
import { LocalStorageService } from '#core/storage/local-storage.service';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { countryOfPhone } from '#model/phone';
import type { Shop, TimeZoneEntry } from '#model/shop';
import { CheckboxSliderComponent } from '#shared/controls/checkbox-slider.component';
import { EmptyComponent } from '#shared/controls/empty.component';
import { FieldComponent } from '#shared/controls/field.component';
import { LoadingSpinnerComponent } from '#shared/controls/loading-spinner.component';
import { LabelEditComponent } from '#shared/label-edit/label-edit.component';
import { ConfirmService } from '#shared/message/confirm.service';
import { PhoneInputComponent } from '#shared/phone/phone-input.component';
import { wholePhone } from '#shared/phone/whole-phone';
import { ZoneNamePipe } from '#shared/controls/zone-name.pipe';
import { injectSettings, type Settings } from '../settings';
import { injectShopConfig } from '../shop-configs';
import { injectOfficePhone } from './office-phone';

const formOf = (shop: Partial<Shop>) => ({
  companyName: shop.companyName ?? '',
  addressStreet: shop.addressStreet ?? '',
  addressCity: shop.addressCity ?? '',
  addressState: shop.addressState ?? '',
  addressZip: shop.addressZip ?? '',
  registrationNumber: shop.registrationNumber ?? '',
  timezone: shop.timezone ?? '',
});

/** The shop as its customers know it: name, address and phone. */
@Component({
  selector: 'kvx-company-profile',
  imports: [
    CheckboxSliderComponent,
    EmptyComponent,
    FieldComponent,
    FormField,
    LabelEditComponent,
    LoadingSpinnerComponent,
    PhoneInputComponent,
    TranslatePipe,
    ZoneNamePipe,
  ],
  templateUrl: './company-profile.component.html',
  styleUrl: './company-profile.component.scss',
})
export class CompanyProfileComponent {
  private readonly shopService = inject(ShopService);
  private readonly storage = inject(LocalStorageService);
  private readonly confirmation = inject(ConfirmService);

  protected readonly shop: Settings<Shop, ReturnType<typeof formOf>> = injectSettings('shop', {
    load: () => this.shopService.getShop(true),
    read: formOf,
    update: async (former, changes, write) => {
      const shop = await this.shopService.updateShop({ ...changes, id: former.id }, write);
      await this.askForInvoices(former, changes);
      return shop;
    },
    initial: formOf({}),
    isAsked: () => Object.keys(this.shop.record.form.changes()).some((field) => field !== 'timezone'),
  });
  protected readonly shopForm = form(this.shop.record.form.value);
  protected readonly officePhone: ReturnType<typeof injectOfficePhone> = injectOfficePhone(() => {
    this.phoneForm().markAsTouched();
    return this.phoneForm().valid();
  });
  protected readonly phoneForm = form(this.officePhone.record.form.value, (path) => {
    disabled(path.phone, () => !this.officePhone.record.stored());
    wholePhone(path.phone, () => this.officePhone.record.stored()?.phone);
  });
  protected readonly phoneCountry = computed(() => {
    const own = this.storage.getOwnCountry();
    const countries = [...(own ? [own] : []), ...(this.storage.getPhoneInfo() ?? [])];
    return (countryOfPhone(this.officePhone.record.stored()?.phone ?? '', countries) ?? own)?.id;
  });
  protected readonly sendInvitation = injectShopConfig('SH.APP-CUSTOMER', 'sendInvitation');

  /** What was wrong before is wrong on them, too; what was right then stays. */
  private async askForInvoices(shop: Shop, { timezone: _zone, ...changes }: Partial<Shop>): Promise<void> {
    const known = Object.keys(changes).map((field) => [field, shop[field as keyof Shop]]);
    const former: Partial<Shop> = Object.fromEntries(known.filter(([, value]) => value));
    if (!Object.keys(former).length || !(await this.shopService.isOnInvoices(former))) return;
    const isKept = await this.confirmation.choose('LBL.CONF.PROFILE_SHOP', 'LBL.CONF_PROFILE.FORMER_ON_INVOICES', {
      yes: 'LBL.CONF_PROFILE.FROM_NOW_ON',
      no: 'LBL.CONF_PROFILE.ALSO_ON_FORMER',
    });
    if (isKept === false) await this.shopService.correctInvoices(former);
  }

  protected readonly statesList = inject(ReferenceService).getReferences('STATES.LIST');
  protected readonly timezoneList = injectRead<TimeZoneEntry[], Shop['addressCountry'] | undefined>({
    params: () => this.shop.record.stored()?.addressCountry,
    load: (country) => this.shopService.getTimeZones(country),
    initial: [],
  });
}
