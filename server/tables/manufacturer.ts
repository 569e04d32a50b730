import type { Manufacturer } from '#model/part';
import { type Fields, optionalText, text } from '../frame/fields.ts';
import type { OfShop } from '../frame/resource.ts';
import { type HasId, table } from '../frame/store.ts';

/** One that the catalogue doesn't know, added by a shop for itself. `key` is what clients take for its id. */
export type OwnManufacturer = OfShop<Omit<Manufacturer, 'id'> & { key: string } & HasId>;
export const manufacturerTable = table<OwnManufacturer>('manufacturer', ['shopId', 'key']);

export const manufacturerFields: Fields<Omit<Manufacturer, 'id'>> = {
  parentId: optionalText,
  nameFull: text,
  nameShort: text,
  nameAbbr: optionalText,
  nameVariations: optionalText,
  logoIcon: optionalText,
  logoImage: optionalText,
  urlHome: optionalText,
  country: optionalText,
  notesAbout: optionalText,
};
