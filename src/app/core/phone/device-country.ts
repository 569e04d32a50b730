import type { Country } from '#model/country';

type Zones = Intl.Locale & { getTimeZones?: () => string[]; timeZones?: string[] };

/** Where the device is, by its time zone. Firefox doesn't know whose that is: there its language tells, if anything does. */
export function deviceCountry(
  countries: readonly Country[],
  zone = Intl.DateTimeFormat().resolvedOptions().timeZone,
): string | undefined {
  const isThere = ({ code }: Country) => {
    if (!/^[A-Z]{2}$/.test(code)) return false;
    const place: Zones = new Intl.Locale(`und-${code}`);
    return !!(place.getTimeZones?.() ?? place.timeZones)?.includes(zone);
  };
  const { region } = new Intl.Locale(navigator.language);
  const spoken = countries.find(({ code }) => code === region);
  // To go through all countries takes a tablet a while, and the form to sign in waits for it.
  const country = spoken && isThere(spoken) ? spoken : countries.find(isThere);
  return (country ?? spoken)?.code;
}
