/*
 * Routes that answer which work the catalog knows for a car, how long it takes, with which parts,
 * and what is due by schedule. Where an estimate is asked for, the request first yields the cars
 * it means, then the ticked attributes narrow them, and the catalog rules get what is left. The
 * filter routes use the same first step to tell what can be ticked. One instance of the shop
 * settings serves the routes that need labor times.
 */
import type { CatalogKeyRequest, EstimateCatalogKey } from '#model/labor';
import type { MaintenanceRequest } from '#model/maintenance';
import { type CarConfiguration, carById, carsFitting } from '../cars/cars.ts';
import { text, texts } from '../frame/fields.ts';
import type { Call, Resource, Sent } from '../frame/resource.ts';
import {
  attributesOf,
  carsWithLabor,
  chosenCars,
  hasSchedule,
  laborOf,
  laborTree,
  modelOf,
  partsOf,
  similarCars,
} from '../rules/labor-catalog.ts';
import { laborSettings } from '../rules/labor-times.ts';
import { maintenanceOf, withMiles } from '../rules/maintenance.ts';
import { ShopConfigs } from '../rules/shop-configs.ts';
import { shopTable } from '../tables/shop.ts';
import { vehicleTable } from '../tables/vehicle.ts';

type About = { vehicleId?: unknown; refVehicleId?: unknown };

/** Labor times, their parts and the factory's maintenance, for a car of the shop or one that stands in for it. */
const resource: Resource = ({ get, post, store, secrets }) => {
  const configs = new ShopConfigs({ store, secrets });

  /** A reference vehicle takes the place of the shop's own car, of which nobody may have written down the engine. */
  const carsMeant = (call: Call, { vehicleId, refVehicleId }: About): CarConfiguration[] => {
    // An id that is missing, zero or no number is falsy here and counts as not given. A reference
    // id that matches no car gives an empty list, without falling back to the shop's own car.
    if (Number(refVehicleId)) {
      const car = carById(Number(refVehicleId));
      return car ? [car] : [];
    }
    return Number(vehicleId) ? carsFitting(call.own(vehicleTable, vehicleId)) : [];
  };

  const carsFor = (call: Call, request: Sent<MaintenanceRequest>) => {
    // Without a filter this is an empty list, so chosenCars gets an object without attributes.
    const ticked = Object.entries(request.vehicleFilter ?? {}).map(
      ([attribute, values]) => [attribute, texts.read(values, attribute)] as const,
    );
    return chosenCars(carsMeant(call, request), Object.fromEntries(ticked));
  };

  const inMiles = ({ shopId }: Call, typed: string) =>
    store.open(shopTable).get(shopId)!.metric === 'USA' ? typed : withMiles(typed);

  post('/estimate/catalog/getTree', 'ANY_WORKER', (call) => {
    const request = call.filter<Partial<MaintenanceRequest>>();
    const { searchTerm } = call.record({ searchTerm: text }, request);
    return laborTree(carsFor(call, request), searchTerm, call.worker.language);
  });

  post('/vehicle/getMaintenances', 'ANY_WORKER', (call) => {
    const request = call.filter<Partial<MaintenanceRequest>>();
    const { searchTerm } = call.record({ searchTerm: text }, request);
    // Several cars may fit, but the schedule of the first that has one is shown. If none has, the
    // answer is an empty list.
    const [car] = carsFor(call, request).filter(hasSchedule);
    return car ? maintenanceOf(car, inMiles(call, searchTerm), laborSettings(configs, call.shopId)) : [];
  });

  const keysOf = (request: Sent<CatalogKeyRequest>): EstimateCatalogKey => {
    const { keyCaty, keySubcaty, keyTitle, keyAction, keyExtension } = request;
    // The position alone tells the parts of the key apart, so their order must stay that of
    // EstimateCatalogKey.
    return [keyCaty, keySubcaty, keyTitle, keyAction, keyExtension].map(String) as EstimateCatalogKey;
  };

  post('/estimate/labor/filter/byKey', 'ANY_WORKER', (call) => {
    const request = call.filter<Partial<CatalogKeyRequest>>();
    return laborOf(keysOf(request), carsFor(call, request), laborSettings(configs, call.shopId));
  });

  post('/estimate/parts/filter/byKey', 'ANY_WORKER', (call) => {
    const request = call.filter<Partial<CatalogKeyRequest>>();
    return partsOf(keysOf(request), carsFor(call, request));
  });

  // What the catalog can be narrowed by

  get('/estimate/catalog/getTree/filterOptions', 'ANY_WORKER', (call) => {
    const [car] = carsMeant(call, call.query);
    return attributesOf(car ? modelOf(car) : []);
  });

  // A refVehicleId in the query is not passed on here.
  get('/estimate/catalog/getTree/filterOptions/select', 'ANY_WORKER', (call) =>
    attributesOf(carsMeant(call, { vehicleId: call.query.vehicleId })),
  );

  // Cars that can stand in

  get('/vehicle/approximateVehicles', 'ANY_WORKER', (call) => {
    const { vehicleId, refVehicleId, searchTerms = '' } = call.query;
    // Where both ids are given the shop's own car wins, the other way round than in carsMeant.
    const vehicle = Number(vehicleId) ? call.own(vehicleTable, vehicleId) : carById(Number(refVehicleId));
    return vehicle ? similarCars(vehicle, inMiles(call, searchTerms)) : [];
  });

  get('/vehicle/laborVehicles', 'ANY_WORKER', ({ query }) =>
    carsWithLabor({
      modelYear: Number(query.year) || null,
      modelMake: query.make ?? '',
      modelName: query.model ?? '',
      modelTrim: query.trim ?? '',
    }),
  );
};
export default resource;
