import { format } from 'date-fns/format';
import { PLACEHOLDER_OWNER_ID } from '#model/owner';
import {
  type Vehicle,
  type VehicleBodyScheme,
  vehicleBodySchemes,
  type VehicleConfig,
  VIN_NOT_FOUND,
} from '#model/vehicle';
import { specificationSystems } from '#model/vehicle-specification';
import { AppSection } from '#model/worker';
import { type CarConfiguration, decodeVin } from '../cars/cars.ts';
import { Failure } from '../frame/failure.ts';
import {
  type Field,
  type Fields,
  number,
  oneOf,
  optionalText,
  readFields,
  readRecord,
  text,
  value,
} from '../frame/fields.ts';
import type { Call, OfShop, Resource, RouteOptions } from '../frame/resource.ts';
import { type HasId, type Store, table } from '../frame/store.ts';
import { IS_ORDINARY, removeRepair, repairTable } from '../rules/repairs.ts';
import { vehicleBySpecification } from '../rules/specifications.ts';
import { concernTable } from './concern.ts';
import { removeDamages } from './inspection.ts';
import { ownerTable } from './owner.ts';

export const vehicleTable = table<OfShop<Vehicle>>('vehicle', ['shopId', 'ownerId', 'vin']);
const configTable = table<VehicleConfig & HasId>('vehicle_config', ['vehicleId']);

interface RegisteredPlate extends HasId {
  plate: string;
  state: string;
  vin: string;
}
/** Stands in for the state's register, which also knows cars that never were at the shop. */
export const plateTable = table<RegisteredPlate>('registered_plate', ['plate']);

const capitals: Field<string> = { ...text, read: (value, name) => text.read(value, name).trim().toUpperCase() };
export const vehicleFields: Fields<Omit<Vehicle, 'id' | 'ownerId' | 'odometerDate' | 'repairs' | 'hasRepairs'>> = {
  vin: capitals,
  licensePlate: capitals,
  licenseState: capitals,
  modelYear: number,
  modelMake: text,
  modelName: text,
  modelTrim: text,
  submodel: text,
  engineCode: optionalText,
  engineConfiguration: optionalText,
  engineCylinders: value,
  engineSize: value,
  horsePower: value,
  driveType: text,
  transmissionType: text,
  transmissionSpeeds: value,
  numberDoors: value,
  madeIn: text,
  odometer: number,
  averageMileage: number,
  maintenanceGroup: value,
  submodelImage: oneOf(vehicleBodySchemes, null),
};

const configFields: Fields<Pick<VehicleConfig, 'system' | 'configuration'>> = {
  system: oneOf(specificationSystems, 'EG'),
  configuration: text,
};

const vinTaken = () => new Failure(409, 'VEHICLE.ERROR', 'VIN_DUPLICATE', 'Another vehicle already has this VIN.');

export const plateKey = (plate: unknown) =>
  String(plate ?? '')
    .replace(/[^\p{L}\p{N}]/gu, '')
    .toUpperCase();

/** What all the cars have in common; the rest is left to the user. */
export function vehicleOf(cars: CarConfiguration[]): Partial<Vehicle> {
  const [first, ...others] = cars;
  const shared = Object.entries(first).filter(
    ([field, value]) => field !== 'id' && others.every((car) => car[field as keyof CarConfiguration] === value),
  );
  const vehicle = readFields(vehicleFields, Object.fromEntries(shared));
  return { ...vehicle, submodelImage: pictureOf(vehicle.submodel) };
}

/** The pictures are named like the bodies. */
function pictureOf(submodel = ''): VehicleBodyScheme {
  const name = submodel.toLowerCase().replace(' ', '-');
  return vehicleBodySchemes.find((scheme) => scheme === name) ?? 'other';
}

/** Takes the vehicle with everything that is filed under it. */
export function removeVehicle(store: Store, id: number): void {
  for (const repair of store.open(repairTable).find({ vehicleId: id })) removeRepair(store, repair.id);
  for (const concern of store.open(concernTable).find({ vehicleId: id })) store.open(concernTable).remove(concern.id);
  for (const config of store.open(configTable).find({ vehicleId: id })) store.open(configTable).remove(config.id);
  removeDamages(store, id);
  store.open(vehicleTable).remove(id);
}

/** A reading counts when it is the highest so far, or corrects the one that was. */
export function readOdometer(store: Store, vehicleId: number, odometer: number | null, former: number | null): void {
  const vehicle = store.open(vehicleTable).get(vehicleId);
  if (!vehicle || !odometer || odometer === former) return;
  if (odometer < (vehicle.odometer ?? 0) && vehicle.odometer !== former) return;
  store.open(vehicleTable).merge({ id: vehicleId, odometer, odometerDate: today() });
}

const today = () => format(new Date(), 'yyyy-MM-dd');

