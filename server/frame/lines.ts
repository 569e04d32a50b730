import { lineAmount } from '#model/amounts';
import { hasCents } from '#model/currencies';
import { withoutEmptyHeads } from '#model/headings';
import { isDiscount, isGroupEnd, isGroupStart, isLabor, isOrdinary, isText, kindOf } from '#model/line-kinds';
import { decimalMark } from '#model/numbers';
import type { Repair, RepairItem } from '#model/repair';
import { isFinished, kindOfStatus } from '#model/repair-status';
import type { Shop } from '#model/shop';
import { count, fineFigure } from './formats.ts';
import type { Translate } from './labels.ts';
import { markup } from './markup.ts';

/** Its customer has yet to say yes or no to it. */
export const isOpen = (line: Pick<RepairItem, 'type' | 'status'>) => isOrdinary(line) && line.status === 'SG';

/** Nobody owes for work that hasn't begun, or that is only suggested, be it on a quote or on an order. */
export const isEstimate = ({ status }: Pick<Repair, 'status'>, items: RepairItem[]) =>
  !isFinished({ status }) && (kindOfStatus(status).step !== 'LABOR' || items.some(isOpen));

/** Lines under the head of their group, or between two groups. */
export interface Block {
  head?: RepairItem;
  /** Only the head is printed. */
  isShort: boolean;
  lines: RepairItem[];
}

/** Work that was turned down is left out, and so are groups without any other; discounts stand with the sums. */
export function blocksOf(items: RepairItem[]): Block[] {
  const blocks: Block[] = [];
  let isInGroup = false;
  for (const item of withoutEmptyHeads(items)) {
    if (isGroupStart(item) || isGroupEnd(item)) {
      isInGroup = isGroupStart(item);
      if (isInGroup) blocks.push({ head: item, isShort: item.type === 'GH_START_S', lines: [] });
    } else if (item.status !== 'RJ' && !isDiscount(item)) {
      if (!isInGroup && (!blocks.length || blocks.at(-1)!.head)) blocks.push({ isShort: false, lines: [] });
      blocks.at(-1)!.lines.push(item);
    }
  }
  return blocks.filter(({ lines }) => lines.length);
}

export function amountOf(lines: RepairItem[], shop: Shop): number {
  const decimals = hasCents(shop) ? 2 : 0;
  const cents = lines.filter((line) => !isText(line)).map((line) => Math.round(lineAmount(line, decimals) * 100));
  return cents.reduce((sum, amount) => sum + amount, 0) / 100;
}

/** It begins with its percent, which the screen has written in its own form. */
export const discountName = (line: RepairItem, text: Translate, { addressCountry }: Pick<Shop, 'addressCountry'>) =>
  line.workDescription.replace(/^(\d+)\.(\d+ %)/, `$1${decimalMark(addressCountry)}$2`) ||
  text(`LBL.REPORT.INVOICE_CUSTOM.BODY_DISCOUNT_${kindOf(line).sum?.toUpperCase()}`);

/** A group that was made from a text says so in front of it. */
const withoutMark = (text: string) => text.replace(/^\s*Group:\s*/, '');
export const titleOf = ({ workDescription }: RepairItem) => withoutMark(workDescription);

/** What the customer came for. A repair that nobody has described is called after its first line. */
export const requestsOf = ({ description }: Pick<Repair, 'description'>) =>
  description.split(';').map(withoutMark).filter(Boolean);

/** What is to be printed of the notes. */
export const noteOf = ({ notes, notesPrint }: Pick<RepairItem, 'notes' | 'notesPrint'>) =>
  notesPrint === 'T' && notes?.trim() ? markup`<p>${notes.trim()}</p>` : undefined;

/** Of a group's head, and of the lines that it stands for when it is printed short. */
export const groupNotesOf = ({ head, isShort, lines }: Block) =>
  [...(head ? [head] : []), ...(isShort ? lines : [])].flatMap((line) => noteOf(line) ?? []);

const symbols: Record<string, string> = {
  CM: 'cm',
  FT: 'ft',
  FZ: 'fl oz',
  GA: 'gal',
  GR: 'g',
  IN: 'in',
  KG: 'kg',
  L: 'L',
  LB: 'lb',
  M: 'm',
  ML: 'ml',
  OZ: 'oz',
  PT: 'pt',
  QT: 'qt',
  YD: 'yd',
};
const countedIn = ['BX', 'KT', 'PR', 'RL', 'ST'];

function unitOf(code: string | null, text: Translate): string {
  if (!code) return '';
  return symbols[code] ?? (countedIn.includes(code) ? text(`LBL.UOM.COUNT_${code}`).toLowerCase() : '');
}

/** Hours of labor, the quantity of everything else. */
export function quantityOf(item: RepairItem, { text, shop }: { text: Translate; shop: Shop }): string {
  if (isLabor(item)) return `${fineFigure(item.workHours, shop)} h`;
  return [count(item.qty ?? 1, shop), unitOf(item.qtyUom, text)].filter(Boolean).join(' ');
}
