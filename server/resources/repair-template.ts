import { TEMPLATE_VEHICLE_ID } from '#model/vehicle';
import { notFound } from '../frame/failure.ts';
import type { Resource } from '../frame/resource.ts';
import { fold } from '../frame/store.ts';
import { copyOf, Repairs, repairTable } from '../rules/repairs.ts';

/** How well a template's name fits the typed text. */
function matchOf(name: string, typed: string): 'TI' | 'TS' | 'TO' | undefined {
  const text = fold(name);
  if (text.startsWith(typed)) return 'TI';
  if (text.includes(` ${typed}`)) return 'TS';
  return text.includes(typed) ? 'TO' : undefined;
}

const resource: Resource = ({ get, store, secrets }) => {
  const repairs = new Repairs({ store, secrets });
  const records = store.open(repairTable);
  const templatesOf = (shopId: number) => records.find({ shopId, vehicleId: TEMPLATE_VEHICLE_ID });

  get('/shop/:shopId/repairTemplates', (call) =>
    templatesOf(call.ownShop()).map((template) => repairs.whole(template)),
  );

  get('/repairTemplate/templates', (call) => {
    const typed = fold(call.query.search).trim();
    return templatesOf(call.shopId)
      .map(({ id, description }) => ({ full: description, rpid: id, type: matchOf(description, typed) }))
      .filter(({ type }) => type)
      .sort((one, other) => one.type!.localeCompare(other.type!) || one.full.localeCompare(other.full));
  });

  get('/repair/:id/addRepairTemplate', { right: ['QUOTAS_AND_REPAIRS', 'myUpdate'], changes: true }, (call) => {
    const repair = call.own(records, call.id());
    const template = call.own(records, call.query.templateId);
    if (template.vehicleId !== TEMPLATE_VEHICLE_ID) throw notFound();
    return store.transaction(() => {
      repairs.addItems(
        repair.id,
        repairs.itemsOf(template.id).map((item) => copyOf(item)),
      );
      return repairs.whole(records.get(repair.id)!);
    });
  });
};
export default resource;
