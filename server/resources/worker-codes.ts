import type { Worker } from '#model/worker';
import { hashed, readableCode, workerTable } from '../frame/access.ts';
import { Failure, invalid, notFound } from '../frame/failure.ts';
import { Limit } from '../frame/limit.ts';
import type { Resource } from '../frame/resource.ts';
import { type HasId, table } from '../frame/store.ts';
import { phoneOf } from '../frame/texts.ts';
import { noSuchWorker, Workers } from '../rules/workers.ts';
import { shopTable } from '../tables/shop.ts';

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

const wrongCode = () =>
  new Failure(400, 'WORKER.ERROR', 'WRONG_CODE', 'This code is not valid. Check it or ask for a new one.');
const askedOften = () =>
  new Failure(429, 'WORKER.ERROR', 'ASKED_OFTEN', 'This worker has been asked several times already.');

/** Only a name: anybody may write it, and the worker must not take it for an address or for words of ours. */
const plainName = (typed: string) =>
  typed
    .replace(/[^\p{L}\p{M}'’ -]+/gu, ' ')
    .trim()
    .slice(0, 40);

/** Lets newcomers into a shop, and confirms the workers' own e-mail addresses. */
const resource: Resource = ({ get, getAndChange, post, store, outbox, settings }) => {
  const staff = new Workers(store, outbox);
  const workers = store.open(workerTable);
  const codes = store.open(codeTable);
  const shops = store.open(shopTable);

  function newCode(code: Pick<Code, 'workerId' | 'purpose' | 'subject'>): string {
    codes.removeAll(code);
    const text = readableCode(CODE_LENGTH);
    codes.insert({ ...code, code: text, until: store.clock + CODE_LIFE, tries: 0 });
    return text;
  }

  /** Each wrong try counts against every code that it could have meant. */
  function matchCode(workerId: number, purpose: Code['purpose'], typed: string): Code | undefined {
    const open = codes
      .find({ workerId, purpose })
      .filter((code) => code.until > store.clock && code.tries < CODE_TRIES);
    const match = open.find((code) => code.code === typed.trim().toUpperCase());
    if (!match) open.forEach(({ id, tries }) => codes.merge({ id, tries: tries + 1 }));
    return match;
  }

  const requests = new Limit(5, CODE_LIFE);

  get('/worker/sendRequest', 'ANYBODY', (call) => {
    const { workerId, mediaType, phoneNumber, newWorkerName = '' } = call.query;
    const worker = workers.get(workerId);
    const shop = worker && shops.get(worker.shopId);
    const subject = phoneOf(phoneNumber);
    if (!shop || shop.status !== 'A' || worker.type === 'OP') throw noSuchWorker();
    if (!subject) throw invalid('The phone number of the new worker is missing.');
    const who = String(worker.id);
    if (requests.isReached(who)) throw askedOften();
    requests.count(who);
    const code = newCode({ workerId: worker.id, purpose: 'ACCESS', subject });
    const values = { name: plainName(newWorkerName), phone: subject.slice(0, 15), shop: shop.companyName, code };
    staff.tell(worker, mediaType, 'NEWCOMER', values);
    return true;
  });

  get('/worker/confirmPermissionCode', 'ANYBODY', (call) => {
    const match = matchCode(Number(call.query.workerId), 'ACCESS', call.query.code ?? '');
    if (match) codes.merge({ id: match.id, confirmed: true });
    return !!match;
  });

  post('/worker/confirmPermissionCode', 'ANYBODY', async (call) => {
    const body = call.body<Partial<Worker>>();
    if (!body.passcode) throw invalid('A password is needed.');
    const asked = codes.find({ purpose: 'ACCESS', subject: phoneOf(body.phone) });
    const code = asked.find(
      ({ workerId, confirmed, until }) =>
        confirmed && until > store.clock && workers.get(workerId)?.shopId === body.shopId,
    );
    if (!code) throw wrongCode();
    const passcode = await hashed(String(body.passcode), call.sender);
    // The least rights: the shop's manager gives more.
    return () => {
      staff.add(Number(body.shopId), body, 'OTHER', passcode);
      codes.remove(code.id);
      return true;
    };
  });

  getAndChange('/worker/requestEmailConfirmation/:id', 'ANY_WORKER', (call) => {
    const { id, email } = call.worker;
    if (call.id() !== id) throw notFound();
    const code = newCode({ workerId: id, purpose: 'EMAIL', subject: email });
    staff.tell(call.worker, 'EMAIL', 'ADDRESS', { code });
    return true;
  });

  getAndChange('/worker/confirmEmail/:code', 'ANY_WORKER', (call) => {
    const { id, email } = call.worker;
    const match = matchCode(id, 'EMAIL', call.params.code);
    // Returned, so that the wrong try counts.
    if (match?.subject !== email) return wrongCode();
    codes.remove(match.id);
    workers.merge({ id, confirmEmail: 'CONFIRMED' });
    return true;
  });

  /** Elsewhere only the mailbox gives the code away. */
  get('/worker/emailConfirmationCode', 'ANY_WORKER', (call) => {
    const pending = settings.testMode ? codes.first({ workerId: call.worker.id, purpose: 'EMAIL' }) : undefined;
    if (!pending) throw notFound();
    return pending.code;
  });
};
export default resource;
