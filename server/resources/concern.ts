import type { Concern, ConcernSourceType } from '#model/concern';
import { AppSection } from '#model/worker';
import {
  type Fields,
  number,
  oneOf,
  optionalText,
  readFields,
  readRecord,
  reference,
  text,
  value,
} from '../frame/fields.ts';
import type { Call, Resource, RouteOptions } from '../frame/resource.ts';
import { table } from '../frame/store.ts';
import { repairItemTable, repairTable } from '../rules/repairs.ts';
import { vehicleTable } from './vehicle.ts';

export const concernTable = table<Concern>('concern', ['vehicleId', 'repairId']);

const sources: ConcernSourceType[] = ['C', 'I', 'N', 'O', 'R', 'S'];
export const concernFields: Fields<Omit<Concern, 'id' | 'vehicleId' | 'sourceTypeDesc'>> = {
  repairId: reference,
  sourceType: oneOf(sources, 'S'),
  status: { ...text, empty: 'P' },
  groupCode: optionalText,
  importance: value,
  issueDescription: text,
  issueImage1: optionalText,
  issueImage2: optionalText,
  dueDate: number,
  dueMileage: number,
  dueMileageDate: number,
  intervalMileage: number,
  intervalMonth: number,
  maintenanceId: reference,
  inspectionId: reference,
  diagnosticId: reference,
};

/** What is wrong with a car, or falls due on it. */
const resource: Resource = ({ get, post, put, delete: remove, store }) => {
  const concerns = store.open(concernTable);
  const vehicles = store.open(vehicleTable);
  const repairs = store.open(repairTable);
  const items = store.open(repairItemTable);
  const mayUpdate: RouteOptions = { right: [AppSection.QUOTAS_AND_REPAIRS, 'myUpdate'] };

  const own = (call: Call, id: unknown) => {
    const concern = concerns.get(Number(id));
    call.own(vehicles, concern?.vehicleId);
    return concern!;
  };

  /** The finished repair whose work has settled it. */
  const settledBy = ({ id }: Concern): number | undefined =>
    items
      .find({ concernId: id })
      .find(({ status, repairId }) => status !== 'RJ' && repairs.get(repairId)?.status === 'F')?.repairId;

  const of = (call: Call) => concerns.find({ vehicleId: call.own(vehicles, call.id()).id });

  get('/vehicle/:id/incompleteConcerns', (call) => of(call).filter((concern) => !settledBy(concern)));
  get('/vehicle/:id/doneConcerns', (call) =>
    of(call).filter((concern) => settledBy(concern) === Number(call.query.repairId)),
  );

  post('/schedule', mayUpdate, (call) => {
    const body = call.body<Partial<Concern>>();
    const vehicleId = call.own(vehicles, body.vehicleId).id;
    if (body.repairId) call.own(repairs, body.repairId);
    return concerns.insert({ ...readRecord(concernFields, body), vehicleId });
  });

  put('/schedule', mayUpdate, (call) => {
    const body = call.body<Partial<Concern>>();
    const { id, repairId } = own(call, body.id);
    return concerns.merge({ ...readFields(concernFields, body), id, repairId });
  });

  remove('/schedule/:id', mayUpdate, (call) => {
    const { id } = own(call, call.id());
    store.transaction(() => {
      for (const item of items.find({ concernId: id })) items.merge({ id: item.id, concernId: null });
      concerns.remove(id);
    });
    return true;
  });
};
export default resource;
