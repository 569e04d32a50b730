import { isFinished } from '#model/repair-status';
import type { Shop } from '#model/shop';
import type { Store } from '../frame/store.ts';
import { shopTextTable } from '../tables/reference.ts';
import { IS_FINISHED, IS_ORDINARY, repairTable, type StoredRepair } from '../tables/repair.ts';
import { shopTable } from '../tables/shop.ts';
import { type Terms, termsTable } from '../tables/terms.ts';
import { configTable } from './shop-configs.ts';

/** The fields in which a shop may have mistyped who it is. */
const names = [
  ...(['companyName', 'addressStreet', 'addressCity', 'addressState', 'addressZip'] as const),
  'registrationNumber',
] as const;
export type ShopName = Partial<Pick<Shop, (typeof names)[number]>>;

export const THANKS = 'LBL.REPORT.INVOICE_CUSTOM.FOOTER_THANKS';

/** The one for invoices goes before the shop's own. */
export function logoOf(store: Store, { id: shopId, logoHeader }: Shop): Terms['logo'] {
  const { paramValue } = store.open(configTable).first({ shopId, appArea: 'SH.IMAGE', paramName: 'INVOICE' }) ?? {};
  if (paramValue) return { folder: '/image/logo/invoice/', name: paramValue };
  return logoHeader ? { folder: '/image/logo/', name: logoHeader } : null;
}

function termsNow(store: Store, shopId: number): Omit<Terms, 'id'> {
  const shop = store.open(shopTable).get(shopId)!;
  const [type, code] = [THANKS.slice(0, THANKS.lastIndexOf('.')), THANKS.slice(THANKS.lastIndexOf('.') + 1)];
  const own = store.open(shopTextTable).find({ shopId, type, code });
  const { companyName, addressStreet, addressCity, addressState, addressZip } = shop;
  const { phones, registrationNumber, invoiceStaticText, invoiceFooter } = shop;
  return {
    ...{ shopId, companyName, addressStreet, addressCity, addressState, addressZip },
    ...{ phones, registrationNumber, invoiceStaticText, invoiceFooter },
    logo: logoOf(store, shop),
    thanks: Object.fromEntries(own.filter(({ label }) => label).map(({ language, label }) => [language, label])),
  };
}

function noteTerms(store: Store, shopId: number): number {
  const now = termsNow(store, shopId);
  const text = JSON.stringify(now);
  const known = store.open(termsTable).find({ shopId });
  const same = known.find(({ id: _id, ...terms }) => JSON.stringify(terms) === text);
  return same?.id ?? store.open(termsTable).insert(now).id;
}

/** Those of a former program come before a new shop has said what is to stand on its own. */
const OWN = `shopId = ? AND isImported IS NULL AND ${IS_FINISHED} AND ${IS_ORDINARY}`;
const hasInvoices = (store: Store, shopId: number) =>
  !!store.prepare(`SELECT 1 FROM repair WHERE ${OWN} LIMIT 1`).get(shopId);

/** To be called before a shop's first change of them: what was finished in former times has what stands there now. */
export function noteFirstTerms(store: Store, shopId: number): void {
  if (!store.open(termsTable).first({ shopId }) && hasInvoices(store, shopId)) noteTerms(store, shopId);
}

/** To be called when a repair is finished. One that was taken up again keeps those of its invoice. */
export function keepTerms(store: Store, { id, shopId, firstEnded, termsId }: StoredRepair): void {
  if (termsId) return;
  const former = firstEnded ? store.open(termsTable).first({ shopId }) : undefined;
  store.open(repairTable).merge({ id, termsId: former?.id ?? noteTerms(store, shopId) });
}

/** Undefined for what has no invoice yet. */
export function termsOf(store: Store, { shopId, status, firstEnded, termsId }: StoredRepair): Terms | undefined {
  if (!isFinished({ status }) && !firstEnded) return undefined;
  const terms = store.open(termsTable);
  return termsId ? terms.get(termsId) : terms.first({ shopId });
}

/** Whether an invoice bears the name, the address or the number that a shop had before. */
export const isOnInvoices = (store: Store, shopId: number, former: ShopName): boolean =>
  hasInvoices(store, shopId) && versionsWith(store, shopId, former).length > 0;

function versionsWith(store: Store, shopId: number, former: ShopName): Terms[] {
  const isFormer = (terms: Terms) => names.some((name) => former[name] && former[name] === terms[name]);
  return store.open(termsTable).find({ shopId }).filter(isFormer);
}

/** The former ones were wrong: they go from the invoices, too. */
export function correctTerms(store: Store, shopId: number, former: ShopName): void {
  const shop = store.open(shopTable).get(shopId)!;
  for (const terms of versionsWith(store, shopId, former)) {
    const wrong = names.filter((name) => name in former && former[name] === terms[name]);
    store.open(termsTable).merge({ id: terms.id, ...Object.fromEntries(wrong.map((name) => [name, shop[name]])) });
  }
}

export const isLogoOnInvoices = (store: Store, shopId: number, file: string): boolean =>
  store
    .open(termsTable)
    .find({ shopId })
    .some(({ logo }) => logo?.name === file);
