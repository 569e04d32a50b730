import type { Worker } from '#model/worker';
import { Access, type Hashed, hashed, readableCode, TEMPORARY_DAYS, workerTable } from '../frame/access.ts';
import { Failure, invalid } from '../frame/failure.ts';
import { checkLengths, type Fields, phoneNumber, readFields, text, trimmedText } from '../frame/fields.ts';
import { translator } from '../frame/labels.ts';
import type { Outbox } from '../frame/outbox.ts';
import type { Sent } from '../frame/resource.ts';
import type { Store } from '../frame/store.ts';
import { shopTable } from '../tables/shop.ts';
import { givePermissions } from './permissions.ts';

export const noSuchWorker = () =>
  new Failure(404, 'WORKER.ERROR', 'NOT_FOUND', 'There is no worker with these details.');
const taken = (field: 'PHONE' | 'EMAIL') =>
  new Failure(409, 'WORKER.ERROR', `${field}_TAKEN`, 'Somebody already signs in with this phone number or e-mail.');
/** Such as the one in which they have tried the program: only they change what they sign in with there. */
const takenElsewhere = (field: 'PHONE' | 'EMAIL') =>
  new Failure(409, 'WORKER.ERROR', `${field}_ELSEWHERE`, 'Somebody signs in to another shop with this.');
/** It is what everybody signs in with: a passcode alone would be of no use. */
const noPhone = () => new Failure(409, 'WORKER.ERROR', 'NO_PHONE', 'This worker has no phone number to sign in with.');

const MANAGING_ROLES = ['ADMIN', 'MANAGER'];

const lastManager = () =>
  new Failure(409, 'WORKER.ERROR', 'LAST_MANAGER', 'Somebody must be left who may change the rights of the workers.');

/** What clients may say about a worker; everything else is the server's to know. */
export const workerFields: Fields<Pick<Worker, 'nameFirst' | 'nameLast' | 'email' | 'role' | 'language' | 'phone'>> = {
  nameFirst: text,
  nameLast: text,
  email: trimmedText,
  role: text,
  language: text,
  phone: phoneNumber,
};

/** The shop's staff: records, rights and how each gets in. */
export class Workers {
  private readonly workers;
  private readonly shops;
  private readonly access: Access;
  private readonly outbox: Outbox;
  private readonly store: Store;

  constructor(store: Store, outbox: Outbox) {
    this.store = store;
    this.workers = store.open(workerTable);
    this.shops = store.open(shopTable);
    this.access = new Access(store);
    this.outbox = outbox;
  }

  /** Phone and e-mail lead to one worker only, or a passcode could reach the wrong one. */
  checkFree({ phone, email }: Partial<Worker>, shopId: number, id = 0): void {
    const holders = phone ? this.access.workersByPhone(phone) : [];
    const isOwn = holders.some((holder) => holder.id === id && holder.phone === phone);
    const holder = isOwn ? undefined : holders.find((other) => other.id !== id);
    const reader = email ? this.byEmail(email) : undefined;
    const other = holder ?? (reader?.id === id ? undefined : reader);
    if (!other) return;
    const isElsewhere = other.shopId !== shopId && this.workers.find({ shopId }).some(({ type }) => type !== 'OP');
    throw (isElsewhere ? takenElsewhere : taken)(holder ? 'PHONE' : 'EMAIL');
  }

  byEmail(email: string): Worker | undefined {
    return this.workers.query('lower(email) = lower(?)', [email])[0];
  }

  add(shopId: number, body: Sent<Worker>, role: string, passcode?: Hashed): Worker {
    checkLengths(workerFields, body);
    const { nameFirst = '', nameLast = '', phone = '', email = '', language = 'EN' } = readFields(workerFields, body);
    if (!nameFirst || !(phone || email)) throw invalid('A worker needs a name and a phone or an e-mail address.');
    this.checkFree({ phone, email }, shopId);
    return this.store.transaction(() => {
      const worker = { shopId, nameFirst, nameLast, phone, email, language, role, confirmEmail: 'NEW' } as const;
      const { id } = this.workers.insert(worker);
      givePermissions(this.store, id, role);
      if (passcode) this.access.keepPasscode(id, passcode);
      return this.workers.get(id)!;
    });
  }

  /** To be called after a phone, a role or rights were taken: nobody could give them back to a shop without a manager. */
  checkManaged(shopId: number): void {
    // The client offers the change of workers by role, and the server allows it by right.
    const managers = this.workers.find({ shopId }).filter(({ role, phone }) => phone && MANAGING_ROLES.includes(role));
    if (!managers.some((worker) => this.access.can(worker, 'CONFIGURATIONS', 'myUpdate'))) throw lastManager();
  }

  /** A shop has one office phone, kept as a worker who can't sign in. Without a number it has none. */
  saveOfficePhone(shopId: number, phone: string): Worker | undefined {
    this.shops.merge({ id: shopId, phones: phone ? [phone] : [] });
    const former = this.workers.first({ shopId, type: 'OP' });
    if (former && phone) return this.workers.merge({ id: former.id, phone });
    if (former) this.workers.remove(former.id);
    if (!phone) return undefined;
    const nobody = { nameFirst: '', nameLast: '', email: '', role: '', language: 'EN' };
    return this.workers.insert({ ...nobody, shopId, phone, type: 'OP' });
  }

  /** Makes a temporary passcode, and gives the way to send it. */
  async newPasscode(sender: string): Promise<(worker: Worker, mediaType: string) => void> {
    const passcode = readableCode(8);
    const secret = await hashed(passcode, sender);
    return (worker, mediaType) => {
      if (!worker.phone) throw noPhone();
      this.access.keepTemporaryPasscode(worker.id, secret, mediaType);
      this.tell(worker, mediaType, 'PASSWORD', { passcode, days: String(TEMPORARY_DAYS) });
    };
  }

  /** In the worker's own language. */
  tell(worker: Worker, mediaType: string, letter: 'PASSWORD' | 'NEWCOMER' | 'ADDRESS', values: Record<string, string>) {
    const texts = translator(worker.language);
    const [subject, text] = [
      texts(`LBL.WORKER_LETTER.${letter}_TITLE`, values),
      texts(`LBL.WORKER_LETTER.${letter}`, values),
    ];
    if (mediaType === 'EMAIL' && worker.email) this.outbox.send({ mediaType, to: worker.email, subject, text });
    else if (mediaType === 'SMS' && worker.phone) this.outbox.send({ mediaType, to: worker.phone, text });
    else throw invalid('There is no address to send this to.');
  }
}
