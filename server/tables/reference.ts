import type { ReferenceEntry } from '#model/reference';
import type { OfShop } from '../frame/resource.ts';
import { type HasId, table } from '../frame/store.ts';

export type ShopEntry = OfShop<ReferenceEntry & HasId>;
/** The shop's own wording of single texts. */
export const shopTextTable = table<ShopEntry>('shop_text', [], {
  lists: [['shopId', 'type', 'code']],
  kept: true,
});
/** What a shop adds to a code list that all shops have, such as a language. */
export const listEntryTable = table<ShopEntry>('list_entry', [], {
  lists: [['shopId', 'type', 'code']],
  kept: true,
});
