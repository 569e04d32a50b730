import type { Manufacturer, PartSpec, Warranty } from '#model/part';
import { escapeHtml } from '../frame/html.ts';
import { DRAWINGS } from './drawings.ts';
import { nameIn } from './names.ts';
import { offersFor } from './offers.ts';
import { type CataloguePart, fitmentOf } from './parts.ts';
import { categories, kinds, makers } from './records.ts';

const categoryOf = new Map(categories.map((category) => [category.id, category]));
const groupOf = new Map(categories.map(({ code, name, parent }) => [code, [categoryOf.get(parent!)?.name, name]]));

export const manufacturers: readonly Manufacturer[] = makers.map(({ id, name, fullName }) => ({
  id,
  parentId: null,
  nameFull: name,
  nameShort: name,
  nameAbbr: null,
  nameVariations: fullName,
  logoIcon: null,
  logoImage: null,
  urlHome: null,
  country: null,
  notesAbout: null,
}));

const warrantyCode = (months: number) => `${months}M`;
/** What a maker grants on some of its parts. */
export const warrantiesOf = (manufacturerId: string): Warranty[] =>
  [...new Set(kinds.map(({ warranty }) => warranty))]
    .filter(Boolean)
    .sort((one, other) => one - other)
    .map((months) => ({
      warrantyCode: warrantyCode(months),
      warrantyText: `${months} months or ${months},000 miles from the day of the repair, for the part itself.`,
      manufacturerId,
    }));

/** The offer's text by which the client asks the supplier about the part. */
export const supplierText = (supplierId: string, { number, manufacturerId, barcode }: CataloguePart): string =>
  `id:${supplierId};PN:${number};MR:${manufacturerId};epid:${barcode}`;

/** Suppliers that show each part on a page of its own. */
const withPages = ['ADVN_DIR', 'EBAY', 'ROCK'];

/** The path of the part's page at a supplier. */
export const pageOf = (supplierId: string, { number }: Pick<CataloguePart, 'number'>): string =>
  `${DRAWINGS}part/${supplierId}/${number}`;

/** A part as the client's catalogue screens know it; `origin` is the server's address, for links into other windows. */
export function specOf(part: CataloguePart, origin: string, language = 'EN'): PartSpec {
  const suppliers = offersFor(part).map(({ supplierId }) => supplierId);
  const { number, manufacturerId, name, quality, specification, category, place, warranty, picture, barcode } = part;
  const fitment = fitmentOf(part).map(({ make, model, from, to, engineSize, engineType }) => {
    // Each of them, so that any is found by typing it.
    const years = Array.from({ length: to - from + 1 }, (_, place) => from + place).join();
    return `make:${make};model:${model};year:${years};engine_size:${engineSize};engine_type:${engineType}`;
  });
  const details = [specification, quality, `Place: ${place}`]
    .filter(Boolean)
    .map((text) => `<li>${escapeHtml(text)}</li>`);
  return {
    id: Number(barcode),
    partNumber: number,
    manufacturer: manufacturerId,
    description: name,
    category: (groupOf.get(category) ?? []).flatMap((text) => (text ? nameIn(language, text) : [])),
    specification: `<ul>${details.join('')}</ul>`,
    barcode: [barcode],
    warranty: warranty ? [warrantyCode(warranty)] : [],
    linkPage: withPages
      .filter((id) => suppliers.includes(id))
      .map((id) => `${id.slice(0, 4)}:${origin}${pageOf(id, part)}`),
    linkImage: [picture],
    compatibility: fitment.length ? fitment : [`{Fits any car that takes ${specification || 'it'}}`],
    supplier: suppliers.map((supplierId) => supplierText(supplierId, part)),
  };
}
