import type { Repair, RepairItem, RepairItemType } from '#model/repair';
import { checkTypes, type ComputedField } from '../tables/repair.ts';

export type TotalsLine = Pick<RepairItem, 'type' | 'status' | 'workPrice' | 'workHours' | 'qty' | 'workTax'>;

export interface TotalsSettings {
  /** The repair's percents, for lines without their own. */
  taxPrcLabor: number;
  taxPrcParts: number;
  taxBeforeDiscount: boolean;
}

export type Totals = Pick<Repair, ComputedField>;

/** Numbers as whole millionths, so that no binary fraction ever decides about a cent. */
const UNIT = 1_000_000n;
const exact = (value: unknown) => BigInt(Math.round((Number(value) || 0) * Number(UNIT)));
const sum = (values: bigint[]) => values.reduce((total, value) => total + value, 0n);

/** To the nearest whole number, halves away from zero. */
function divide(value: bigint, by: bigint): bigint {
  return (value + (value < 0n ? -by : by) / 2n) / by;
}

const laborTypes: RepairItemType[] = ['L', ...checkTypes];

function centsOf({ type, workPrice, workHours, qty }: TotalsLine): bigint {
  const count = laborTypes.includes(type) ? workHours : type.startsWith('DISCOUNT') ? 1 : (qty ?? 1);
  return divide(exact(workPrice) * exact(count) * 100n, UNIT * UNIT);
}

const money = (cents: bigint) => Number(cents) / 100;

/** Of a line by itself, as it stands beside it. */
export const lineAmount = (line: TotalsLine) => money(centsOf(line));

export function computeTotals(lines: TotalsLine[], settings: TotalsSettings): Totals {
  const linesOf = (...types: RepairItemType[]) =>
    lines.filter((line) => types.includes(line.type) && line.status !== 'RJ');

  const add = (lines: TotalsLine[], percent: number, discounts: TotalsLine[] = []) => {
    const amounts = lines.map(centsOf);
    const price = sum(amounts);
    const discount = sum(discounts.map(centsOf));
    const percents = lines.map((line) => exact(line.workTax === '' ? percent : (line.workTax ?? percent)));
    const fullTax = sum(amounts.map((amount, place) => amount * percents[place]));

    // Every line has its share of the discount, whatever its tax.
    const [left, whole] = discount && !settings.taxBeforeDiscount ? [price - discount, price] : [1n, 1n];
    const tax = left > 0n && whole > 0n ? divide(fullTax * left, whole * UNIT * 100n) : 0n;
    return { price, discount, tax };
  };
  const laborLines = linesOf(...laborTypes);
  const labor = add(laborLines, settings.taxPrcLabor, linesOf('DISCOUNT_L'));
  const parts = add(linesOf('P'), settings.taxPrcParts, linesOf('DISCOUNT_P'));
  const other = add(linesOf('OT'), 0);

  return {
    priceLabor: money(labor.price),
    priceParts: money(parts.price),
    priceOther: money(other.price),
    discountLabor: money(labor.discount),
    discountParts: money(parts.discount),
    taxesLabor: money(labor.tax),
    taxesParts: money(parts.tax),
    taxesOther: money(other.tax),
    totalAmount: money(sum([labor, parts, other].map(({ price, discount, tax }) => price - discount + tax))),
    totalHours: Number(sum(laborLines.map((line) => exact(line.workHours)))) / Number(UNIT),
  };
}
