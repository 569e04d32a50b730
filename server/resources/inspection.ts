import {
  type BodyDamage,
  inspectionCheckFields,
  inspectionOtherFields,
  markerTypes,
  type VehicleInspection,
} from '#model/inspection';
import { AppSection, type PermissionAction } from '#model/worker';
import { Access } from '../frame/access.ts';
import { type Field, type Fields, number, oneOf, optionalText, readFields, readRecord } from '../frame/fields.ts';
import type { Call, Resource, RouteOptions } from '../frame/resource.ts';
import { type Store, table } from '../frame/store.ts';
import { repairItemTable, repairTable } from '../rules/repairs.ts';
import { inspectionTable } from './inspection-template.ts';
import { vehicleTable } from './vehicle.ts';

const damageTable = table<BodyDamage>('body_damage', ['vehicleId']);

type CheckField = (typeof inspectionCheckFields)[number];
type OtherField = (typeof inspectionOtherFields)[number];

/** Every check is there from the beginning: to the client one that is missing counts as done. */
const inspectionFields = {
  ...(Object.fromEntries(inspectionCheckFields.map((field) => [field, oneOf(['G', 'Y', 'R', 'N'], null)])) as Record<
    CheckField,
    Field<VehicleInspection[CheckField]>
  >),
  ...(Object.fromEntries(inspectionOtherFields.map((field) => [field, optionalText])) as Record<
    OtherField,
    Field<string | null>
  >),
  dateCheck: number,
  title: optionalText,
  price: number,
  hours: number,
  comments: optionalText,
} satisfies Fields<Omit<VehicleInspection, 'id' | 'shopId' | 'vehicleId' | 'repairItemId'>>;

const percent: Field<number> = {
  empty: 0,
  read: (value, name) => Math.min(100, Math.max(0, Math.round(number.read(value, name)!))),
};
const damageFields: Fields<Omit<BodyDamage, 'id' | 'vehicleId' | 'timeCreated'>> = {
  side: oneOf(['RIGHT', 'TOP', 'LEFT'], 'TOP'),
  pointX: percent,
  pointY: percent,
  pointType: oneOf(markerTypes, 'UD'),
  severity: oneOf(['GREEN', 'YELLOW', 'RED'], 'GREEN'),
  description: optionalText,
};

export function removeInspectionOf(store: Store, repairItemId: number): void {
  const inspections = store.open(inspectionTable);
  for (const inspection of inspections.find({ repairItemId })) inspections.remove(inspection.id);
}

export function removeDamages(store: Store, vehicleId: number): void {
  const damages = store.open(damageTable);
  for (const damage of damages.find({ vehicleId })) damages.remove(damage.id);
}

const resource: Resource = ({ get, post, put, delete: remove, store }) => {
  const access = new Access(store);
  const inspections = store.open(inspectionTable);
  const damages = store.open(damageTable);
  const vehicles = store.open(vehicleTable);

  /** Templates belong to the settings, inspections to the repair that they are made for. */
  const demand = (call: Call, { vehicleId }: Pick<VehicleInspection, 'vehicleId'>, action: PermissionAction) =>
    access.demand(call.worker, vehicleId ? AppSection.QUOTAS_AND_REPAIRS : AppSection.CONFIGURATIONS, action);

  get('/vehicle/inspection/shop/:shopId/:id', (call) => {
    call.ownShop();
    return call.own(inspections, call.id());
  });
  get('/vehicle/inspection/:id', (call) => call.own(inspections, call.id()));
  get('/vehicle/inspection/:repairItemId/findByRepairItem', (call) =>
    inspections.find({ shopId: call.shopId, repairItemId: call.id('repairItemId') }),
  );

  // The id that it comes with is that of the template it was made from.
  post('/vehicle/inspection', (call) => {
    const body = call.body<Partial<VehicleInspection>>();
    const vehicleId = body.vehicleId ? call.own(vehicles, body.vehicleId).id : 0;
    const item = body.repairItemId ? store.open(repairItemTable).get(Number(body.repairItemId)) : undefined;
    if (body.repairItemId) call.own(store.open(repairTable), item?.repairId);
    demand(call, { vehicleId }, 'myCreate');
    const record = readRecord(inspectionFields, body);
    return inspections.insert({ ...record, shopId: call.shopId, vehicleId, repairItemId: item?.id ?? 0 });
  });

  put('/vehicle/inspection', (call) => {
    const body = call.body<Partial<VehicleInspection>>();
    const former = call.own(inspections, body.id);
    demand(call, former, 'myUpdate');
    return inspections.merge({ ...readFields(inspectionFields, body), id: former.id });
  });

  remove('/vehicle/inspection/:id', (call) => {
    const inspection = call.own(inspections, call.id());
    demand(call, inspection, 'myDelete');
    inspections.remove(inspection.id);
    return true;
  });

  // Damages marked on the pictures of the body

  const mayUpdate: RouteOptions = { right: [AppSection.QUOTAS_AND_REPAIRS, 'myUpdate'] };
  const ownDamage = (call: Call, id: unknown) => {
    const damage = damages.get(Number(id));
    call.own(vehicles, damage?.vehicleId);
    return damage!;
  };

  get('/vehicle/bodydamage/:vehicleId/findByVehicle', (call) =>
    damages
      .find({ vehicleId: call.own(vehicles, call.id('vehicleId')).id })
      .sort((one, other) => one.timeCreated - other.timeCreated),
  );

  post('/vehicle/bodydamage', mayUpdate, (call) => {
    const body = call.body<Partial<BodyDamage>>();
    const vehicleId = call.own(vehicles, body.vehicleId).id;
    return damages.insert({ ...readRecord(damageFields, body), vehicleId, timeCreated: Date.now() });
  });

  put('/vehicle/bodydamage', mayUpdate, (call) => {
    const body = call.body<Partial<BodyDamage>>();
    return damages.merge({ ...readFields(damageFields, body), id: ownDamage(call, body.id).id });
  });

  remove('/vehicle/bodydamage/:id', mayUpdate, (call) => {
    damages.remove(ownDamage(call, call.id()).id);
    return true;
  });
};
export default resource;
