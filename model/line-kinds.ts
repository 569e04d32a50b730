import type { WorkflowStep } from './workflow.ts';

export type SumName = 'Labor' | 'Parts' | 'Other';

interface LineKind {
  /** A line that is charged, a discount, a text, or the first or last line of a group. */
  role: 'charge' | 'discount' | 'text' | 'start' | 'end';
  /** The sum that it adds to, or that a discount is taken off. */
  sum: SumName | null;
  /** What its price is multiplied by. */
  count: 'workHours' | 'qty' | null;
  /** Where in the shop it is done. */
  step: WorkflowStep | null;
}

const text = { sum: null, count: null, step: null } as const;
const discount = { role: 'discount', count: null, step: null } as const;

/** What each kind of line is, for totals, documents, screens and statuses alike. With _S a group is printed short. */
export const lineKinds = {
  L: { role: 'charge', sum: 'Labor', count: 'workHours', step: 'LABOR' },
  P: { role: 'charge', sum: 'Parts', count: 'qty', step: 'PART_DELIVERY' },
  /** Inspection. */
  LD: { role: 'charge', sum: 'Labor', count: 'workHours', step: 'CHECK' },
  /** On-board diagnostics. */
  OD: { role: 'charge', sum: 'Labor', count: 'workHours', step: 'CHECK' },
  OT: { role: 'charge', sum: 'Other', count: 'qty', step: null },
  GH: { role: 'text', ...text },
  GH_START: { role: 'start', ...text },
  GH_END: { role: 'end', ...text },
  GH_START_S: { role: 'start', ...text },
  GH_END_S: { role: 'end', ...text },
  DISCOUNT_L: { ...discount, sum: 'Labor' },
  DISCOUNT_P: { ...discount, sum: 'Parts' },
} as const satisfies Record<string, LineKind>;

export type RepairItemType = keyof typeof lineKinds;
export const repairItemTypes = Object.keys(lineKinds) as RepairItemType[];

interface Typed {
  type: RepairItemType;
}
export const kindOf = ({ type }: Typed): LineKind => lineKinds[type];

export const isDiscount = (line: Typed) => kindOf(line).role === 'discount';
/** The one that a customer's loyalty points buy: the server works it out. */
export const isLoyalty = ({ qtyUom }: { qtyUom?: string | null }) => qtyUom === 'LT';
export const isGroupStart = (line: Typed) => kindOf(line).role === 'start';
export const isGroupEnd = (line: Typed) => kindOf(line).role === 'end';
/** Has a status, a technician and a tax. */
export const isOrdinary = (line: Typed) => kindOf(line).role === 'charge';
/** Texts, and the first and last lines of groups. */
export const isText = (line: Typed) => !kindOf(line).sum;
/** Has hours, where others have a quantity. */
export const isLabor = (line: Typed) => kindOf(line).count === 'workHours';

/** For each line, whether it lies between the start and the end of a group. */
export function insideGroups(lines: readonly Typed[]): boolean[] {
  let isInside = false;
  return lines.map((line) => {
    if (isGroupStart(line) || isGroupEnd(line)) isInside = isGroupStart(line);
    return isInside && !isGroupStart(line);
  });
}

/** Hyphens in front, units such as (EA), blanks at the end. */
const NOT_SEARCHED = /^[-\s]+|(?<!\()\(+[A-Za-z]+\)+|(?<!\s)\s+$/g;

/** The words by which a line's part is looked for. */
export const lineKeyword = ({ workDescription }: { workDescription: string }): string =>
  workDescription.replace(NOT_SEARCHED, '');