const resource: Resource = ({ get, post, put, delete: remove, store }) => {
  const owners = store.open(ownerTable);
  const vehicles = store.open(vehicleTable);
  const configs = store.open(configTable);
  const plates = store.open(plateTable);
  const mayUpdate: RouteOptions = { right: [AppSection.CUSTOMERS_AND_VEHICLES, 'myUpdate'] };

  const ownerIdOf = (call: Call, id: unknown) =>
    !id || Number(id) === PLACEHOLDER_OWNER_ID ? PLACEHOLDER_OWNER_ID : call.own(owners, id).id;

  function checkVin(shopId: number, vin: string | undefined, id?: number): void {
    if (vin && vehicles.find({ shopId, vin }).some((vehicle) => vehicle.id !== id)) throw vinTaken();
  }

  // A customer's vehicles

  get('/owner/:id/vehicles', (call) => {
    const { shopId } = call;
    if (call.id() === 0) return [];
    const ownerId = ownerIdOf(call, call.id());
    const isOrder = `vehicleId = ? AND status <> 'Q' AND ${IS_ORDINARY} ORDER BY id LIMIT 1`;
    return vehicles
      .find({ shopId, ownerId })
      .map((vehicle) => ({ ...vehicle, hasRepairs: !!store.open(repairTable).query(isOrder, [vehicle.id])[0] }));
  });

  get('/vehicle/:id', (call) => call.own(vehicles, call.id()));

  function create(call: Call, body: Partial<Vehicle>) {
    const vehicle = readRecord(vehicleFields, body);
    checkVin(call.shopId, vehicle.vin);
    const odometerDate = vehicle.odometer ? today() : null;
    return vehicles.insert({ ...vehicle, odometerDate, ownerId: ownerIdOf(call, body.ownerId), shopId: call.shopId });
  }

  post('/vehicle', mayUpdate, (call) => create(call, call.body()));

  /** For a quote that has no customer yet. */
  post('/vehicle/quota', { right: [AppSection.QUOTAS_AND_REPAIRS, 'myCreate'] }, (call) =>
    create(call, { ...call.body<Partial<Vehicle>>(), ownerId: PLACEHOLDER_OWNER_ID }),
  );

  put('/vehicle', mayUpdate, (call) => {
    const body = call.body<Partial<Vehicle>>();
    const former = call.own(vehicles, body.id);
    const changes = readFields(vehicleFields, body);
    checkVin(call.shopId, changes.vin, former.id);
    const isRead = changes.odometer !== undefined && changes.odometer !== former.odometer;
    return vehicles.merge({
      ...changes,
      ...(isRead ? { odometerDate: today() } : {}),
      id: former.id,
      ownerId: body.ownerId ? ownerIdOf(call, body.ownerId) : former.ownerId,
    });
  });

  remove('/vehicle/:id', { right: [AppSection.CUSTOMERS_AND_VEHICLES, 'myDelete'] }, (call) => {
    const { id } = call.own(vehicles, call.id());
    store.transaction(() => removeVehicle(store, id));
    return true;
  });

  // Looking up

  /** The placeholder is no owner to whoever looks a car up. */
  const found = (vehicle: Vehicle): Vehicle => ({
    ...vehicle,
    ownerId: vehicle.ownerId === PLACEHOLDER_OWNER_ID ? null : vehicle.ownerId,
  });
  const unsaved = (vehicle: Partial<Vehicle>) => ({ ...readRecord(vehicleFields, vehicle), id: null, ownerId: null });

  function findByVin(shopId: number, vin: string) {
    const known = vin ? vehicles.find({ shopId, vin }) : [];
    if (known.length) return known.map(found);
    const cars = decodeVin(vin);
    return [unsaved(cars.length ? { ...vehicleOf(cars), vin } : { vin: VIN_NOT_FOUND })];
  }

  get('/vehicle/:vin/findByVin', (call) => findByVin(call.shopId, call.params.vin.trim().toUpperCase()));

  get('/vehicle/findVehicleByPlate', (call) => {
    const [plate, state] = [plateKey(call.query.plate), plateKey(call.query.state)];
    const isHere = "shopId = ? AND replace(replace(data ->> '$.licensePlate', ' ', ''), '-', '') = ?";
    const known = plate ? vehicles.query(isHere, [call.shopId, plate]) : [];
    const own = known.filter(({ licenseState }) => !licenseState || licenseState === state);
    if (own.length) return own.map(found);
    const registered = call.query.onlyDb === 'true' ? undefined : plates.first({ plate, state });
    return findByVin(call.shopId, registered?.vin ?? '').map((vehicle) =>
      registered ? { ...vehicle, licensePlate: plate, licenseState: state } : vehicle,
    );
  });

  // Nothing here can read a photo.
  post('/vehicle/findVehicleByLPR', () => [unsaved({ vin: VIN_NOT_FOUND })]);

  // Body picture

  get('/vehicle/:id/submodelImage', (call) => {
    const { submodelImage } = call.own(vehicles, call.id());
    return { submodelImage: submodelImage ?? '' };
  });

  put('/vehicle/:id/submodelImage', mayUpdate, (call) => {
    const { submodelImage } = readFields({ submodelImage: vehicleFields.submodelImage }, call.query);
    return { submodelImage: vehicles.merge({ id: call.own(vehicles, call.id()).id, submodelImage }).submodelImage };
  });

  // Chosen configurations: one for each system, and the vehicle takes over what it says

  function saveConfig(call: Call, body: Partial<VehicleConfig>): VehicleConfig {
    const vehicle = call.own(vehicles, body.vehicleId);
    const { system, configuration } = readRecord(configFields, body);
    const implied = Object.entries(vehicleBySpecification(vehicle, system, configuration));
    vehicles.merge({ ...Object.fromEntries(implied.filter(([, value]) => value !== null)), id: vehicle.id });
    const former = configs.first({ vehicleId: vehicle.id, system });
    return former
      ? configs.merge({ id: former.id, configuration })
      : configs.insert({ vehicleId: vehicle.id, system, configuration });
  }

  get('/vehicle/config/findByVehicleId', (call) =>
    configs.find({ vehicleId: call.own(vehicles, call.query.vehicleId).id }),
  );
  post('/vehicle/config', mayUpdate, (call) => saveConfig(call, call.body()));
  put('/vehicle/config', mayUpdate, (call) => saveConfig(call, call.body()));
  post('/vehicle/config/items', mayUpdate, (call) =>
    store.transaction(() => call.list<VehicleConfig>().map((config) => saveConfig(call, config))),
  );
};
export default resource;
