import type { PartsTechSyncResult, ShopSupplier, SupplierCredentialField, SupplierStore } from '#model/supplier';
import { storesOf } from '../catalogue/offers.ts';
import { Failure } from '../frame/failure.ts';
import type { Api } from '../frame/resource.ts';
import { isSameSecret, type Secrets } from '../frame/secrets.ts';
import { partsTechTable, shopSupplierTable, type StoredAccount } from '../tables/supplier.ts';
import { suppliers } from './suppliers.ts';

interface Login {
  password?: string | null;
  credentials?: SupplierCredentialField[] | null;
}

/** Those that a shop buys from through one store. */
const withStore = ['ADVN_DIR', 'AZON', 'ORLY'];
/** Only here may a shop have several accounts. */
const hasMany = (supplierId: string) => supplierId.includes('NAPA') || supplierId.includes('MORE_');

export const channels = suppliers.filter(({ parentId, status }) => parentId === 'PARTSTECH' && status === 'ON');

/** Those near the shop. The number of a store is the user name of an account with it, and its name the account's. */
export const nearestStores = (supplierId: string): SupplierStore[] =>
  storesOf(supplierId).map((store) => ({
    ...store,
    name: supplierId === 'NAPA' ? `NAPA ${store.name}` : store.name,
    storeId: `41${store.locationId}`,
  }));

/** The shops' accounts with their suppliers, and the suppliers' own word on their logins. */
export class SupplierAccounts {
  private readonly accounts;
  private readonly opened;
  private readonly secrets: Secrets;
  private readonly password: string;

  constructor({ store, secrets, settings }: Pick<Api, 'store' | 'secrets' | 'settings'>) {
    this.accounts = store.open(shopSupplierTable);
    this.opened = store.open(partsTechTable);
    this.secrets = secrets;
    this.password = settings.demoPasscode;
  }

  all(shopId: number): ShopSupplier[] {
    const accounts = this.accounts.find({ shopId });
    const inUse = channels.filter(({ id }) => accounts.some((one) => one.supplierId === id && one.status === 'on'));
    return accounts.map((account) =>
      account.supplierId === 'PARTSTECH' ? { ...account, preference: `${inUse.length}/${channels.length}` } : account,
    );
  }

  /** The one that a new account would be a second of, where there can't be two. */
  sameAs(shopId: number, supplierId: string): StoredAccount | undefined {
    return hasMany(supplierId)
      ? undefined
      : this.accounts.find({ shopId }).find((account) => account.supplierId === supplierId);
  }

  /** Answers the password that came, and no other. */
  save(account: Omit<StoredAccount, 'id'> & { id?: number }, { password, credentials }: Login): ShopSupplier {
    const known = this.loginOf(account);
    const login = {
      password: password || known.password,
      credentials: credentials?.some(({ value }) => value) ? credentials : known.credentials,
    };
    const status = this.statusOf(account, login);
    const former = account.id ? this.accounts.get(account.id) : undefined;
    if (former?.status === 'on' && account.status === 'off' && status === 'link') {
      // A mistyped login takes nothing from the one that works.
      return { ...former, status };
    }
    const stored = {
      ...account,
      ...this.storeFor(account),
      status,
      login: this.secrets.seal(login),
      password: null,
      credentials: null,
    };
    const saved = account.id ? this.accounts.merge({ ...stored, id: account.id }) : this.accounts.insert(stored);
    return { ...saved, password: password || null };
  }

  private loginOf({ login }: Pick<StoredAccount, 'login'>): Login {
    return (login && this.secrets.unseal<Login>(login)) || {};
  }

  /** PartsTech says at once whether it takes a login. */
  private statusOf({ supplierId, status, username }: Omit<StoredAccount, 'id'>, { password }: Login) {
    if (supplierId !== 'PARTSTECH' || status !== 'off') return status;
    return this.opensPartsTech(username, password) ? 'on' : 'link';
  }

  /** One buys from some store until another one is chosen. */
  private storeFor({ supplierId, status, locationId }: Omit<StoredAccount, 'id'>): Partial<StoredAccount> {
    if (!withStore.includes(supplierId) || !['off', 'on'].includes(status)) return {};
    const stores = nearestStores(supplierId);
    const chosen = stores.find((store) => String(store.locationId) === locationId) ?? stores[0];
    return { locationId: String(chosen.locationId), preference: chosen.address };
  }

  // What the suppliers say. All of them know the shop by the password of its demonstration.

  isRight(username: unknown, password: unknown): boolean {
    return !!username && isSameSecret(password, this.password);
  }

  opensPartsTech(username: string | null, password: string | null | undefined): boolean {
    if (!username || !password) return false;
    const own = this.opened.first({ username: username.toLowerCase() });
    const chosen = own && this.secrets.decrypt(own.password);
    return chosen ? isSameSecret(password, chosen) : this.isRight(username, password);
  }

  openPartsTech(username: string, password: string): void {
    const key = username.toLowerCase();
    if (this.opened.first({ username: key })) {
      throw new Failure(409, 'PARTSTECH_SSU.ERROR', 'KNOWN_USER', 'There is an account with this e-mail address.');
    }
    this.opened.insert({ username: key, password: this.secrets.encrypt(password) });
  }

  /** Without the right password every channel is offered. */
  synchronize(shopId: number, password: string | null): PartsTechSyncResult {
    const account = this.accounts.find({ shopId }).find(({ supplierId }) => supplierId === 'PARTSTECH');
    const currentLogin = account?.username ?? null;
    return { syncResult: this.opensPartsTech(currentLogin, password), suppliers: channels, currentLogin };
  }
}
