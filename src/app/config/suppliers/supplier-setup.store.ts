import { computed, DestroyRef, inject, Injectable, signal } from '@angular/core';
import { ActivatedRoute, Router } from '@angular/router';
import { PartsService } from '#core/clients/parts.service';
import { PartsTechCredentials } from '#core/clients/parts-tech-credentials';
import { ShopConfigService } from '#core/clients/shop-config.service';
import { ShopSupplierService } from '#core/clients/shop-supplier.service';
import { toApiError } from '#core/http/api-error';
import { PermissionService } from '#core/permission/permission.service';
import { asMarkup } from '#core/plain-text';
import { LocalStorageService } from '#core/storage/local-storage.service';
import { injectTask } from '#core/task';
import { ToastService } from '#core/toast/toast.service';
import { TranslateService } from '#core/translate/translate.service';
import { Turns } from '#core/turns';
import type {
  PartSupplier,
  ShopSupplier,
  ShopSupplierStatus,
  SupplierCredentialField,
  SupplierRegistrationField,
  SupplierStore,
} from '#model/supplier';
import { AppSection } from '#model/worker';
import { DialogService } from '#shared/dialog/dialog.service';
import { injectAskFirst } from '#shared/leaving/ask-first';
import { MessageModalService } from '#shared/message/message-modal.service';
import { injectErrorDialog } from '../error-dialog';
import { type Account, blankAccount, isChannel, titleOf } from './supplier-groups';

/** What takes an account from one step to another. */
export type SupplierSetupAction = 'request' | 'have' | 'link' | 'submit' | 'check';

const nextStatus: Partial<Record<SupplierSetupAction, ShopSupplierStatus>> = {
  have: 'link',
  link: 'off',
  submit: 'submit',
};
const PARTSTECH = 'PARTSTECH';
const LIST = '/main/configs/shop-suppliers';

export interface SignUp {
  username: string;
  password: string;
  ein: string;
}

/** Takes one account through its steps: registered, linked, in use. */
@Injectable()
export class SupplierSetupStore {
  private readonly parts = inject(PartsService);
  private readonly shopSuppliers = inject(ShopSupplierService);
  private readonly configs = inject(ShopConfigService);
  private readonly credentials = inject(PartsTechCredentials);
  private readonly permissions = inject(PermissionService);
  private readonly storage = inject(LocalStorageService);
  private readonly translate = inject(TranslateService);
  private readonly messages = inject(MessageModalService);
  private readonly toast = inject(ToastService);
  private readonly dialogs = inject(DialogService);
  private readonly router = inject(Router);
  private readonly screen = inject(DestroyRef);
  private readonly task = injectTask();
  private readonly steps = injectTask();
  private readonly turns = new Turns();
  private isRequested = false;
  private readonly storeTask = injectTask(injectErrorDialog());
  private readonly route = inject(ActivatedRoute).snapshot;
  private readonly routeId = this.route.paramMap.get('id') ?? '';

  readonly loading = computed(() => this.task.loading() || this.steps.loading());
  readonly failed = signal(false);
  /** Of an account that the shop names itself only its group is known. */
  readonly supplier = signal<Partial<PartSupplier> | null>(null);
  readonly shopSupplier = signal<Partial<Account> | null>(null);
  /** As the server has it. */
  private stored: Partial<Account> = {};
  readonly isNapaAvailable = signal(false);
  readonly selectedStore = signal<SupplierStore | null>(null);
  /** What Advance Auto Parts asks for. */
  readonly regFields = signal<SupplierRegistrationField[]>([]);
  /** What a channel of PartsTech asks for. What is stored of it doesn't come back. */
  readonly asked = signal<SupplierCredentialField[]>([]);

  /** The shop's login at PartsTech, where a channel is set up. */
  readonly partstech = signal<Partial<Account> | null>(null);
  readonly isSync = signal(false);
  /** The password is asked for before the login counts as linked. */
  readonly sync = signal(true);

  /** Why the login wasn't taken. */
  readonly nexPartInfoAboutAuth = signal<string | null>(null);
  readonly isTyped = signal(false);

