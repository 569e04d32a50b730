import type { CatalogNode, EstimateCatalogKey, TitleTexts } from '#model/labor';
import { EMPTY_KEY } from '#model/labor';
import type { MaintenanceItem } from '#model/maintenance';
import { type EstimateCategory, MAINTENANCE } from '../system-list/shown-categories';

/** Something that can be done: a job of the labor catalog, or an operation of the factory's maintenance. */
export interface EstimateChild {
  name: string;
  keys?: EstimateCatalogKey;
  item?: MaintenanceItem;
  isOptional: boolean;
  texts: TitleTexts;
}

/** One panel: the jobs on one thing, or the maintenance that falls due together. */
export interface EstimateOperation {
  id: string;
  /** The categories above it. */
  path: string[];
  name: string;
  intervalMileage?: number | null;
  texts: TitleTexts;
  children: EstimateChild[];
  maintenance?: {
    /** Its header among the lines of a repair. */
    headerTitle: string;
    popupInfo: string;
  };
}

export type Category = EstimateCategory<EstimateOperation>;

export interface Catalog {
  /** Each top category stands before its own. */
  categories: Category[];
  operations: EstimateOperation[];
}

const order = new Intl.Collator(undefined, { sensitivity: 'base', numeric: true });

/** The order of the panels: what is due by miles first, the soonest before the others. */
export const inOrder = (operations: EstimateOperation[]): EstimateOperation[] =>
  operations.toSorted((one, other) => (one.intervalMileage || Infinity) - (other.intervalMileage || Infinity) || 0);

const named = (node: CatalogNode) => (node.id === EMPTY_KEY ? '' : node.name);

function childrenOf(title: CatalogNode): EstimateChild[] {
  return title.children.flatMap((action) =>
    action.children.map((extension) => ({
      name: [[title.name, named(action)].filter(Boolean).join(' '), named(extension)].filter(Boolean).join(' - '),
      keys: extension.keys,
      isOptional: extension.parentType === 'OPTIONAL',
      texts: {
        Description: extension.description as string | null,
        Symptoms: extension.symptoms,
        BestPractices: extension.bestPractices,
      },
    })),
  );
}

const operationOf = (title: CatalogNode, path: string[]): EstimateOperation => ({
  id: title.keys?.join('-') ?? `${path.join('-')}-${title.id}`,
  path,
  name: title.name,
  texts: title.type === 'TITLE' ? ((title.description as TitleTexts | undefined) ?? {}) : {},
  children: childrenOf(title),
});

/** The tree of the labor catalog, by its categories. */
export function categoriesOf(root: CatalogNode): Category[] {
  return root.children
    .toSorted((one, other) => order.compare(one.name, other.name))
    .flatMap((top) => {
      const subcategories = top.children.map((sub) => ({
        // Several categories have one of that name.
        id: `${top.id}-${sub.id}`,
        parentId: top.id,
        type: 'SUBCATY',
        name: sub.name,
        children: sub.children.map((title) => operationOf(title, [top.name, sub.name])),
      }));
      const children = subcategories.flatMap((sub) => sub.children);
      return [{ id: top.id, parentId: 'ROOT', type: null, name: top.name, children }, ...subcategories];
    });
}

/** All of the maintenance, where there is any, and then the labor. */
export function toCatalog(maintenance: EstimateOperation[], name: string, labor: Category[]): Catalog {
  const groups = maintenance.length
    ? [{ id: MAINTENANCE, parentId: 'ROOT', type: null, name, children: maintenance }]
    : [];
  const categories = [...groups, ...labor];
  return {
    categories,
    operations: categories.filter(({ parentId }) => parentId === 'ROOT').flatMap(({ children }) => children),
  };
}
