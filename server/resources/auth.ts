import type { SignInRequest, Worker } from '#model/worker';
import { Access } from '../frame/access.ts';
import { Failure } from '../frame/failure.ts';
import type { Resource } from '../frame/resource.ts';

const TRIES = 10;
const PAUSE = 60_000;

const wrongCredentials = () =>
  new Failure(401, 'ACCESS.ERROR', 'WRONG_CREDENTIALS', 'The phone number or the password is wrong.');
const tooManyTries = () => new Failure(429, 'ACCESS.ERROR', 'TOO_MANY_TRIES', 'Too many tries. Wait a minute.');

const resource: Resource = ({ get, post, store }) => {
  const access = new Access(store);
  const failures = new Map<string, { count: number; since: number }>();

  post('/auth/worker/login', { open: true }, async (call) => {
    const { phoneNumber, password } = call.body<Partial<SignInRequest>>();
    const phone = String(phoneNumber ?? '').replace(/\D/g, '');
    const former = failures.get(phone);
    const recent = former && Date.now() - former.since < PAUSE ? former : undefined;
    if (recent && recent.count >= TRIES) throw tooManyTries();

    const worker = access.workerByPhone(phone);
    const isRight = await access.isPasscode(worker?.id ?? 0, String(password ?? ''));
    if (!worker || !isRight) {
      if (!recent) failures.set(phone, { count: 1, since: Date.now() });
      else recent.count++;
      throw wrongCredentials();
    }
    failures.delete(phone);
    const token = access.signIn(worker);
    return { ...access.workerOf(token)!, token } satisfies Worker;
  });

  get('/auth/worker/check', { open: true }, (call) => call.isSignedIn);

  get('/auth/worker/logout', (call) => {
    access.signOut(call.token ?? '');
    return 'OK';
  });
};
export default resource;