  readonly isPartsTech = computed(() => this.supplier()?.id === PARTSTECH);
  readonly isChannel = computed(() => isChannel(this.supplier() as PartSupplier) && !this.isPartsTech());
  readonly isNapa = computed(() => this.supplier()?.id === 'NAPA');
  readonly isNexpart = computed(() => this.supplier()?.parentId === 'NEXPART');
  readonly isAdvance = computed(() => this.supplier()?.id === 'ADVN_DIR');
  readonly isOwn = computed(() => this.shopSupplier()?.supplierId === 'MORE_NEXP');
  readonly title = computed(() => {
    const { nameFull = '', id = 'MORE_NEXP' } = this.supplier() ?? {};
    const partSupplier = { ...this.supplier(), id, nameFull } as PartSupplier;
    return titleOf({ partSupplier, shopSupplier: this.shopSupplier() as Account, haveStores: false });
  });
  /** Where a login wasn't taken, its form stays. */
  readonly status = computed(() => {
    const status = this.shopSupplier()?.status;
    return this.nexPartInfoAboutAuth() && (status === 'off' || status === 'on') ? 'link' : status;
  });

  constructor() {
    // The list shows what the server has by then.
    injectAskFirst('supplier', () => this.isTyped() || this.steps.loading(), this.steps);
    this.screen.onDestroy(() => {
      this.storage.removeNexPartSupplier();
      this.storage.removeNexPartShopSupplier();
      this.storage.removeNapaAccount();
    });
    void this.getShopConfig();
    void this.load();
  }

  /** Until it is known, nobody can set it up. */
  private async getShopConfig(): Promise<void> {
    const value = await this.configs.setting('SUPPLIER_AVAIL', 'NAPA').catch(() => null);
    this.isNapaAvailable.set(Number(value) === 1);
  }

  async load(): Promise<void> {
    const id = this.routeId === 'PARTSTECH-SYNC' ? PARTSTECH : this.routeId;
    const isLoaded = await this.task.run(() =>
      this.turns.take(async () => {
        await (id ? this.getSupplier(id) : this.takeNew());
        return true;
      }),
    );
    this.failed.set(!isLoaded && !this.shopSupplier());
  }

  /** Prepared by the list. */
  private async takeNew(): Promise<void> {
    const [supplier, account] = [this.storage.getNexPartSupplier(), this.storage.getNexPartShopSupplier()];
    if (!supplier || !account) {
      await this.openList();
      return;
    }
    this.supplier.set(supplier);
    this.shopSupplier.set(account);
    if (account.id) this.stored = account;
  }

  private async getSupplier(id: string): Promise<void> {
    const [supplier, accounts] = await Promise.all([this.parts.callSupplierById(id), this.parts.callShopSupplier()]);
    if (!supplier) return;
    const own = accounts.filter(({ supplierId }) => supplierId === id);
    // Whoever comes back to this address finds the same one, though the list hands nothing over then.
    const wanted = Number(this.route.queryParamMap.get('account'));
    const chosen = wanted || this.storage.getNapaAccount()?.id;
    const account = own.find((one) => one.id === chosen);
    // It has been deleted since.
    if (wanted && !account) return void (await this.openList());
    this.supplier.set(supplier);
    this.stored = account ?? own[0] ?? {};
    // Accounts are opened in the list, but for this one.
    const missing = id === PARTSTECH ? blankAccount(id) : { supplierId: id };
    this.shopSupplier.set(this.stored.id ? this.stored : missing);
    if (this.isAdvance()) await this.getAapForm();
    if (isChannel(supplier)) await this.openChannel(supplier, accounts);
  }

  private async openChannel(supplier: PartSupplier, accounts: readonly ShopSupplier[]): Promise<void> {
    this.asked.set(askedBy(supplier));
    const { syncResult } = await this.parts.getPartsTechSuppliers(this.credentials.password);
    this.isSync.set(syncResult);
    if (syncResult && this.shopSupplier()?.status === 'submit') await this.act('have');
    if (this.isPartsTech()) return;
    const login = accounts.find(({ supplierId }) => supplierId === PARTSTECH);
    this.partstech.set(login ?? (await this.parts.callShopSupplierSave(blankAccount(PARTSTECH))) ?? null);
  }

  openList(): Promise<boolean> {
    return this.router.navigate([LIST], { replaceUrl: !this.supplier() });
  }

  // What is typed

  change(changes: Partial<Account>): void {
    this.shopSupplier.update((account) => ({ ...account, ...changes }));
    this.isTyped.set(true);
  }

  changeLogin(changes: Partial<Account>): void {
    this.partstech.update((login) => ({ ...login, ...changes }));
    this.isTyped.set(true);
  }

