import { Injectable } from '@angular/core';

interface Entry {
  value: unknown;
  expires: number;
}

/** Answers worth reusing for the life of the page. A stored null is a present entry. */
@Injectable({ providedIn: 'root' })
export class AppCacheService {
  private readonly entries = new Map<string, Entry>();

  cacheCheck<T>(key: string): T | undefined {
    const entry = this.entries.get(key);
    if (entry && entry.expires <= Date.now()) {
      this.entries.delete(key);
      return undefined;
    }
    return entry?.value as T | undefined;
  }

  cachePut(key: string, value: unknown, lifetime = Infinity): void {
    this.entries.set(key, { value, expires: Date.now() + lifetime });
  }

  /** Drops the entries whose keys begin with the name. */
  removeCache(name: string): void {
    for (const key of this.entries.keys()) {
      if (key.startsWith(name)) this.entries.delete(key);
    }
  }

  clearCache(): void {
    this.entries.clear();
  }
}
