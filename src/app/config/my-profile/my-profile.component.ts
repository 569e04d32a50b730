import { NgTemplateOutlet } from '@angular/common';
import { Component, computed, inject, signal } from '@angular/core';
import { form, FormField, required } from '@angular/forms/signals';
import { ShopConfigService } from '#core/clients/shop-config.service';
import { ShopService } from '#core/clients/shop.service';
import { WorkerService } from '#core/clients/worker.service';
import { PermissionService } from '#core/permission/permission.service';
import { injectRead } from '#core/read';
import { AppConstants } from '#core/settings/app-constants';
import { LocalStorageService } from '#core/storage/local-storage.service';
import { injectTask } from '#core/task';
import { isTemporaryPasscode } from '#core/temporary-passcode';
import { ToastService } from '#core/toast/toast.service';
import { TranslateService } from '#core/translate/translate.service';
import type { Shop } from '#model/shop';
import { type SettingName, shopSettings } from '#model/shop-config';
import type { Worker } from '#model/worker';
import { EmptyComponent } from '#shared/controls/empty.component';
import { FieldComponent } from '#shared/controls/field.component';
import { LoadingSpinnerComponent } from '#shared/controls/loading-spinner.component';
import { markRefused } from '#shared/controls/mark-refused';
import { DialogService } from '#shared/dialog/dialog.service';
import { IconComponent } from '#shared/icon/icon.component';
import { LabelEditComponent } from '#shared/label-edit/label-edit.component';
import { workerEmail } from '../email-rule';
import { injectSettings } from '../settings';
import type { EmailConfirmationComponent } from './email-confirmation.component';
import { PasswordFormComponent } from './password-form.component';

/** Other screens read these, and count on a value. */
const SHOP_DEFAULTS = ['SH.APP-CUSTOMER', 'TAX_ALGORITHM', 'INVOICE'] as const;

/** The signed-in worker's own record, and the stop after a sign-in with a temporary password. */
@Component({
  selector: 'kvx-my-profile',
  imports: [
    EmptyComponent,
    FieldComponent,
    FormField,
    IconComponent,
    LabelEditComponent,
    LoadingSpinnerComponent,
    NgTemplateOutlet,
    PasswordFormComponent,
  ],
  templateUrl: './my-profile.component.html',
  styleUrl: './my-profile.component.scss',
})
export class MyProfileComponent {
  private readonly workerService = inject(WorkerService);
  private readonly shopService = inject(ShopService);
  private readonly shopConfigService = inject(ShopConfigService);
  private readonly permissions = inject(PermissionService);
  private readonly storage = inject(LocalStorageService);
  private readonly translate = inject(TranslateService);
  private readonly dialogs = inject(DialogService);
  private readonly toast = inject(ToastService);
  private readonly task = injectTask();

  protected readonly isTemporary = signal(!!this.storage.getString('tmp_passcode'));
  /** Nothing else counts before. */
  protected readonly isPasswordFirst = this.isTemporary();
  protected readonly languages = [
    { code: 'EN', label: 'English' },
    { code: 'ES', label: 'Español' },
    { code: 'PT', label: 'Português' },
  ];

  protected readonly worker = injectSettings('profile', {
    initial: { language: 'EN', nameFirst: '', nameLast: '', email: '' },
    load: () => this.getProfile(),
    read: ({ language, nameFirst, nameLast, email }: Worker) => ({ language, nameFirst, nameLast, email: email ?? '' }),
    update: async ({ id }, changes, write) => {
      const saved = await this.workerService.updateWorker({ ...changes, id }, write);
      await this.updateShopStatus();
      return saved;
    },
    blamed: { EMAIL_TAKEN: 'email', EMAIL_ELSEWHERE: 'email' },
    isOwn: true,
    isValid: () => this.isValid(),
  });
  protected readonly workerForm = form(this.worker.record.form.value, (path) => {
    required(path.nameFirst);
    required(path.nameLast);
    workerEmail(path.email, () => this.worker.record.stored()?.email);
    markRefused(path, this.worker.record);
  });
  protected readonly isEmailConfirmed = computed(() => {
    const stored = this.worker.record.stored();
    return stored?.confirmEmail === 'CONFIRMED' && stored.email === this.worker.record.form.value().email;
  });
  /** Where a code was sent since the screen opened. */
  private codeSentTo = '';

