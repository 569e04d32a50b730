import { createHash, randomInt, scrypt, timingSafeEqual } from 'node:crypto';
import { promisify } from 'node:util';
import type { AppSection, PermissionAction, Worker, WorkerPermission } from '#model/worker';
import { inBackground } from './background.ts';
import countries from './countries.json' with { type: 'json' };
import { Failure, tooLong } from './failure.ts';
import { SHORT } from './fields.ts';
import type { Right } from './rights.ts';
import { type HasId, type Store, table } from './store.ts';
import { Lanes, Turns } from './turns.ts';

interface Session extends HasId {
  /** Only the token's hash is kept. */
  hash: string;
  workerId: number;
  lastUsed: number;
  /** With a passcode that only serves to choose another. */
  isTemporary?: boolean;
}
export interface Hashed {
  salt: string;
  hash: string;
}
interface Temporary extends Hashed {
  until: number;
  mediaType?: string;
}
interface Passcode extends HasId, Partial<Hashed> {
  /** Sent to a worker who forgot the passcode, and good until the worker has chosen another. */
  temporary?: Temporary | Temporary[] | null;
  /** Hashes of the signs of those that the worker has signed in on, the latest first. */
  devices?: string[];
}

export const workerTable = table<Worker>('worker', ['shopId', 'phone', 'email'], { kept: true });
export const permissionTable = table<WorkerPermission>('worker_permission', ['workerId'], { kept: true });
const sessionTable = table<Session>('session', ['hash', 'workerId']);
/** Filed under the worker's id, away from the record that clients see. */
const passcodeTable = table<Passcode>('passcode');

const LETTERS = 'ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789';
const READABLE = 'ABCDEFGHJKLMNPQRSTUVWXYZ23456789';
const IDLE_DAYS = 30;
const DAY = 86_400_000;
export const TEMPORARY_DAYS = 3;
const TEMPORARY_LIFE = TEMPORARY_DAYS * DAY;
/** So many by the same way, before the first of them gives way to a new one after a while. */
const MOST_TEMPORARY = 3;
const TEMPORARY_LEAST = DAY / 24;
const MOST_DEVICES = 50;

const tooManySent = () =>
  new Failure(429, 'ACCESS.ERROR', 'TOO_MANY_SENT', 'Several passwords have been sent already. Use the latest one.');

/** Each takes one of the few threads that lists are compressed in, too. */
const lanes = new Lanes();
const derive = (passcode: string, salt: string) =>
  lanes.take(() => promisify<string, string, number, Buffer>(scrypt)(passcode, salt, 32));

/** Letters and digits only: the token also stands in addresses. */
export function randomText(length: number): string {
  return Array.from({ length }, () => LETTERS[randomInt(LETTERS.length)]).join('');
}

/** To be typed by hand: no letters that look like digits. */
export function readableCode(length: number): string {
  return Array.from({ length }, () => READABLE[randomInt(READABLE.length)]).join('');
}

/** Who is signed in and what each worker may do. */
export class Access {
  private readonly store: Store;
  private readonly workers;
  private readonly permissions;
  private readonly sessions;
  private readonly passcodes;

  constructor(store: Store) {
    this.store = store;
    this.workers = store.open(workerTable);
    this.permissions = store.open(permissionTable);
    this.sessions = store.open(sessionTable);
    this.passcodes = store.open(passcodeTable);
  }

  signIn(worker: Worker, device: string, isTemporary = false): string {
    const token = randomText(40);
    this.noteDevice(worker.id, device);
    this.sessions.insert({ hash: digest(token), workerId: worker.id, lastUsed: this.store.clock, isTemporary });
    return token;
  }

  noteDevice(workerId: number, device: string): void {
    if (this.hasSignedInOn(device, workerId)) return;
    const { devices = [] } = this.passcodes.get(workerId) ?? {};
    this.savePasscode(workerId, { devices: [digest(device), ...devices].slice(0, MOST_DEVICES) });
  }

  hasSignedInOn(device: string | undefined, workerId: number): boolean {
    return !!device && !!this.passcodes.get(workerId)?.devices?.includes(digest(device));
  }

  signOut(token: string): void {
    this.sessions.removeAll({ hash: digest(token) });
  }

  /** Ends a worker's sign-ins everywhere but on the device that asks, where the new passcode counts from now on. */
  signOutOthers(workerId: number, token?: string): void {
    for (const { id, hash } of this.sessions.find({ workerId })) {
      if (token && hash === digest(token)) this.sessions.merge({ id, isTemporary: false });
      else this.sessions.remove(id);
    }
  }

  /** With the mark `tmp` as long as another passcode has to be chosen. */
  workerOf(token: string | undefined): Worker | undefined {
    const session = token ? this.sessions.first({ hash: digest(token) }) : undefined;
    if (!session) return undefined;
    const idle = this.store.clock - session.lastUsed;
    if (idle > IDLE_DAYS * DAY) {
      this.sessions.remove(session.id);
      return undefined;
    }
    // While the disk is full one can still read.
    if (idle > DAY) inBackground(() => this.sessions.merge({ id: session.id, lastUsed: this.store.clock }));
    const worker = this.workers.get(session.workerId);
    return worker && session.isTemporary ? { ...worker, tmp: 't' } : worker;
  }

