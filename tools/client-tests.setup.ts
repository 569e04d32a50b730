import { afterAll, vi } from 'vitest';

const { waitFor, waitUntil } = vi;
const TIMEOUT = 100_000;
const patient = <O extends object>(options?: number | O) =>
  typeof options === 'number' ? options : { timeout: TIMEOUT, ...options };

vi.waitFor = (callback, options) => waitFor(callback, patient(options));
vi.waitUntil = (callback, options) => waitUntil(callback, patient(options));

// The tests' page has no screen to ask about.
window.matchMedia ??= (media) =>
  Object.assign(new EventTarget(), { media, matches: false, onchange: null, addListener() {}, removeListener() {} });

const { addEventListener } = globalThis;
const questions: EventListenerOrEventListenerObject[] = [];
globalThis.addEventListener = (
  type: string,
  listener: EventListenerOrEventListenerObject,
  options?: boolean | AddEventListenerOptions,
) => {
  if (type === 'beforeunload') questions.push(listener);
  addEventListener(type, listener, options);
};

// All files of a worker share one page: none leaves it anything, nor asks whether the next one may leave.
afterAll(() => {
  globalThis.addEventListener = addEventListener;
  for (const question of questions) removeEventListener('beforeunload', question);
  localStorage.clear();
  sessionStorage.clear();
});
