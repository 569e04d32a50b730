import type { Store } from '../frame/store.ts';
import { shopTextTable } from '../tables/reference.ts';

/** The shop's own wording in a language, by key. */
export function rewordedAt(store: Store, shopId: number, language: string): Map<string, string> {
  const own = store
    .open(shopTextTable)
    .find({ shopId, language })
    .filter(({ label }) => label);
  return new Map(own.map(({ type, code, label }) => [`${type}.${code}`, label]));
}
