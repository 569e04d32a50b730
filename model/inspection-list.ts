import {
  type InspectionCheckField,
  type InspectionOtherField,
  inspectionOtherFields,
  type InspectionSide,
  type MarkerType,
  markerTypes,
  type VehicleInspection,
} from './inspection.ts';
import { type VehicleBodyScheme, vehicleBodySchemes } from './vehicle.ts';

export type InspectionField = InspectionCheckField | InspectionOtherField;
export type InspectionGroupCode = 'IN' | 'UH' | 'UV' | 'BT';

/** A line of the check list. A caption is the heading of those below it. */
export interface InspectionCheckItem {
  /** A label key. */
  caption: string;
  /** 'check-string' takes a free text beside its mark. */
  input: 'check' | 'check-string' | 'caption';
  /** As the server's table has it; none for a caption. */
  field?: string;
}

export interface InspectionGroup {
  value: InspectionGroupCode;
  name: string;
  types: readonly InspectionCheckItem[];
}

/** Each run of signs takes the capital of what follows it. */
export function toCamelCase<T extends string | undefined>(name: T): T {
  return name?.replace(/[^a-zA-Z0-9]+([a-zA-Z0-9])/g, (_run, next: string) => next.toUpperCase()) as T;
}

function group(value: InspectionGroupCode, items: [key: string, field?: string][]): InspectionGroup {
  return {
    value,
    name: `LBL.INSPECTION_TEMPLATE.INSPECTION_GROUPS.${value}`,
    types: items.map(([key, field]) => ({
      caption: `LBL.INSPECTION_TEMPLATE.GROUP_${value}.${key}`,
      input: !field ? 'caption' : key === 'OTHER' ? 'check-string' : 'check',
      field,
    })),
  };
}

const wheel = (key: string, code: string): [key: string, field?: string][] => [
  [key],
  ['BRAKE_PADS', `${code}_breaks_pads`],
  ['TIRE_TREAD', `${code}_tire_tread`],
  ['TIRE_PATTERN', `${code}_tire_pattern`],
];

/** The check list, in the order in which every screen and document shows it. */
export const INSPECTION_GROUPS: readonly InspectionGroup[] = [
  group('IN', [
    ['LIGHTS', 'in_lights'],
    ['AC_OP', 'in_ac'],
    ['HEATING', 'in_heating'],
    ['OTHER', 'in_other'],
  ]),
  group('UH', [
    ['ENGINE_OIL', 'uh_fluid_engineoil'],
    ['COOLANT', 'uh_fluid_coolant'],
    ['BR_FLUID', 'uh_fluid_break'],
    ['PWR_STR_FL', 'uh_fluid_steering'],
    ['TRANSM', 'uh_fluid_transmission'],
    ['WASH_FL', 'uh_fluid_washer'],
    ['AIR_FLTR', 'uh_filter_air'],
    ['CAB_FLTR', 'uh_filter_cabin'],
    ['FUEL_FLTR', 'uh_filter_fuel'],
    ['BELTS', 'uh_belts'],
    ['HOSES', 'uh_hoses'],
    ['SPRK_PLGS', 'uh_spark_plugs'],
    ['WIRES', 'uh_wires'],
    ['BTR_CHARGE', 'uh_battery_charge'],
    ['BTR_CONDIT', 'uh_battery_condition'],
    ['OTHER', 'uh_other'],
  ]),
  group('UV', [
    ['BREAKS_HOSES', 'uv_breaks_hoses'],
    ['STEERING', 'uv_steering'],
    ['STRUTS', 'uv_struts'],
    ['DRIVELINE', 'uv_driveline'],
    ['EXHAUST', 'uv_exhaust'],
    ['FUEL_HOSES', 'uv_fuel_hoses'],
    ['OTHER', 'uv_other'],
  ]),
  group('BT', [
    ...wheel('LEFT_FRONT', 'lf'),
    ...wheel('RIGHT_FRONT', 'rf'),
    ...wheel('LEFT_REAR', 'lr'),
    ...wheel('RIGHT_REAR', 'rr'),
  ]),
];

/** The field of the record that a line of the check list marks. */
export const fieldOf = ({ field }: InspectionCheckItem) => toCamelCase(field) as InspectionField | undefined;

export const isOther = (field: InspectionField): field is InspectionOtherField =>
  inspectionOtherFields.some((other) => other === field);

// What a field holds

export interface Finding {
  /** Empty as long as nobody has looked. */
  mark: 'G' | 'Y' | 'R' | 'N' | '';
  text: string;
}

const marks = ['G', 'Y', 'R', 'N'] as const;

/** The other items hold a mark, '-' and a free text: 'R-Seat belt - torn', and 'null-Seat belt' without a mark. */
export function findingOf(field: InspectionField, record: Partial<Pick<VehicleInspection, InspectionField>>): Finding {
  const stored = record[field] ?? '';
  const end = isOther(field) ? stored.indexOf('-') : -1;
  const value = end < 0 ? stored : stored.slice(0, end);
  return { mark: marks.find((mark) => mark === value) ?? '', text: end < 0 ? '' : stored.slice(end + 1) };
}

export function storedFinding(field: InspectionField, { mark, text }: Finding): string {
  return isOther(field) ? `${mark || 'null'}-${text}` : mark;
}

/** Whether the template left the item in. */
export const isUsed = (field: InspectionField, record: Partial<Pick<VehicleInspection, InspectionField>>) =>
  record[field] !== 'N';

// Damage on the body

export const MARKER_TYPES: readonly { value: MarkerType; name: string }[] = markerTypes.map((value) => ({
  value,
  name: `LBL.REMOVE_INSPECTION_TEMPLATE_DIALOG.MARKER_TYPE.${value}`,
}));

export const INSPECTION_SIDES: readonly { value: InspectionSide; name: string }[] = (
  ['RIGHT', 'TOP', 'LEFT'] as const
).map((value) => ({ value, name: `LBL.INSPECTION_TEMPLATE.SIDES.${value}` }));

export const VEHICLE_BODY_SCHEMES: readonly { value: VehicleBodyScheme; name: string }[] = vehicleBodySchemes.map(
  (value) => ({ value, name: `LBL.REMOVE_INSPECTION_TEMPLATE_DIALOG.VEHICLE_SCHEME.${value.toUpperCase()}` }),
);
