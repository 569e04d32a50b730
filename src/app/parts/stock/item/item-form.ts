import type { InventoryItem } from '#model/inventory';
import type { PartCategory } from '#model/part';
import { readNumber } from '#shared/lines/rules/line-numbers';
import { categoryIn } from '../lists/categories';

const texts = [
  'partNumber',
  'manufacturer',
  'internalCode',
  'category',
  'description',
  'specification',
  'qtyUnit',
  'salesAccount',
] as const;
/** Typed as texts. */
export const figures = ['qtyMinsale', 'qtyNotification', 'qtyOnhold', 'tax'] as const;

type Typed = (typeof texts)[number] | (typeof figures)[number];

/** An item as it is typed; numbers stay texts until they are sent. What is in stock follows from its movements. */
export interface ItemForm extends Record<Typed, string> {
  taxable: boolean;
}

export function formOf(item: Partial<InventoryItem>): ItemForm {
  const fields = [...texts, ...figures].map((name) => [name, String(item[name] ?? '')]);
  return { ...(Object.fromEntries(fields) as Record<Typed, string>), taxable: item.taxable === 'y' };
}

/** What the typed texts say. */
export function fieldsOf(form: Partial<ItemForm>): Partial<InventoryItem> {
  const entries = Object.entries(form).map(([name, value]) => {
    if (name === 'taxable') return [name, value ? 'y' : 'n'];
    return [name, figures.some((figure) => figure === name) ? readNumber(value as string) : value];
  });
  return Object.fromEntries(entries) as Partial<InventoryItem>;
}

/** An item without a description is called by its category. */
export function describe({ description, specification }: ItemForm, category: PartCategory | undefined): string {
  return description || [categoryIn(category?.nameShort), specification].filter(Boolean).join(' - ');
}
