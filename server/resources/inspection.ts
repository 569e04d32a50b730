/*
 * Serves vehicle inspections, the templates they are made from, and the damage markers on the
 * pictures of a body. Templates and inspections share one table: a record with vehicleId 0 is a
 * template and falls under the settings, one with a vehicle is work on that vehicle, and demand
 * picks the permission by this. Records named in a call go through call.own before the right to
 * the work is checked. A change to a vehicle's inspection is then handed to followInspection with
 * its state before and after, while markers are found by ownMarker, which accepts two kinds of id.
 */
import {
  type BodyDamage,
  inspectionCheckFields,
  inspectionOtherFields,
  markerTypes,
  type VehicleInspection,
} from '#model/inspection';
import { isFinished } from '#model/repair-status';
import { AppSection, type PermissionAction } from '#model/worker';
import { amount, type Field, type Fields, grouped, long, number, oneOf, optionalText } from '../frame/fields.ts';
import { translator } from '../frame/labels.ts';
import type { Call, Resource } from '../frame/resource.ts';
import { READ_CUSTOMERS, READ_TEMPLATES, UPDATE_REPAIRS } from '../frame/rights.ts';
import { restoreInspected } from '../rules/bin.ts';
import { followInspection } from '../rules/concerns.ts';
import { visitOf } from '../rules/inspections.ts';
import { remove as removeRecord, removeDamage } from '../rules/removal.ts';
import { finished } from '../rules/repairs.ts';
import { ShopConfigs } from '../rules/shop-configs.ts';
import { languageAt } from '../rules/shop-texts.ts';
import { demandWork, workOn } from '../rules/whose-work.ts';
import { damageTable, inspectionTable } from '../tables/inspection.ts';
import { repairItemTable } from '../tables/repair.ts';
import { vehicleTable } from '../tables/vehicle.ts';

type CheckField = (typeof inspectionCheckFields)[number];
type OtherField = (typeof inspectionOtherFields)[number];

/** Every check is there from the beginning: to the client one that is missing counts as done. */
const inspectionFields = {
  ...(Object.fromEntries(inspectionCheckFields.map((field) => [field, oneOf(['G', 'Y', 'R', 'N'], null)])) as Record<
    CheckField,
    Field<VehicleInspection[CheckField]>
  >),
  ...(Object.fromEntries(inspectionOtherFields.map((field) => [field, long(optionalText)])) as Record<
    OtherField,
    Field<string | null>
  >),
  dateCheck: number,
  title: optionalText,
  price: grouped(number),
  hours: number,
  comments: long(optionalText),
} satisfies Fields<Omit<VehicleInspection, 'id' | 'shopId' | 'vehicleId' | 'repairItemId'>>;

/**
 * A place on the picture as a whole percentage, rounded first and then held between 0 and 100:
 * 49.6 becomes 50, 130 becomes 100 and -4 becomes 0. A null from number.read would round to 0.
 */
const percent: Field<number> = {
  empty: 0,
  read: (value, name) => Math.min(100, Math.max(0, Math.round(number.read(value, name)!))),
};
const damageFields: Fields<Omit<BodyDamage, 'id' | 'vehicleId'>> = {
  side: oneOf(['RIGHT', 'TOP', 'LEFT'], 'TOP'),
  pointX: percent,
  pointY: percent,
  pointType: oneOf(markerTypes, 'UD'),
  severity: oneOf(['GREEN', 'YELLOW', 'RED'], 'GREEN'),
  description: long(optionalText),
  // By the clock of the screen, which finds a marker again by it when the answer got lost.
  timeCreated: amount,
};

