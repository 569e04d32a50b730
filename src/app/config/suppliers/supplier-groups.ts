import { hasStores } from '#core/clients/part-texts';
import type { PartSupplier, ShopSupplier } from '#model/supplier';

/** Without an id it isn't stored yet. */
export type Account = Partial<ShopSupplier> & Pick<ShopSupplier, 'supplierId' | 'status'>;

/** An account, or a supplier without one. */
export interface SupplierRow {
  partSupplier: PartSupplier;
  /** None where another one is added. */
  shopSupplier: Account | null;
  /** The account buys from a store that can be changed. */
  haveStores: boolean;
}

export interface SupplierGroup {
  id: string;
  /** Gives the title, and the place in the order. */
  partSupplier: PartSupplier;
  /** Of the group as such: the shop's login at PartsTech. */
  shopSupplier: Account | null;
  /** None where no supplier belongs to it. */
  suppliers: SupplierRow[] | null;
}

/** What the rows of a closed group are limited to. */
export const LIMITS = 2;
export const TOP_CONST = 'TOP';

export const isChannel = ({ smsPartnercompany }: PartSupplier) => smsPartnercompany === 'partstech';
export const isOnline = ({ smsPartnercompany }: PartSupplier) => smsPartnercompany === 'online';
/** Stands for the accounts that the shop has named itself. */
export const isOwn = ({ id }: Pick<PartSupplier, 'id'>) => id.includes('MORE_');
const isNapa = ({ id }: PartSupplier) => id.includes('NAPA');

const byPriority = (one: { partSupplier: PartSupplier }, other: { partSupplier: PartSupplier }) =>
  one.partSupplier.priority - other.partSupplier.priority;

export const blankAccount = (supplierId: string): Account => ({
  supplierId,
  ...{ preference: null, username: null, password: null, subscriptionLevel: null, subscriptionCode: null },
  ...{ entryId: null, locationId: null, credentials: null },
  status: 'submit',
});

const rowOf = (partSupplier: PartSupplier, shopSupplier: Account | null): SupplierRow => ({
  partSupplier,
  shopSupplier,
  haveStores: hasStores(partSupplier.id),
});

function rowsOf(supplier: PartSupplier, accounts: readonly Account[]): SupplierRow[] {
  const own = accounts
    .filter(({ supplierId }) => supplierId === supplier.id)
    .map((account) => rowOf(supplier, account));
  if (isNapa(supplier)) return [...own, rowOf(supplier, null)];
  return own.length || isOwn(supplier) ? own : [rowOf(supplier, blankAccount(supplier.id))];
}

/** Direct accounts, then whatever else is in use and searched by itself. */
function topOf(rows: readonly SupplierRow[]): SupplierRow[] {
  const sorted = rows.toSorted(byPriority);
  return [
    ...rows.filter(({ partSupplier }) => partSupplier.id === 'ADVN_DIR'),
    ...rows.filter(({ partSupplier }) => partSupplier.id === 'NAPA'),
    ...sorted.filter(({ partSupplier }) => partSupplier.parentId === 'ONLINE'),
    ...sorted.filter(({ partSupplier }) => partSupplier.parentId === 'NEXPART'),
  ];
}

/** `inUse` holds the ids of the accounts that are switched on, as the server knows them. */
export function groupsOf(
  suppliers: readonly PartSupplier[],
  accounts: readonly Account[],
  inUse: ReadonlySet<number>,
): SupplierGroup[] {
  const offered = suppliers.filter(({ status }) => status === 'ON');
  const roots = offered.filter(({ parentId }) => parentId.includes('ROOT'));
  const groups = new Map(roots.map((root) => [root.id.split('_DIR')[0], root]));
  const rows = offered.flatMap((supplier) => rowsOf(supplier, accounts));
  const isUsed = ({ partSupplier, shopSupplier }: SupplierRow) =>
    groups.has(partSupplier.parentId) && !!shopSupplier?.id && inUse.has(shopSupplier.id);
  return [...groups]
    .map(([id, partSupplier]): SupplierGroup => {
      const own = rows.filter((row) => row.partSupplier.parentId === id);
      const isEmpty = !offered.some(({ parentId }) => parentId === id);
      const shown =
        id === TOP_CONST ? topOf([...own, ...rows.filter(isUsed).filter((row) => !own.includes(row))]) : null;
      return {
        id,
        partSupplier,
        shopSupplier: accounts.find(({ supplierId }) => supplierId === id) ?? null,
        suppliers: shown ?? (isEmpty ? null : own.toSorted(byPriority)),
      };
    })
    .sort(byPriority);
}

/** What can be done with a row's account. */
export type Control = 'switch' | 'inProcess' | 'edit' | 'activate' | 'add';

export function controlOf({ partSupplier, shopSupplier }: SupplierRow): Control {
  if (isOnline(partSupplier)) return 'switch';
  if (!shopSupplier) return 'add';
  const { status, preference, supplierId } = shopSupplier;
  if (status === 'on') return preference && supplierId.includes('_PRTC') ? 'inProcess' : 'edit';
  return status === 'off' ? 'switch' : 'activate';
}

export function titleOf({ partSupplier, shopSupplier }: SupplierRow): string {
  const isNamed = isOwn(partSupplier) || shopSupplier?.supplierId.includes('NAPA');
  return (isNamed && shopSupplier?.preference) || partSupplier.nameFull;
}

/** Stands where a supplier has no logo. */
export const initialsOf = (name: string): string =>
  (name.match(/[\p{L}\p{N}]+/gu) ?? [])
    .slice(0, 2)
    .map((word) => word[0])
    .join('')
    .toUpperCase();
