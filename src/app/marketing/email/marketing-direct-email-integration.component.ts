import { Component, computed, DestroyRef, inject, output, signal } from '@angular/core';
import { ShopConfigService } from '#core/clients/shop-config.service';
import { WorkerService } from '#core/clients/worker.service';
import { PlatformService } from '#core/device/platform.service';
import { AppConstants } from '#core/settings/app-constants';
import { injectTask } from '#core/task';
import { ToastService } from '#core/toast/toast.service';
import { TranslatePipe } from '#core/translate/translate.pipe';
import type { Integration } from '#model/integration';
import type { SenderDomain } from '#model/marketing';
import { EmptyComponent } from '#shared/controls/empty.component';
import { LoadingSpinnerComponent } from '#shared/controls/loading-spinner.component';
import { DialogService } from '#shared/dialog/dialog.service';
import { IconComponent } from '#shared/icon/icon.component';
import { OutsidePages } from '#shared/outside-window/outside-pages.service';
import { followJob } from '#shared/progress/follow-job';
import { LoaderComponent } from '#shared/progress/loader.component';
import { TutorialService } from '#shared/tutorial/tutorial.service';
import { accountState } from './mail-account';
import { MarketingDirectEmailIntegrationService } from './marketing-direct-email-integration.service';

const APP_AREA_EMARKET = 'EMARKET';
const SIGN_UP = 'https://login.mailchimp.com/signup/';
const DOMAIN_HELP = 'https://mailchimp.com/help/register-a-domain/';
/** In the app and in the browser of a phone the service's window is of no use. */
const MOBILE = /android|webos|iphone|ipad|ipod|blackberry|iemobile|opera mini/i;
const PACE = { every: 4000, times: 11 };

type Notice = 'NOT_CONNECTED' | 'WINDOW_BLOCKED' | 'SYNC_TAKES_LONG' | 'UP_TO_DATE';

/** The shop's account at the e-mail service, and the address that its e-mails come from. */
@Component({
  selector: 'marketing-direct-email-integration',
  imports: [EmptyComponent, IconComponent, LoaderComponent, LoadingSpinnerComponent, TranslatePipe],
  templateUrl: './marketing-direct-email-integration.component.html',
  styleUrl: './marketing-direct-email-integration.component.scss',
})
export class MarketingDirectEmailIntegrationComponent {
  private readonly marketingDirectEmailIntegrationService = inject(MarketingDirectEmailIntegrationService);
  private readonly configs = inject(ShopConfigService);
  private readonly workers = inject(WorkerService);
  private readonly platform = inject(PlatformService);
  private readonly pages = inject(OutsidePages);
  private readonly tutorials = inject(TutorialService);
  private readonly dialogs = inject(DialogService);
  private readonly toast = inject(ToastService);
  private readonly destroyRef = inject(DestroyRef);
  private readonly task = injectTask();
  private readonly signIn = injectTask();
  private readonly sync = injectTask();

  /** The account can be used from now on. */
  readonly connected = output();

  protected readonly isDevice = this.platform.isDevice() || MOBILE.test(navigator.userAgent);
  protected readonly isLoading = this.task.loading;
  /** The service's page is open in a window of its own. */
  protected readonly isSigningIn = this.signIn.loading;
  protected readonly isSyncData = this.sync.loading;
  protected readonly notice = signal<Notice | undefined>(undefined);
  protected readonly isFailed = signal(false);

  protected readonly integration = signal<Integration | null>(null);
  private readonly isReset = signal(false);
  /** Known, though perhaps not connected yet. */
  protected readonly isExistAcc = computed(() => {
    const account = this.integration();
    const isKnown = account?.metaData != null && account.username != null;
    return !this.isReset() && (this.isActiveAccount() || isKnown);
  });
  readonly isActiveAccount = computed(() => accountState(this.integration()) === 'CONNECTED');

  private readonly stored = signal({ email: '', isVerified: false });
  private readonly suggested = signal('');
  /** Another address than the stored one, until it is confirmed. */
  private readonly typed = signal<string | undefined>(undefined);
  protected readonly email = computed(() => this.typed() ?? (this.stored().email || this.suggested()));
  protected readonly isVerified = computed(() => this.stored().isVerified && this.typed() === undefined);
  /** Why no code was sent there. */
  protected readonly refusal = signal('');
  protected readonly sending = injectTask((error) => this.refusal.set(this.toast.errorText(error)));
  private domain: SenderDomain = { domain: '', verified: false, verificationEmail: '' };

  constructor() {
    void this.updateData();
  }

  async updateData(): Promise<void> {
    this.isReset.set(false);
    this.notice.set(undefined);
    if (this.typed() === this.stored().email) this.typed.set(undefined);
    await this.task.run(() => this.getShopConfigsForIntegration());
    await this.checkStatusAuth();
  }

