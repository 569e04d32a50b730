import { readNumber } from '#model/numbers';
import type { DiscountType, RepairItem } from '#model/repair';
import { formatAmount, formatNumber } from './line-numbers';

/** A line as it is typed; numbers stay texts until they are sent. */
export interface LineForm {
  workDescription: string;
  workPrice: string;
  workHours: string;
  qty: string;
  timeDone: string;
  /** Whom their field named when they were typed; empty before that. */
  typedFor: string;
  /** Percent. */
  workTax: string;
  qtyUom: string;
  notes: string;
  isNotePrinted: boolean;
  status: RepairItem['status'];
  workerId: string;
  /** As the dialog has worked it out. */
  discountType: DiscountType | null;
  discountPercent: number | null;
}

/** What a line that isn't there yet already has. */
export type NewLine = Partial<RepairItem> & Pick<RepairItem, 'type' | 'status' | 'workDescription'>;

const textOf = (value: unknown) => (value === null || value === undefined ? '' : String(value));
const hoursText = (value: number | null | undefined) =>
  value === null || value === undefined ? '' : formatNumber(value);

export const formOf = (line: NewLine): LineForm => ({
  workDescription: line.workDescription,
  workPrice: line.workPrice === null || line.workPrice === undefined ? '' : formatAmount(line.workPrice),
  workHours: hoursText(line.workHours),
  qty: textOf(line.qty),
  timeDone: hoursText(line.timeDone),
  typedFor: '',
  workTax: textOf(line.workTax),
  qtyUom: textOf(line.qtyUom),
  notes: textOf(line.notes),
  isNotePrinted: line.notesPrint === 'T',
  status: line.status,
  workerId: textOf(line.workerId),
  discountType: line.discountType ?? null,
  discountPercent: line.discountPercent ?? null,
});

/** Typed as texts. */
const figures = {
  workPrice: 'money',
  workHours: 'hours',
  qty: 'count',
  timeDone: 'hours',
  workTax: 'percent',
} as const;

const isRead = (text: string, name: keyof typeof figures) => {
  const number = readNumber(text, figures[name]);
  return number !== null && (name !== 'timeDone' || number >= 0);
};
/** Where a text stands that is no number: it would be lost, and waits to be mended. Nobody has worked less than no hours. */
export const unreadIn = (form: LineForm) =>
  (Object.keys(figures) as (keyof typeof figures)[]).find((name) => form[name].trim() && !isRead(form[name], name));
/** They stand behind "More". */
export const isBehindMore = (name: keyof LineForm) => name === 'timeDone' || name === 'workTax';

/** What the typed texts say. */
const readers: { [K in keyof LineForm]: (value: LineForm[K]) => Partial<RepairItem> } = {
  workDescription: (workDescription) => ({ workDescription }),
  workPrice: (text) => ({ workPrice: readNumber(text, figures.workPrice) }),
  workHours: (text) => ({ workHours: readNumber(text, figures.workHours) }),
  qty: (text) => ({ qty: readNumber(text, figures.qty) }),
  timeDone: (text) => ({ timeDone: readNumber(text, figures.timeDone) }),
  // It goes beside the line.
  typedFor: () => ({}),
  workTax: (text) => ({ workTax: readNumber(text, figures.workTax) ?? '' }),
  qtyUom: (qtyUom) => ({ qtyUom }),
  notes: (notes) => ({ notes }),
  isNotePrinted: (isPrinted) => ({ notesPrint: isPrinted ? 'T' : 'F' }),
  status: (status) => ({ status }),
  workerId: (id) => ({ workerId: Number(id) || null }),
  discountType: (discountType) => ({ discountType }),
  discountPercent: (discountPercent) => ({ discountPercent }),
};

export function fieldsOf(form: Partial<LineForm>): Partial<RepairItem> {
  const read = Object.entries(form).map(([name, value]) => readers[name as keyof LineForm](value as never));
  return Object.assign({}, ...read) as Partial<RepairItem>;
}

/** Only what the user has changed since the form was opened: others may have changed the rest. */
export function changedFields(opened: LineForm, form: LineForm): Partial<RepairItem> {
  const changes = Object.entries(form).filter(([name, value]) => value !== opened[name as keyof LineForm]);
  return fieldsOf(Object.fromEntries(changes));
}
