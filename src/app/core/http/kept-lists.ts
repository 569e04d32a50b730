import { inject, Injectable, signal } from '@angular/core';
import { AppCacheService } from './app-cache.service';

/** So long after its last answer the server is asked anew. */
const TRUSTED_FOR = 60_000;
const GROUP = 'list ';

/**
 * Lists that a shop seldom changes, so that no screen waits for them twice. Every answer of the server carries the
 * number of the last change: a higher one than before drops what is kept.
 */
@Injectable({ providedIn: 'root' })
export class KeptLists {
  private readonly cache = inject(AppCacheService);
  revision = 0;
  /** Grows when somebody has changed one of them since this page asked first. */
  readonly changes = signal(0);
  private heard = 0;

  hear(revision: string | null): void {
    if (!revision) return;
    if (Number(revision) > this.revision) {
      if (this.revision) this.changes.update((count) => count + 1);
      this.revision = Number(revision);
      this.cache.removeCache(GROUP);
    }
    this.heard = Date.now();
  }

  load<T>(address: string, ask: () => Promise<T>): Promise<T> {
    if (Date.now() - this.heard > TRUSTED_FOR) this.cache.removeCache(GROUP);
    return this.cache.cacheLoad(GROUP + address, ask, { keep: () => this.heard > 0 });
  }
}
