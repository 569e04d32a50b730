import { AppSection, type ExistingWorker, PermissionAction, type Worker, type WorkerPermission } from '#model/worker';
import { Access, permissionTable, readableCode, workerTable } from '../frame/access.ts';
import { Failure, invalid, notFound } from '../frame/failure.ts';
import type { Outbox } from '../frame/outbox.ts';
import type { Resource } from '../frame/resource.ts';
import { type HasId, type Store, table } from '../frame/store.ts';
import { givePermissions, isPreset, presetPermissions } from '../rules/permissions.ts';
import { shopTable } from '../seed/shop.ts';

/** Sent to a worker, who types it or passes it on. */
interface Code extends HasId {
  workerId: number;
  /** Proves the worker's own address, or lets somebody else into the shop. */
  purpose: 'EMAIL' | 'ACCESS';
  code: string;
  /** The address to be proved, or the phone of the one who asks to be let in. */
  subject: string;
  until: number;
  tries: number;
  /** Typed rightly, not used yet. */
  confirmed?: boolean;
}
const codeTable = table<Code>('worker_code', ['workerId']);
const CODE_LENGTH = 6;
const CODE_TRIES = 5;
const CODE_LIFE = 3_600_000;

const phoneTaken = () =>
  new Failure(409, 'WORKER.ERROR', 'PHONE_TAKEN', 'Somebody already signs in with this phone number.');
const emailTaken = () =>
  new Failure(409, 'WORKER.ERROR', 'EMAIL_TAKEN', 'Another worker already has this e-mail address.');
const noSuchWorker = () => new Failure(404, 'WORKER.ERROR', 'NOT_FOUND', 'There is no worker with these details.');
const wrongCode = () =>
  new Failure(400, 'WORKER.ERROR', 'WRONG_CODE', 'This code is not valid. Check it or ask for a new one.');

export const digitsOf = (phone: unknown) => String(phone ?? '').replace(/\D/g, '');

/** What clients may say about a worker; everything else is the server's to know. */
function readWorker(body: Partial<Worker>): Partial<Worker> {
  const { nameFirst, nameLast, email, role, language } = body;
  const texts = { nameFirst, nameLast, email, role, language };
  if (Object.values(texts).some((text) => text !== undefined && typeof text !== 'string')) {
    throw invalid('Names, e-mail, role and language are texts.');
  }
  return { ...texts, email: email?.trim(), phone: body.phone === undefined ? undefined : digitsOf(body.phone) };
}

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
  checkFree({ phone, email }: Partial<Worker>, id = 0): void {
    const holder = phone ? this.access.workerByPhone(phone) : undefined;
    if (holder && holder.id !== id) throw phoneTaken();
    const reader = email ? this.byEmail(email) : undefined;
    if (reader && reader.id !== id) throw emailTaken();
  }

  byEmail(email: string): Worker | undefined {
    return this.workers.query('lower(email) = lower(?)', [email])[0];
  }

  add(shopId: number, body: Partial<Worker>, role: string): Worker {
    const { nameFirst = '', nameLast = '', phone = '', email = '', language = 'EN' } = readWorker(body);
    if (!nameFirst || !(phone || email)) throw invalid('A worker needs a name and a phone or an e-mail address.');
    this.checkFree({ phone, email });
    return this.store.transaction(() => {
      const worker = { shopId, nameFirst, nameLast, phone, email, language, role, confirmEmail: 'NEW' } as const;
      const { id } = this.workers.insert(worker);
      givePermissions(this.store, id, role);
      return this.workers.get(id)!;
    });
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

  async sendPasscode(worker: Worker, mediaType: string): Promise<void> {
    const passcode = await this.access.giveTemporaryPasscode(worker.id);
    const text = `Your temporary Korvex password is ${passcode}. You will choose a new one after signing in.`;
    this.tell(worker, mediaType, 'Your Korvex password', text);
  }

  tell(worker: Worker, mediaType: string, subject: string, text: string): void {
    if (mediaType === 'EMAIL' && worker.email) this.outbox.send({ mediaType, to: worker.email, subject, text });
    else if (mediaType === 'SMS' && worker.phone) this.outbox.send({ mediaType, to: worker.phone, text });
    else throw invalid('There is no address to send this to.');
  }
}

