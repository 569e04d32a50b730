import type { DiagnosticType } from './diagnostic.ts';

/** The items of the check list that hold a mark and nothing else. */
export const inspectionCheckFields = [
  'inLights',
  'inAc',
  'inHeating',
  'uhFluidEngineoil',
  'uhFluidCoolant',
  'uhFluidBreak',
  'uhFluidSteering',
  'uhFluidTransmission',
  'uhFluidWasher',
  'uhFilterAir',
  'uhFilterCabin',
  'uhFilterFuel',
  'uhBelts',
  'uhHoses',
  'uhSparkPlugs',
  'uhWires',
  'uhBatteryCharge',
  'uhBatteryCondition',
  'uvBreaksHoses',
  'uvSteering',
  'uvStruts',
  'uvDriveline',
  'uvExhaust',
  'uvFuelHoses',
  'lfBreaksPads',
  'lfTireTread',
  'lfTirePattern',
  'rfBreaksPads',
  'rfTireTread',
  'rfTirePattern',
  'lrBreaksPads',
  'lrTireTread',
  'lrTirePattern',
  'rrBreaksPads',
  'rrTireTread',
  'rrTirePattern',
] as const;
export type InspectionCheckField = (typeof inspectionCheckFields)[number];

/** The items that hold a mark, '-' and a free text. */
export const inspectionOtherFields = ['inOther', 'uhOther', 'uvOther'] as const;
export type InspectionOtherField = (typeof inspectionOtherFields)[number];

/**
 * In an inspection: good, attention, urgent, not applicable; empty is not yet looked at.
 * In a template: 'Y' the item is included, 'N' it is not.
 */
export type InspectionValue = 'G' | 'Y' | 'R' | 'N' | '' | null;

/** The inspection of a vehicle for one line of a repair. A template is the same with vehicle and line 0. */
export interface VehicleInspection
  extends Record<InspectionCheckField, InspectionValue>, Record<InspectionOtherField, string | null> {
  id: number;
  shopId: number;
  vehicleId: number;
  repairItemId: number;
  dateCheck: number | null;
  title: string | null;
  price: number | null;
  hours: number | null;
  comments?: string | null;
}

/** The shop's price of one kind of diagnostics, kept as an inspection template. */
export interface ObdPriceTemplate extends VehicleInspection {
  title: `OBDII.${DiagnosticType}`;
}

/** Kinds of damage, in display order. */
export const markerTypes = [
  'SH',
  'WS',
  'OX',
  'CF',
  'DS',
  'BD',
  'RP',
  'PT',
  'PC',
  'GS',
  'GC',
  'DD',
  'SS',
  'CR',
  'WD',
  'GR',
  'LM',
  'UD',
  'OD',
] as const;
export type MarkerType = (typeof markerTypes)[number];

export type InspectionSide = 'RIGHT' | 'TOP' | 'LEFT';
export type MarkerSeverity = 'GREEN' | 'YELLOW' | 'RED';

/** A marker on one of the vehicle's body pictures. */
export interface BodyDamage {
  id: number;
  vehicleId: number | string;
  side: InspectionSide;
  /** Whole percent of the picture, from its left and top edges. */
  pointX: number;
  pointY: number;
  pointType: MarkerType;
  severity: MarkerSeverity;
  description: string | null;
  timeCreated: number;
}