  private async getShopConfigsForIntegration(): Promise<void> {
    const configs = (await this.configs.getConfigsByAppArea(APP_AREA_EMARKET)) ?? [];
    const valueOf = (name: string) => configs.find(({ paramName }) => paramName === name)?.paramValue;
    this.stored.set({ email: valueOf('EMAIL') ?? '', isVerified: valueOf('IS_VERIFIED_EMAIL') === 'true' });
    const missing = Object.entries({ EMAIL: '', IS_VERIFIED_EMAIL: false }).filter(([name]) => valueOf(name) == null);
    const creations = missing.map(([paramName, paramValue]) =>
      this.configs.create({ id: null, shopId: null, appArea: APP_AREA_EMARKET, paramName, paramValue }),
    );
    // Whoever may not change settings does without them.
    await Promise.allSettled(creations);
  }

  private async checkStatusAuth(): Promise<void> {
    const isRead = await this.task.run(async () => {
      this.integration.set(await this.marketingDirectEmailIntegrationService.getMailchimpIntegration());
      if (this.isExistAcc() && !this.email()) this.suggested.set((await this.workers.getCurrentWorker()).email || '');
      return true;
    });
    this.isFailed.set(!isRead);
    if (accountState(this.integration()) === 'UPDATING') void this.startSyncProcess();
  }

  /** Follows the service until it has the shop's customers, as long as the panel is there. */
  private async startSyncProcess(): Promise<void> {
    if (this.isSyncData()) return;
    this.notice.set(undefined);
    const isOver = await this.sync.run(() =>
      followJob(
        async () =>
          this.destroyRef.destroyed
            ? null
            : await this.marketingDirectEmailIntegrationService.getMailchimpIntegration(),
        (account) => {
          if (!this.destroyRef.destroyed) this.integration.set(account);
          return accountState(account) !== 'UPDATING';
        },
        PACE,
      ),
    );
    if (this.destroyRef.destroyed || isOver === undefined) return;
    if (!isOver) this.notice.set('SYNC_TAKES_LONG');
    else if (this.isActiveAccount()) {
      await this.task.run(() => this.getShopConfigsForIntegration());
      this.connected.emit();
    }
  }

  protected async login(): Promise<void> {
    this.notice.set(undefined);
    const visit = await this.signIn.run(() =>
      this.pages.visit(this.marketingDirectEmailIntegrationService.getMailchimpPage(), 'height=600,width=600'),
    );
    // Another window may be open by now.
    if (!visit || this.destroyRef.destroyed || this.isSigningIn()) return;
    this.isReset.set(false);
    await this.checkStatusAuth();
    if (visit.isBlocked) this.notice.set('WINDOW_BLOCKED');
    else if (accountState(this.integration()) === 'MISSING' && !this.isFailed()) this.notice.set('NOT_CONNECTED');
  }

  /** Another account is signed in to; until then the former one stays. */
  protected reset(): void {
    this.notice.set(undefined);
    this.isReset.set(true);
  }

  protected async onRefreshAccount(force: boolean): Promise<void> {
    this.notice.set(undefined);
    const isDone = await this.task.run(async () => {
      await this.marketingDirectEmailIntegrationService.refershMailchimpAccount(force);
      return true;
    });
    if (!isDone) return this.updateData();
    this.notice.set('UP_TO_DATE');
    this.connected.emit();
  }

  // The sender

  protected type(email: string): void {
    this.typed.set(email);
    this.refusal.set('');
  }

  protected changeEmail(): void {
    this.typed.set(this.email());
  }

  protected async sendCodeToEmail(): Promise<void> {
    const email = this.email().trim();
    this.refusal.set('');
    const isSent = await this.sending.run(() => this.sendCode(email));
    if (!isSent) return;
    await this.dialogs.open(
      () => import('./mailchimp-confirm-email-modal.component').then((m) => m.MailchimpConfirmEmailModalComponent),
      {
        size: 'modal-md',
        screen: this.destroyRef,
        inputs: {
          email,
          onResendEmail: () => this.sendCode(email),
          onCheckCode: (code: string) => this.checkCode(code),
        },
      },
    );
  }

  private async sendCode(verificationEmail: string): Promise<SenderDomain> {
    const domain = this.marketingDirectEmailIntegrationService.getDomainFromEmail(verificationEmail);
    this.domain = await this.marketingDirectEmailIntegrationService.mailchimpVerifyDomain({
      ...this.domain,
      domain,
      verificationEmail,
      verified: true,
    });
    return this.domain;
  }

  private async checkCode(code: string): Promise<void> {
    this.domain = await this.marketingDirectEmailIntegrationService.verifyDomain(this.domain, code);
    if (!this.domain.verified) return;
    this.typed.set(undefined);
    void this.startSyncProcess();
  }

  // Other pages

  protected aboutMailchimp(): void {
    void this.tutorials.show('MAILCHIMP');
  }

  protected createNewAccount(): void {
    this.pages.openWebPage(SIGN_UP);
  }

  protected registerDomain(): void {
    this.pages.openWebPage(DOMAIN_HELP);
  }

  protected goToWeb(): void {
    this.platform.openOutside(AppConstants.SITE_URL);
  }
}
