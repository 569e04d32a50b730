import { isMoneyWord } from '#model/currencies';
import { isDayFirst } from '#model/days';
import { decimalMark, type DecimalMark, type NumberKind, readNumber } from '#model/numbers';
import { wholePhone } from '#model/phone-numbers';
import type { Shop } from '#model/shop';
import { homeOf, milesOf } from '../frame/formats.ts';
import { digitsOf, fold } from '../frame/texts.ts';
import type { Values } from './import-columns.ts';
import { startOfDay } from './time-zones.ts';

/** What is told of a line; each has its texts under WS_ERROR.IMPORT. */
export type ImportFault =
  | 'IMP-01' // can't be read
  | 'IMP-02' // already there
  | 'IMP-03' // without a name
  | 'IMP-04' // no phone number
  | 'IMP-06' // no such customer
  | 'IMP-07' // no such vehicle
  | 'IMP-08' // nothing tells which vehicle it is
  | 'IMP-09' // no number
  | 'IMP-10' // no date
  | 'IMP-11' // without an invoice number
  | 'IMP-12' // another line of its invoice is wrong
  | 'IMP-13' // without a part number
  | 'IMP-19' // taken in without a value that has no place
  | 'IMP-20' // there already, with other values
  | 'IMP-21' // another customer's vehicle
  | 'IMP-22' // fits several
  | 'IMP-24' // taken in without its customer
  | 'IMP-25' // no e-mail address
  | 'IMP-26' // comes to something else than the file says
  | 'IMP-27' // less than nothing in stock
  | 'IMP-28' // only adds up others
  | 'IMP-29'; // was never billed

/** Why a line is left out. */
export class LineFault extends Error {
  readonly code: ImportFault;
  /** Whom or what it is about, beside the line. */
  readonly about: string;
  /** Names of the columns that it is about. */
  readonly columns: string[];
  /** Of the line, among those that belong together. */
  place = 0;

  constructor(code: ImportFault, about = '', columns: string[] = []) {
    super(code);
    this.code = code;
    this.about = about;
    this.columns = columns;
  }
}

/** No number, date or address is longer. Whoever looks into it need not fear what else a cell may hold. */
const LONGEST = 200;
function short(cell: string, code: ImportFault, column: string): string {
  if (cell.length > LONGEST) throw new LineFault(code, '', [column]);
  return cell;
}

const TIME = '(?:[T ,]+\\d{1,2}:\\d\\d.*)?$';
const DATE = new RegExp(`^(\\d{1,2})[/.-](\\d{1,2})[/.-](\\d{4}|\\d\\d)${TIME}`);
const YEAR_FIRST = new RegExp(`^(\\d{4})[/.-](\\d{1,2})[/.-](\\d{1,2})${TIME}`);
/** 17-Mar-2019, Mar 17, 2019, 17 de marzo de 2019. */
const NAMED = new RegExp(
  `^(?:(\\d{1,2})[ .-]*)?(?:de )?([a-z]{3,10})[ .,-]*(?:de )?(?:(\\d{1,2})[ ,]+)?(\\d{4}|\\d\\d)${TIME}`,
  'i',
);
/** As they begin in the languages of most shops. */
const MONTHS = [
  ...[/^(jan|ene)/, /^fe[bv]/, /^(mar|mrz)/, /^a[bp]r/, /^ma[iy]/, /^jun/],
  ...[/^jul/, /^(aug|ago)/, /^se[pt]/, /^(oct|okt|out)/, /^nov/, /^(dec|dez|dic)/],
];
type DateOrder = 'DAY_FIRST' | 'MONTH_FIRST';

export const dateOrderOf = (country: string): DateOrder => (isDayFirst(country) ? 'DAY_FIRST' : 'MONTH_FIRST');

/** The only one that fits the date, since no month is above twelve. */
function onlyOrder(typed: string): DateOrder | undefined {
  const [, first, second] = DATE.exec(typed) ?? [];
  const isDay = Number(first) > 12;
  if (isDay === Number(second) > 12) return undefined;
  return isDay ? 'DAY_FIRST' : 'MONTH_FIRST';
}

/** What begins the decimals, where the number can't be read otherwise: not in 1.250, but in 12.50 and 1,250.00. */
function onlyMark(typed: string): DecimalMark | undefined {
  const [figure = ''] = /\d[\d.,]*\d/.exec(typed) ?? [];
  const marks = figure.replace(/\d/g, '');
  const last = marks.at(-1) as DecimalMark | undefined;
  if (!last) return undefined;
  const other = last === '.' ? ',' : '.';
  if (marks.includes(other)) return last;
  if (marks.length > 1) return other;
  return figure.startsWith('0') || figure.length - figure.indexOf(last) !== 4 ? last : undefined;
}