const resource: Resource = ({ get, post, put, delete: remove, store, outbox, settings }) => {
  const access = new Access(store);
  const staff = new Workers(store, outbox);
  const workers = store.open(workerTable);
  const permissions = store.open(permissionTable);
  const codes = store.open(codeTable);
  const shops = store.open(shopTable);
  const { CONFIGURATIONS } = AppSection;

  /** The office phone belongs to the shop, not to another worker. */
  const ownerOf = (worker: Worker) => (worker.type === 'OP' ? null : worker.id);

  get('/worker/:id', (call) => call.own(workers, call.id()));

  put('/worker', async (call) => {
    const body = call.body<Partial<Worker>>();
    const former = call.own(workers, body.id);
    const patch = readWorker(body);
    const isOwn = former.id === call.worker.id;
    // Everybody may keep the own record, but not raise the own role or take another sign-in name.
    const isGuarded = (['role', 'phone'] as const).some((field) => (patch[field] ?? former[field]) !== former[field]);
    if (!isOwn || isGuarded) access.demand(call.worker, CONFIGURATIONS, 'myUpdate', ownerOf(former));

    if (former.type === 'OP') return staff.saveOfficePhone(former.shopId, patch.phone ?? former.phone);
    staff.checkFree(patch, former.id);
    if (patch.email !== undefined && patch.email !== former.email) patch.confirmEmail = 'NEW';
    workers.merge({ ...patch, id: former.id });
    if (body.passcode) {
      await access.setPasscode(former.id, String(body.passcode));
      access.signOutOthers(former.id, isOwn ? call.token : undefined);
    }
    return workers.get(former.id);
  });

  post('/auth/worker/signup', async (call) => {
    const body = call.body<Partial<Worker>>();
    const { shopId } = call;
    if (!body.email) {
      access.demand(call.worker, CONFIGURATIONS, 'myUpdate');
      const phone = digitsOf(body.phone);
      if (!phone) throw invalid('An office phone needs a number.');
      return staff.saveOfficePhone(shopId, phone);
    }
    access.demand(call.worker, CONFIGURATIONS, 'myCreate');
    const { id } = staff.add(shopId, body, readWorker(body).role || 'OTHER');
    if (body.passcode) await access.setPasscode(id, String(body.passcode));
    else await staff.sendPasscode(workers.merge({ id, tmp: 't' }), digitsOf(body.phone) ? 'SMS' : 'EMAIL');
    return workers.get(id);
  });

  remove('/worker/:id', (call) => {
    const worker = call.own(workers, call.id());
    if (worker.type === 'OP') {
      access.demand(call.worker, CONFIGURATIONS, 'myUpdate');
      staff.saveOfficePhone(worker.shopId, '');
      return true;
    }
    access.demand(call.worker, CONFIGURATIONS, 'myDelete', worker.id);
    store.transaction(() => {
      access.forget(worker.id);
      workers.remove(worker.id);
    });
    return true;
  });

  // Rights

  get('/worker_permission/:id', (call) => {
    const id = call.id();
    if (isPreset(id)) return presetPermissions(id).map((entry, index) => ({ id: index + 1, ...entry }));
    const { id: workerId } = call.own(workers, id);
    const entries = permissions.find({ workerId });
    return Object.values(AppSection).flatMap((section) => entries.filter((entry) => entry.appSection === section));
  });

  put('/worker_permission/list', (call) => {
    const entries = call.list<WorkerPermission>();
    const { id: workerId } = call.own(workers, entries[0]?.workerId);
    access.demand(call.worker, CONFIGURATIONS, 'myUpdate', workerId);
    const patches = entries.map((entry) => {
      const former = permissions.first({ workerId, appSection: entry.appSection });
      const actions = Object.values(PermissionAction);
      const isWhole = actions.every((action) => ['y', 'n', '-'].includes(entry[action]));
      if (!former || entry.workerId !== workerId || !isWhole) throw invalid('The rights are not those of one worker.');
      return { id: former.id, ...Object.fromEntries(actions.map((action) => [action, entry[action]])) };
    });
    store.transaction(() => patches.forEach((patch) => permissions.merge(patch)));
    return true;
  });

  // Finding a worker and sending a passcode, before anybody is signed in

  function find({ phone, email }: Record<string, string>): Worker | undefined {
    const address = email && email !== 'null' ? decode(email) : '';
    return access.workerByPhone(digitsOf(phone)) ?? (address ? staff.byEmail(address) : undefined);
  }

  get('/worker/isExists', { open: true }, (call) => {
    const phone = digitsOf(call.query.phone);
    const worker = find(call.query) ?? (phone ? workers.first({ phone }) : undefined);
    if (!worker) return null;
    const { id, nameFirst, nameLast, email } = worker;
    const isShopActive = shops.get(worker.shopId)?.status === 'A';
    return { id, nameFirst, nameLast, phone: worker.phone, email, isShopActive } satisfies Partial<ExistingWorker>;
  });

  get('/worker/sendPasscode', { open: true }, async (call) => {
    const worker = find(call.query);
    if (!worker) throw noSuchWorker();
    await staff.sendPasscode(worker, call.query.mediaType);
    return true;
  });

  // Codes

  function newCode(code: Pick<Code, 'workerId' | 'purpose' | 'subject'>): string {
    for (const { id } of codes.find(code)) codes.remove(id);
    const text = readableCode(CODE_LENGTH);
    codes.insert({ ...code, code: text, until: Date.now() + CODE_LIFE, tries: 0 });
    return text;
  }

  /** Each wrong try counts against every code that it could have meant. */
  function matchCode(workerId: number, purpose: Code['purpose'], typed: string): Code | undefined {
    const open = codes.find({ workerId, purpose }).filter((code) => code.until > Date.now() && code.tries < CODE_TRIES);
    const match = open.find((code) => code.code === typed.trim().toUpperCase());
    if (!match) open.forEach(({ id, tries }) => codes.merge({ id, tries: tries + 1 }));
    return match;
  }

  get('/worker/sendRequest', { open: true }, (call) => {
    const { workerId, mediaType, phoneNumber, newWorkerName = '' } = call.query;
    const worker = workers.get(workerId);
    const shop = worker && shops.get(worker.shopId);
    const subject = digitsOf(phoneNumber);
    if (!shop || shop.status !== 'A' || worker.type === 'OP') throw noSuchWorker();
    if (!subject) throw invalid('The phone number of the new worker is missing.');
    const code = newCode({ workerId: worker.id, purpose: 'ACCESS', subject });
    const text = `${newWorkerName.slice(0, 100)} (${subject}) asks to join ${shop.companyName}. If you agree, pass on this code: ${code}`;
    staff.tell(worker, mediaType, `A new worker for ${shop.companyName}`, text);
    return true;
  });

  get('/worker/confirmPermissionCode', { open: true }, (call) => {
    const match = matchCode(Number(call.query.workerId), 'ACCESS', call.query.code ?? '');
    if (match) codes.merge({ id: match.id, confirmed: true });
    return !!match;
  });

  post('/worker/confirmPermissionCode', { open: true }, async (call) => {
    const body = call.body<Partial<Worker>>();
    if (!body.passcode) throw invalid('A password is needed.');
    const asked = codes.find({ purpose: 'ACCESS', subject: digitsOf(body.phone) });
    const code = asked.find(
      ({ workerId, confirmed, until }) =>
        confirmed && until > Date.now() && workers.get(workerId)?.shopId === body.shopId,
    );
    if (!code) throw wrongCode();
    // The least rights: the shop's manager gives more.
    const { id } = staff.add(body.shopId!, body, 'OTHER');
    codes.remove(code.id);
    await access.setPasscode(id, String(body.passcode));
    return true;
  });

  get('/worker/requestEmailConfirmation/:id', { changes: true }, (call) => {
    const { id, email } = call.worker;
    if (call.id() !== id) throw notFound();
    const code = newCode({ workerId: id, purpose: 'EMAIL', subject: email });
    staff.tell(call.worker, 'EMAIL', 'Confirm your e-mail address', `Your confirmation code is ${code}`);
    return true;
  });

  get('/worker/confirmEmail/:code', { changes: true }, (call) => {
    const { id, email } = call.worker;
    const match = matchCode(id, 'EMAIL', call.params.code);
    if (match?.subject !== email) throw wrongCode();
    codes.remove(match.id);
    workers.merge({ id, confirmEmail: 'CONFIRMED' });
    return true;
  });

  /** Elsewhere only the mailbox gives the code away. */
  get('/worker/emailConfirmationCode', (call) => {
    const pending = settings.testMode ? codes.first({ workerId: call.worker.id, purpose: 'EMAIL' }) : undefined;
    if (!pending) throw notFound();
    return pending.code;
  });
};
export default resource;

/** The sign-up escapes the address once more than needed. */
function decode(text: string): string {
  try {
    return decodeURIComponent(text);
  } catch {
    return text;
  }
}
