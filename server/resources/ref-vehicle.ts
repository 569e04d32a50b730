import type { RefVehicle } from '#model/vehicle';
import {
  carsFitting,
  engineConfigurations,
  engineCylinders,
  type EngineFilter,
  engineSizes,
  findCars,
  makes,
  models,
  trims,
  years,
} from '../cars/cars.ts';
import type { Resource } from '../frame/resource.ts';
import { vehicleTable } from '../tables/vehicle.ts';

const lists = { years, makes, models, trims, engineConfigurations, engineCylinders, engineSizes };

/** The cars there are, whoever owns them. */
const resource: Resource = ({ get }) => {
  for (const [name, list] of Object.entries<(filter: EngineFilter) => unknown[]>(lists)) {
    get(`/refVehicle/${name}`, 'ANY_WORKER', (call) => list(call.query));
  }

  get('/refVehicle/vehicles', 'ANY_WORKER', (call): RefVehicle[] => {
    const { query } = call;
    if (query.vehicleId) return carsFitting(call.own(vehicleTable, query.vehicleId));
    // Nobody chooses among all the cars there are.
    return query.year || query.make || query.model ? findCars(query) : [];
  });
};
export default resource;
