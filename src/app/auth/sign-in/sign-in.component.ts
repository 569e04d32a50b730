import { Component, inject, signal } from '@angular/core';
import { form, FormField, required } from '@angular/forms/signals';
import { Router } from '@angular/router';
import { SignInService } from '#core/clients/sign-in.service';
import { WorkerService } from '#core/clients/worker.service';
import { LocalStorageService } from '#core/storage/local-storage.service';
import { injectTask } from '#core/task';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { TranslateService } from '#core/translate/translate.service';
import { ZopimService } from '#core/zopim.service';
import type { SignInRequest, Worker } from '#model/worker';
import { IconComponent } from '#shared/icon/icon.component';
import { LabelEditComponent } from '#shared/label-edit/label-edit.component';
import { PhoneInputComponent } from '#shared/phone/phone-input.component';
import { ScreenComponent } from '#shared/screen/screen.component';
import { isTemporaryPasscode } from './temporary-passcode';

@Component({
  selector: 'kvx-sign-in',
  imports: [FormField, IconComponent, LabelEditComponent, PhoneInputComponent, ScreenComponent, TranslatePipe],
  templateUrl: './sign-in.component.html',
  styleUrl: './sign-in.component.scss',
})
export class SignInComponent {
  private readonly signInService = inject(SignInService);
  private readonly workerService = inject(WorkerService);
  private readonly storage = inject(LocalStorageService);
  private readonly translate = inject(TranslateService);
  private readonly zopim = inject(ZopimService);
  private readonly router = inject(Router);
  private readonly task = injectTask();
  /** The form stays usable while it is found out whether it is needed. */
  private readonly check = injectTask();

  protected readonly loading = this.task.loading;
  protected readonly signInModel = signal<SignInRequest>({ phoneNumber: '', password: '' });
  protected readonly signInForm = form(this.signInModel, (path) => {
    required(path.phoneNumber);
    required(path.password);
  });

  constructor() {
    const isSignedOut = !!this.storage.getIsLogout();
    if (isSignedOut) return;
    if (this.storage.getToken() !== null) void this.openMenu();
    else void this.enterIfKnown();
  }

  protected getErrorFieldStatus(name: keyof SignInRequest, error: string): boolean {
    const field = this.signInForm[name]();
    return (field.dirty() || field.touched()) && field.errors().some(({ kind }) => kind === error);
  }

  protected async signIn(event: Event): Promise<void> {
    event.preventDefault();
    if (this.loading() || this.signInForm().invalid()) return;
    await this.task.run(async () => {
      this.signInService.keepSignIn(await this.signInService.signInUser(this.signInModel()));
      // Guards ask for the rights at once, and must not find those of the worker before.
      this.storage.setPermissions(await this.workerService.getWorkerPermissions());
      const id = await this.translate.refreshLanguageToLang(await this.workerService.getCurrentWorker());
      this.enter(await this.workerService.getWorkerById(id));
    });
    // The button that had the focus was disabled meanwhile.
    this.signInForm.password().focusBoundControl();
  }

  private async enterIfKnown(): Promise<void> {
    if (await this.check.run(() => this.signInService.checkLogin())) await this.openMenu();
  }

  /** In place of this screen: the way back would only lead here again. */
  private openMenu(): Promise<boolean> {
    return this.router.navigate(['/main'], { replaceUrl: true });
  }

  private enter(worker: Worker): void {
    this.zopim.zopim('login', worker);
    this.storage.setLanguage(worker.language || 'EN');
    if (isTemporaryPasscode(worker)) {
      this.storage.saveString('tmp_passcode', 't');
      void this.router.navigate(['/main/configs/my-profile']);
    } else {
      this.storage.setMainFromLogin(true);
      void this.openMenu();
    }
  }
}
