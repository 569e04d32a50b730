import { plainNumber } from '#model/amounts';
import { isDiscount } from '#model/line-kinds';
import type { LaborRates } from '#model/labor-rates';
import type { RepairItem } from '#model/repair';

/** What a new line of that type costs. At the weekend everything starts from the overtime rate. */
export function getDefaultValue(
  type: RepairItem['type'],
  rates: LaborRates | null | undefined,
  day = new Date(),
): number {
  if (!rates) return 0;
  if (day.getDay() % 6 === 0) return rates.rateOvertime ?? 0;
  return (type === 'L' ? rates.rateStandard : type === 'LD' ? rates.rateDiagnostic : 0) ?? 0;
}

/** The number that a text begins with, null when there is none. */
export function readNumber(text: string | number | null | undefined, isAmount = false): number | null {
  const number = Number.parseFloat(plainNumber(String(text ?? '').replace(/\s|^\p{Sc}/gu, ''), isAmount));
  return Number.isFinite(number) ? number : null;
}

const format = new Intl.NumberFormat('en-US', { minimumFractionDigits: 2, maximumFractionDigits: 3 });

/** As the lines show their amounts and hours. */
export function formatNumber(number: number | null | undefined): string {
  return format.format(number ?? 0);
}

/** Stands before what is taken off. */
export const discountSign = (line: Pick<RepairItem, 'type' | 'workPrice'>) =>
  isDiscount(line) && (line.workPrice ?? 0) > 0 ? '- ' : '';
