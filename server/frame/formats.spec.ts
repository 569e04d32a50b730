import { expect, it } from 'vitest';
import { decimalMark, plainNumber } from '#model/amounts';
import { callable, datesOf, phone } from './formats.ts';

it.each([
  ['US', '19165550100', '(916) 555-0100'],
  ['US', '9165550100', '(916) 555-0100'],
  ['US', '4721234567', '+47 212 34 567'],
  ['NO', '4721234567', '212 34 567'],
  ['NO', '19165550100', '+1 (916) 555-0100'],
  ['BR', '5511987654321', '(11) 98765-4321'],
  ['BR', '551133334444', '(11) 3333-4444'],
  ['BR', 'T-100', ''],
])('writes on papers from %s the phone %s as %s', (addressCountry, number, text) => {
  expect(phone(number, { addressCountry })).toBe(text);
});

it.each([
  ['4721234567', '+4721234567'],
  ['19165550100', '+19165550100'],
  ['9165550100', '9165550100'],
  ['T-100', ''],
])('rings %s as %s', (number, link) => {
  expect(callable(number)).toBe(link);
});

it.each([
  ['SE', 'SE', '7 mars 2027'],
  ['PT', 'US', '7 de mar. de 2027'],
  ['', 'US', 'Mar 7, 2027'],
])('writes dates in the language of %s for a shop in %s', (language, addressCountry, text) => {
  expect(datesOf({ timezone: 'UTC', addressCountry }, language).short(Date.UTC(2027, 2, 7))).toBe(text);
});

it.each([
  ['25.000', 'CL', 25_000],
  ['25.000', 'US', 25],
  ['1.234.567', 'US', 1_234_567],
  ['1.234,50', 'US', 1234.5],
  ['1,250', 'DE', 1250],
  ['0.125', 'DE', 0.125],
  ["1'250.50", 'CH', 1250.5],
  ['12.50', 'BR', 12.5],
])('reads the amount %s from %s as %d', (typed, country, amount) => {
  expect(Number(plainNumber(typed, true, decimalMark(country)))).toBe(amount);
});
