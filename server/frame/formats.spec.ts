import { expect, it } from 'vitest';
import { phone } from './formats.ts';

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
