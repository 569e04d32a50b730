import { labels } from '../frame/labels.ts';

const GROUP = 'LBL.COMMC_PAGE.';
const inBrackets = (text: string) => `[${text.toLowerCase()}]`;

/** By what stands in a text, the same in English. */
const translations = Object.fromEntries(
  Object.entries(labels).map(([language, texts]) => {
    const group = Object.entries(texts).filter(([key]) => key.startsWith(GROUP));
    return [language, new Map(group.map(([key, text]) => [inBrackets(text), inBrackets(labels.EN[key])]))];
  }),
);

/** A screen fills placeholders in its own language and in English; those of a colleague's become English ones. */
export function readablePlaceholders(text: string, language: string): string {
  const { [language]: own, ...others } = translations;
  return text.replace(/\[[^[\]]+\]/g, (placeholder) => {
    if (own?.has(placeholder)) return placeholder;
    return Object.values(others).flatMap((known) => known.get(placeholder) ?? [])[0] ?? placeholder;
  });
}