  changeField(place: number, value: string): void {
    this.asked.update((fields) => fields.map((field, index) => (index === place ? { ...field, value } : field)));
    this.isTyped.set(true);
  }

  changeRegistration(place: number, value: string): void {
    this.regFields.update((fields) => fields.map((field, index) => (index === place ? { ...field, value } : field)));
    this.isTyped.set(true);
  }

  // The steps

  /** One after the other, as they were pressed; but nobody is registered twice. */
  async requestRegistrationSupplier(action: SupplierSetupAction, status?: ShopSupplierStatus): Promise<void> {
    const isRequest = action === 'request';
    if (isRequest && this.isRequested) return;
    this.isRequested ||= isRequest;
    await this.steps.run(() => this.turns.take(() => this.act(action, status)));
    if (isRequest) this.isRequested = false;
  }

  private async act(action: SupplierSetupAction, wanted = nextStatus[action]): Promise<void> {
    const { status: former } = this.shopSupplier()!;
    if (action === 'request' && this.isAdvance()) return this.signUpAap();
    if (action === 'have' && this.isPartsTech() && former === 'on') return this.set({ status: 'link' });
    if (this.isChannel()) this.set(this.heldLogin(action));
    // The form stays as long as its login may be refused, and somebody may type on: what was checked is what is stored.
    if (wanted && action !== 'link') this.set({ status: wanted });
    const account = { ...this.shopSupplier()!, ...(wanted && { status: wanted }) };
    if (action === 'link' && !(await this.isLoginChecked(account))) return;
    await this.save(action, account);
  }

  private set(changes: Partial<Account>): void {
    this.shopSupplier.update((account) => ({ ...account, ...changes }));
  }

  /** Without a login at hand the stored one stays. */
  private heldLogin(action: SupplierSetupAction): Partial<Account> {
    const { username, password } = this.credentials;
    if (!password || !['link', 'check'].includes(action)) return {};
    return action === 'link' && username ? { username, password } : { password };
  }

  /** False when nobody could say whether the login is right: then nothing is stored. */
  private async isLoginChecked({ username, password }: Partial<Account>): Promise<boolean> {
    try {
      if (this.isNexpart()) {
        const isRight = (await this.parts.validateAccount(username!, password!)) === true;
        this.nexPartInfoAboutAuth.set(isRight ? null : this.translate.translateMessage('Auth Not Successful'));
      } else if (this.isNapa()) {
        await this.parts.validateNapaAccount(username!, password!);
        this.nexPartInfoAboutAuth.set(null);
      }
      return true;
    } catch (failure) {
      const error = toApiError(failure);
      const text = this.toast.errorText(this.isNapa() ? { ...error, type: `MAIN.${error.type}` } : error);
      this.nexPartInfoAboutAuth.set(text);
      this.messages.error('Error', text);
      return false;
    }
  }

  private async save(action: SupplierSetupAction, account = this.shopSupplier()!): Promise<void> {
    // Only what was entered for it: an empty field would replace a stored one.
    const credentials = action === 'link' && this.isChannel() ? this.asked() : null;
    try {
      const saved = await this.parts.callShopSupplierSave({ ...this.changesOf(account), credentials });
      if (!saved) return;
      const { id, status } = saved;
      const isRefused = this.isPartsTech() && action === 'link' && status === 'link';
      // The next try sends all of the login again.
      this.stored = { ...(isRefused ? this.stored : account), id, status };
      this.set({ id, status });
      // What a registration asks for isn't saved with it.
      if (action !== 'request') this.isTyped.set(this.changedIn(this.shopSupplier()!).length > 0);
      if (!this.routeId && !this.screen.destroyed) {
        // Loaded anew, the page goes on with the same one.
        this.storage.setNexPartShopSupplier({ ...saved, password: null, credentials: null });
      }
      if (saved.supplierId === PARTSTECH) this.hold(saved);
      if (this.isPartsTech()) this.tellRefused(isRefused);
    } catch (failure) {
      this.set({ status: 'link' });
      throw failure;
    }
  }

  /** Others may have changed the rest of it since. */
  private changesOf(account: Partial<Account>): Partial<Account> {
    const { id, status } = account;
    return id ? { ...Object.fromEntries(this.changedIn(account)), id, status } : account;
  }

  private changedIn(account: Partial<Account>): [string, unknown][] {
    return Object.entries(account).filter(([name, value]) => value !== this.stored[name as keyof Account]);
  }