  /** Office phones are kept as workers too, but nobody signs in with them. */
  workerByPhone(phone: string): Worker | undefined {
    return phone ? this.workers.find({ phone }).find((worker) => worker.type !== 'OP') : undefined;
  }

  /**
   * Who has that number, however it is written, the exact one first. Some were kept with the zero that is dialled only
   * within their country, or Mexican ones with a 1, and stay so where somebody else has the right number.
   */
  workersByPhone(phone: string): Worker[] {
    const codes = countries.map(({ phoneCode }) => phoneCode).filter((code) => phone.startsWith(code));
    const alike = codes.flatMap((code) => {
      const national = phone.slice(code.length).replace(/^0+/, '');
      return [code + national, `${code}0${national}`];
    });
    const formerMexican = phone.replace(/^52(?=\d{10}$)/, '521');
    return [...new Set([phone, ...alike, formerMexican])].flatMap((one) => this.workerByPhone(one) ?? []);
  }

  keepPasscode(workerId: number, passcode: Hashed): void {
    this.savePasscode(workerId, { ...passcode, temporary: null });
    this.workers.merge({ id: workerId, tmp: null });
  }

  /** Anybody may say that a worker forgot the passcode: it holds on, and so do those that are on their way already. */
  keepTemporaryPasscode(workerId: number, passcode: Hashed, mediaType: string): void {
    const now = this.store.clock;
    const sent = this.temporaryOnes(this.passcodes.get(workerId));
    const alike = sent.filter((other) => other.mediaType === mediaType);
    const [first] = alike;
    const isFull = alike.length >= MOST_TEMPORARY;
    if (isFull && first.until - TEMPORARY_LIFE + TEMPORARY_LEAST > now) throw tooManySent();
    const kept = isFull ? sent.filter((other) => other !== first) : sent;
    this.savePasscode(workerId, { temporary: [...kept, { ...passcode, mediaType, until: now + TEMPORARY_LIFE }] });
  }

  /** They went to somebody else, who may have signed in with them. */
  endTemporaryPasscodes(workerId: number): void {
    this.savePasscode(workerId, { temporary: null });
    this.signOutOthers(workerId);
  }

  /** Nobody guesses one that was sent, so those also count where the worker's own doesn't. */
  async findPasscode(
    workerId: number,
    passcode: string,
    isOwnAllowed: boolean,
  ): Promise<'OWN' | 'TEMPORARY' | undefined> {
    const stored = this.passcodes.get(workerId);
    // A worker without one costs the same time, so that nobody can tell them apart.
    if (await matches(passcode, isOwnAllowed ? stored : undefined)) return 'OWN';
    // Copied or typed from a message: a phone adds blanks and takes small letters.
    const sent = passcode.trim().toUpperCase();
    for (const temporary of this.temporaryOnes(stored)) if (await matches(sent, temporary)) return 'TEMPORARY';
    return undefined;
  }

  private temporaryOnes(stored: Passcode | undefined): Temporary[] {
    return [stored?.temporary ?? []].flat().filter(({ until }) => until > this.store.clock);
  }

  private savePasscode(workerId: number, passcode: Omit<Passcode, 'id'>): void {
    if (this.passcodes.get(workerId)) this.passcodes.merge({ id: workerId, ...passcode });
    else this.passcodes.insert({ id: workerId, ...passcode });
  }

  /** Takes sign-ins, rights and passcode of a worker who leaves. */
  forget(workerId: number): void {
    this.signOutOthers(workerId);
    this.permissions.removeAll({ workerId });
    this.passcodes.remove(workerId);
  }

  /** Records of other workers have rights of their own; `ownerId` is the worker whose record it is. */
  can(worker: Worker, section: AppSection, action: PermissionAction, ownerId?: number | null): boolean {
    const rights = this.permissions.first({ workerId: worker.id, appSection: section });
    // The client asks for rights on the settings before an inspection too, but only who can open them changes them.
    if (!rights || (section === 'CONFIGURATIONS' && rights.myGet !== 'y')) return false;
    const isOthers = !!ownerId && ownerId !== worker.id;
    return rights[isOthers ? (action.replace(/^my/, 'notmy') as PermissionAction) : action] === 'y';
  }

  has(worker: Worker, { action, sections }: Right): boolean {
    return sections.some((section) => this.can(worker, section, action));
  }
}

const senders = new Turns();
/** Whoever sends many at once waits for them alone. */
export function hashed(passcode: string, sender = ''): Promise<Hashed> {
  return senders.take(sender, async () => {
    // Nobody could sign in with it.
    if (passcode.length > SHORT) throw tooLong();
    const salt = randomText(16);
    return { salt, hash: (await derive(passcode, salt)).toString('hex') };
  });
}

async function matches(passcode: string, stored: Partial<Hashed> | undefined): Promise<boolean> {
  const hash = await derive(passcode, stored?.salt ?? '');
  return !!stored?.hash && timingSafeEqual(hash, Buffer.from(stored.hash, 'hex'));
}

export function digest(token: string): string {
  return createHash('sha256').update(token).digest('hex');
}