const dates = ['started', 'finished'];
/** Columns of numbers, and what these count. */
const kinds: Readonly<Record<string, NumberKind>> = {
  ...{ odometer: 'km', quantity: 'count', hours: 'hours', workunits: 'count', alertat: 'count' },
  ...{ price: 'money', amount: 'money', tax: 'money', invoicetotal: 'money', total: 'money', cost: 'money' },
  ...{ listprice: 'money', secondtax: 'money' },
};

/** How a file writes what may mean one thing or another, by what its own cells leave no doubt about. */
export class Spelling {
  private readonly orders = new Set<DateOrder>();
  private readonly marks = new Map<string, Set<DecimalMark>>();

  notice(values: Values): void {
    const add = <T>(found: Set<T>, sign: T | undefined) => sign && found.add(sign);
    for (const name of dates) {
      const cell = values[name];
      if (cell && cell.length <= LONGEST) add(this.orders, onlyOrder(cell));
    }
    for (const name of Object.keys(kinds)) {
      const cell = values[name];
      if (!cell || cell.length > LONGEST) continue;
      const marks = this.marks.get(name) ?? new Set();
      this.marks.set(name, marks);
      add(marks, onlyMark(cell));
    }
  }

  get order(): DateOrder | undefined {
    return this.orders.size === 1 ? [...this.orders][0] : undefined;
  }

  /** What its column leaves open, the rest of the file tells: nobody changes the mark between two cells. */
  markOf(column: string): DecimalMark | undefined {
    const own = this.marks.get(column);
    const marks = own?.size ? own : new Set([...this.marks.values()].flatMap((found) => [...found]));
    return marks.size === 1 ? [...marks][0] : undefined;
  }
}

/** Reads cells as the file writes them, or else as the shop's country does. */
export class Cells {
  readonly country: string;
  private readonly home;
  private readonly mark: DecimalMark;
  private readonly isMetric: boolean;
  private readonly isDayFirst: boolean;
  private readonly timeZone: string | undefined;
  private readonly spelling: Spelling;

  constructor(shop: Shop, spelling: Spelling) {
    const { addressCountry, metric, timezone } = shop;
    this.country = addressCountry;
    this.home = homeOf(shop);
    this.mark = decimalMark(addressCountry);
    this.isMetric = metric !== 'USA';
    this.isDayFirst = (spelling.order ?? dateOrderOf(addressCountry)) === 'DAY_FIRST';
    this.timeZone = timezone ?? undefined;
    this.spelling = spelling;
  }

  /** With the calling code in front, as numbers are kept. A cell may have several. */
  phones(column: string, cell = ''): string[] {
    return numbersIn(short(cell, 'IMP-04', column)).map((typed) => {
      const phone = wholePhone(typed, this.home);
      // Spreadsheets round long numbers, 9.16555E+09, and people note when to call.
      const isWhole = phone.length >= 7 && phone.length <= 15 && !/\d[^\d]*\p{L}[^\d]*\d/u.test(typed);
      if (!isWhole) throw new LineFault('IMP-04', '', [column]);
      return phone;
    });
  }

  /** A cell may have several. */
  emails(cell = ''): string[] {
    const addresses = short(cell, 'IMP-25', 'email')
      .split(/[\s;,|/]+/)
      .filter((part) => /^[^\s@<>]+@[^\s@<>]+\.[^\s@<>]+$/.test(part));
    if (cell && !addresses.length) throw new LineFault('IMP-25', '', ['email']);
    return addresses;
  }

  /** Such as 12/31/2026, 31/12/26 or 2026-12-31, also with an hour behind it. */
  day(column: string, typed = ''): number | null {
    if (!typed) return null;
    const text = short(typed, 'IMP-10', column)
      .trim()
      .replace(/^((?:19|20)\d\d)(\d\d)(\d\d)(?!\d)/, '$1-$2-$3');
    const [, before, name, behind, ofName] = NAMED.exec(fold(text)) ?? [];
    const named = name && String(MONTHS.findIndex((month) => month.test(name)) + 1);
    const [, first, second, year = ofName] = DATE.exec(text) ?? [];
    const [month, date] = named ? [named, before ?? behind ?? ''] : this.isDayFirst ? [second, first] : [first, second];
    const parts = year ? [String(wholeYear(Number(year))), month, date] : YEAR_FIRST.exec(text)?.slice(1, 4);
    const day = (parts ?? []).map((part) => part.padStart(2, '0')).join('-');
    // There is no February 30th, whatever a date makes of it.
    const isDay = !!day && new Date(`${day}T00:00Z`).toJSON()?.slice(0, 10) === day;
    if (!isDay) throw new LineFault('IMP-10', '', [column]);
    return startOfDay(this.timeZone, day);
  }

