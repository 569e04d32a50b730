import { expect, it } from 'vitest';
import { dialled } from '#model/phone';
import { searchedPhone, wholePhone } from '#model/phone-numbers';
import type { RepairItem } from '#model/repair';
import { addressLines, callable, distance, fineFigure, homeOf, money, percentage, phone } from './formats.ts';
import { discountName } from './lines.ts';

it.each([
  ['US', '19165550100', '(916) 555-0100'],
  ['US', '9165550100', '(916) 555-0100'],
  ['US', '4721234567', '+47 21 23 45 67'],
  ['NO', '4721234567', '21 23 45 67'],
  ['NO', '19165550100', '+1 916 555 0100'],
  ['BR', '5511987654321', '(11) 98765-4321'],
  ['BR', '551133334444', '(11) 3333-4444'],
  ['DE', '491711234567', '0171 1234567'],
  ['DE', '491515551234', '+49 1515551234'],
  ['BR', 'T-100', ''],
])('writes on papers from %s the phone %s as %s', (addressCountry, number, text) => {
  expect(phone(number, { addressCountry })).toBe(text);
});

it.each([
  ['DE', '0171 1234567', '491711234567', '1711234567'],
  ['DE', '+49 (0)171 1234567', '491711234567', '1711234567'],
  ['DE', '+4901711234567', '491711234567', '1711234567'],
  ['DE', '491711234567', '491711234567', '1711234567'],
  ['NZ', '021 1234 5678', '642112345678', '2112345678'],
  ['BE', '0470 12 34 56', '32470123456', '470123456'],
  ['RU', '8 916 123-45-67', '79161234567', '9161234567'],
  ['IT', '06 123 4567', '39061234567', '061234567'],
  ['BR', '55 98765 4321', '5555987654321', '55987654321'],
  ['ID', '62 811 234 567', '62811234567', '811234567'],
  ['ID', '0811 234 567', '62811234567', '811234567'],
  ['MX', '044 55 1234 5678', '525512345678', '5512345678'],
  ['US', '(916) 555-0100', '19165550100', '9165550100'],
  ['US', '525512349999', '525512349999', '525512349999'],
  ['AU', '0412 345 678', '61412345678', '412345678'],
  // As one calls abroad from there.
  ['US', '011 52 55 1234 5678', '525512345678', '5512345678'],
  ['AU', '0011 1 916 555 0100', '19165550100', '9165550100'],
  ['DE', '0052 55 1234 5678', '525512345678', '5512345678'],
  ['AU', '0061 412 345 678', '61412345678', '412345678'],
  ['US', '(916) 555-0100 x12', '19165550100', '9165550100'],
  // Without its code; +31 has shorter numbers with a zero.
  ['US', '+3109876543', '3109876543', '9876543'],
])('keeps the phone typed in %s as %s under %s, and looks for %s', (addressCountry, typed, kept, sought) => {
  const home = homeOf({ addressCountry });
  expect([wholePhone(typed, home), searchedPhone(typed, home)]).toEqual([kept, sought]);
});

it.each([
  ['US', '0123', '0123'],
  ['MX', '0005', '0005'],
  ['IT', '0052', '0052'],
  ['GB', '0771', '771'],
])('looks in %s for the last digits %s as %s', (addressCountry, typed, sought) => {
  expect(searchedPhone(typed, homeOf({ addressCountry }))).toBe(sought);
});

it('waits for the rest of what is dialled before a number abroad', () => {
  const home = homeOf({ addressCountry: 'AU' });
  const typed = ['00', '001', '0011', '00111', '006'];
  expect(typed.map((text) => dialled(text, home))).toEqual(['00', '001', '+', '+1', '+6']);
});

it.each([
  ['MX', '044 55 1234 5678'],
  ['MX', '045 55 1234 5678'],
  ['US', '+52 1 55 1234 5678'],
  ['MX', '55 1234 5678'],
])('keeps the Mexican mobile that is typed in %s as %s without what was once dialled before it', (code, typed) => {
  expect(wholePhone(typed, homeOf({ addressCountry: code }))).toBe('525512345678');
});

it.each([
  ['US', '4721234567', '+4721234567'],
  ['US', '19165550100', '+19165550100'],
  ['US', '9165550100', '9165550100'],
  ['NZ', '6493001234', '+6493001234'],
  ['US', 'T-100', ''],
])('rings from a page of a shop in %s the number %s as %s', (addressCountry, number, link) => {
  expect(callable(number, { addressCountry })).toBe(link);
});

it.each([
  ['US', 'USD', '$1,234,567.50', '1.125', '45,210 mi', '8.25%'],
  ['BR', 'BRL', 'BRL\u00a01.234.567,50', '1,125', '72.758 km', '8,25%'],
  ['FR', 'EUR', 'EUR\u00a01\u00a0234\u00a0567,50', '1,125', '72\u00a0758 km', '8,25\u00a0%'],
  ['CL', 'CLP', 'CLP\u00a01.234.568', '1,125', '72.758 km', '8,25%'],
])('writes numbers on papers as people do in %s', (addressCountry, metricCurrency, ...texts) => {
  const shop = { addressCountry, metricCurrency, metric: addressCountry === 'US' ? 'USA' : 'METRIC' } as const;
  const numbers = [money(1_234_567.5, shop), fineFigure(1.125, shop), distance(45_210, shop), percentage(8.25, shop)];
  expect(numbers).toEqual(texts);
});

it.each([
  ['US', 'Sacramento', 'CA', '95814', 'Sacramento, CA 95814'],
  ['DE', 'Berlin', '', '10119', '10119 Berlin'],
  ['MX', 'Puebla', 'PUE', '72000', '72000 Puebla, PUE'],
])('writes an address in %s as letters there have it', (country, addressCity, addressState, addressZip, town) => {
  const address = { addressStreet: 'Elm Street 12', addressCity, addressState, addressZip };
  expect(addressLines(address, { addressCountry: country })).toEqual(['Elm Street 12', town]);
});

it('writes the percent of a discount as the other figures of its paper', () => {
  const line = { type: 'DISCOUNT_L', workDescription: '7.5 % off all Labor' } as RepairItem;
  const names = ['US', 'DE'].map((addressCountry) => discountName(line, String, { addressCountry }));
  expect(names).toEqual(['7.5 % off all Labor', '7,5 % off all Labor']);
});
