import type { EbaySearchPage, NapaSearchPage, PartSearchRecord, PartSpec } from '#model/part';
import type { ShopSupplier } from '#model/supplier';

/** All accounts' parts behind a summary, each naming the store it lies in. */
export function napaPage(answer: NapaSearchPage, accounts: ShopSupplier[]): PartSearchRecord[] {
  const found = Object.entries(answer.supplierIdNapaPartsBeanMap ?? {});
  const total = (count: 'totalRows' | 'lastPartIndex') =>
    found.reduce((sum, [, result]) => sum + Math.max(0, result[count]), 0);
  return [
    {
      allCount: total('totalRows'),
      lastIndex: total('lastPartIndex'),
      suppliers: Object.fromEntries(
        found.map(([id, { lastPartIndex, totalRows }]) => [id, { lastIndex: lastPartIndex, allCount: totalRows }]),
      ),
    },
    ...found.flatMap(([id, { partsSpecBeanList }]) => {
      const store = accounts.find((account) => String(account.id) === id)?.locationId ?? '';
      return (partsSpecBeanList ?? []).map((part) => ({ ...part, supplier: [`NAPA${store}`] }));
    }),
  ];
}

export function ebayPage({ totalRows, partsSpecBeanList }: EbaySearchPage): PartSearchRecord[] {
  return [{ allCount: totalRows }, ...(partsSpecBeanList ?? [])];
}

/** Some channels wrap their list. */
export function plainPage(answer: PartSpec[] | { data: PartSpec[] | null } | null): PartSpec[] {
  return (Array.isArray(answer) ? answer : answer?.data) ?? [];
}
