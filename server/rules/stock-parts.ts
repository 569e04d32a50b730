import type { InventoryFilter } from '#model/inventory';
import { partByBarcode } from '../catalogue/parts.ts';
import { makers } from '../catalogue/records.ts';
import { type Condition, startsWith } from '../frame/conditions.ts';
import type { Sent } from '../frame/resource.ts';
import { plateKey } from '../frame/texts.ts';
import { MAKER, PART, type StoredOrder } from '../tables/part-order.ts';

export type Part = Pick<StoredOrder, 'shopId' | 'partNumber' | 'manufacturer'>;

/** A part and its maker, however they are written. */
const IS_MAKER = `${MAKER} IN (SELECT value FROM json_each(?))`;
export const IS_PART = `shopId = ? AND ${PART} = ? AND ${IS_MAKER}`;
export const keyOf = ({ shopId, partNumber, manufacturer }: Part) => [
  shopId,
  plateKey(partNumber),
  namesOf(manufacturer),
];

/** Some screens name a maker by its key, some by its full name. */
const makerNames = new Map(
  makers.flatMap(({ id, name, fullName }) => {
    const names = [id, name, fullName].map(plateKey);
    return names.map((known) => [known, JSON.stringify(names)]);
  }),
);
const namesOf = (manufacturer: string | null) =>
  makerNames.get(plateKey(manufacturer)) ?? JSON.stringify([plateKey(manufacturer)]);

/** Sums of quantities carry the small errors of binary fractions. */
export const roundQuantity = (quantity: number) => Math.round(quantity * 1_000_000) / 1_000_000;

export const isPieces = (unit: string | null) => !unit || unit.toUpperCase() === 'EA';

/** When it came. */
export const timeOf = ({ timeDone, transactionDate }: StoredOrder) => timeDone || transactionDate;

/** As numbers are compared. Scanners type the code on the box. */
export const numberTyped = (typed: unknown): string => plateKey(partByBarcode(String(typed ?? ''))?.number ?? typed);

/** The usual search for a part: numbers and makers that begin so, or just these. */
export function partConditions({
  partNumber,
  manufacturer,
  exactMatch,
}: Sent<Omit<InventoryFilter, 'category'>>): Condition[] {
  const [number, maker] = [numberTyped(partNumber), plateKey(manufacturer)];
  return exactMatch
    ? [
        [`${PART} = ?`, number],
        [IS_MAKER, maker && namesOf(maker)],
      ]
    : [startsWith(PART, number), startsWith(MAKER, maker)];
}
