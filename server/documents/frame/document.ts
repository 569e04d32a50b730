import { type Owner, PLACEHOLDER_OWNER_ID } from '#model/owner';
import type { Repair } from '#model/repair';
import type { Shop } from '#model/shop';
import { type Dates, datesOf } from '../../frame/formats.ts';
import type { Markup } from '../../frame/markup.ts';
import type { Api } from '../../frame/resource.ts';
import type { Caller } from '../../frame/rights.ts';
import { type Translate, translator } from '../../frame/labels.ts';
import { wordingIn } from '../../rules/shop-texts.ts';
import { logoOf, termsOf, THANKS } from '../../rules/terms.ts';
import type { StoredRepair } from '../../tables/repair.ts';
import { shopTable } from '../../tables/shop.ts';
import type { Terms } from '../../tables/terms.ts';

export type Records = Pick<Api, 'store' | 'secrets' | 'files'>;

/** All that a document is made from, so that its link needs no sign-in. */
export interface Asked {
  path: string;
  query: Record<string, string>;
  shopId: number;
  workerId: number;
  /** The customer whom the link shows, whoever has it; the placeholder's for a car that nobody owned. */
  ownerId?: number;
}

/** Whom a paper names. Nothing when its link was given for somebody else, as before the car was sold. */
export function namedBy(
  { ownerId }: Pick<Asked, 'ownerId'>,
  owner: Owner | null | undefined,
): Owner | null | undefined {
  const known = owner?.id === PLACEHOLDER_OWNER_ID ? null : (owner ?? null);
  if (!ownerId || ownerId === known?.id) return known;
  return ownerId === PLACEHOLDER_OWNER_ID ? null : undefined;
}

/** A file beside this folder exports one of these, or several, by default and is found by itself. */
export interface Document {
  /** Where workers open it, below the REST root. */
  path: string;
  caller: Caller;
  /** Of records of the shop that asks; nothing when they aren't there. */
  make: (asked: Asked, records: Records) => Sheet | undefined;
}

export interface Sheet {
  /** Also of the file, such as "Invoice 10517". */
  title: string;
  /** What the head of the next pages says beside the title. */
  about: string[];
  /** Classes of the style sheet. */
  look: string;
  body: Markup;
  house: House;
}

/** The shop as it writes to somebody. */
export interface House {
  shop: Shop;
  /** As browsers and dates know it. */
  language: string;
  text: Translate;
  dates: Dates;
  /** Ready to stand in the page. */
  logo: string | undefined;
  /** The last words: those written for the language go before those for everybody. */
  thanks: string;
}

/** In the money that the repair was paid in. */
export function withCurrency<T extends Pick<House, 'shop'>>(house: T, { currency }: Pick<Repair, 'currency'>): T {
  return currency ? { ...house, shop: { ...house.shop, metricCurrency: currency } } : house;
}

const openLogo = (files: Records['files'], logo: Terms['logo']): string | undefined => {
  const file = logo ? files.read(logo.folder, logo.name) : undefined;
  return file && `data:${file.type};base64,${file.data.toString('base64')}`;
};

/** In the customer's language as far as there are texts in it, with the shop's own wording. */
export function openHouse({ store, files }: Records, shopId: number, wanted: string, offset?: string): House {
  const shop = store.open(shopTable).get(shopId)!;
  const { language, text, reworded } = wordingIn(store, shopId, wanted);
  return {
    shop,
    language,
    text,
    dates: datesOf(shop, language, offset),
    logo: openLogo(files, logoOf(store, shop)),
    thanks: reworded.get(THANKS) || shop.invoiceFooter || text(THANKS),
  };
}

/** As the shop stood on the invoice of the repair when that was finished. */
export function withTerms(house: House, { store, files }: Records, repair: StoredRepair, wanted: string): House {
  const terms = termsOf(store, repair);
  if (!terms) return house;
  const { id: _id, shopId: _shop, logo, thanks, ...shop } = terms;
  const language = house.language.toUpperCase();
  const own = thanks[wanted.toUpperCase()] || thanks[language] || shop.invoiceFooter;
  return {
    ...house,
    shop: { ...house.shop, ...shop },
    logo: openLogo(files, logo),
    thanks: own || translator(language)(THANKS),
  };
}
