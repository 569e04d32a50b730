import { expect, it } from 'vitest';
import { readablePlaceholders } from './placeholders.ts';

it.each([
  [
    'EN',
    'Hola [nombre de pila del cliente], [sic] $[total amount]',
    "Hola [customer's first name], [sic] $[total amount]",
  ],
  ['ES', 'Hola [nombre de pila del cliente]', 'Hola [nombre de pila del cliente]'],
  ['PT', 'Su [vehículo]', 'Su [vehicle]'],
])('gives placeholders that a screen in %s fills: %s', (language, text, expected) => {
  expect(readablePlaceholders(text, language)).toBe(expected);
});