const resource: Resource = ({ get, post, put, delete: remove, store, secrets }) => {
  const inspections = store.open(inspectionTable);
  const damages = store.open(damageTable);
  const configs = new ShopConfigs({ store, secrets });

  /** Templates belong to the settings; an inspection is work on the repair that it is made for. */
  function demand(
    call: Call,
    inspection: Pick<VehicleInspection, 'vehicleId' | 'repairItemId'>,
    action: PermissionAction,
  ): void {
    // visitOf may find nothing; the fallback with flat() then makes an empty list instead of one
    // that holds undefined.
    if (inspection.vehicleId) demandWork(call, [visitOf(store, inspection) ?? []].flat());
    else call.demand(AppSection.CONFIGURATIONS, action);
  }

  get('/vehicle/inspection/shop/:shopId/:id', READ_TEMPLATES, (call) => {
    call.ownShop();
    return call.own(inspectionTable, call.id());
  });
  get('/vehicle/inspection/:id', READ_TEMPLATES, (call) => call.own(inspectionTable, call.id()));
  get('/vehicle/inspection/:repairItemId/findByRepairItem', READ_TEMPLATES, (call) =>
    inspections.find({ shopId: call.shopId, repairItemId: call.id('repairItemId') }),
  );

  // The id that it comes with is that of the template it was made from.
  post('/vehicle/inspection', 'BY_RECORD', (call) => {
    const body = call.body<Partial<VehicleInspection>>();
    // An absent id or 0 stays 0, which makes the record a template. Any other id has to get
    // through call.own before it is stored.
    const vehicleId = body.vehicleId ? call.own(vehicleTable, body.vehicleId).id : 0;
    const repairItemId = body.repairItemId ? call.own(repairItemTable, body.repairItemId).id : 0;
    demand(call, { vehicleId, repairItemId }, 'myCreate');
    // Two may open a line at the same time: both go on with one inspection.
    const [begun] = repairItemId ? inspections.find({ shopId: call.shopId, repairItemId }) : [];
    // The inspection already there is returned as it is, and the fields of this call are dropped.
    // Without a repair line nothing is looked up, so posting a template adds a new one each time.
    if (begun) return begun;
    // The ids are set here from the checked values, not from inspectionFields, which has none of
    // them.
    return inspections.insert({ ...call.record(inspectionFields), shopId: call.shopId, vehicleId, repairItemId });
  });

  put('/vehicle/inspection', 'BY_RECORD', (call) => {
    const { id } = call.body<Partial<VehicleInspection>>();
    // Has to come before call.own, so that the lookup finds the inspection as it stands after any
    // restoring.
    restoreInspected({ store, secrets }, call.shopId, Number(id));
    const former = call.own(inspectionTable, id);
    demand(call, former, 'myUpdate');
    const repair = visitOf(store, former);
    // Refuses before anything is merged, so a finished repair keeps the inspection it was finished
    // with. Where visitOf finds no repair, the check is passed over.
    if (repair && isFinished(repair)) throw finished(repair.id, 'INSPECTED');
    // The id comes last and from the former record, so the merge goes to the very record whose
    // rights were checked.
    const inspection = inspections.merge({ ...call.changes(inspectionFields, former), id: former.id });
    const text = translator(languageAt(configs, call.shopId));
    // Needs the state from before the merge too, which is why former is read first. Templates have
    // no vehicle and nothing that follows from them.
    if (former.vehicleId) followInspection(store, inspection, text, former);
    return inspection;
  });

  remove('/vehicle/inspection/:id', 'BY_RECORD', (call) => {
    const inspection = call.own(inspectionTable, call.id());
    demand(call, inspection, 'myDelete');
    // In this function remove registers a DELETE route, hence the other name for the rule that
    // takes the record out.
    removeRecord(store, inspectionTable, inspection.id);
    return true;
  });

  // Damages marked on the pictures of the body

  get('/vehicle/bodydamage/:vehicleId/findByVehicle', READ_CUSTOMERS, (call) =>
    damages
      .find({ vehicleId: call.own(vehicleTable, call.id('vehicleId')).id })
      .sort((one, other) => one.timeCreated - other.timeCreated),
  );

  /** A screen in a dead spot doesn't know the number of a new marker yet: it names it by its time, below zero. */
  function numberOf(call: Call, id: number): number | undefined {
    // Written as a negation so that NaN, which a missing or unreadable id turns into, also goes on
    // to call.own and isn't searched for as a time.
    if (!(id < 0)) return id;
    const { id: vehicleId } = call.own(vehicleTable, call.query.vehicleId);
    // An id of -1500 finds the marker with timeCreated 1500 among those of the vehicle in the
    // query. If none matches, undefined goes on to call.own.
    return damages.find({ vehicleId }).find(({ timeCreated }) => timeCreated === -id)?.id;
  }

  // Changing and removing both start here: it finds the marker by its number or its time, then
  // demands the work on the vehicle that the marker belongs to, not on one named by the call.
  function ownMarker(call: Call, id: unknown): BodyDamage {
    const marker = call.own(damageTable, numberOf(call, Number(id)));
    demandWork(call, workOn(store, Number(marker.vehicleId)));
    return marker;
  }

  post('/vehicle/bodydamage', UPDATE_REPAIRS, (call) => {
    const vehicleId = call.own(vehicleTable, call.body<Partial<BodyDamage>>().vehicleId).id;
    demandWork(call, workOn(store, vehicleId));
    const marker = call.record(damageFields);
    // A marker without a time gets that of the server, since the list is sorted by it.
    return damages.insert({ ...marker, vehicleId, timeCreated: marker.timeCreated || store.now });
  });

  put('/vehicle/bodydamage', UPDATE_REPAIRS, (call) => {
    const former = ownMarker(call, call.body<Partial<BodyDamage>>().id);
    return damages.merge({ ...call.changes(damageFields, former), id: former.id });
  });

  remove('/vehicle/bodydamage/:id', UPDATE_REPAIRS, (call) => {
    removeDamage(store, ownMarker(call, call.id()).id);
    return true;
  });
};
export default resource;
