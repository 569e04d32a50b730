import { categories, namesAbroad } from './records.ts';

const languages = ['ES', 'PT'];
const abroadOf = new Map([...categories, ...namesAbroad].map(({ name, abroad }) => [name, abroad.split('; ')]));

/** What readers of that language call a category, a trouble code or a group of suppliers. */
export const nameIn = (language: string | undefined, name: string): string =>
  abroadOf.get(name)?.[languages.indexOf(language ?? '')] ?? name;

/** In every language, as it is searched. */
export const namesOf = (name: string): string[] => [name, ...(abroadOf.get(name) ?? [])];
