/*
 * Finds catalogue parts by number, by the beginning of one or by barcode, and describes them in
 * the worker's language. The plain and the extended search share `find`, which can also keep just
 * the parts that the shop's active suppliers offer; given a page size, the plain one goes through
 * `lookUpParts` instead. Nothing is stored here: the accounts are only read.
 */
import type { PartSpecExtended } from '#model/part';
import { offersFor } from '../catalogue/offers.ts';
import { manufacturers, specOf, warrantiesOf } from '../catalogue/part-spec.ts';
import { type CataloguePart, partByBarcode, partByNumber, partOnCamera, partsByBeginning } from '../catalogue/parts.ts';
import { fullAddress } from '../documents/frame/links.ts';
import type { Call, Resource } from '../frame/resource.ts';
import { lookUpParts } from '../rules/part-lookup.ts';
import { suppliers } from '../rules/suppliers.ts';
import { shopSupplierTable } from '../tables/supplier.ts';

const MOST = 20;

/** Some screens encode these texts once more. */
function plain(text = ''): string {
  // Decoding throws on a percent sign that begins no valid code, as in "5%". Such a text was not
  // encoded, and is used as it came.
  try {
    return decodeURIComponent(text);
  } catch {
    return text;
  }
}

/** What the catalogue knows about parts by their numbers. */
const resource: Resource = ({ get, store }) => {
  const accounts = store.open(shopSupplierTable);

  /** "KT-44*" begins a number; "*" is any manufacturer. */
  function find(call: Call): CataloguePart[] {
    const number = plain(call.query.partNumber);
    const manufacturer = plain(call.query.manufacturer).replace('*', '');
    // "KT-44*" lists up to 20 parts that begin with "KT-44". Any other text is tried as a number,
    // then as a barcode, and a miss gives an empty list.
    const found = number.endsWith('*')
      ? partsByBeginning(number.slice(0, -1), MOST, manufacturer)
      : [partByNumber(number, manufacturer) ?? partByBarcode(number)].filter((part) => part !== undefined);
    if (call.query.activeSuppliers !== 'true') return found;
    const active = accounts.find({ shopId: call.shopId, status: 'on' }).map(({ supplierId }) => supplierId);
    // One active supplier among those offering the part is enough.
    return found.filter((part) => offersFor(part).some(({ supplierId }) => active.includes(supplierId)));
  }

  const originOf = (call: Call) => fullAddress(call.reply.request, '');

  /** With a page size it is a list to look through. */
  get('/parts/spec/searchByAnyFields', 'ANY_WORKER', (call) => {
    // Pages count from 0: page 2 with a size of 20 starts at 40. A size of 0 leads to `find`.
    const [size, start] = [call.count('pageSize'), call.count('pageNumber') * call.count('pageSize')];
    const found = size ? lookUpParts(call.query).slice(start, start + size) : find(call);
    return found.map((part) => specOf(part, originOf(call), call.worker.language));
  });

  get('/parts/spec/searchByAnyFields/extended', 'ANY_WORKER', (call) =>
    find(call).map((part): PartSpecExtended => {
      // The set makes a supplier with several offers of the part count once, and the list below
      // keeps the order of `suppliers`.
      const offered = new Set(offersFor(part).map(({ supplierId }) => supplierId));
      return {
        ...specOf(part, originOf(call), call.worker.language),
        manufacturerObj: manufacturers.find(({ id }) => id === part.manufacturerId) ?? null,
        supplierList: suppliers
          .filter(({ id }) => offered.has(id))
          .map((supplier) => ({ ...supplier, supplierPartNumber: part.number })),
      };
    }),
  );

  /** Between two "*" stands what the camera has read. */
  get('/parts/spec/barcode/:code', 'ANY_WORKER', (call) => {
    // "*0123*" becomes "0123". An exact barcode goes first, and the looser camera reading is tried
    // only without one.
    const code = plain(call.params.code).replaceAll('*', '');
    const part = partByBarcode(code) ?? partOnCamera(code);
    return part ? [specOf(part, originOf(call), call.worker.language)] : [];
  });

  get('/parts/warranty/findByManufacturer', 'ANY_WORKER', (call) => warrantiesOf(call.query.manufacturer));
  // The catalogue has none of theirs.
  get('/parts/warranty/findBySupplier', 'ANY_WORKER', () => []);
};
export default resource;
