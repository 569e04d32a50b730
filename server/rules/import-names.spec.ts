/*
 * Checks that `partsOf` splits a full name where people of the given country would.
 */
import { expect, it } from 'vitest';
import { partsOf } from './import-names.ts';

it.each<[country: string, ...names: string[]]>([
  ['MX', 'José Ángel|Muñoz Peña', 'Juan|Pérez Soto', 'Juan Carlos|Pérez', 'Ana|Paz', '|Paz'],
  ['MX', 'María del Carmen|Ruiz Soto', 'José de Jesús|Mora', 'Ana|de la Cruz', 'Juan|de la Cruz Soto'],
  ['ES', 'Santiago|Ramón y Cajal', 'José|Ortega y Gasset', 'María José|García del Río', 'Ana María|de los Ríos Vega'],
  ['BR', 'Rui Gomes|de Sá', 'Ana Paula Souza|Lima'],
  ['US', 'Mary Ann|Smith', 'John|Smith Jr.'],
])('takes names apart as people in %s have them', (country, ...names) => {
  // The bar marks the expected split: '|Paz' goes in as 'Paz' and must come back with an empty
  // first part.
  expect(names.map((name) => partsOf(name.replace('|', ' ').trim(), country).join('|'))).toEqual(names);
});
