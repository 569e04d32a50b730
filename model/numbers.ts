import { numberLocales } from './country.ts';

/** What begins the decimals. */
export type DecimalMark = '.' | ',';

/** As people write it in that country, given by its two letters. */
export function decimalMark(country: string | null | undefined): DecimalMark {
  return new Intl.NumberFormat(numberLocales(country)).format(1.5).includes(',') ? ',' : '.';
}

/** What is counted. People write its unit beside the number. */
export type NumberKind = 'count' | 'money' | 'percent' | 'hours' | 'minutes' | 'mi' | 'km';

const HOURS = '(?:h|hrs?|hours?|horas?|std|stunden?)\\.?';
const MINUTES = "(?:m|mins?|minutes?|minutos?|minuten|')\\.?";
const units: Readonly<Record<Exclude<NumberKind, 'money'>, RegExp>> = {
  count: /^(?:ea|each|pcs?|pieces?|pza?s?|piezas?|und?|unid|unidad(?:es)?|p[cç]s?|peças?|stk|stück)\.?$/i,
  percent: /^%$/,
  hours: new RegExp(`^${HOURS}$`, 'i'),
  minutes: new RegExp(`^${MINUTES}$`, 'i'),
  mi: /^(?:miles?|mi|millas?|milhas?)\.?$/i,
  km: /^(?:kms?|kilomet(?:er|re)s?|kilómetros?|quilômetros?)\.?$/i,
};

/** Nobody writes thousands of them: a single mark always begins their decimals. */
const small: readonly NumberKind[] = ['hours', 'minutes', 'percent'];
/** No odometer shows thousandths, wherever the shop is. */
const whole: readonly NumberKind[] = ['mi', 'km'];

const PLAIN = /^(?:\d+(?:[.,]\d*)?|[.,]\d+)$/;
/** Such as 1,234,567 and 1.250,5 and 1 250. */
const GROUPED = /^[1-9]\d{0,2}([.,' ])\d{3}(?:\1\d{3})*(?:(?!\1)[.,]\d*)?$/;
const INDIAN = /^[1-9]\d?(?:,\d\d)+,\d{3}(?:\.\d*)?$/;
/** Either 1250 or one and a quarter. */
const ONE_GROUP = /^[1-9]\d{0,2}([.,])\d{3}$/;
/** Such as 4 1/2. */
const FRACTION = /^(?:(\d+)[ -]+)?([1-9]\d?)\/([1-9]\d?)$/;

function figureOf(text: string, kind: NumberKind, mark: DecimalMark): number | null {
  const [, ones = 0, part, parts] = FRACTION.exec(text) ?? [];
  if (part) return Number(part) < Number(parts) ? Number(ones) + Number(part) / Number(parts) : null;
  const [, group] = ONE_GROUP.exec(text) ?? [];
  const isGrouped = group ? whole.includes(kind) || (group !== mark && !small.includes(kind)) : !PLAIN.test(text);
  if (!isGrouped) return Number(text.replace(',', '.'));
  if (!GROUPED.test(text) && !INDIAN.test(text)) return null;
  const separator = /\D/.exec(text)![0];
  return Number(text.replaceAll(separator, '').replace(',', '.'));
}

const CLOCK = new RegExp(`^(\\d{1,4}):([0-5]\\d)\\s*(?:${HOURS})?$`, 'i');
const SPAN = new RegExp(`^(.*\\d)\\s*${HOURS}\\s*(?:([0-5]?\\d)\\s*(?:${MINUTES})?)?$`, 'i');
const SHORT_SPAN = new RegExp(`^(.*\\d)\\s*${MINUTES}$`, 'i');

/** In minutes, such as 1:30, 1h 30 and 90 min; undefined when no unit is told. */
function spanOf(text: string): number | null | undefined {
  const [, hours, minutes = 0] = CLOCK.exec(text) ?? SPAN.exec(text) ?? [];
  const [, figure] = (!hours && SHORT_SPAN.exec(text)) || [];
  if (!hours && !figure) return undefined;
  const number = figureOf(hours ?? figure, 'hours', '.');
  if (number === null || !hours) return number;
  return number * 60 + Number(minutes);
}

/** What a person, a file or a device may write as a number is shorter. */
const LONGEST = 60;

/**
 * The number that somebody has typed, such as "$25.000", "12,5" or "4 1/2"; null unless all of the text can be read.
 * Only where three digits follow a single mark, that of the shop's country or of the file tells what is meant. Code
 * writes a point, and no currency: which ones may stand beside an amount tells whoever reads a person's text.
 */
export function readNumber(
  typed: string | null | undefined,
  kind: NumberKind = 'count',
  mark: DecimalMark = '.',
  isCurrency: (word: string) => boolean = () => false,
): number | null {
  if (!typed || typed.length > LONGEST) return null;
  const text = typed
    .replace(/(?=[¼-¾⅐-⅞])/g, ' ')
    .normalize('NFKC')
    .replace('\u2044', '/')
    .replaceAll('’', "'")
    // Stands for no cents, as in 25.-
    .replace(/(?<=\d)[.,][-–—]{1,2}(?=\D*$)/, '')
    .trim();
  if (kind === 'hours' || kind === 'minutes') {
    const minutes = spanOf(text);
    if (minutes === null) return null;
    if (minutes !== undefined)
      return kind === 'minutes' ? Math.round(minutes) : Math.round((minutes / 60) * 1000) / 1000;
  }
  const [, before, figure, after] = /^((?:[^\d.,]|\.(?=\s))*)(.*\d[.,]?)(\D*)$/.exec(text) ?? [];
  if (!figure) return null;
  const [minus] = /[-−–]/.exec(before) ?? [''];
  const words = [before.replace(minus, ''), after].map((word) => word.trim()).filter(Boolean);
  const isUnit = (word: string) => (kind === 'money' ? isCurrency(word) : units[kind].test(word));
  if (!words.every(isUnit)) return null;
  const number = figureOf(figure, kind, mark);
  return number && minus ? -number : number;
}
