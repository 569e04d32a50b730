import { Component, DestroyRef, inject, signal } from '@angular/core';
import { CardPaymentService } from '#core/clients/card-payment.service';
import { PaymentService } from '#core/clients/payment.service';
import { ShopConfigService } from '#core/clients/shop-config.service';
import { PlatformService } from '#core/device/platform.service';
import { PermissionService } from '#core/permission/permission.service';
import { LocalStorageService } from '#core/storage/local-storage.service';
import { injectTask } from '#core/task';
import { TranslatePipe } from '#core/translate/translate.pipe';
import type { PaymentProvider, SquareAccess } from '#model/payment';
import { AppSection } from '#model/worker';
import { CheckboxSliderComponent } from '#shared/controls/checkbox-slider.component';
import { EmptyComponent } from '#shared/controls/empty.component';
import { LoadingSpinnerComponent } from '#shared/controls/loading-spinner.component';
import { IconComponent } from '#shared/icon/icon.component';
import { LabelEditComponent } from '#shared/label-edit/label-edit.component';
import { injectAskFirst } from '#shared/leaving/ask-first';
import { MessageModalService } from '#shared/message/message-modal.service';
import { authoriseSquare, squareStep } from './square';

const AREA = 'CREADER.1';
type ReaderApp = 'PAYPAL' | 'SQUARE';

const payServices = [
  { id: 'PAYPAL', hasApp: true, name: 'PayPal', text: 'LBL.CONF_INVOICE.READER_BTN' },
  { id: 'SQUARE', hasApp: true, name: 'Square', text: 'LBL.CONF_INVOICE.READER_BTN' },
  { id: 'CLOVER', hasApp: false, name: 'Clover', text: 'LBL.CONF_INVOICE.PAYMENT_SYSTEM_BTN' },
] as const;

const PLAY = 'https://play.google.com/store/apps/details?id=';
const storePages = {
  PAYPAL: { android: `${PLAY}com.paypal.here`, ios: 'https://apps.apple.com/app/id607485062' },
  SQUARE: { android: `${PLAY}com.squareup`, ios: 'https://apps.apple.com/app/id335393788' },
};

/** Who takes the shop's card payments; one at a time, and each choice holds at once. */
@Component({
  selector: 'kvx-client-payment',
  imports: [
    CheckboxSliderComponent,
    EmptyComponent,
    IconComponent,
    LabelEditComponent,
    LoadingSpinnerComponent,
    TranslatePipe,
  ],
  templateUrl: './client-payment.component.html',
  styleUrl: './client-payment.component.scss',
})
export class ClientPaymentComponent {
  private readonly paymentService = inject(PaymentService);
  private readonly cardPayments = inject(CardPaymentService);
  private readonly configs = inject(ShopConfigService);
  private readonly permissions = inject(PermissionService);
  private readonly platform = inject(PlatformService);
  private readonly storage = inject(LocalStorageService);
  private readonly messages = inject(MessageModalService);
  private readonly destroyRef = inject(DestroyRef);
  protected readonly task = injectTask();

  protected readonly payServices = payServices;
  protected readonly installed = signal<Record<ReaderApp, boolean>>({ PAYPAL: false, SQUARE: false });
  protected readonly failed = signal(false);
  /** '' until it was read. */
  protected readonly selectedType = signal<PaymentProvider | ''>('');
  protected readonly clientAPIKey = signal('');
  protected readonly isEdit = signal(false);
  private storedType: PaymentProvider | '' = '';
  private storedKey = '';
  private awaitsReturn = false;

  constructor() {
    injectAskFirst('clover', () => this.isEdit() && this.clientAPIKey() !== this.storedKey, this.task);
    void this.modelPaymentFind();
    this.checkInstalled();
  }

  protected async modelPaymentFind(): Promise<void> {
    const isRead = await this.task.run(async () => {
      await this.paymentService.initPayment();
      const { selectedType, paramClover, isEdit } = this.paymentService.modelPayment();
      this.storedType = selectedType;
      this.selectedType.set(selectedType);
      this.storedKey = paramClover.clientAPIKey;
      this.clientAPIKey.set(this.storedKey);
      this.isEdit.set(isEdit.clientAPIKey);
      return true;
    });
    this.failed.set(!isRead);
  }

  private checkInstalled(): void {
    if (!this.platform.isAndroid() && !this.platform.isIos()) return;
    for (const id of ['PAYPAL', 'SQUARE'] as const) {
      void this.task.run(async () => {
        const isInstalled = await this.cardPayments.isAppInstall(id);
        this.installed.update((apps) => ({ ...apps, [id]: isInstalled }));
      });
    }
  }

  protected async selectPayment(id: PaymentProvider, isOn: boolean): Promise<void> {
    if (this.task.loading() || !this.permissions.canUpdate(AppSection.CONFIGURATIONS)) return;
    this.selectedType.set(isOn ? id : 'NULL');
    if (this.selectedType() === 'SQUARE') await this.task.run(() => this.useSquare());
    else await this.savePaymentType();
    // What stands here is what counts.
    this.selectedType.set(this.storedType);
  }

  private async useSquare(): Promise<void> {
    const empty = JSON.stringify({ access_token: '', token_type: '', expires_at: '', merchant_id: '' });
    const stored = await this.configs.findConfigByParamName('SQUARE', empty, AREA);
    const { renew, authorise, use } = squareStep(JSON.parse(stored?.paramValue || empty) as SquareAccess);
    const isRenewed = renew && !!(await this.cardPayments.renewToken());
    const isAuthorised = (authorise || (renew && !isRenewed)) && (await this.openSquareAuthPage());
    if (use || isRenewed || isAuthorised) await this.savePaymentType();
  }

  private async openSquareAuthPage(): Promise<boolean> {
    const isDone = await authoriseSquare(this.storage.getWorker()!.id);
    if (isDone) await this.configs.findByAppArea(AREA, true);
    return isDone;
  }

  private async savePaymentType(): Promise<void> {
    const wanted = this.selectedType();
    const saved = await this.task.run(() => this.configs.save(AREA, 'MODEL_PAYMENT_TYPE', wanted));
    if (saved) this.storedType = (saved.paramValue || 'NULL') as PaymentProvider;
  }

  protected async saveCloverConfig(): Promise<void> {
    const clientAPIKey = this.clientAPIKey().trim();
    const saved = await this.task.run(() => this.configs.save(AREA, 'CLOVER', JSON.stringify({ clientAPIKey })));
    if (!saved) return;
    this.storedKey = clientAPIKey;
    this.clientAPIKey.set(clientAPIKey);
    this.isEdit.set(false);
  }

  protected openCardreaderPage(id: ReaderApp): void {
    if (!this.permissions.canUpdate(AppSection.CONFIGURATIONS)) return;
    const { android, ios } = storePages[id];
    const page = this.platform.isAndroid() ? android : this.platform.isIos() ? ios : undefined;
    if (!page) return this.messages.warning('REMINDER.ACTION.N', 'LBL.NOTIFICATION.DEVICE_ONLY');
    this.onResume();
    this.platform.openOutside(page);
  }

  /** Whoever comes back from the store may have the app now. */
  private onResume(): void {
    if (this.awaitsReturn) return;
    this.awaitsReturn = true;
    const check = () => this.checkInstalled();
    document.addEventListener('resume', check);
    this.destroyRef.onDestroy(() => document.removeEventListener('resume', check));
  }
}
