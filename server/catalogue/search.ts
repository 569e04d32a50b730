/** They say nothing of what is looked for, in any of the shops' languages. */
const small = new Set(
  'a an and the of for to with de del la las el los y e o os da do das dos para por con com en em'.split(' '),
);

/** With a blank before each word, so that "oil" is found at the beginning of one and not in "coil", and 5W3 in 5W-30. */
export const spaced = (text: string): string =>
  ` ${text
    .toLowerCase()
    .normalize('NFD')
    .replace(/[\p{M}-]+/gu, '')
    .replace(/[^\p{L}\d/.]+/gu, ' ')
    .replace(/\bac\b/g, 'a/c')}`;

/** Each to be found in a spaced text, whether one or many are meant: "farol" and "embreagem" are listed as many. */
export const wordsIn = (typed: string): string[] =>
  spaced(typed)
    .split(' ')
    .filter((word) => word && !small.has(word))
    .map((word) => ` ${word.length > 3 ? word.replace(/s$|(?<=.{4})[lm]$/, '') : word}`);

/**
 * The rows that hold the most of the words typed, those with them in their name first: so "Replace front brake pads"
 * finds the pads. Nothing typed finds all.
 */
export function search<Row>(
  rows: readonly Row[],
  typed: string,
  textsOf: (row: Row) => [name: string, more: string],
): Row[] {
  const words = [...new Set(wordsIn(typed))];
  if (!words.length) return typed.trim() ? [] : [...rows];
  const found = rows.map((row) => {
    // R-134a is also looked for as 134a.
    const [name, more] = textsOf(row).map((text) => spaced(`${text} ${text.replaceAll('-', ' ')}`));
    const named = words.filter((word) => name.includes(word)).length;
    return { row, named, held: words.filter((word) => name.includes(word) || more.includes(word)).length };
  });
  const most = Math.max(1, ...found.map(({ held }) => held));
  return found
    .filter(({ held }) => held === most)
    .sort((one, other) => other.named - one.named)
    .map(({ row }) => row);
}
