import { type EstimateLabor, type EstimatePart, type LaborVehicle, laborVehicleFields } from '#model/labor';
import type { RepairItem } from '#model/repair';
import type { EstimateChild, EstimateOperation } from './catalog';

/** One time that can be chosen, with its parts. */
export interface EstimateRow {
  /** Stays the same when the catalog is loaded again. */
  id: string;
  operation: EstimateOperation;
  child: EstimateChild;
  hours: number | string | null;
  /** With the time to prepare. */
  hoursFirst?: number;
  /** The shop wants the maker's times, and there is none. */
  noOemTime: boolean;
  vehicle: LaborVehicle;
  parts: EstimatePart[];
  laborId: string;
  maintenanceId: number | null;
  /** The car that the time was taken from, when it isn't the customer's. */
  refVehicleId: number | null;
}

/** What tells configurations apart, by the labels of these fields. */
export const vehicleLabels: Record<(typeof laborVehicleFields)[number], string> = {
  vehicleDoors: 'LBL.ESTIMATE.DOORS',
  vehicleDrive: 'LBL.ESTIMATE.DRIVE_TYPE',
  vehicleEngine: 'LBL.ESTIMATE.ENGINE',
  vehicleEngineCylinder: 'LBL.ESTIMATE.ENGINE_CYLINDER',
  vehicleEngineSize: 'LBL.ESTIMATE.ENGINE_SIZE',
  vehicleEngineType: 'LBL.ESTIMATE.ENGINE_TYPE',
  vehicleSpeeds: 'LBL.ESTIMATE.SPEEDS',
  vehicleTransmission: 'LBL.ESTIMATE.TRANSMISSION',
};

const isFor = (part: LaborVehicle, labor: LaborVehicle) =>
  laborVehicleFields.every((field) => !part[field]) ||
  laborVehicleFields.every((field) => (part[field] || null) === (labor[field] || null));

/** A job has a row for each of its times: configurations may take longer than others. */
export function laborRows(
  operation: EstimateOperation,
  child: EstimateChild,
  times: readonly EstimateLabor[],
  parts: readonly EstimatePart[],
  { isOEM, refVehicleId }: { isOEM: boolean; refVehicleId: number | null },
): EstimateRow[] {
  return times.map((labor) => ({
    id: `${labor.estimateCatalog} ${labor.id}`,
    operation,
    child,
    ...(isOEM && labor.hoursOem ? { hours: labor.hoursOem } : { hours: labor.hours, hoursFirst: labor.hoursFirst }),
    noOemTime: isOEM && !labor.hoursOem,
    vehicle: labor,
    parts: parts.filter((part) => isFor(part, labor)),
    laborId: labor.estimateCatalog,
    maintenanceId: null,
    refVehicleId,
  }));
}

export function maintenanceRows(operation: EstimateOperation): EstimateRow[] {
  return operation.children.map((child) => {
    const item = child.item!;
    const { engineCode, transmissionCode, driveType, partUnits, partUom } = item;
    return {
      id: `maintenance ${item.id}`,
      operation,
      child,
      hours: Number(item.laborUnits) || item.laborUnits,
      noOemTime: false,
      vehicle: { vehicleEngine: engineCode, vehicleTransmission: transmissionCode, vehicleDrive: driveType },
      parts: partUnits ? [{ partName: item.item, qty: partUnits, qtyUom: partUom }] : [],
      laborId: String(item.id),
      maintenanceId: item.id,
      refVehicleId: null,
    };
  });
}

const isJob = ({ type, laborId, maintenanceId, status }: RepairItem) =>
  type === 'L' && !!laborId && laborId !== 'NOT_FOUND' && !maintenanceId && status !== 'RJ';

/** Another job out of the catalog has the time to prepare. A line may have stood there before it became a job. */
export function isPreparedBy(items: readonly RepairItem[], lineId?: number | null): boolean {
  const [first] = items.filter(isJob).toSorted((one, other) => one.id - other.id);
  return !!first && first.id !== lineId;
}

/** Work out of the catalog is prepared once. `chosen`: what is about to be added, in its order. */
export function hoursOf(row: EstimateRow, chosen: readonly EstimateRow[], isPrepared: boolean): EstimateRow['hours'] {
  const first = chosen.find(({ hoursFirst }) => hoursFirst) ?? row;
  return (!isPrepared && first.id === row.id && row.hoursFirst) || row.hours;
}

/** 2.0, 1.25; nothing for what is no number. */
export const hoursText = (hours: number | string | null): string =>
  typeof hours === 'number' ? (Number.isInteger(hours) ? hours.toFixed(1) : String(hours)) : '';