  protected readonly shop = injectRead<Shop | null, boolean>({
    params: () => true,
    load: () => this.shopService.getShop(),
    initial: null,
  });
  private readonly isActivated = signal(false);
  protected readonly isShopInactive = computed(() => this.shop.value()?.status === 'N' && !this.isActivated());

  protected readonly dialogsDontShow = signal(Object.keys(this.storage.getDontShowDialog()).length > 0);
  protected readonly assistanceDontShow = signal(!!this.storage.getAssistanceHideData());
  protected readonly isLoading = computed(() => this.worker.loading() || this.task.loading());

  constructor() {
    // Whoever may not change settings has nothing to do with it.
    if (!this.isPasswordFirst && this.permissions.hasSettings()) void this.getShopConfig();
  }

  private async getProfile(): Promise<Worker> {
    const worker = await this.workerService.getCurrentWorker();
    // An earlier page may not have heard that the password was changed.
    if (this.isTemporary()) this.noteTemporary(worker);
    const isOpen = worker.confirmEmail === 'NEW' || worker.confirmEmail === null;
    if (isOpen && !this.isTemporary() && !AppConstants.testAccountEmails.includes(worker.email)) {
      this.toast.errorPopupApi({
        type: 'LBL.CONF_PROFILE',
        code: 'PLEASE_CONFIRM',
        status: 'WARNING',
        message: '',
      });
    }
    return worker;
  }

  /** The mark keeps the worker on this page. */
  protected noteTemporary(worker: Worker): void {
    const isTemporary = isTemporaryPasscode(worker);
    this.storage.saveString('tmp', isTemporary);
    this.storage.saveString('tmp_passcode', isTemporary ? 't' : '');
    this.isTemporary.set(isTemporary);
  }

  private async getShopConfig(): Promise<void> {
    for (const area of SHOP_DEFAULTS) {
      for (const name of Object.keys(shopSettings[area]) as SettingName<typeof area>[]) {
        await this.shopConfigService.settle(area, name).catch(() => undefined);
      }
    }
  }

  /** A new shop is active once somebody has seen to the own profile. */
  private async updateShopStatus(): Promise<void> {
    if (!this.isShopInactive()) return;
    await this.shopService.updateShopStatus('A');
    this.isActivated.set(true);
  }

  private isValid(): boolean {
    if (this.workerForm().valid()) return true;
    this.workerForm().markAsTouched();
    const isNameMissing = this.workerForm.email().valid();
    this.toast.errorPopup(isNameMissing ? 'LBL.OWNER_VEHICLE.REQUIRED_FIELDS' : 'EMAIL.ERROR.WRONG_EMAIL');
    return false;
  }

  /** At once, for everything on the screen; what else was typed waits. */
  protected async changeLanguage(): Promise<void> {
    const { record } = this.worker;
    const { language } = record.form.value();
    await this.task.run(async () => {
      const dictionary = await this.translate.getTranslation(language);
      await record.inTurn(async () => {
        const saved = await this.workerService.updateWorker({ id: record.stored()!.id, language }, {});
        record.accept(saved, { language });
      });
      // Another one may have been chosen meanwhile.
      if (record.form.value().language !== language) return;
      this.storage.setReference(language, dictionary);
      this.storage.setLanguage(language);
      this.translate.currentTranslations = dictionary;
    });
  }

  protected async emailConfirmation(): Promise<void> {
    const { record, save } = this.worker;
    if (record.form.isChanged() && !(await save())) return;
    const { email } = record.stored()!;
    const isSent = this.codeSentTo === email;
    this.codeSentTo = email;
    const isConfirmed = await this.dialogs.open<EmailConfirmationComponent, boolean>(
      () => import('./email-confirmation.component').then((module) => module.EmailConfirmationComponent),
      { inputs: { email, isSent }, size: 'modal-sm' },
    );
    if (isConfirmed) record.accept({ confirmEmail: 'CONFIRMED' });
  }

  protected showHiddenMsg(): void {
    this.storage.removeDontShowDialog();
    this.dialogsDontShow.set(false);
    this.toast.successPopup('Now all messages will be displayed again');
  }

  protected showAssistance(): void {
    this.storage.setAssistanceHideData(false);
    this.assistanceDontShow.set(false);
    this.toast.successPopup('Now help assistance will be available again');
  }
}
