import { inject, Injectable } from '@angular/core';
import { AppCacheService } from '../http/app-cache.service';

/** The shop's PartsTech login, only ever in memory. It lies in the cache because sign-out empties that. */
@Injectable({ providedIn: 'root' })
export class PartsTechCredentials {
  private readonly cache = inject(AppCacheService);

  get username(): string | null {
    return this.cache.cacheCheck<string | null>('usernamePt') ?? null;
  }

  get password(): string | null {
    return this.cache.cacheCheck<string | null>('passwordPt') ?? null;
  }

  set(username: string | null, password: string | null): void {
    this.cache.cachePut('usernamePt', username);
    this.cache.cachePut('passwordPt', password);
  }
}
