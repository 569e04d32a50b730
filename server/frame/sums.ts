import { isDiscount, isLabor, isOrdinary, kindOf } from '#model/line-kinds';
import { balanceOf } from '#model/money';
import type { Repair, RepairItem } from '#model/repair';
import type { Shop } from '#model/shop';
import { fineFigure, percentage } from './formats.ts';
import type { Translate } from './labels.ts';
import { amountOf, discountName, isEstimate } from './lines.ts';

/** Percents of the repair are told where every line has them. */
function taxName(name: string, lines: RepairItem[], percent: number, shop: Shop): string {
  const isSame = lines.every(({ workTax }) => workTax === null || workTax === '' || Number(workTax) === percent);
  return isSame ? `${name}, ${percentage(percent, shop)}` : name;
}

/** What the total is made of, without what comes to nothing. */
export function sumsOf(
  repair: Repair,
  items: RepairItem[],
  { text, shop }: { text: Translate; shop: Shop },
): [name: string, amount: number][] {
  const words = (code: string) => text(`LBL.REPORT.INVOICE_CUSTOM.BODY_${code}`);
  const valid = items.filter(({ status }) => status !== 'RJ');
  const labor = valid.filter(isLabor);
  const parts = valid.filter((item) => isOrdinary(item) && kindOf(item).sum === 'Parts');
  const rows: [name: string, amount: number][] = [
    [`${words('LABOR')}, ${fineFigure(repair.totalHours, shop)} h`, repair.priceLabor],
    [words('PARTS'), repair.priceParts],
    [words('OTHER'), repair.priceOther],
    ...valid
      .filter(isDiscount)
      .map((item): [string, number] => [discountName(item, text, shop), -amountOf([item], shop)]),
    [taxName(words('TAX_LABOR'), labor, repair.taxPrcLabor, shop), repair.taxesLabor],
    [taxName(words('TAX_PARTS'), parts, repair.taxPrcParts, shop), repair.taxesParts],
    [words('TAX_OTHER'), repair.taxesOther],
  ];
  return rows.filter(([, amount]) => amount);
}

/** What was paid of the total, and what is left to pay: an estimate only tells it once something was paid. */
export function duesOf(
  repair: Repair,
  items: RepairItem[],
  { text, shop }: { text: Translate; shop: Shop },
): [name: string, amount: number][] {
  const paid = Number(repair.amountPaid) || 0;
  const name = (code: string) => text(`LBL.REPORT.INVOICE_CUSTOM.BODY_${code}`);
  const rows: [name: string, amount: number][] = paid ? [[name('PAID'), -paid]] : [];
  const isAsked = !isEstimate(repair, items);
  if (!isAsked && !paid) return [];
  return [...rows, [isAsked ? name('AMOUNT_DUE') : text('LBL.LETTER.LEFT'), balanceOf(repair, shop)]];
}
