import type { Country } from '#model/country';

/** Of all countries, from the start on; whoever writes phones comes later. */
export let knownCountries: readonly Country[] = [];

export function knowCountries(countries: readonly Country[]): void {
  knownCountries = countries;
}
