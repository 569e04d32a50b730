import type { MaintenanceRequest, NewMaintenanceRepair } from '#model/maintenance';
import type { Repair } from '#model/repair';
import { AppSection } from '#model/worker';
import { type CarConfiguration, findCars } from '../cars/cars.ts';
import { invalid, notFound } from '../frame/failure.ts';
import { readFields } from '../frame/fields.ts';
import type { Call, Resource, RouteOptions } from '../frame/resource.ts';
import { maintenanceOf } from '../rules/maintenance.ts';
import { removeRepair, repairFields, Repairs, repairTable, type StoredRepair } from '../rules/repairs.ts';
import { carsLike } from '../rules/specifications.ts';
import { vehicleTable } from './vehicle.ts';

/** Moments also come as ISO text. */
function toTime(value: unknown): number {
  const time = typeof value === 'number' ? value : Date.parse(String(value));
  if (!Number.isFinite(time)) throw invalid('The date is missing.');
  return time;
}

const resource: Resource = ({ get, post, put, delete: remove, store, secrets }) => {
  const repairs = new Repairs({ store, secrets });
  const records = store.open(repairTable);
  const vehicles = store.open(vehicleTable);
  const mayUpdate: RouteOptions = { right: [AppSection.QUOTAS_AND_REPAIRS, 'myUpdate'] };

  // What the factory asks for

  function carOf(call: Call, { vehicleId, refVehicleId }: Partial<MaintenanceRequest>): CarConfiguration | undefined {
    if (!vehicleId) {
      const year = String(refVehicleId ?? '').slice(0, 4);
      return findCars({ year }).find(({ id }) => id === Number(refVehicleId));
    }
    const vehicle = call.own(vehicles, vehicleId);
    let cars = carsLike(vehicle);
    for (const field of ['engineCode', 'transmissionType', 'driveType'] as const) {
      const fitting = cars.filter((car) => car[field] === vehicle[field]);
      if (fitting.length) cars = fitting;
    }
    return cars[0];
  }

  post('/vehicle/getMaintenances', (call) => {
    const request = call.body<Partial<MaintenanceRequest>>();
    const car = carOf(call, request);
    const ticked = Object.entries(request.vehicleFilter ?? {});
    return (car ? maintenanceOf(car, request.searchTerm ?? '') : []).filter((item) =>
      ticked.every(([attribute, values]) => {
        const value = item[attribute as keyof typeof item];
        return value == null || values.some((wanted) => String(wanted) === String(value));
      }),
    );
  });

  // What has been done, also elsewhere

  get('/repair/maintenanceRepairs/:id', (call) =>
    records
      .query("vehicleId = ? AND data ->> '$.maintenanceMileage' <> ''", [call.own(vehicles, call.id()).id])
      .map((repair) => ({ maintenanceCorrection: false, ...repairs.whole(repair) })),
  );

  const correction = (call: Call, id: unknown): StoredRepair => {
    const repair = call.own(records, id);
    if (!repair.maintenanceCorrection) throw notFound();
    return repair;
  };

  post('/repair/maintenance', mayUpdate, (call) => {
    const body = call.body<Partial<NewMaintenanceRepair>>();
    const vehicleId = call.own(vehicles, body.vehicleId).id;
    const time = toTime(body.timeStarted);
    const done = { maintenanceMileage: String(body.maintenanceMileage ?? ''), workerId: call.worker.id };
    return store.transaction(() => {
      const { id } = repairs.create(call.shopId, vehicleId, { ...done, status: 'F' });
      const times = { timeStarted: time, timeEnded: time };
      return repairs.whole(records.merge({ id, ...times, invoice: null, maintenanceCorrection: true }));
    });
  });

  put('/repair/maintenance', mayUpdate, (call) => {
    const body = call.body<Partial<Repair>>();
    const { id } = correction(call, body.id);
    const { workerId, description, odometer, maintenanceMileage } = repairFields;
    const changes = readFields({ workerId, description, odometer, maintenanceMileage }, body);
    const times = body.timeEnded ? { timeEnded: toTime(body.timeEnded) } : {};
    return repairs.whole(records.merge({ ...changes, ...times, id }));
  });

  remove('/repair/maintenance/:id', mayUpdate, (call) => {
    const { id } = correction(call, call.id());
    store.transaction(() => removeRepair(store, id));
    return true;
  });
};
export default resource;
