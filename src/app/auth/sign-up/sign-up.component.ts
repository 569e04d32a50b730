import { Component, computed, DestroyRef, effect, inject, signal, untracked } from '@angular/core';
import { email, form, FormField, maxLength, required, validate } from '@angular/forms/signals';
import { ShopService } from '#core/clients/shop.service';
import { SignInService } from '#core/clients/sign-in.service';
import { GoogleAnalyticsEventsService } from '#core/google-analytics-events.service';
import { phoneDigits } from '#core/phone/phone-format';
import { injectRead } from '#core/read';
import { appSettings } from '#core/settings/app-settings';
import { deviceCountry } from '#core/phone/device-country';
import { LocalStorageService } from '#core/storage/local-storage.service';
import { injectTask } from '#core/task';
import { ToastService } from '#core/toast/toast.service';
import { ReferenceService } from '#core/translate/reference.service';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { TranslateService } from '#core/translate/translate.service';
import type { Shop } from '#model/shop';
import type { SignInRequest } from '#model/worker';
import { FieldComponent } from '#shared/controls/field.component';
import { LoadingSpinnerComponent } from '#shared/controls/loading-spinner.component';
import { DialogService } from '#shared/dialog/dialog.service';
import { StartsHereDirective } from '#shared/controls/starts-here.directive';
import { IconComponent } from '#shared/icon/icon.component';
import { LabelEditComponent } from '#shared/label-edit/label-edit.component';
import { PhoneInputComponent } from '#shared/phone/phone-input.component';
import { wholePhone } from '#shared/phone/whole-phone';
import { ScreenComponent } from '#shared/screen/screen.component';
import { ZoneNamePipe } from '#shared/controls/zone-name.pipe';
import { EntryService } from '../entry.service';
import { tellAtOnce } from '../tell-at-once';
import {
  emptySignUp,
  existingWorker,
  isKnown,
  ownZoneFirst,
  searchRequest,
  type ShopChoice,
  shopRequest,
  validateEmail,
  workerRequest,
} from './sign-up-rules';
import { SignUpService } from './sign-up.service';

const USA = 'US';

const neededFields = {
  countryCode: 'LBL.SIGNUP.COUNTRY',
  language: 'LBL.SIGNUP.LANGUAGE',
  firstName: 'LBL.SIGNUP.FIRSTNAME',
  lastName: 'LBL.SIGNUP.LASTNAME',
  phoneNumber: 'LBL.SIGNUP.PHONE_1',
  email: 'LBL.SIGNUP.EMAIL',
  password: 'LBL.SIGNUP.PASSWORD',
  confirmPassword: 'LBL.SIGNUP.CONFIRM',
  companyName: 'LBL.SIGNUP.COMPANY',
  shopAddress: 'LBL.SIGNUP.ADDRESS',
  addressCity: 'LBL.SIGNUP.CITY',
  addressState: 'LBL.SIGNUP.STATE',
};

/** A newcomer opens a shop, or joins one that is here already. */
@Component({
  selector: 'kvx-sign-up',
  imports: [
    FieldComponent,
    FormField,
    IconComponent,
    LabelEditComponent,
    LoadingSpinnerComponent,
    PhoneInputComponent,
    ScreenComponent,
    StartsHereDirective,
    TranslatePipe,
    ZoneNamePipe,
  ],
  templateUrl: './sign-up.component.html',
  styleUrls: ['../field-error.scss', './sign-up.component.scss'],
})
export class SignUpComponent {
  private readonly signUp = inject(SignUpService);
  private readonly signInService = inject(SignInService);
  private readonly entry = inject(EntryService);
  private readonly shopService = inject(ShopService);
  private readonly storage = inject(LocalStorageService);
  private readonly translate = inject(TranslateService);
  private readonly conversion = inject(GoogleAnalyticsEventsService);
  private readonly dialogs = inject(DialogService);
  private readonly toast = inject(ToastService);
  private readonly task = injectTask();
  private readonly languageTask = injectTask();

  protected readonly languages = [
    { code: 'EN', label: 'LBL.SIGNUP.LANGUAGES.EN' },
    { code: 'ES', label: 'LBL.SIGNUP.LANGUAGES.ES' },
    { code: 'PT', label: 'Português' },
  ];
  protected readonly stateList = inject(ReferenceService).getReferences('STATES.LIST');
  private readonly formerLanguage = this.storage.getLanguage() ?? 'EN';

  protected readonly signUpModel = signal(emptySignUp(this.ownLanguage()));
  protected readonly signUpForm = form(this.signUpModel, (path) => {
    for (const name of Object.keys(neededFields) as (keyof typeof neededFields)[]) {
      required(path[name], {
        when: ({ valueOf }) => name !== 'addressState' || valueOf(path.countryCode) === USA,
        message: () => this.tell(neededFields[name], 'is required'),
      });
    }
    email(path.email, { message: 'Invalid email' });
    wholePhone(path.phoneNumber);
    wholePhone(path.officePhone);
    validate(path.password, ({ value }) =>
      /\s/.test(value()) ? { kind: 'space', message: this.tell('LBL.SIGNUP.PASSWORD', 'cannot contain spaces') } : null,
    );
    maxLength(path.addressZip, 20);
  });

  protected readonly countries = injectRead({
    params: () => true,
    load: () => this.shopService.getCountryList(),
    // The start has fetched the phone formats of the same countries.
    initial: this.storage.getPhoneInfo() ?? [],
  });
  protected readonly timezones = injectRead({
    params: () => this.signUpModel().countryCode || undefined,
    load: async (country) => ownZoneFirst(await this.shopService.getTimeZones(country)),
    initial: [],
  });

