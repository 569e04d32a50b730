import type { EbaySearchPage, NapaSearchPage, PartSearchRecord, PartSpec } from '#model/part';
import type { ShopSupplier } from '#model/supplier';

/**
 * All accounts' parts behind a summary, each naming the store it lies in.
 * An account that failed has no result; without a count, what came is all there is.
 */
export function napaPage(answer: NapaSearchPage, accounts: ShopSupplier[]): PartSearchRecord[] {
  const found = Object.entries(answer.supplierIdNapaPartsBeanMap ?? {}).map(([id, result]) => {
    const parts = once(result?.partsSpecBeanList ?? []);
    const count = { lastIndex: result?.lastPartIndex ?? parts.length, allCount: result?.totalRows ?? parts.length };
    return { id, parts, count };
  });
  const total = (name: 'allCount' | 'lastIndex') => found.reduce((sum, { count }) => sum + Math.max(0, count[name]), 0);
  return [
    {
      allCount: total('allCount'),
      lastIndex: total('lastIndex'),
      suppliers: Object.fromEntries(found.map(({ id, count }) => [id, count])),
    },
    ...found.flatMap(({ id, parts }) => {
      const store = accounts.find((account) => String(account.id) === id)?.locationId ?? '';
      return parts.map((part) => ({ ...part, supplier: [`NAPA${store}`] }));
    }),
  ];
}

export function ebayPage({ totalRows, partsSpecBeanList }: EbaySearchPage): PartSearchRecord[] {
  const parts = once(partsSpecBeanList ?? []);
  return [{ allCount: totalRows ?? parts.length }, ...parts];
}

/** Some channels wrap their list. */
export function plainPage(answer: PartSpec[] | { data: PartSpec[] | null } | null): PartSpec[] {
  return once((Array.isArray(answer) ? answer : answer?.data) ?? []);
}

/** Some say everything twice. */
function once(parts: PartSpec[]): PartSpec[] {
  return [...new Map(parts.map((part) => [JSON.stringify(part), part])).values()];
}
