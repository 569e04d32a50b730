import { isTaxPercent, lineAmount } from '#model/amounts';
import { hasCents, type Mint } from '#model/currencies';
import { isOrdinary } from '#model/line-kinds';
import { fold } from '#model/names';
import type { RepairItem } from '#model/repair';
import { readRecord } from '../frame/fields.ts';
import { itemFields } from '../tables/repair.ts';
import { type Cells, LineFault } from './import-cells.ts';
import type { Values } from './import-columns.ts';
import { computeTotals, type Totals } from './totals.ts';

// Programs write an old invoice as they like: with a tax for each line or one for all, beside or within the prices, and
// with rows of sums between the others. Where its total stands in the file, it tells which of these is meant.

const LABOR =
  /^(l|lab|labou?r\b.*|service|work|hours?|mano de obra|mao de obra|m\W?o\W?|main d'oeuvre|servicios?|servicos?|trabajo|arbeit(szeit|slohn)?|lohn)$/;
const PART =
  /^(p|parts?\b.*|materials?|inventory|materiales|refaccion(es)?|repuestos?|pie(z|c)es?|piezas?|partes?|pecas?|materia(l|is)|(ersatz)?teile?)$/;
const DISCOUNT = /\b(discounts?|coupons?|descuentos?|descontos?|cup(on|om)|rabatt|nachlass|remise|rabais)\b/;

const VOID = /\b(void(ed)?|cancell?ed|anulad[ao]|storn(o|iert)|annulee?)\b/;
/** Elsewhere in Latin America it is paid. */
const CANCELED = /\bcancelad[ao]\b/;
const saysCanceled = ['MX', 'BR', 'PT'];
const NOT_AGREED =
  /^(declined|rejected|estimate|quote|rechazad[ao]|presupuesto|cotizacion|recusad[ao]|reprovad[ao]|orcamento|abgelehnt|kostenvoranschlag|angebot|refusee?|devis)$/;
/** On the day on which a shop moves, somebody works on it. */
const IN_PROGRESS =
  /^(still )?(open|started|unfinished|on hold|wip|(work )?in (progress|process|shop)|abiert[ao]|en (curso|proceso|progreso|reparacion|taller)|em (aberto|andamento|execucao|progresso|servico)|abert[ao]|offen|in (arbeit|bearbeitung|reparatur)|en cours|ouverte?)$/;
/** Of what has no end yet. With one, it is the payment that is waited for. */
const WAITING = /^(a?waiting|pending|pendiente|en espera|esperando|pendente|aguardando|wartet|wartend|en attente)\b/;
const YES = /^(1|x|y|yes|t|true|si|sim|ja?|oui)$/;

/** Void, canceled or declined, or no more than an estimate. */
export function isUnbilled({ country }: Cells, line: Values): boolean {
  const [status, mark] = [fold(line.status), fold(line.void)];
  const isVoid = [status, mark].some(
    (text) => VOID.test(text) || (saysCanceled.includes(country) && CANCELED.test(text)),
  );
  return isVoid || NOT_AGREED.test(status) || YES.test(mark);
}

/** It isn't finished, and nobody has paid it. */
export const isInProgress = (lines: Values[]): boolean =>
  lines.some(({ status, finished }) => IN_PROGRESS.test(fold(status)) || (!finished && WAITING.test(fold(status))));

/** Where only the first line names the car, it also says for the others what has become of the invoice. */
export function withStatus(lines: Values[]): Values[] {
  const [{ status, void: mark }, ...others] = lines;
  const isTold = others.some((line) => line.vin || line.licenseplate || line.status || line.void);
  return isTold ? lines : lines.map((line) => ({ ...line, status, void: mark }));
}

type RowKind = RepairItem['type'] | 'DISCOUNT' | 'OTHER_SUM' | 'TAX' | 'TOTAL';

/** Rows of sums have no other words than these, and those for parts and labor. */
const SUM_WORDS = {
  TAX: /^(tax(es)?|vat|gst|hst|pst|qst|iva|iss|icms|impuestos?|impostos?|mwst|ust|mehrwertsteuer|umsatzsteuer|tva|tps|tvq)$/,
  TOTAL: /^(totals?|totales|summe|suma|(gesamt|end|rechnungs|brutto)(summe|betrag)?)$/,
  SUBTOTAL: /^(subtotal|zwischensumme|net+o(summe|betrag)?|ht|imponible)$/,
  PAID: /^(payments?|paid|pagos?|pagado|pagamentos?|(an)?zahlung|paiements?|acompte|saldo|restbetrag)$/,
  DUE: /^(due|pagar|payer)$/,
  BEFORE_TAX: /^(sub|sous|net|before|excl|ohne|sin|sem|hors)$/,
  WITH_TAX: /^(in[ck]l|including|included|incluidos?|ttc|brutto|mit|con|com)$/,
  OTHER:
    /^(sales|state|local|city|county|grand|invoice|order|balance|amount|general|geral|factura|fatura|base|a|on|of|de|zzgl|plus|by|card|credit|debit|visa|cash|check|tarjeta|efectivo)$/,
  LABOR,
  PART,
};

function sumKindOf(text: string): RowKind | undefined {
  const words = text.replaceAll('.', '').match(/\p{L}+/gu) ?? [];
  const found = words.map((word) => Object.entries(SUM_WORDS).find(([, form]) => form.test(word))?.[0]);
  const has = (...names: (keyof typeof SUM_WORDS)[]) => names.some((name) => found.includes(name));
  if (found.includes(undefined) || !has('TAX', 'TOTAL', 'SUBTOTAL', 'PAID', 'DUE')) return undefined;
  if (has('TOTAL') && has('WITH_TAX')) return 'TOTAL';
  if (has('SUBTOTAL', 'PAID', 'BEFORE_TAX')) return 'OTHER_SUM';
  if (has('TAX')) return 'TAX';
  return has('TOTAL') && !has('LABOR', 'PART') ? 'TOTAL' : 'OTHER_SUM';
}

function rowKindOf({ type: cell, description, partnumber, hours }: Values): RowKind {
  const type = fold(cell);
  if (DISCOUNT.test(type)) return /labou?r|mano|mao|arbeit|lohn/.test(type) ? 'DISCOUNT_L' : 'DISCOUNT';
  if (LABOR.test(type)) return 'L';
  if (PART.test(type)) return 'P';
  const sum = sumKindOf(type) ?? sumKindOf(fold(description));
  if (sum || type) return sum ?? 'OT';
  return partnumber ? 'P' : /[1-9]/.test(hours) ? 'L' : 'OT';
}

export type OldItem = Omit<RepairItem, 'id' | 'repairId' | 'lineNo' | 'repairItemType' | 'name' | 'addedBy'>;

/** One that costs something, or takes something off. */
interface Charge {
  item: OldItem;
  /** As the file has it. */
  tax: number | null;
  isPercent?: boolean;
  /** It came with another file: its price and its tax are known. */
  isSettled?: boolean;
}

export interface OldInvoice {
  charges: Charge[];
  /** What a row of its own says of all others. */
  tax?: number;
  total?: number;
  /** From a column that may be about the line, or say the same of the invoice again and again. */
  totals: number[];
}

/** What stands in a column of taxes. */
type TaxMeaning = 'RATE' | 'LINE' | 'INVOICE';

/** What a file means wherever its own totals don't tell. */
export interface InvoiceHabits {
  tax: TaxMeaning;
  /** At which one tax for a whole invoice may have been on its parts only. */
  partRates: number[];
  /** The prices have it in them. */
  isWithin: boolean;
  hasLineTotals: boolean;
}

const sum = (values: number[]) => Math.round(values.reduce((total, value) => total + value, 0) * 100) / 100;
const valueOf = ({ item }: Charge) => (isOrdinary(item) ? lineAmount(item) : 0);

/** A shop asks for no more, and no country for less than 0.3 percent: 0.19 are 19. */
const [LEAST_RATE, HIGHEST_RATE] = [0.3, 28];
function rateOf({ tax, isPercent, isSettled }: Charge): number {
  const rate = tax ?? 0;
  return rate < LEAST_RATE && !isPercent && !isSettled ? rate * 100 : rate;
}

/** What German shops count labor in: how many make an hour is theirs to say. */
const WORK_UNITS = /\baw$/i;

function chargeOf(cells: Cells, line: Values, rowKind: RowKind, hasParts: boolean): Charge {
  const isInUnits = !!line.workunits || [line.unit, line.quantity].some((cell) => WORK_UNITS.test(cell ?? ''));
  const kind = rowKind === 'L' && isInUnits ? 'OT' : rowKind;
  const isLabor = kind === 'L';
  const written = line.workunits || line.quantity?.replace(WORK_UNITS, '').trimEnd();
  const counts = [cells.number('quantity', written, isLabor ? 'hours' : 'count'), cells.number('hours', line.hours)];
  if (isLabor) counts.reverse();
  const amount = cells.number('amount', line.amount);
  const quantity = counts.find(Boolean) ?? (amount || !counts.includes(0) ? 1 : 0);
  const listed = cells.number('price', line.price) ?? 0;
  // Where less was charged, or no price is given, the line's amount tells.
  const isLess = amount !== null && (!listed || Math.abs(amount) < Math.abs(listed * quantity) - 0.005);
  const price = isLess ? amount / (quantity || 1) : listed;
  const status = isInProgress([line]) ? 'AP' : 'CM';
  const fields = { workDescription: line.description, partNumber: line.partnumber, status };
  if (kind === 'DISCOUNT' || kind === 'DISCOUNT_L') {
    const type = kind === 'DISCOUNT_L' || !hasParts ? 'DISCOUNT_L' : 'DISCOUNT_P';
    // Some write it below zero, and all mean the same.
    return { item: readRecord(itemFields, { ...fields, type, workPrice: Math.abs(price * quantity) }), tax: null };
  }
  const count = isLabor
    ? { workHours: quantity, timeDone: status === 'CM' ? quantity : null }
    : { qty: quantity, qtyUom: isInUnits ? 'AW' : 'EA' };
  const isPercent = line.tax?.includes('%');
  const taxes = ['tax', 'secondtax'].map((name) => cells.number(name, line[name], isPercent ? 'percent' : 'money'));
  return {
    item: readRecord(itemFields, { ...fields, type: kind, ...count, workPrice: price }),
    tax: Number(taxes[0]) + Number(taxes[1]),
    isPercent,
  };
}

export function readInvoice(cells: Cells, lines: Values[]): OldInvoice {
  const kinds = lines.map(rowKindOf);
  const invoice: OldInvoice = { charges: [], totals: [] };
  for (const [place, line] of lines.entries()) {
    if (isUnbilled(cells, line)) continue;
    try {
      const total = cells.number('total', line.total);
      invoice.total = cells.number('invoicetotal', line.invoicetotal) || invoice.total;
      const kind = kinds[place];
      if (kind === 'TAX' || kind === 'TOTAL' || kind === 'OTHER_SUM') {
        const figure = cells.number('amount', line.amount) ?? cells.number('price', line.price) ?? total ?? 0;
        if (kind === 'TAX') invoice.tax = sum([invoice.tax ?? 0, figure]);
        if (kind === 'TOTAL') invoice.total = figure;
        continue;
      }
      if (total) invoice.totals.push(kind.startsWith('DISCOUNT') ? -Math.abs(total) : total);
      invoice.charges.push(chargeOf(cells, line, kind, kinds.includes('P')));
    } catch (error) {
      if (error instanceof LineFault) error.place = place;
      throw error;
    }
  }
  return invoice;
}

/** An invoice as it is kept. */
interface Bill {
  items: OldItem[];
  taxBeforeDiscount: boolean;
  totals: Totals;
}

function billOf(shop: Mint, items: OldItem[], percents: number[], taxBeforeDiscount: boolean): Bill {
  const taxed = items.map((item, place) => (isOrdinary(item) ? { ...item, workTax: percents[place] } : item));
  const totals = computeTotals(taxed, { taxPrcLabor: 0, taxPrcParts: 0, taxBeforeDiscount }, shop);
  return { items: taxed, taxBeforeDiscount, totals };
}

const taxIn = ({ taxesLabor, taxesParts, taxesOther }: Totals) => sum([taxesLabor, taxesParts, taxesOther]);
const rounded = (value: number, decimals = 2) => Math.round(value * 10 ** decimals) / 10 ** decimals;
const share = (tax: number, of: number) => (of ? (tax / of) * 100 : 0);

/** What each line has of a tax on all of them, in whole coins. */
function sharesOf(tax: number, weights: number[], decimals: number): number[] {
  const whole = weights.reduce((total, weight) => total + weight, 0);
  let [before, given] = [0, 0];
  return weights.map((weight) => {
    before += weight;
    const upTo = whole ? rounded((tax * before) / whole, decimals) : 0;
    const own = rounded(upTo - given);
    given = upTo;
    return own;
  });
}

/** What a tax on the whole invoice is on: all of it, or only its parts, where it fits them alone at such a rate. */
function taxedValues(shop: Mint, { charges }: OldInvoice, tax: number, rates: number[]): number[] {
  const values = charges.map(valueOf);
  const ofParts = charges.map(({ item }, place) => (item.type === 'P' ? values[place] : 0));
  const [whole, parts] = [sum(values), sum(ofParts)];
  return parts && parts !== whole && rates.some((rate) => isTaxOf(shop, tax, parts, rate)) ? ofParts : values;
}

const isTaxOf = (shop: Mint, tax: number, value: number, rate: number) =>
  rounded((value * rate) / 100, hasCents(shop) ? 2 : 0) === tax;

/** The one that all lines have, if there is one. */
function commonTax({ charges, tax }: OldInvoice): number | undefined {
  const taxes = new Set(charges.flatMap((charge) => (charge.tax && !charge.isSettled ? [charge.tax] : [])));
  return tax ?? (taxes.size === 1 ? [...taxes][0] : undefined);
}

/** What the tax of each line comes to; nothing where it can't be meant so. */
function taxesOf(
  shop: Mint,
  invoice: OldInvoice,
  meaning: TaxMeaning,
  isWithin: boolean,
  partRates: number[],
): number[] | undefined {
  const { charges } = invoice;
  const decimals = hasCents(shop) ? 2 : 0;
  if (meaning === 'INVOICE') {
    const tax = commonTax(invoice);
    return tax === undefined
      ? undefined
      : sharesOf(tax, taxedValues(shop, invoice, tax, isWithin ? [] : partRates), decimals);
  }
  const values = charges.map(valueOf);
  const rates = charges.map(rateOf);
  if (meaning === 'RATE' && rates.some((rate) => rate > HIGHEST_RATE)) return undefined;
  const taxes = charges.map(({ tax, isSettled }, place) => {
    if (meaning === 'LINE' && !isSettled) return tax ?? 0;
    return (values[place] * rates[place]) / (isWithin && !isSettled ? 100 + rates[place] : 100);
  });
  // Programs round it once.
  return meaning === 'RATE' ? sharesOf(rounded(sum(taxes), decimals), taxes, decimals) : taxes;
}

function billAs(
  shop: Mint,
  invoice: OldInvoice,
  meaning: TaxMeaning,
  isWithin: boolean,
  partRates: number[],
): Bill | undefined {
  const { charges } = invoice;
  const taxes = taxesOf(shop, invoice, meaning, isWithin, partRates);
  if (!taxes) return undefined;
  const values = charges.map(valueOf);
  const nets = values.map((value, place) => (isWithin && !charges[place].isSettled ? value - taxes[place] : value));
  const items = charges.map(({ item }, place) =>
    nets[place] === values[place] ? item : { ...item, workPrice: (item.workPrice! * nets[place]) / values[place] },
  );
  const exact = taxes.map((tax, place) => share(tax, nets[place]));
  if (!exact.every(isTaxPercent)) return undefined;
  // Nobody asks for 18.9983 percent, though it may take them to come to the same.
  const common = share(sum(taxes), sum(nets.filter((_, place) => taxes[place])));
  for (const decimals of [2, 3]) {
    const percents = exact.map((percent) => rounded(meaning === 'INVOICE' && percent ? common : percent, decimals));
    const bill = billOf(shop, items, percents, true);
    if (taxIn(bill.totals) === sum(taxes)) return bill;
  }
  const percents = exact.map((percent) => rounded(percent, 6));
  return billOf(shop, items, percents, true);
}

function* waysToRead(shop: Mint, invoice: OldInvoice, habits: InvoiceHabits): Generator<Bill> {
  const { charges } = invoice;
  const first = invoice.tax === undefined ? habits.tax : 'INVOICE';
  for (const isWithin of [habits.isWithin, !habits.isWithin]) {
    for (const meaning of new Set<TaxMeaning>([first, 'RATE', 'LINE', 'INVOICE'])) {
      const bill = billAs(shop, invoice, meaning, isWithin, habits.partRates);
      if (bill && meaning === 'RATE' && !isWithin) {
        const items = charges.map(({ item }) => item);
        yield billOf(shop, items, charges.map(rateOf), false);
      }
      if (bill) yield bill;
    }
  }
}

/** What the file says that it comes to. */
export const statedBy = ({ total, totals }: OldInvoice, { hasLineTotals }: InvoiceHabits): number | undefined =>
  total ?? (hasLineTotals && totals.length ? sum(totals) : totals.at(-1));

/** The invoice, and what the file says it comes to if that is something else. */
export function settle(shop: Mint, invoice: OldInvoice, habits: InvoiceHabits): Bill & { stated?: number } {
  if (!invoice.charges.length) throw new LineFault('IMP-28');
  const stated = statedBy(invoice, habits);
  const isMeant = ({ totals }: Bill) => {
    const { totalAmount } = totals;
    // Lines may be added up without their tax.
    const isBefore = invoice.total === undefined && habits.hasLineTotals;
    const sums = isBefore ? [totalAmount, totalAmount - taxIn(totals)] : [totalAmount];
    return sums.some((own) => Math.abs(own - stated!) < 0.005);
  };
  let usual: Bill | undefined;
  for (const bill of waysToRead(shop, invoice, habits)) {
    if (stated === undefined || isMeant(bill)) return bill;
    usual ??= bill;
  }
  if (!usual) throw new LineFault('IMP-09', '', ['tax']);
  return { ...usual, stated };
}

/** How many rates there would be. */
function countRates(rates: number[]): number {
  const sorted = rates.filter(Boolean).sort((one, other) => one - other);
  if (sorted.at(-1)! > HIGHEST_RATE) return Infinity;
  return sorted.filter((rate, place) => !place || rate - sorted[place - 1] > 0.05).length;
}

/** A shop knows no more of them: others are amounts. */
const MOST_RATES = 3;

/** Whatever makes the fewest rates of a file's taxes is meant. */
function taxMeaningIn(invoices: OldInvoice[]): TaxMeaning {
  const taxed = invoices.filter(({ charges }) => charges.some(({ tax }) => tax));
  const charges = taxed.flatMap((invoice) => invoice.charges).filter(({ tax }) => tax);
  if (charges.some(({ isPercent }) => isPercent)) return 'RATE';
  const rates = countRates(charges.map(rateOf));
  const ofInvoices = (isTaxed: (charge: Charge) => boolean) =>
    countRates(
      taxed.map((invoice) => {
        const value = sum(invoice.charges.filter(isTaxed).map(valueOf));
        return value ? share(commonTax(invoice) ?? Infinity, value) : Infinity;
      }),
    );
  const counts: [TaxMeaning, number][] = [
    ['RATE', rates > MOST_RATES ? rates + 0.5 : rates],
    ['LINE', countRates(charges.map((charge) => share(charge.tax!, valueOf(charge))))],
    ['INVOICE', ofInvoices(() => true)],
    // Some countries tax no labor.
    ['INVOICE', ofInvoices(({ item }) => item.type === 'P')],
  ];
  return counts.reduce((best, one) => (one[1] < best[1] ? one : best))[0];
}

/** Rates are round numbers: 19 on 119 is no tax of 15.97 percent, but one of 19 within the price. */
function isTaxWithin(shop: Mint, invoices: OldInvoice[], meaning: TaxMeaning): boolean {
  if (meaning === 'RATE') return false;
  const taxes = invoices.flatMap((invoice) => {
    const lines = invoice.charges.map((charge) => [charge.tax ?? 0, valueOf(charge)]);
    return meaning === 'LINE' ? lines : [[commonTax(invoice) ?? 0, sum(lines.map(([, value]) => value))]];
  });
  const countRound = (isWithin: boolean) =>
    taxes.filter(([tax, value]) => {
      const net = isWithin ? value - tax : value;
      const rates = [20, 8].map((parts) => Math.round(share(tax, net) * parts) / parts);
      return tax && rates.some((rate) => rounded((net * rate) / 100, hasCents(shop) ? 2 : 0) === tax);
    }).length;
  const within = countRound(true);
  return within > countRound(false) && within > taxes.filter(([tax]) => tax).length / 2;
}

/** Rates that several invoices share if their tax was on their parts, and that fewer share if it was on all of them. */
function partRatesIn(shop: Mint, invoices: OldInvoice[]): number[] {
  const counts = ['P', ''].map((type) => {
    const found = new Map<number, number>();
    for (const invoice of invoices) {
      const tax = commonTax(invoice);
      const values = invoice.charges.map((charge) => (!type || charge.item.type === type ? valueOf(charge) : 0));
      if (!tax || !invoice.charges.some(({ item }) => item.type !== 'P')) continue;
      const value = sum(values);
      const rates = new Set([20, 8].map((parts) => Math.round(share(tax, value) * parts) / parts));
      for (const rate of rates) {
        if (rate && rate <= HIGHEST_RATE && isTaxOf(shop, tax, value, rate))
          found.set(rate, (found.get(rate) ?? 0) + 1);
      }
    }
    return found;
  });
  const [ofParts, ofAll] = counts;
  const most = Math.max(1, ...ofAll.values());
  return [...ofParts].filter(([, count]) => count > most).map(([rate]) => rate);
}

/** What some of its invoices tell about a whole file. `partRate`: the shop's own. */
export function habitsOf(shop: Mint, invoices: OldInvoice[], partRate = 0): InvoiceHabits {
  const several = invoices.filter(({ charges, totals }) => charges.length > 1 && totals.length);
  const ofInvoice = several.filter(({ totals }) => new Set(totals).size === 1);
  const tax = taxMeaningIn(invoices);
  const isWithin = isTaxWithin(shop, invoices, tax);
  const partRates = [partRate, ...partRatesIn(shop, invoices)].filter(Boolean);
  return { tax, isWithin, partRates, hasLineTotals: ofInvoice.length <= several.length / 2 };
}

/** Without its type, a file's line may be anything. */
const isSameWork = (known: OldItem, line: OldItem) =>
  !!line.workDescription &&
  [line.type, 'OT'].includes(known.type) &&
  fold(known.workDescription) === fold(line.workDescription);
const isSameLine = (known: OldItem, line: OldItem) =>
  known.type === line.type &&
  fold(known.workDescription) === fold(line.workDescription) &&
  (known.workHours ?? known.qty) === (line.workHours ?? line.qty);

/** Whether these came with an earlier form of the same file, and not with one that has the parts apart from the labor. */
export function isSameFile(known: OldItem[], { charges }: OldInvoice): boolean {
  const isShared = known.some(({ type }) => type === 'OT' || charges.some(({ item }) => item.type === type));
  const isSameSum = sum(known.map((item) => valueOf({ item, tax: null }))) === sum(charges.map(valueOf));
  return known.some((item) => charges.some((line) => isSameWork(item, line.item))) || (isShared && isSameSum);
}

/** With lines that came with another file. */
export const withItems = (known: OldItem[], invoice: OldInvoice): OldInvoice => ({
  ...invoice,
  charges: [...known.map((item) => ({ item, tax: Number(item.workTax), isSettled: true })), ...invoice.charges],
});

/** With the lines that the shop has of it already; nothing where it has them all. */
export function joinedWith(known: OldItem[], invoice: OldInvoice): OldInvoice | undefined {
  const rest = [...known];
  const fresh = invoice.charges.filter(({ item }) => {
    const place = rest.findIndex((other) => isSameLine(other, item));
    if (place >= 0) rest.splice(place, 1);
    return place < 0;
  });
  if (!fresh.length) return undefined;
  // A corrected file would add its lines to those that it corrects.
  const changed = fresh.find(({ item }) => rest.some((other) => isSameWork(other, item)));
  if (changed) throw new LineFault('IMP-20', changed.item.workDescription);
  return withItems(known, { ...invoice, charges: fresh });
}