  protected readonly firstLoading = computed(() => this.countries.loading() && !this.countries.value().length);
  protected readonly loading = this.task.loading;
  protected readonly isInUsa = computed(() => this.signUpModel().countryCode === USA);
  /** Both passwords: not typed yet, the same, or different. */
  protected readonly repetition = computed(() => {
    const { password, confirmPassword } = this.signUpModel();
    return password && confirmPassword && (password === confirmPassword ? 'right' : 'wrong');
  });
  protected readonly isEmailUsual = computed(() => validateEmail(this.signUpModel().email));

  constructor() {
    effect(() => {
      const countries = this.countries.value();
      if (!countries.length || untracked(this.signUpModel).countryCode) return;
      this.set({ countryCode: deviceCountry(countries) ?? countries[0].code });
    });
    effect(() => {
      const [first] = this.timezones.value();
      untracked(() => this.set({ timezone: first?.zoneId ?? '' }));
    });
    tellAtOnce(this.signUpForm);
    this.changeLanguage(this.signUpModel().language);
    const token = this.storage.getToken();
    // Whoever goes back without an account finds the language as it was.
    inject(DestroyRef).onDestroy(() => {
      if (this.storage.getToken() === token) this.changeLanguage(this.formerLanguage);
    });
  }

  /** English is what a new device speaks before anybody has chosen: then the browser's counts. */
  private ownLanguage(): string {
    if (this.formerLanguage !== 'EN') return this.formerLanguage;
    const { language } = new Intl.Locale(navigator.language);
    return this.languages.find(({ code }) => code === language.toUpperCase())?.code ?? 'EN';
  }

  protected changeCode(): void {
    if (!this.isInUsa()) this.set({ addressState: '' });
  }

  protected changeLanguage(code: string): void {
    void this.languageTask.run(() => this.translate.changeLanguage(code));
  }

  protected async signUpMethod(event: Event): Promise<void> {
    event.preventDefault();
    if (this.loading() || this.timezones.loading() || this.signUpForm().invalid()) return;
    if (this.repetition() === 'wrong') {
      this.toast.errorPopup('Password does not match');
      this.set({ password: '', confirmPassword: '' });
      this.signUpForm.password().focusBoundControl();
      return;
    }
    const found = await this.task.run(() => this.findAlike());
    if (!found) return;
    if (found.worker) {
      const load = () => import('./worker-exist-modal.component').then((m) => m.WorkerExistModalComponent);
      await this.dialogs.open(load, { inputs: { ...found.worker } });
    } else {
      await this.checkShop(found.shops.length ? await this.chooseShop(found.shops) : searchRequest(this.signUpModel()));
    }
  }

  private tell(...texts: string[]): string {
    return texts.map((text) => this.translate.translateRef(text)).join(' ');
  }

  private set(changes: Partial<ReturnType<typeof emptySignUp>>): void {
    this.signUpModel.update((model) => ({ ...model, ...changes }));
  }

  private async findAlike() {
    const model = this.signUpModel();
    const [own, office] = await Promise.all([
      this.signUp.isWorkerExist(phoneDigits(model.phoneNumber), model.email),
      this.signUp.isWorkerExist(phoneDigits(model.officePhone), null),
    ]);
    const worker = existingWorker(model, own, office);
    return { worker, shops: worker ? [] : await this.shopService.search(searchRequest(model)) };
  }

  private chooseShop(shops: Shop[]): Promise<ShopChoice | undefined> {
    return this.dialogs.open(
      () => import('./shop-selection-modal.component').then((m) => m.ShopSelectionModalComponent),
      { inputs: { shops, currentShopData: searchRequest(this.signUpModel()) }, size: 'modal-lg' },
    );
  }

  /** Only an active shop can be joined; any other choice opens a new one. */
  private async checkShop(choice: ShopChoice | undefined): Promise<void> {
    if (!choice) return;
    if (!isKnown(choice) || choice.status !== 'A') {
      await this.task.run(() => this.registerNewShop());
      return;
    }
    const list = await this.task.run(() => this.shopService.getPublicWorkersByShopId(choice.id));
    if (!list) return;
    const isAdmitted = await this.dialogs.open(
      () => import('./add-existing-shop-modal.component').then((m) => m.AddExistingShopModalComponent),
      { inputs: { list, signUpData: this.signUpModel() } },
    );
    if (isAdmitted) await this.task.run(() => this.registerNewWorker(choice.id));
  }

  private async registerNewShop(): Promise<void> {
    const { password } = this.signUpModel();
    const answer = await this.shopService.registerNewShop(shopRequest(this.signUpModel()), false);
    if (answer?.saved) await this.signInMethod({ phoneNumber: answer.workerPhoneNumber, password });
    else this.toast.errorPopup('Internal application error');
  }

  private async registerNewWorker(shopId: number): Promise<void> {
    const { phoneNumber, password } = this.signUpModel();
    await this.signUp.createNoAuth(workerRequest(this.signUpModel(), shopId));
    await this.signInMethod({ phoneNumber, password });
  }

  private async signInMethod(request: SignInRequest): Promise<void> {
    const signedIn = await this.signInService.signInUser(request);
    if (appSettings.type === 'PROD') this.conversion.emitEvent();
    await this.entry.enter(signedIn);
  }
}
