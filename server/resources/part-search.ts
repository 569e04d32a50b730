/*
 * Searches the catalogue for parts and answers with what the shop's suppliers offer for them. The
 * filter of a call gives a car and a description, these give parts, and each wanted account that
 * is switched on adds its offers. The three searches differ in how they choose accounts and cut
 * pages, and all pass their result through the one `moods` object, two of them with a way to
 * double it. The smaller routes mostly look up a single part by its number.
 */
import type { EbaySearchPage, NapaSearchPage, PartSpec } from '#model/part';
import type { ShopSupplier } from '#model/supplier';
import { carOf, decodeVin } from '../cars/cars.ts';
import { specOf } from '../catalogue/part-spec.ts';
import { type CataloguePart, partByNumber, searchParts } from '../catalogue/parts.ts';
import { fullAddress } from '../documents/frame/links.ts';
import type { Call, Resource } from '../frame/resource.ts';
import { READ_SUPPLIERS } from '../frame/rights.ts';
import { availabilityOf, offersBy, SupplierMoods } from '../rules/part-search.ts';
import { suppliers } from '../rules/suppliers.ts';
import { shopSupplierTable } from '../tables/supplier.ts';
import { vehicleTable } from '../tables/vehicle.ts';

interface Search {
  description?: string;
  vehicleId?: number | string | null;
  vin?: string | null;
  supplierIds?: number[];
}

const PAGE = 10;
const twice = (parts: PartSpec[]) => [...parts, ...parts];
const originOf = (call: Call) => fullAddress(call.reply.request, '');

const resource: Resource = ({ get, post, store, settings }) => {
  const accounts = store.open(shopSupplierTable);
  const moods = new SupplierMoods(settings.suppliers);

  function partsFor(call: Call): CataloguePart[] {
    const { description, vehicleId, vin } = call.filter<Search>();
    // A vehicle of the shop goes before the VIN, which is decoded only when no vehicle is found.
    const vehicle = store.ofShop(call.shopId, vehicleTable, vehicleId);
    const car = vehicle ? carOf(vehicle) : decodeVin(String(vin ?? ''))[0];
    return searchParts(String(description ?? ''), car);
  }

  /** The shop's accounts that are switched on. */
  const accountsOf = (call: Call, isWanted: (account: ShopSupplier) => boolean) =>
    accounts.find({ shopId: call.shopId }).filter((account) => account.status === 'on' && isWanted(account));

  // Gives a test for accounts whose supplier belongs to this parent. Suppliers are marked `ON` in
  // capitals, accounts `on` in small letters, so the two checks can't share a value.
  const behind = (parent: string) => {
    const ids = suppliers.filter(({ parentId, status }) => parentId === parent && status === 'ON').map(({ id }) => id);
    return ({ supplierId }: ShopSupplier) => ids.includes(supplierId);
  };

  post('/parts/spec/searchByParametrs', READ_SUPPLIERS, (call) => {
    const { provider = 'ONLINE' } = call.query;
    // `ADVN_DIR` is a supplier itself and is compared directly; another provider stands for the
    // suppliers under it.
    const isWanted =
      provider === 'ADVN_DIR' ? ({ supplierId }: ShopSupplier) => supplierId === provider : behind(provider);
    const parts = partsFor(call);
    const found = accountsOf(call, isWanted).flatMap((account) => offersBy(account, parts, originOf(call)));
    return moods.of(provider, found, twice);
  });

  post('/parts/spec/searchByParametersWithPaging', READ_SUPPLIERS, (call) => {
    // These are ids of accounts, in spite of the field's name. Wrapping and flattening accepts a
    // list or a single id, and a missing one matches no account.
    const ids = [call.filter<Search>().supplierIds].flat();
    const parts = partsFor(call);
    // Rows count from 1. With 14 offers, row 11 cuts from index 10, gives 4 parts and a last index
    // of 14. Past the end the list is empty.
    const first = Math.max(1, call.count('startRow'));
    const pages = accountsOf(call, ({ id }) => ids.includes(id)).map((account) => {
      const found = offersBy(account, parts, originOf(call));
      const partsSpecBeanList = found.slice(first - 1, first - 1 + PAGE);
      const lastPartIndex = first - 1 + partsSpecBeanList.length;
      return [account.id, { totalRows: found.length, lastPartIndex, partsSpecBeanList }];
    });
    const answer: NapaSearchPage = { supplierIdNapaPartsBeanMap: Object.fromEntries(pages) };
    return moods.of('NAPA', answer);
  });

  /** Here the first row is the number of a page. */
  post('/ebay/searchByParameters', READ_SUPPLIERS, (call) => {
    // Page 3 begins at index 20, and anything below 1 counts as the first page.
    const first = (Math.max(1, call.count('startRow')) - 1) * PAGE;
    // No account of the shop is needed here, unlike in the searches above.
    const found = offersBy({ supplierId: 'EBAY', locationId: null }, partsFor(call), originOf(call));
    const answer: EbaySearchPage = {
      totalRows: found.length,
      partsSpecBeanList: found.slice(first, first + PAGE),
    };
    // The list alone is doubled, so `totalRows` then still tells the number before that.
    return moods.of('EBAY', answer, (page) => ({ ...page, partsSpecBeanList: twice(page.partsSpecBeanList) }));
  });

  get('/parts/availableProviders', 'ANY_WORKER', () => ['ONLINE']);

  get('/parts/checkAvailability/:supplierId', READ_SUPPLIERS, (call) => {
    const { partNumber, manufacturer } = call.query;
    const part = partByNumber(partNumber ?? '', manufacturer);
    // An unknown part and a supplier without an answer for a known one end in the same text.
    return (part && availabilityOf(call.params.supplierId, part, originOf(call))) ?? { availability: 'Unknown part' };
  });

  /** The address of a part's page ends with its number. */
  get('/parts/images/ADVN_DIR', 'ANY_WORKER', (call) => {
    // From `a/b/KT-4471C` this takes `KT-4471C`. Splitting gives at least one piece even for an
    // empty text, so the assertion holds.
    const part = partByNumber((call.query.linkPage ?? '').split('/').at(-1)!);
    return part ? [part.picture] : [];
  });

  // What the catalogue knows about a part that somebody names

  get('/parts/spec/:partNumber', 'ANY_WORKER', (call) => {
    // Here the star is dropped, and in the number below every star becomes a space.
    const manufacturer = (call.query.manufacturer ?? '').replace('*', '');
    const part = partByNumber(call.params.partNumber.replaceAll('*', ' '), manufacturer);
    return part ? [specOf(part, originOf(call), call.worker.language)] : [];
  });
};
export default resource;
