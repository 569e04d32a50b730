import { textPairs } from '#core/clients/part-texts';
import type { PartSearchSource } from '#model/part';
import type { ShopSupplier } from '#model/supplier';

/** What a chosen source is searched as. Only eBay has a search of its own among the online stores. */
export function requestSource(source: string): PartSearchSource {
  const [group, store] = source.split('|');
  return store === 'EBAY' ? store : (group as PartSearchSource);
}

/** Who offers it, out of "id:AZON;PN:…". NAPA is named with its store: "NAPA123". */
export function offeredBy(entry: string): string {
  const [[key, id] = ['', '']] = textPairs(entry);
  return id || key;
}

/** What one screen leaves for the next lies open in the browser. */
export const withoutSecrets = (account: ShopSupplier): ShopSupplier => ({
  ...account,
  password: null,
  credentials: null,
});
