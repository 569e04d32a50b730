import { Injectable } from '@angular/core';

interface Entry {
  value: unknown;
  expires: number;
}

/** Times are in milliseconds. */
export interface CacheLoadOptions<T> {
  lifetime?: number;
  /** After this time a kept answer is handed out. */
  delay?: number;
  /** Tells which answers are kept; without it all are. */
  keep?: (answer: T) => boolean;
}

/** Answers worth reusing for the life of the page. A stored null is a present entry. */
@Injectable({ providedIn: 'root' })
export class AppCacheService {
  private readonly entries = new Map<string, Entry>();
  /** Answers on their way. Dropping one keeps it from being stored and from reaching later callers. */
  private readonly loads = new Map<string, Promise<unknown>>();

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

  /** The answer kept under the key, the one on its way, or else a new one; always the caller's own copy. */
  async cacheLoad<T>(key: string, load: () => Promise<T>, options: CacheLoadOptions<T> = {}): Promise<T> {
    const known = this.cacheCheck<T>(key);
    if (known === undefined) {
      const answer = (this.loads.get(key) as Promise<T> | undefined) ?? this.start(key, load, options);
      return structuredClone(await answer);
    }
    if (options.delay) await new Promise((resolve) => setTimeout(resolve, options.delay));
    return structuredClone(known);
  }

  /** Copies of all that is kept under keys beginning with the name, in the order of arrival. */
  cacheGroup<T>(name: string): T[] {
    const keys = [...this.entries.keys()].filter((key) => key.startsWith(name));
    return structuredClone(keys.map((key) => this.cacheCheck<T>(key)).filter((value) => value !== undefined));
  }

  /** Drops the entries whose keys begin with the name. */
  removeCache(name: string): void {
    for (const group of [this.entries, this.loads]) {
      for (const key of group.keys()) if (key.startsWith(name)) group.delete(key);
    }
  }

  clearCache(): void {
    this.entries.clear();
    this.loads.clear();
  }

  private start<T>(key: string, load: () => Promise<T>, { lifetime, keep }: CacheLoadOptions<T>): Promise<T> {
    const isCurrent = () => this.loads.get(key) === answer;
    const answer = load()
      .then((value) => {
        if (isCurrent() && (!keep || keep(value))) this.cachePut(key, value, lifetime);
        return value;
      })
      .finally(() => {
        if (isCurrent()) this.loads.delete(key);
      });
    this.loads.set(key, answer);
    return answer;
  }
}
