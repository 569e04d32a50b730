import type { Shop, ShopTimetable } from '#model/shop';
import { type Fields, grouped, long, number, optionalText, readRecord, taxPercent, text } from '../frame/fields.ts';
import { type HasId, table } from '../frame/store.ts';

export const shopTable = table<Shop>('shop', ['subdomain'], { kept: true });
/** Filed under the shop's id. */
export const timetableTable = table<ShopTimetable & HasId>('timetable');

/** They have requests of their own: screens send the whole record back as they once read it, and would undo them. */
type OwnField = 'phones' | 'logoHeader' | 'status' | 'invoiceTemplate' | 'lacks';
export const shopFields: Fields<Omit<Shop, 'id' | OwnField>> = {
  companyName: text,
  addressStreet: text,
  addressCity: text,
  addressState: text,
  addressZip: text,
  addressCountry: text,
  registrationNumber: optionalText,
  timezone: optionalText,
  latitude: number,
  longtitude: number,
  metric: optionalText,
  metricCurrency: optionalText,
  subdomain: optionalText,
  taxLabor: taxPercent(number),
  taxParts: taxPercent(number),
  rateStandard: grouped(number),
  rateDiagnostic: grouped(number),
  rateOvertime: grouped(number),
  invoiceStaticText: long(optionalText),
  invoiceFooter: long(optionalText),
};
/** Of a shop that has just signed up. */
export const newShop: Omit<Shop, 'id'> = {
  ...readRecord(shopFields, {}),
  ...{ phones: [], logoHeader: null, status: 'A', invoiceTemplate: null },
};
