import {
  type SpecificationGroup,
  type SpecificationSystem,
  specificationSystems,
  type VehicleBySpec,
  type VehicleSpecification,
} from '#model/vehicle-specification';
import { type CarConfiguration, carsLike, type NamedCar } from '../cars/cars.ts';
import { exampleNote } from '../catalogue/example.ts';
import { fits } from '../catalogue/records.ts';
import { sizeOf } from '../catalogue/sizes.ts';
import { fluidsFor } from '../catalogue/specifications.ts';
import { engineOf } from './techdoc.ts';

type Field = [name: string, value: string | number, unit?: string, group?: 'F'];
interface Configuration {
  /** Tells the system's configurations apart. */
  key: string;
  /** The first one heads the configuration. */
  fields: Field[];
}

const transmissions: Record<string, string> = { A: 'Automatic', M: 'Manual', C: 'Continuously variable' };
const drives: Record<string, string> = {
  FWD: 'Front Wheel Drive',
  RWD: 'Rear Wheel Drive',
  AWD: 'All Wheel Drive',
  '4WD': 'Four Wheel Drive',
};

/** Under which names a fluid's capacity (CPY) and its specification stand. */
const fluidFields: Record<string, string[]> = {
  'engine-oil': ['ENG_OIL_TYPE', 'ENG_OIL_CPY'],
  'exhaust-fluid': ['EXHAUST_FLUID_CPY'],
  'automatic-fluid': ['TN_OIL_TYPE', 'TN_OIL_CPY'],
  'cvt-fluid': ['TN_OIL_TYPE', 'TN_OIL_CPY'],
  'manual-oil': ['TN_OIL_TYPE', 'TN_OIL_CPY'],
  'differential-oil': ['AXLE_OIL_TYPE', 'AXLE_OIL_CPY'],
  'transfer-oil': ['TRANSFER_OIL_TYPE', 'TRANSFER_OIL_CPY'],
  'brake-fluid': ['BRK_FLUID'],
  'steering-fluid': ['STEERING_FLUID'],
  // A system is known by its first field.
  coolant: ['COOLANT_CPY', 'COOLANT_TYPE'],
  refrigerant: ['REFRIGERANT_TYPE', 'REFRIGERANT_CPY'],
  'washer-fluid': ['WASHER_FLUID_CPY'],
};

function describe(car: CarConfiguration): Record<SpecificationSystem, Configuration> {
  const size = sizeOf(car);
  const has = (rule: string) => fits(rule, car);
  const hasEngine = has('combustion');
  const fluids = fluidsFor(car);
  const fluidsIn = (wanted: SpecificationSystem): Field[] =>
    fluids
      .filter(({ system }) => system === wanted)
      .flatMap(({ id, specification, capacity, unit }) =>
        (fluidFields[id] ?? []).map((name): Field =>
          name.endsWith('_CPY') ? [name, capacity, unit, 'F'] : [name, specification, '', 'F'],
        ),
      );
  const isOnePiece = (...fields: Field[]): Configuration => ({ key: car.submodel, fields });
  return {
    EG: {
      key: car.engineCode,
      fields: [
        ['ENGINE', engineOf(car)],
        ['HORSEPOWER', car.horsePower, 'HP'],
        ['FUEL_TYPE', car.engineType],
        ...(hasEngine ? ([['CYLINDERS', car.engineCylinders]] satisfies Field[]) : []),
        ...fluidsIn('EG'),
      ],
    },
    TN: {
      key: `${car.transmissionType}${car.transmissionSpeeds} ${car.driveType}`,
      fields: [
        ['TRANSMISSION', transmissions[car.transmissionType] ?? car.transmissionType],
        // Without steps there is nothing to count.
        ...(Number(car.transmissionSpeeds) > 1 ? ([['SPEEDS', car.transmissionSpeeds]] satisfies Field[]) : []),
        ['DRVTRN', drives[car.driveType] ?? car.driveType],
        ...fluidsIn('TN'),
      ],
    },
    EX: isOnePiece(['BODY_STYLE', car.submodel], ['CURB_WEIGHT', size.weight, 'LB']),
    IN: isOnePiece(['DOORS', car.numberDoors], ['SEATS', size.seats]),
    BR: isOnePiece(
      ['BRK_FRONT', 'Disc'],
      ['BRK_REAR', has('drum-rear') ? 'Drum' : 'Disc'],
      ['BRK_ABS_SYS', 'Four wheel'],
      ...fluidsIn('BR'),
    ),
    WH: isOnePiece(['WHEEL_SIZE', size.wheel, 'IN']),
    TR: isOnePiece(
      ['TIRE_SIZE', size.tire],
      ['TIRE_PRESSURE_FRONT', size.pressure, 'PSI'],
      ['TIRE_PRESSURE_REAR', size.pressure, 'PSI'],
    ),
    FT: isOnePiece(...(hasEngine ? ([['FT_CPY', size.tank, 'GA']] satisfies Field[]) : [])),
    ST: isOnePiece(['STEERING_TYPE', has('hydraulic-steering') ? 'Hydraulic' : 'Electric'], ...fluidsIn('ST')),
    SU: isOnePiece(['SUSP_FRONT', 'Independent'], ['SUSP_REAR', has('pickup') ? 'Solid axle' : 'Independent']),
    SF: isOnePiece(['AIRBAGS', car.modelYear < 2008 ? 4 : 6]),
    WR: isOnePiece(['WARRANTY_BASIC', '3 years / 36,000 miles'], ['WARRANTY_POWERTRAIN', '5 years / 60,000 miles']),
    TL: isOnePiece(['TOW_CPY', size.tow, 'LB']),
    CL: isOnePiece(...fluidsIn('CL')),
    WI: isOnePiece(['WIPER_SIZE', size.wipers, 'IN'], ...fluidsIn('WI')),
    MI: isOnePiece(['BATTERY', size.batteryGroup]),
  };
}

