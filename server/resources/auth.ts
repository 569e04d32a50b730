import type { Worker } from '#model/worker';
import { randomText } from '../frame/access.ts';
import { signDevice } from '../frame/devices.ts';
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
  /** Of a worker, on all devices that they have never signed in on. */
  const wrongTriesElsewhere = new Limit(20, HOUR);
  const turns = new Turns();

  const signIn = (call: Call) => {
    const { phoneNumber, password } = call.record({ phoneNumber: text, password: text });
    const phone = phoneOf(phoneNumber);
    const { sender, device = randomText(40) } = call;
    // One after the other: then only wrong ones count, however many come at once.
    return turns.take(sender, async () => {
      const workers = access.workersByPhone(phone);
      let refusal: Failure | undefined;
      // A number that nobody has takes the same time, and counts like one.
      for (const worker of workers.length ? workers : [undefined]) {
        const id = worker?.id ?? 0;
        // Each for themselves: whoever has nearly the same number clears no count but their own.
        const whose = worker ? `worker ${id}` : phone;
        // A whole shop sends from one address, as its guests may: who guesses there keeps nobody out.
        const isKnown = access.hasSignedInOn(device, id);
        const who = `${whose} ${isKnown ? device : sender}`;
        if (wrongTries.isReached(who) || (!isKnown && wrongTriesOfAll.isReached(sender))) {
          refusal = tooManyTries();
          continue;
        }
        const isOwnAllowed = isKnown || !wrongTriesElsewhere.isReached(whose);
        // Before it is known to be wrong: others come from elsewhere at the same time.
        if (!isKnown) wrongTriesElsewhere.count(whose);
        const passcode = await access.findPasscode(id, password, isOwnAllowed);
        if (worker && passcode) {
          wrongTries.forget(who);
          if (!isKnown) wrongTriesElsewhere.count(whose, -1);
          const token = access.signIn(worker, device, passcode === 'TEMPORARY');
          signDevice(call.reply, device);
          return { ...access.workerOf(token)!, token } satisfies Worker;
        }
        wrongTries.count(who);
        wrongTriesOfAll.count(sender);
        refusal ??= isOwnAllowed ? wrongCredentials() : tooManyElsewhere();
      }
      throw refusal!;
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
