/*
 * Lists a shop's repair templates, finds them by typed text and copies their lines into an order.
 * A template is an ordinary repair whose vehicle is `TEMPLATE_VEHICLE_ID`, so it is read with the
 * same `Repairs` and the same table. On the way into an order, `termsOf` replaces the rate and tax
 * that nobody has typed.
 */
import { TEMPLATE_VEHICLE_ID } from '#model/vehicle';
import { notFound } from '../frame/failure.ts';
import type { Resource } from '../frame/resource.ts';
import { READ_TEMPLATES } from '../frame/rights.ts';
import { fold } from '../frame/texts.ts';
import { areAdded } from '../rules/added-lines.ts';
import { hourFor, isRateTyped } from '../rules/labor-rates.ts';
import { copyOf } from '../rules/order-copies.ts';
import { Repairs } from '../rules/repairs.ts';
import { repairTable, type StoredItem, type StoredRepair } from '../tables/repair.ts';
import { shopTable } from '../tables/shop.ts';

/** Best first. */
const fits = ['TI', 'TS', 'TO'] as const;

/** How well a template's name fits the typed text. */
function matchOf(name: string, typed: string): (typeof fits)[number] | undefined {
  // `typed` has to be folded already. For "pads", "pads front" is `TI`, "brake pads" `TS` and
  // "notepads" `TO`. An empty text begins every name, so an empty search finds all templates.
  const text = fold(name);
  if (text.startsWith(typed)) return 'TI';
  if (text.includes(` ${typed}`)) return 'TS';
  return text.includes(typed) ? 'TO' : undefined;
}

const resource: Resource = ({ get, getAndChange, store, secrets }) => {
  const repairs = new Repairs({ store, secrets });
  const records = store.open(repairTable);
  const templatesOf = (shopId: number) => records.find({ shopId, vehicleId: TEMPLATE_VEHICLE_ID });

  /** A template can't know the rate and the tax of the day: those that were typed stay. */
  function termsOf(item: StoredItem, repair: StoredRepair): Partial<StoredItem> {
    // From template to template nothing is settled yet: rate and tax wait for a real order.
    if (repair.vehicleId === TEMPLATE_VEHICLE_ID) return {};
    const shop = store.open(shopTable).get(repair.shopId)!;
    const isLabor = item.type === 'L' || item.type === 'LD';
    // Another charge has no tax by itself, and is taxed like parts.
    const isUntaxed = item.type === 'OT' && (item.workTax ?? '') === '';
    // Kept in `repairTax` beside `workTax`, the rate marks the tax as the order's own, so that a
    // later change of the order can reach the line.
    const { taxPrcParts: repairTax } = repair;
    return {
      typedRate: undefined,
      ...(isLabor && !isRateTyped(item, shop) && { workPrice: hourFor(store, repair, item.type) }),
      ...(isUntaxed && { workTax: repairTax, repairTax }),
    };
  }

  get('/shop/:shopId/repairTemplates', READ_TEMPLATES, (call) =>
    templatesOf(call.ownShop()).map((template) => repairs.whole(template)),
  );

  get('/repairTemplate/templates', READ_TEMPLATES, (call) => {
    const typed = fold(call.query.search).trim();
    // Names that don't fit have no type and drop out before sorting, which the `type!` relies on.
    // Equal fits go by name.
    return templatesOf(call.shopId)
      .map(({ id, description }) => ({ full: description, rpid: id, type: matchOf(description, typed) }))
      .filter(({ type }) => type)
      .sort((one, other) => fits.indexOf(one.type!) - fits.indexOf(other.type!) || one.full.localeCompare(other.full));
  });

  // A GET that writes, hence `getAndChange` and the right to update the order.
  getAndChange('/repair/:id/addRepairTemplate', 'BY_RECORD', (call) => {
    const repair = call.own(repairTable, call.id(), 'myUpdate');
    const template = call.own(repairTable, call.query.templateId);
    // An ordinary order is refused as a source, and so is the template itself, which would
    // otherwise double its own lines.
    if (template.vehicleId !== TEMPLATE_VEHICLE_ID || template.id === repair.id) throw notFound();
    // The terms are spread last, so they win over the copied price and tax.
    const lines = repairs.itemsOf(template.id).map((item) => ({ ...copyOf(item), ...termsOf(item, repair) }));
    const items = repairs.itemsOf(repair.id);
    // A repeated request adds nothing, but still gets the whole order as its answer.
    if (!areAdded(lines, items, call.query.last)) repairs.addItems(repair.id, lines);
    // Read again, because `repair` was fetched before the lines were added.
    return repairs.whole(records.get(repair.id)!);
  });
};
export default resource;
