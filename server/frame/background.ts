import { setImmediate as pause } from 'node:timers/promises';
import { atWork } from './at-work.ts';
import { withoutHidden } from './hidden.ts';
import type { Store } from './store.ts';

/**
 * The one way to start work that goes on after its answer, or that nobody has asked for: what fails is told, and ends
 * nothing but itself. `giveUp` leaves everything so that it can be tried again.
 */
export function inBackground(work: () => unknown, giveUp?: () => void): void {
  void (async () => {
    try {
      await atWork.run({}, work);
    } catch (error) {
      console.error(error);
      if (giveUp) inBackground(giveUp);
    }
  })();
}

/** Does such work now and then, as long as the server runs. */
export function every(time: number, store: Store, work: () => unknown): void {
  const timer = setInterval(() => {
    if (store.database.isOpen) inBackground(work);
    else clearInterval(timer);
  }, time).unref();
}

/** How long a long piece of work goes on before others have their turn, in milliseconds. */
const TURN = 20;

/** Takes the entries of a long list, as many at a time as nobody has to wait for, as long as `take` wants more. */
export async function inPortions<T>(entries: Iterable<T>, take: (portion: Iterable<T>) => boolean): Promise<void> {
  const rest = entries[Symbol.iterator]();
  let isOver = false;
  function* portion(): Generator<T> {
    const end = performance.now() + TURN;
    do {
      const { value, done } = rest.next();
      if (done) isOver = true;
      else yield value as T;
    } while (!isOver && performance.now() < end);
  }
  while (!isOver && take(portion())) await pause();
}

const PIECE = 250;

/** A long list in pieces; after each of them others have their turn. */
export async function* inPieces<T>(entries: T[]): AsyncGenerator<T[]> {
  for (let place = 0; place < entries.length; place += PIECE) {
    yield entries.slice(place, place + PIECE);
    await pause();
  }
}

/** A long list as JSON, in such pieces. */
export async function* jsonInPieces<T>(entries: T[], write: (entry: T) => unknown = (entry) => entry) {
  let start = '[';
  for await (const piece of inPieces(entries)) {
    yield start + JSON.stringify(withoutHidden(piece.map(write))).slice(1, -1);
    start = ',';
  }
  yield entries.length ? ']' : '[]';
}
