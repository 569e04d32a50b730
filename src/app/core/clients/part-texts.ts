import type { Warranty } from '#model/part';
import type { PartSupplier } from '#model/supplier';

/** The catalog's key of a manufacturer. */
export function manufacturerKey(name: string): string {
  return name.toLowerCase().replace(/[/\\ ]/g, '_');
}

/** The catalog holds names without slashes. */
export function withoutSlashes(name: string | null | undefined): string {
  return (name ?? '').replace(/[/\\]/g, '_');
}

/** The pairs of a text like 'id:NAPA;PN:123;MR:bosch'. */
export function textPairs(text: string): [key: string, value: string][] {
  return text
    .split(';')
    .filter(Boolean)
    .map((pair) => {
      const [key, ...value] = pair.split(':');
      return [key, value.join(':')];
    });
}

/** Such a warranty begins with the supplier's id of four characters. */
export function isSupplierWarranty(warranty: string): boolean {
  return warranty[4] === ':';
}

/** A warranty that nobody lists; a long one is its own text under a short code. */
export function unlistedWarranty(warranty: string, manufacturerId: string): Warranty {
  const isLong = warranty.length > 128;
  const bySupplier = isSupplierWarranty(warranty);
  return {
    warrantyCode: isLong ? `${warranty.slice(0, 30)}...` : warranty,
    warrantyText: isLong ? warranty.slice(bySupplier ? 5 : 0) : null,
    ...(bySupplier ? { supplierId: warranty.slice(0, 4) } : { manufacturerId }),
  };
}

export interface WebPage {
  url: string;
  name: string;
}

/** The pages of a part, which begin with the id of a supplier like its warranties do. */
export function webPages(links: string[] | null | undefined, suppliers: PartSupplier[]): WebPage[] {
  return (links ?? []).flatMap((link) =>
    suppliers
      .filter(({ id }) => link.startsWith(`${id.slice(0, 4)}:`))
      .map(({ nameFull }) => ({ url: link.slice(5).trim(), name: nameFull })),
  );
}

/** Of these suppliers the shop chooses a store. */
export const hasStores = (supplierId: string): boolean => ['AZON', 'ADVN_DIR', 'ORLY'].includes(supplierId);
