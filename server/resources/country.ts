import type { Country } from '#model/country';
import type { Resource } from '../frame/resource.ts';
import countries from '../frame/countries.json' with { type: 'json' };

/** The country's name as its people write it. */
function nativeName(code: string): string {
  const { language } = new Intl.Locale(`und-${code}`).maximize();
  return new Intl.DisplayNames(language, { type: 'region' }).of(code) ?? code;
}

const resource: Resource = ({ get }) => {
  const list: Country[] = countries;
  const named = list.map((country) => ({ ...country, nameNative: nativeName(country.code) }));
  get('/country/search', 'ANYBODY', () => named);
  get('/country/phoneInfo', 'ANYBODY', () => list);
};
export default resource;
