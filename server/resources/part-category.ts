/*
 * Gives any worker the catalogue's part categories in their own language, and the values that fit
 * a category's own field. The list can be narrowed to what the shop has in stock.
 */
import type { PartCategory } from '#model/part';
import { nameIn } from '../catalogue/names.ts';
import { categories } from '../catalogue/records.ts';
import type { Resource } from '../frame/resource.ts';
import { fold } from '../frame/texts.ts';
import { categoryOf, codesWithin } from '../rules/part-categories.ts';
import { CATEGORY, inventoryTable } from '../tables/inventory.ts';

/**
 * Categories name their parent by id, while pages work with codes. No parent, or an unknown one,
 * gives null.
 */
const codeOf = (id: string | undefined) => categories.find((category) => category.id === id)?.code ?? null;

const resource: Resource = ({ get, store }) => {
  store.open(inventoryTable);
  const inUse = (shopId: number) =>
    store.prepare(`SELECT DISTINCT ${CATEGORY} AS code FROM inventory WHERE shopId = ?`).all(shopId);

  /** With a shop, only those that its stock uses. */
  get('/parts/category/all', 'ANY_WORKER', (call): PartCategory[] => {
    // The query's shopId is just a switch; the stock read is that of call.shopId. A shop with
    // empty stock gets an empty list, not all categories.
    const used = call.query.shopId && inUse(call.shopId).map(({ code }) => Number(code));
    const { language } = call.worker;
    // A parent stays if any code within it is in stock, so the kept children still have it above
    // them.
    const isWanted = (code: number) => !used || codesWithin(code).some((within) => used.includes(within));
    return categories
      .filter(({ code }) => isWanted(code))
      .map(({ code, name, parent, specification, example }) => ({
        id: code,
        code,
        nameShort: nameIn(language, name),
        nameFull: [...(parent ? [categoryOf(codeOf(parent))!.name] : []), name]
          .map((text) => nameIn(language, text))
          .join(': '),
        parentId: codeOf(parent),
        rootId: codeOf(parent) ?? code,
        imageIcon: null,
        language,
        originPath: null,
        specificationLabel: specification ?? null,
        specificationExample: example ?? null,
      }));
  });

  /** What may stand in the category's own field. */
  get('/parts/category/specifications', 'ANY_WORKER', (call) => {
    // Nothing typed matches every value, and an unknown code gives an empty list.
    const typed = fold(call.query.specification).trim();
    return (categoryOf(call.query.code)?.values ?? []).filter((value) => fold(value).includes(typed));
  });
};
export default resource;