/** One group a system; of each configuration only the fluids, with its head, where just these are asked for. */
export function specificationsOf(
  cars: CarConfiguration[],
  systems: readonly SpecificationSystem[],
  onlyFluids: boolean,
): SpecificationGroup[] {
  const described = cars.map(describe);
  const groups = systems.map((system) => {
    const configurations = new Map(described.map((car) => [car[system].key, car[system].fields]));
    // Nobody can choose between two that say the same.
    const texts = [...configurations.values()].map((fields) => JSON.stringify(fields));
    return [...configurations]
      .filter((_, place) => texts.indexOf(texts[place]) === place)
      .filter(([, fields]) => (onlyFluids ? fields.some(([, , , group]) => group) : fields.length))
      .map(([configuration, fields]): VehicleSpecification => {
        const [head, ...children] = fields
          .filter(([, , , group], place) => !onlyFluids || group || place === 0)
          .map(([fieldName, value, fieldUom = '', crossGroup = null]) => {
            return {
              system,
              configuration,
              fieldName,
              fieldValue: String(value),
              fieldUom,
              crossGroup,
              children: null,
            };
          });
        return { ...head, children };
      });
  });
  return groups.filter((group) => group.length);
}

/** By these a configuration is named: a word too many would name another one. */
const naming: SpecificationSystem[] = ['EG', 'TN'];

/** Systems that hold no fluid are left out; what tells the configurations of the others apart stays. */
export const fluidsOf = (cars: CarConfiguration[]): SpecificationGroup[] =>
  specificationsOf(cars, specificationSystems, false)
    .map((group) => group.filter((head) => [head, ...head.children!].some(({ crossGroup }) => crossGroup)))
    .filter((group) => group.length);

/** Says at the end where the figures come from. */
export function withNote(groups: SpecificationGroup[], language: string): SpecificationGroup[] {
  for (const head of groups.findLast(([{ system }]) => !naming.includes(system)) ?? []) {
    const note = { fieldName: 'NOTE', fieldValue: exampleNote(language), fieldUom: '', crossGroup: 'F' };
    head.children = [...(head.children ?? []), { ...head, ...note, children: null }];
  }
  return groups;
}

/** What a configuration says about the vehicle, in the vehicle's own fields. */
export function vehicleBySpecification(
  vehicle: NamedCar,
  system: SpecificationSystem,
  configuration: string,
): VehicleBySpec {
  const car = carsLike(vehicle).find((car) => describe(car)[system]?.key === configuration);
  if (!car) return {};
  const { engineSize, horsePower, engineCylinders, engineConfiguration, engineCode } = car;
  const { transmissionType, transmissionSpeeds, driveType, submodel, numberDoors } = car;
  const implied: Partial<Record<SpecificationSystem, VehicleBySpec>> = {
    EG: { engineSize, horsePower, engineCylinders, engineConfiguration, engineCode },
    TN: { transmissionType, transmissionSpeeds, driveType },
    EX: { submodel },
    IN: { numberDoors },
  };
  return implied[system] ?? {};
}
