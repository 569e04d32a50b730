import { Component, computed, inject, linkedSignal } from '@angular/core';
import { form, FormField, maxLength } from '@angular/forms/signals';
import { ShopService } from '#core/clients/shop.service';
import { WorkerService } from '#core/clients/worker.service';
import { Documents } from '#core/device/documents';
import { PermissionService } from '#core/permission/permission.service';
import { injectRead } from '#core/read';
import { AppConstants } from '#core/settings/app-constants';
import { LocalStorageService } from '#core/storage/local-storage.service';
import { injectTask } from '#core/task';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { Unsaved } from '#core/unsaved';
import { readNumber } from '#model/numbers';
import type { InvoiceTemplate, OrderToTax, Shop } from '#model/shop';
import { AppSection } from '#model/worker';
import { EmptyComponent } from '#shared/controls/empty.component';
import { FieldComponent } from '#shared/controls/field.component';
import { LoadingSpinnerComponent } from '#shared/controls/loading-spinner.component';
import { type Segment, SegmentsComponent } from '#shared/controls/segments.component';
import { SteadyTextDirective } from '#shared/controls/steady-text.directive';
import { IconButtonComponent } from '#shared/icon/icon-button.component';
import { DialogService } from '#shared/dialog/dialog.service';
import { LabelEditComponent } from '#shared/label-edit/label-edit.component';
import { TypeaheadDirective } from '#shared/typeahead/typeahead.directive';
import { injectSaveShop } from '../save-shop';
import { injectSettings, type Settings } from '../settings';
import { injectShopConfigs } from '../shop-configs';
import { numberText, readable, taxPercent, TypedNumberDirective } from '../typed-number';
import type { OpenTaxesComponent } from './open-taxes.component';
import { currencies, DAYS_OF_DELETING, invoiceConfigs, manageRepairList } from './invoice-choices';

const formOf = (shop: Partial<Shop>) => ({
  metricCurrency: shop.metricCurrency || 'USD',
  taxLabor: numberText(shop.taxLabor ?? 0),
  taxParts: numberText(shop.taxParts ?? 0),
  invoiceFooter: shop.invoiceFooter ?? '',
  invoiceStaticText: shop.invoiceStaticText ?? '',
});

const choice = (off: string, on: string): Segment<boolean>[] => [
  { value: false, label: off },
  { value: true, label: on },
];
/** Records keep a letter for it. */
const printChoice = (off: string, on: string): Segment<string>[] => [
  { value: 'F', label: off },
  { value: 'T', label: on },
];

/** What every invoice looks like and says, and what goes into quotes and repairs. */
@Component({
  selector: 'kvx-invoice',
  imports: [
    EmptyComponent,
    FieldComponent,
    FormField,
    IconButtonComponent,
    LabelEditComponent,
    LoadingSpinnerComponent,
    SegmentsComponent,
    SteadyTextDirective,
    TranslatePipe,
    TypeaheadDirective,
    TypedNumberDirective,
  ],
  templateUrl: './invoice.component.html',
  styleUrl: './invoice.component.scss',
})
export class InvoiceComponent {
  private readonly shopService = inject(ShopService);
  private readonly workerService = inject(WorkerService);
  private readonly permissions = inject(PermissionService);
  private readonly documents = inject(Documents);
  private readonly unsaved = inject(Unsaved);
  private readonly storage = inject(LocalStorageService);
  private readonly dialogs = inject(DialogService);
  private readonly saveShop = injectSaveShop();
  protected readonly task = injectTask();

  protected readonly copyRules = [
    { parameter: 'COPY_PREV_REJECT_ITEMS', label: 'LBL.CONF_INVOICE.COPY_PREV_REJECT_ITEMS' },
    { parameter: 'COPY_NOT_CLOSED_CONCERN', label: 'LBL.CONF_INVOICE.COPY_NOT_CLOSED_CONCERN' },
  ] as const;
  protected readonly manageRepairList = manageRepairList;
  protected readonly DAYS_OF_DELETING = DAYS_OF_DELETING;
  protected readonly taxOrders = choice('LBL.CONF_INVOICE.TAX_AFTER_DISCOUNT', 'LBL.CONF_INVOICE.TAX_BEFORE_DISCOUNT');
  protected readonly attachments = choice('LBL.CONF_INVOICE.WITHOUT_ATTACHMENTS', 'LBL.CONF_INVOICE.WITH_ATTACHMENTS');
  protected readonly repairNotes = printChoice('LBL.CONF_INVOICE.NO_PRINT_REP', 'LBL.CONF_INVOICE.PRINT_REP');
  protected readonly itemNotes = printChoice('LBL.CONF_INVOICE.NO_PRINT_REP_ITEM', 'LBL.CONF_INVOICE.PRINT_REP_ITEM');

