import { namesOf } from '../catalogue/names.ts';
import { categories, type Category, kinds } from '../catalogue/records.ts';
import { spaced } from '../catalogue/search.ts';
import { fold } from '../frame/texts.ts';

/** Stock items name their category by its code, as a number or a text. */
export const categoryOf = (code: unknown): Category | undefined =>
  categories.find((category) => category.code === Number(code));

/** The code of the category with that name, as stock items keep it. */
export function categoryCalled(name = ''): string | null {
  const category = categories.find((category) => fold(category.name) === fold(name));
  return category ? String(category.code) : null;
}

/** The category and what it is divided into. */
export function codesWithin(code: unknown): number[] {
  const wanted = categoryOf(code);
  return categories.filter(({ id, parent }) => wanted && [id, parent].includes(wanted.id)).map(({ code }) => code);
}

/** Of what is called so in any language; a word as it is searched. */
export const codesCalled = (word: string): number[] =>
  categories
    .filter(({ name, parent }) => parent && namesOf(name).some((text) => spaced(text).includes(word)))
    .map(({ code }) => code);

/** The catalogue's names, folded, of the parts that are also called so. */
export const partsCalled = (word: string): string[] =>
  kinds.filter(({ words, abroad = '' }) => spaced(`${words} ${abroad}`).includes(word)).map(({ name }) => fold(name));
