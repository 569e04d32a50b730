import {
  type SpecificationFilter,
  specificationSystems,
  type SpecificationVehicle,
  type VehicleBySpecRequest,
} from '#model/vehicle-specification';
import { carsFitting, carsLike } from '../cars/cars.ts';
import { readRecord, texts } from '../frame/fields.ts';
import type { Call, Resource, Sent } from '../frame/resource.ts';
import { unescaped } from '../frame/texts.ts';
import { fluidsOf, specificationsOf, vehicleBySpecification, withNote } from '../rules/specifications.ts';
import { vehicleTable } from '../tables/vehicle.ts';

const named = (vehicle: Sent<SpecificationVehicle>, decode = (text: string) => text) => ({
  modelYear: Number(vehicle.vehicleYear) || null,
  modelMake: decode(String(vehicle.vehicleMake ?? '')),
  modelName: decode(String(vehicle.vehicleModel ?? '')),
  modelTrim: decode(String(vehicle.vehicleTrim ?? '')),
});

const resource: Resource = ({ post }) => {
  const carsOf = (call: Call, filter: Sent<SpecificationVehicle>, decode?: (text: string) => string) =>
    carsLike(filter.vehicleId ? call.own(vehicleTable, filter.vehicleId) : named(filter, decode));

  post('/specification/filter', 'ANY_WORKER', (call) => {
    const filter = call.body<Partial<SpecificationFilter>>();
    const { system: wanted } = readRecord({ system: texts }, filter);
    const systems = specificationSystems.filter((system) => !wanted.length || wanted.includes(system));
    const groups = specificationsOf(carsOf(call, filter, unescaped), systems, filter.crossGroup === 'F');
    return withNote(groups, call.worker.language);
  });

  /** Of a customer's car only what it was once found to have. */
  post('/specification/fluids', 'ANY_WORKER', (call) => {
    const { vehicleId, ...model } = call.body<Partial<SpecificationVehicle>>();
    const cars = vehicleId ? carsFitting(call.own(vehicleTable, vehicleId)) : carsLike(named(model));
    return withNote(fluidsOf(cars), call.worker.language);
  });

  post('/vehicle/fromSpecification', 'ANY_WORKER', (call) => {
    const { system, configuration, ...vehicle } = call.body<VehicleBySpecRequest>();
    const known = specificationSystems.find((other) => other === system);
    return known ? vehicleBySpecification(named(vehicle), known, String(configuration)) : {};
  });
};
export default resource;
