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

// All files of a worker share one page.
afterAll(() => {
  localStorage.clear();
  sessionStorage.clear();
});
