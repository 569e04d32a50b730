import {
  type SpecificationFilter,
  specificationSystems,
  type SpecificationVehicle,
  type VehicleBySpecRequest,
} from '#model/vehicle-specification';
import { readRecord, texts } from '../frame/fields.ts';
import type { Call, Resource } from '../frame/resource.ts';
import { carsLike, specificationsOf, vehicleBySpecification } from '../rules/specifications.ts';
import { vehicleTable } from '../tables/vehicle.ts';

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

const resource: Resource = ({ post }) => {
  const carsOf = (call: Call, filter: Partial<SpecificationVehicle>, decode?: (text: string) => string) =>
    carsLike(filter.vehicleId ? call.own(vehicleTable, filter.vehicleId) : named(filter, decode));

  post('/specification/filter', 'ANY_WORKER', (call) => {
    const filter = call.body<Partial<SpecificationFilter>>();
    const { system: wanted } = readRecord({ system: texts }, filter);
    const systems = specificationSystems.filter((system) => !wanted.length || wanted.includes(system));
    return specificationsOf(carsOf(call, filter, decoded), systems, filter.crossGroup === 'F');
  });

  post('/specification/fluids', 'ANY_WORKER', (call) =>
    specificationsOf(carsOf(call, call.body()), specificationSystems, true),
  );

  post('/vehicle/fromSpecification', 'ANY_WORKER', (call) => {
    const { system, configuration, ...vehicle } = call.body<VehicleBySpecRequest>();
    return vehicleBySpecification(named(vehicle), system, configuration);
  });
};
export default resource;
