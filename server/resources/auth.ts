import type { SignInRequest, Worker } from '#model/worker';
import { Failure } from '../frame/failure.ts';
import { Limit } from '../frame/limit.ts';
import type { Call, Resource } from '../frame/resource.ts';
import { phoneOf } from '../frame/texts.ts';
import { Turns } from '../frame/turns.ts';

const wrongCredentials = () =>
  new Failure(401, 'ACCESS.ERROR', 'WRONG_CREDENTIALS', 'The phone number or the password is wrong.');
const tooManyTries = () => new Failure(429, 'ACCESS.ERROR', 'TOO_MANY_TRIES', 'Too many tries. Wait a minute.');

const resource: Resource = ({ get, getAndChange, post, access }) => {
  const wrongTries = new Limit(10);
  const wrongTriesOfAll = new Limit(50);
  /** Who has signed in from where: a whole shop sends from one address, as its guests may. */
  const known = new Set<string>();
  const turns = new Turns();

  const signIn = (call: Call) => {
    const { phoneNumber, password } = call.body<Partial<SignInRequest>>();
    const phone = phoneOf(phoneNumber);
    // Whoever guesses elsewhere keeps nobody out.
    const who = `${phone} ${call.sender}`;
    // One after the other: then only wrong ones count, however many come at once.
    return turns.take(call.sender, async () => {
      const isFull = !known.has(who) && wrongTriesOfAll.isReached(call.sender);
      if (isFull || wrongTries.isReached(who)) throw tooManyTries();
      const worker = access.workerByPhone(phone);
      const passcode = await access.findPasscode(worker?.id ?? 0, String(password ?? ''));
      if (!worker || !passcode) {
        wrongTries.count(who);
        wrongTriesOfAll.count(call.sender);
        throw wrongCredentials();
      }
      wrongTries.forget(who);
      known.add(who);
      const token = access.signIn(worker, passcode === 'TEMPORARY');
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
