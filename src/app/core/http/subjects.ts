/** Whose everything is. */
const COMMON = ['shopId', 'workerId'];

const names = (name: string) => /^id$|Id$/.test(name) && !COMMON.includes(name);

/** The ids of the records that a write is about, or else its path: those that share one arrive one after the other. */
export function subjectsOf(path: string, params: readonly [string, unknown][], body: unknown): string[] {
  const ids = path.split('/').filter((part) => /^\d+$/.test(part));
  const collect = (name: string, value: unknown) => {
    if (value && typeof value === 'object') for (const [field, part] of Object.entries(value)) collect(field, part);
    else if (names(name) && Number(value)) ids.push(String(value));
  };
  for (const [name, value] of params) collect(name, value);
  collect('', body);
  return ids.length ? [...new Set(ids)] : [path];
}
