import type { Worker } from '#model/worker';
import { Failure } from '../frame/failure.ts';
import { text } from '../frame/fields.ts';
import { Limit } from '../frame/limit.ts';
import type { Call, Resource } from '../frame/resource.ts';
import { phoneOf } from '../frame/texts.ts';
import { Turns } from '../frame/turns.ts';

const wrongCredentials = () =>
  new Failure(401, 'ACCESS.ERROR', 'WRONG_CREDENTIALS', 'The phone number or the password is wrong.');
const tooManyTries = () => new Failure(429, 'ACCESS.ERROR', 'TOO_MANY_TRIES', 'Too many tries. Wait a minute.');
const tooManyElsewhere = () =>
  new Failure(429, 'ACCESS.ERROR', 'TOO_MANY_ELSEWHERE', 'Too many wrong passwords. Have a new one sent to you.');

const HOUR = 3_600_000;

const resource: Resource = ({ get, getAndChange, post, access }) => {
  const wrongTries = new Limit(10);
  const wrongTriesOfAll = new Limit(50);
  /** Of a phone, from all addresses that it has never been signed in from. */
  const wrongTriesElsewhere = new Limit(20, HOUR);
  const turns = new Turns();

  const signIn = (call: Call) => {
    const { phoneNumber, password } = call.record({ phoneNumber: text, password: text });
    const phone = phoneOf(phoneNumber);
    const { sender } = call;
    // Whoever guesses elsewhere keeps nobody out.
    const who = `${phone} ${sender}`;
    // One after the other: then only wrong ones count, however many come at once.
    return turns.take(sender, async () => {
      const workers = access.workersByPhone(phone);
      // A whole shop sends from one address, as its guests may.
      const isKnown = workers.some(({ id }) => access.hasSignedInFrom(sender, id));
      const isFull = !isKnown && wrongTriesOfAll.isReached(sender);
      if (isFull || wrongTries.isReached(who)) throw tooManyTries();
      const isOwnAllowed = isKnown || !wrongTriesElsewhere.isReached(phone);
      // Before it is known to be wrong: others come from elsewhere at the same time.
      if (!isKnown) wrongTriesElsewhere.count(phone);
      let [worker, ...others] = workers;
      let passcode = await access.findPasscode(worker?.id ?? 0, password, isOwnAllowed);
      while (!passcode && others.length) {
        [worker, ...others] = others;
        passcode = await access.findPasscode(worker.id, password, isOwnAllowed);
      }
      if (!worker || !passcode) {
        wrongTries.count(who);
        wrongTriesOfAll.count(sender);
        throw isOwnAllowed ? wrongCredentials() : tooManyElsewhere();
      }
      wrongTries.forget(who);
      if (!isKnown) wrongTriesElsewhere.count(phone, -1);
      const token = access.signIn(worker, sender, passcode === 'TEMPORARY');
      return { ...access.workerOf(token)!, token } satisfies Worker;
    });
  };
  post('/auth/worker/login', 'ANYBODY', signIn, { isSecret: true });

  get('/auth/worker/check', 'ANYBODY', (call) => call.isSignedIn);

  getAndChange('/auth/worker/logout', 'ANY_SIGN_IN', (call) => {
    access.signOut(call.token ?? '');
    return 'OK';
  });
};
export default resource;
