import type { Country } from '#model/country';
import { languageIn } from '../frame/formats.ts';
import type { Resource } from '../frame/resource.ts';
import countries from '../frame/countries.json' with { type: 'json' };

/** The country's name as its people write it. */
function nativeName(code: string): string {
  return new Intl.DisplayNames(languageIn(code), { type: 'region' }).of(code) ?? code;
}

const resource: Resource = ({ get }) => {
  const list: Country[] = countries;
  const named = list.map((country) => ({ ...country, nameNative: nativeName(country.code) }));
  get('/country/search', 'ANYBODY', () => named);
  get('/country/phoneInfo', 'ANYBODY', () => list);
};
export default resource;
