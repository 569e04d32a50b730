import { categories, type Category } from '../catalogue/records.ts';

/** Stock items name their category by its code, as a number or a text. */
export const categoryOf = (code: unknown): Category | undefined =>
  categories.find((category) => category.code === Number(code));

/** The category and what it is divided into. */
export function codesWithin(code: unknown): number[] {
  const wanted = categoryOf(code);
  return categories.filter(({ id, parent }) => wanted && [id, parent].includes(wanted.id)).map(({ code }) => code);
}
