import { escapeHtml } from './html.ts';

/** A text that is HTML already. */
export class Markup {
  readonly text: string;

  constructor(text: string) {
    this.text = text;
  }
}

type Part = Markup | string | null | undefined | false | Part[];

function write(part: Part): string {
  if (part instanceof Markup) return part.text;
  if (Array.isArray(part)) return part.map(write).join('');
  return part === false ? '' : escapeHtml(part);
}

/** Writes HTML. Whatever is put into it is escaped, unless it was written this way itself. */
export function markup(texts: TemplateStringsArray, ...parts: Part[]): Markup {
  return new Markup(texts.reduce((whole, text, place) => whole + write(parts[place - 1]) + text));
}

/** For a style sheet, where no text may end its string or the sheet itself. */
export function cssString(text: string): string {
  return `'${text.replace(/[^\p{L}\p{N} ]/gu, (character) => `\\${character.codePointAt(0)!.toString(16)} `)}'`;
}
