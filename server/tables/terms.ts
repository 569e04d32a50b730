import type { Shop } from '#model/shop';
import type { OfShop } from '../frame/resource.ts';
import { type HasId, table } from '../frame/store.ts';

/** What a shop says of itself and grants on its invoices. Each version is kept once, for all that were finished under it. */
export type Terms = OfShop<HasId> &
  Pick<
    Shop,
    | 'companyName'
    | 'addressStreet'
    | 'addressCity'
    | 'addressState'
    | 'addressZip'
    | 'phones'
    | 'registrationNumber'
    | 'invoiceStaticText'
    | 'invoiceFooter'
  > & {
    logo: { folder: string; name: string } | null;
    /** The shop's own last words, by language. */
    thanks: Record<string, string>;
  };
export const termsTable = table<Terms>('terms', ['shopId']);
