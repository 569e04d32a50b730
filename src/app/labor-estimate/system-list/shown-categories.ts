/** A branch of the labor catalog, or all maintenance, whose id is "maintenance". */
export interface EstimateCategory<Entry = unknown> {
  id: number | string;
  /** "ROOT" of a top-level category. */
  parentId: number | string;
  /** "SUBCATY" of all others. */
  type?: string | null;
  name: string;
  children: Entry[];
}

export type ChosenCategory = Partial<Omit<EstimateCategory, 'children'>>;

export const MAINTENANCE = 'maintenance';

export const isSubcategory = ({ type }: Pick<EstimateCategory, 'type'>) => type === 'SUBCATY';

/** Ids come as numbers and as texts. */
export const isSame = (one: unknown, other: unknown) => String(one) === String(other);

/** Those with entries: all at the top, and below them the branch that is open. */
export function shownCategories<C extends EstimateCategory>(categories: C[], chosen: ChosenCategory): C[] {
  return categories.filter((category) => {
    const { parentId, children } = category;
    if (!children.length) return false;
    if (isSame(parentId, 'ROOT')) return true;
    return isSubcategory(category) && (isSame(parentId, chosen.id) || isSame(parentId, chosen.parentId));
  });
}
