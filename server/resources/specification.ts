import {
  type SpecificationFilter,
  specificationSystems,
  type SpecificationVehicle,
  type VehicleBySpecRequest,
} from '#model/vehicle-specification';
import type { Call, Resource } from '../frame/resource.ts';
import { carsLike, specificationsOf, vehicleBySpecification } from '../rules/specifications.ts';
import { vehicleTable } from './vehicle.ts';

const named = (vehicle: Partial<SpecificationVehicle>, decode = (text: string) => text) => ({
  modelYear: Number(vehicle.vehicleYear) || null,
  modelMake: decode(String(vehicle.vehicleMake ?? '')),
  modelName: decode(String(vehicle.vehicleModel ?? '')),
  modelTrim: decode(String(vehicle.vehicleTrim ?? '')),
});

/** A plain text may hold a % of its own. */
function decoded(text: string): string {
  try {
    return decodeURIComponent(text);
  } catch {
    return text;
  }
}

const resource: Resource = ({ post, store }) => {
  const vehicles = store.open(vehicleTable);

  const carsOf = (call: Call, filter: Partial<SpecificationVehicle>, decode?: (text: string) => string) =>
    carsLike(filter.vehicleId ? call.own(vehicles, filter.vehicleId) : named(filter, decode));

  post('/specification/filter', (call) => {
    const filter = call.body<Partial<SpecificationFilter>>();
    const wanted = specificationSystems.filter((system) => filter.system?.includes(system));
    const systems = filter.system?.length ? wanted : specificationSystems;
    return specificationsOf(carsOf(call, filter, decoded), systems, filter.crossGroup === 'F');
  });

  post('/specification/fluids', (call) => specificationsOf(carsOf(call, call.body()), specificationSystems, true));

  post('/vehicle/fromSpecification', (call) => {
    const { system, configuration, ...vehicle } = call.body<VehicleBySpecRequest>();
    return vehicleBySpecification(named(vehicle), system, configuration);
  });
};
export default resource;
