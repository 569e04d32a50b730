import { DestroyRef, effect, inject, Injectable, Injector, signal, untracked } from '@angular/core';
import { HttpService } from './http.service';

/** In milliseconds between two looks. */
const GLANCE = 3000;

/** Whether the server answers. Once it doesn't, it is looked for until it does: screens that got nothing ask again. */
@Injectable({ providedIn: 'root' })
export class Reach {
  private readonly injector = inject(Injector);
  readonly isAway = signal(false);
  private next?: ReturnType<typeof setTimeout>;

  constructor() {
    const ended = new AbortController();
    inject(DestroyRef).onDestroy(() => {
      ended.abort();
      clearTimeout(this.next);
    });
    addEventListener('online', () => this.isAway() && this.look(), { signal: ended.signal });
  }

  /** A question got no answer. */
  lose(): void {
    this.isAway.set(true);
    clearTimeout(this.next);
    this.next = setTimeout(() => this.look(), GLANCE);
  }

  hear(): void {
    this.isAway.set(false);
    clearTimeout(this.next);
  }

  /** Whatever comes of it is heard, or lost again, with every answer. */
  private look(): void {
    this.injector
      .get(HttpService)
      .get('/auth/worker/check', { noErrorHandler: true })
      .catch(() => undefined);
  }
}

/** For what couldn't be read before. */
export function onReturn(ask: () => unknown): void {
  const { isAway } = inject(Reach);
  let wasAway = false;
  effect(() => {
    const isBack = wasAway && !isAway();
    wasAway = isAway();
    if (isBack) untracked(ask);
  });
}