  private hold({ status, username, password }: ShopSupplier): boolean {
    const isTaken = status === 'on' && !!username;
    if (isTaken && password) this.credentials.set(username, password);
    return isTaken;
  }

  private tellRefused(isRefused: boolean): void {
    const text = this.translate.translateMessage('PARTSTECH_SSU.ERROR.INVALID_PT_CRED');
    this.nexPartInfoAboutAuth.set(isRefused ? text : null);
  }

  async deleteNapaAccount(): Promise<void> {
    if (this.loading() || !this.permissions.canDelete(AppSection.CONFIGURATIONS)) return;
    const { id } = this.shopSupplier()!;
    const isDeleted = await this.task.run(async () => {
      if (id) await this.shopSuppliers.deleteShopSupplier(id);
      return true;
    });
    if (!isDeleted) return;
    this.isTyped.set(false);
    await this.openList();
  }

  // The store of a NAPA account

  async getNearestShops(supplierId: string): Promise<void> {
    const shops = await this.storeTask.run(() => this.parts.callNearestShops(supplierId));
    if (!shops) return;
    const store = await this.dialogs.open<unknown, SupplierStore>(
      () => import('./supplier-location.component').then((module) => module.SupplierLocationComponent),
      { size: 'modal-md', inputs: { shops, selected: this.selectedStore() } },
    );
    if (!store) return;
    this.selectedStore.set(store);
    const { name, locationId, storeId } = store;
    this.change({ preference: name, locationId: String(locationId), username: storeId ?? null });
  }

  // Advance Auto Parts

  private async getAapForm(): Promise<void> {
    this.regFields.set((await this.parts.getAapForm().catch(() => null)) ?? []);
  }

  private async signUpAap(): Promise<void> {
    // An empty form would register nobody.
    if (!this.regFields().length) return this.getAapForm();
    this.regFields.set(await this.parts.checkAapForm(this.regFields()));
    if (this.regFields().some(({ status }) => status === 'ERROR')) return;
    await this.parts.signUpAap(this.regFields());
    this.messages.info('LBL.MAIN.INFO', 'LBL.CONF_REQUEST.REQUEST_SUCCESSFUL');
    await this.act('have');
  }

  // PartsTech

  async signUpPt({ username, password, ein }: SignUp): Promise<boolean> {
    if (this.loading() || !this.permissions.canUpdate(AppSection.CONFIGURATIONS)) return false;
    const isSignedUp = await this.steps.run(async () => {
      await Promise.all([this.save('request'), this.parts.signUpPartsTech(username, password, ein)]);
      this.credentials.set(username, password);
      this.set({ username, password });
      const text = this.translate.translateRef('LBL.CONF_SUPPLIERS.EMAIL_SENT');
      this.messages.info(
        'LBL.MAIN.INFO',
        text.replace('{email}', () => asMarkup(username)),
      );
      await this.act('have');
      return true;
    });
    return !!isSignedUp;
  }

  /** Within the setup of a channel, which goes on then. */
  async signInPt(): Promise<void> {
    if (this.loading() || !this.partstech()) return;
    await this.steps.run(async () => {
      const { id, username, password } = this.partstech()!;
      const saved = await this.parts.callShopSupplierSave({ id, username, password, status: 'off' });
      if (!saved) return;
      this.partstech.update((login) => ({ ...login, id: saved.id, status: saved.status }));
      const isTaken = this.hold(saved);
      this.tellRefused(!isTaken);
      if (!isTaken) return;
      this.isSync.set(true);
      await this.act('have');
    });
  }

  async syncPt(): Promise<void> {
    if (this.loading()) return;
    await this.steps.run(async () => {
      const password = this.shopSupplier()!.password || null;
      const { syncResult, currentLogin } = await this.parts.getPartsTechSuppliers(password);
      if (!syncResult) {
        this.messages.warning('LBL.REPAIR.WARNING', 'PARTSTECH_SSU.ERROR.INVALID_PT_CRED');
        return;
      }
      this.credentials.set(currentLogin, password);
      this.isTyped.set(false);
      this.sync.set(false);
    });
  }
}

/** One whose list can't be read asks for nothing. */
function askedBy({ credentialsList }: PartSupplier): SupplierCredentialField[] {
  try {
    const fields: unknown = JSON.parse(credentialsList || '[]');
    return Array.isArray(fields) ? (fields as SupplierCredentialField[]) : [];
  } catch {
    return [];
  }
}