  /** In miles. The unit may stand beside the number. */
  distance(typed = ''): number | null {
    const [unit = this.isMetric ? 'km' : 'mi'] = /km|mi/.exec(typed.toLowerCase()) ?? [];
    const value = this.number('odometer', typed, unit as 'km' | 'mi');
    return value !== null && unit === 'km' ? milesOf(value) : value;
  }

  number(column: string, typed = '', kind = kinds[column] ?? 'count'): number | null {
    if (!typed) return null;
    const mark = this.spelling.markOf(column) ?? this.mark;
    // Bookkeepers write (12.50) for less than nothing.
    const text = typed.replace(/^([^\p{N}(]*)\((.*)\)$/u, '-$1$2');
    // Stocks are kept in many units, such as "48 QT".
    const value = readNumber(
      kind === 'count' ? text.replace(/(?<=\d) ?\p{L}{1,5}\.?$/u, '') : text,
      kind,
      mark,
      isMoneyWord,
    );
    if (value === null || Math.abs(value) >= 1e9) throw new LineFault('IMP-09', '', [column]);
    return value;
  }

  /** Without what stands before it: "RO-1001", "#1001". A year is part of it: "R-2019-0012" is 20190012. */
  invoice(typed = ''): number | null {
    // "1001A" is another one than 1001.
    if (/\d ?\p{L}/u.test(typed)) throw new LineFault('IMP-09', '', ['invoice']);
    const [, year = '', digits = typed] =
      /^\D{0,9}?(?:((?:19|20)\d\d(?=[^\d.,])|\d\d(?=[-/ ]\d{3}))[^\d.,]{1,4})?(\d{1,9})$/.exec(typed) ?? [];
    return year ? Number(year + digits) : this.number('invoice', digits);
  }

  /** Of a car that was built in 2010 as the model of 2011, "2010/2011", the later one; of a date its own. */
  year(typed = ''): number | null {
    const [, , ofDate] = /^(\d\d?[./-]){1,2}(\d{4}|\d\d)$/.exec(typed) ?? [];
    const cell = ofDate ?? typed.replace(/^(\d{4})-\d\d?-\d\d?$/, '$1');
    const year = this.number('year', cell.replace(/^(0|0000)$|^\d{4} *\/ *(\d{4}|\d\d)$/, '$2'));
    const whole = year === null ? null : wholeYear(year);
    if (whole && (whole < 1880 || whole > new Date().getFullYear() + 2)) throw new LineFault('IMP-09', '', ['year']);
    return whole;
  }
}

/** Without their extensions. */
function numbersIn(cell: string): string[] {
  const numbers = cell
    // A table may have kept it as a number: 9165550142.0.
    .replace(/^(\d{7,})\.0$/, '$1')
    .split(/[/;,|\n&]|\s(?:or|and|o|y|e|ou|oder|und)\s/)
    .map((part) => part.split(/ext|x|#/i)[0].trimEnd());
  const some = numbers.filter((part) => /\d/.test(part));
  // A slash may also part the digits of one number.
  const isOne = some.length > 1 && digitsOf(some[0]).length < 7;
  return isOne ? [some.join(' ')] : some;
}

/** 24 is 2024, 98 is 1998: no car and no invoice is from the years to come. */
function wholeYear(year: number): number {
  if (year > 99) return year;
  return year + (2000 + year > new Date().getFullYear() + 1 ? 1900 : 2000);
}

const unitCodes = /^(bx|cm|ea|ft|fz|ga|gr|in|kg|kt|l|lb|m|ml|oz|pr|pt|qt|rl|yd)$/;
/** What other programs write for them, as `fold` gives it without its signs. */
const unitNames: Record<string, RegExp> = {
  EA: /^(st(k|ck|uck)?|pcs?|pieces?|each|unit|un?d?|unid(ade|ad)?|pza?|pieza|pca?|peca)$/,
  BX: /^(box|caja|cx|caixa|karton)$/,
  PR: /^(pair|paar|par)$/,
  RL: /^(roll[eo]?|rolo)$/,
  ST: /^(set|satz|juego|jgo?|jogo)$/,
  L: /^(lts?|ltrs?|lit(er|re|ro)s?)$/,
  M: /^(mts?|mtrs?|met(er|re|ro)s?)$/,
  GA: /^gal(lons?|on(es)?)?$/,
  QT: /^(qts|quarts?)$/,
  GR: /^(g|gramm?s?|gramos?)$/,
};

/** The code of a unit; one that nobody knows stays as it was written. */
export function unitOf(written = ''): string {
  // A canister of 5 L is no liter, and m² are no meters.
  const name = fold(written).replace(/[^\p{L}\p{N}]/gu, '');
  // Our own for a set; others mean a piece by St.
  if (written === 'ST') return written;
  if (unitCodes.test(name)) return name.toUpperCase();
  return Object.keys(unitNames).find((code) => unitNames[code].test(name)) ?? written;
}
