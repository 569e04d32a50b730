import type { PartSpecSearchData } from '#core/storage/records';
import type { PageQuery } from '#model/page';
import type { VehicleInputModel } from '#model/vehicle';

export interface Filter {
  partNumber: string;
  /** As it is typed. */
  manufacturer: string;
  description: string;
  vehicle: VehicleInputModel;
  vehicleName: string;
}

export const emptyVehicle: VehicleInputModel = { modelYear: null, modelMake: '', modelName: '', modelTrim: '' };

/** What was searched for on an earlier visit, or is to be searched for another screen. */
export function filterOf(stored: PartSpecSearchData | null): Filter {
  const { data, vehicle, extra } = stored ?? {};
  return {
    partNumber: data?.partNumber ?? '',
    manufacturer: extra?.manufacturerNameFull ?? data?.manufacturer ?? '',
    description: data?.description ?? '',
    vehicle: vehicle
      ? {
          modelYear: vehicle.year,
          modelMake: vehicle.make ?? '',
          modelName: vehicle.model ?? '',
          modelTrim: vehicle.trim ?? '',
        }
      : emptyVehicle,
    vehicleName: extra?.vehicleFullName ?? '',
  };
}

/** `key` is that of a maker chosen from the list. */
export function recordOf(filter: Filter, key?: string): PartSpecSearchData {
  const { partNumber, manufacturer, description, vehicle, vehicleName } = filter;
  const { modelYear: year, modelMake: make, modelName: model, modelTrim: trim } = vehicle;
  return {
    data: { partNumber, manufacturer: key ?? (manufacturer || null), description },
    vehicle: { model, make, year, trim: trim || null },
    extra: { vehicleFullName: vehicleName, manufacturerNameFull: manufacturer },
  };
}

export const isComplete = ({ modelYear, modelMake, modelName }: VehicleInputModel): boolean =>
  !!(modelYear && modelMake && modelName);

export const vehicleText = (vehicle: VehicleInputModel): string =>
  isComplete(vehicle) ? `${vehicle.modelMake} ${vehicle.modelName}, ${vehicle.modelYear}  ${vehicle.modelTrim}` : '';

/** A car counts only as a whole. */
export function queryOf(filter: Filter, key: string | undefined, { page, pageSize }: PageQuery) {
  const { partNumber, manufacturer, description, vehicle } = filter;
  const { modelName: model, modelMake: make, modelYear: year, modelTrim } = vehicle;
  return {
    ...{ partNumber, manufacturer: key ?? manufacturer, description, pageSize, pageNumber: page },
    ...(isComplete(vehicle) && { model, make, year, trim: modelTrim || 'All' }),
  };
}
