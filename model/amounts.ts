import { numberLocales } from './country.ts';
import { kindOf, type RepairItemType } from './line-kinds.ts';

/** What begins the decimals. */
export type DecimalMark = '.' | ',';

/** As people write it in that country, given by its two letters. */
export function decimalMark(country: string | null | undefined): DecimalMark {
  return new Intl.NumberFormat(numberLocales(country)).format(1.5).includes(',') ? ',' : '.';
}

/** Such as 1,250 and 1,234,567, but not 0,125. */
const THOUSANDS = /^-?[1-9]\d{0,2}(,\d{3})+$/;
/** Such as 1.234,50 and 1.234.567. */
const POINTED = /^-?[1-9]\d{0,2}((\.\d{3})+,|(\.\d{3}){2,}$)/;
/** Such as 25.000, where a comma begins the decimals. */
const POINTED_WHOLE = /^-?[1-9]\d{0,2}(\.\d{3})+$/;

/** Takes out the points that part thousands. */
export function withoutPoints(typed: string, mark: DecimalMark): string {
  const text = typed.trim();
  const isGrouped = POINTED.test(text) || (mark === ',' && POINTED_WHOLE.test(text));
  return isGrouped ? text.replaceAll('.', '') : typed;
}

/**
 * A number as somebody types it, written as code reads it. Commas before another mark part thousands, and so they do
 * in an amount of whole groups; otherwise a comma begins the decimals. What a person or a file says is read with the
 * mark of the shop's country; what code wrote has a point.
 */
export function plainNumber(typed: string, isAmount = false, mark: DecimalMark = '.'): string {
  const text = withoutPoints(typed.replace(/[\s'’]/g, ''), mark);
  const isGrouped = /,[\d,]*[.,]/.test(text) || (isAmount && THOUSANDS.test(text));
  return isGrouped ? text.replaceAll(',', '') : text.replace(',', '.');
}

/** What a tax can be: less would lower the bill. */
export const isTaxPercent = (percent: number) => percent >= 0 && percent <= 100;

/** Numbers as whole millionths, so that no binary fraction ever decides about a cent. */
export const UNIT = 1_000_000n;
export const exact = (value: unknown) => BigInt(Math.round((Number(value) || 0) * Number(UNIT)));

/** To the nearest whole number, halves away from zero. */
export function divide(value: bigint, by: bigint): bigint {
  return (value + (value < 0n ? -by : by) / 2n) / by;
}

export interface CountedLine {
  type: RepairItemType;
  workPrice: number | null;
  workHours: number | null;
  qty: number | null;
}

/** Without a quantity it is one; hours have to be given. */
function countOf(line: CountedLine): number {
  const { count } = kindOf(line);
  return count === 'workHours' ? (line.workHours ?? 0) : count === 'qty' ? (line.qty ?? 1) : 1;
}

/** What a line comes to by itself, in whole cents unless more decimals are asked for. */
export function lineAmount(line: CountedLine, decimals = 2): number {
  const scale = 10 ** decimals;
  return Number(divide(exact(line.workPrice) * exact(countOf(line)) * BigInt(scale), UNIT * UNIT)) / scale;
}
