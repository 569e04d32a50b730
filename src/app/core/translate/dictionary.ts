import type { Dictionary } from '#model/reference';

/** The text or group under a dotted key; undefined when it is missing or empty. */
export function lookUp(dictionary: Dictionary | null, key: string): string | Dictionary | undefined {
  let found: string | Dictionary | undefined = dictionary ?? undefined;
  for (const part of key.split('.')) {
    if (typeof found !== 'object' || !Object.hasOwn(found, part)) return undefined;
    found = found[part];
  }
  return found || undefined;
}