  // Settings of their own, stored at once

  protected readonly configs = injectShopConfigs(invoiceConfigs, true);

  protected readonly isLifetimeOffered = computed(() =>
    DAYS_OF_DELETING.some(({ time }) => time === this.configs.values().QUOTA_REPAIR.TIME_TO_LIVE),
  );

  // Fields of the shop's record, stored when the page is left

  protected readonly shop: Settings<Shop, ReturnType<typeof formOf>> = injectSettings('invoice', {
    load: () => this.shopService.getShop(true),
    read: formOf,
    update: async (stored, { taxLabor, taxParts, metricCurrency, ...texts }, write) => {
      const shop = await this.saveShop(
        stored,
        {
          ...texts,
          ...(metricCurrency === undefined ? {} : { metricCurrency: metricCurrency.toUpperCase() || 'USD' }),
          ...(taxLabor === undefined ? {} : { taxLabor: readNumber(taxLabor, 'percent') }),
          ...(taxParts === undefined ? {} : { taxParts: readNumber(taxParts, 'percent') }),
        },
        write,
      );
      if (taxLabor !== undefined || taxParts !== undefined) await this.askForOpenOrders(stored);
      return shop;
    },
    initial: formOf({}),
    // A new tax may be one for the open orders, too.
    isAsked: () => 'taxLabor' in this.shop.record.form.changes() || 'taxParts' in this.shop.record.form.changes(),
    isValid: () => {
      this.shopForm().markAsTouched();
      return this.shopForm().valid();
    },
  });
  protected readonly shopForm = form(this.shop.record.form.value, (path) => {
    maxLength(path.metricCurrency, 3);
    for (const tax of [path.taxLabor, path.taxParts]) {
      readable(tax, 'percent');
      taxPercent(tax);
    }
  });
  /** They were begun with the former ones, or without any. */
  private async askForOpenOrders({ taxLabor, taxParts }: Shop): Promise<void> {
    const former = { taxLabor: taxLabor ?? 0, taxParts: taxParts ?? 0 };
    const orders = await this.shopService.getOrdersToTax(former);
    if (!orders.length) return;
    const isFirstTax = !taxLabor && !taxParts;
    const chosen = await this.dialogs.open<OpenTaxesComponent, OrderToTax[]>(
      () => import('./open-taxes.component').then((module) => module.OpenTaxesComponent),
      { size: 'modal-sm', inputs: { orders, isFirstTax } },
    );
    if (chosen) await this.shopService.taxOpenOrders(chosen, former);
  }

  protected readonly suggestCurrency = async (text: string) =>
    currencies.filter((code) => code.startsWith(text.toUpperCase()));

  protected writeCurrency(typed: string): void {
    this.shopForm.metricCurrency().value.set(typed.trim().toUpperCase() || 'USD');
  }

  // Layouts

  protected readonly stored = injectRead<InvoiceTemplate[], boolean>({
    params: () => true,
    load: () => this.shopService.getAllInvoice(),
    initial: [],
  });
  protected readonly invoiceTemplates = linkedSignal(() => this.stored.value());

  protected imgUrl({ nameImg }: InvoiceTemplate): string {
    const query = new URLSearchParams({ pubtoken: this.storage.getToken() ?? '', imgName: nameImg });
    return `${AppConstants.REST_URL}/invoice/img?${query.toString()}`;
  }

  protected async selectTemplate({ nameInvoice, nameImg, selected }: InvoiceTemplate): Promise<void> {
    if (selected || this.task.loading() || !this.permissions.canUpdate(AppSection.CONFIGURATIONS)) return;
    const answer = await this.task.run(() => this.shopService.chooseInvoice(nameInvoice, nameImg));
    if (!answer) return;
    // Others must not save the shop with its former layout.
    this.shopService.currentShopValue = null;
    this.invoiceTemplates.update((templates) =>
      templates.map(
        (template) =>
          answer.find((news) => news.nameInvoice === template.nameInvoice && news.nameImg === template.nameImg) ??
          template,
      ),
    );
  }

  protected showPreviewTemplate({ nameInvoice }: InvoiceTemplate): void {
    const language = this.configs.values().CUSTOMIZATION.PREFERRED_LANGUAGE;
    const address = this.workerService.getConfigInvoicePreview(language, nameInvoice);
    const isAsked = this.unsaved.mayAsk();
    void this.documents.show(address, this.unsaved.bringIn(true), isAsked);
  }
}
