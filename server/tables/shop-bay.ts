/*
 * Declares the table of a shop's bays, indexed by shop, and the rules for their editable fields.
 */
import type { ShopBay } from '#model/shop-bay';
import { type Fields, optionalText, text } from '../frame/fields.ts';
import { type HasId, table } from '../frame/store.ts';

export const shopBayTable = table<ShopBay & HasId>('shop_bay', ['shopId'], { kept: true });

/**
 * `id`, `shopId` and `isGone` are left out of the type, so these rules don't cover them.
 */
export const shopBayFields: Fields<Omit<ShopBay, 'id' | 'shopId' | 'isGone'>> = {
  title: { ...text, needed: true },
  desc: optionalText,
  type: { ...text, empty: 'B', needed: true },
};
