import type { Vehicle } from '#model/vehicle';
import {
  type SpecificationGroup,
  type SpecificationSystem,
  type VehicleBySpec,
  type VehicleSpecification,
} from '#model/vehicle-specification';
import { type CarConfiguration, findCars } from '../cars/cars.ts';

type Field = [name: string, value: string | number, unit?: string, group?: 'F'];
interface Configuration {
  /** Tells the system's configurations apart. */
  key: string;
  /** The first one heads the configuration. */
  fields: Field[];
}

/** The catalogue knows what a car is; sizes and capacities are those usual for its body and engine. */
// prettier-ignore
const bodySizes: Record<string, Record<'tire' | 'wheel' | 'pressure' | 'tank' | 'weight' | 'seats' | 'tow' | 'wiper', string | number>> = {
  small: { tire: '205/55R16', wheel: '16 x 6.5', pressure: 33, tank: 12.4, weight: 2900, seats: 5, tow: 1000, wiper: '26 / 18' },
  tall: { tire: '235/60R18', wheel: '18 x 7.5', pressure: 35, tank: 15.9, weight: 3900, seats: 5, tow: 3500, wiper: '26 / 20' },
  van: { tire: '235/65R17', wheel: '17 x 7.0', pressure: 36, tank: 19.5, weight: 4500, seats: 7, tow: 3500, wiper: '28 / 22' },
  truck: { tire: '265/70R17', wheel: '17 x 7.5', pressure: 35, tank: 23, weight: 4700, seats: 5, tow: 7500, wiper: '22 / 22' },
};
const sizeOfBody: Record<string, string> = {
  SUV: 'tall',
  Minivan: 'van',
  Van: 'van',
  'Regular Cab': 'truck',
  'Double Cab': 'truck',
};
const transmissions: Record<string, string> = { A: 'Automatic', M: 'Manual', C: 'Continuously variable' };
const drives: Record<string, string> = {
  FWD: 'Front Wheel Drive',
  RWD: 'Rear Wheel Drive',
  AWD: 'All Wheel Drive',
  '4WD': 'Four Wheel Drive',
};

function describe(car: CarConfiguration): Record<SpecificationSystem, Configuration> {
  const size = bodySizes[sizeOfBody[car.submodel] ?? 'small'];
  const cylinders = Number(car.engineCylinders);
  const isElectric = !cylinders;
  const engine = isElectric ? car.engineType : `${car.engineConfiguration}${car.engineCylinders} ${car.engineSize}L`;
  const engineFields: Field[] = isElectric
    ? []
    : [
        ['CYLINDERS', car.engineCylinders],
        ['ENG_OIL_TYPE', car.engineType === 'Diesel' ? '15W-40' : car.modelYear < 2011 ? '5W-30' : '0W-20', '', 'F'],
        ['ENG_OIL_CPY', cylinders > 6 ? 7 : cylinders > 4 ? 5.9 : 4.8, 'QT', 'F'],
      ];
  const isOnePiece = (...fields: Field[]): Configuration => ({ key: car.submodel, fields });
  return {
    EG: {
      key: car.engineCode,
      fields: [
        ['ENGINE', engine],
        ['HORSEPOWER', car.horsePower, 'HP'],
        ['FUEL_TYPE', car.engineType],
        ...engineFields,
      ],
    },
    TN: {
      key: `${car.transmissionType}${car.transmissionSpeeds} ${car.driveType}`,
      fields: [
        ['TRANSMISSION', transmissions[car.transmissionType] ?? car.transmissionType],
        ['SPEEDS', car.transmissionSpeeds],
        ['DRVTRN', drives[car.driveType] ?? car.driveType],
        ['TN_OIL_CPY', car.transmissionType === 'M' ? 2.2 : 6.5, 'QT', 'F'],
      ],
    },
    EX: isOnePiece(['BODY_STYLE', car.submodel], ['CURB_WEIGHT', size.weight, 'LB']),
    IN: isOnePiece(['DOORS', car.numberDoors], ['SEATS', size.seats]),
    BR: isOnePiece(
      ['BRK_FRONT', 'Disc'],
      ['BRK_REAR', car.modelYear < 2008 && size === bodySizes.small ? 'Drum' : 'Disc'],
      ['BRK_ABS_SYS', 'Four wheel'],
      ['BRK_FLUID', 'DOT 3', '', 'F'],
    ),
    WH: isOnePiece(['WHEEL_SIZE', size.wheel, 'IN']),
    TR: isOnePiece(
      ['TIRE_SIZE', size.tire],
      ['TIRE_PRESSURE_FRONT', size.pressure, 'PSI'],
      ['TIRE_PRESSURE_REAR', size.pressure, 'PSI'],
    ),
    FT: isOnePiece(...(isElectric ? [] : ([['FT_CPY', size.tank, 'GA']] satisfies Field[]))),
    ST: isOnePiece(['STEERING_TYPE', car.modelYear < 2010 ? 'Hydraulic' : 'Electric']),
    SU: isOnePiece(
      ['SUSP_FRONT', 'Independent'],
      ['SUSP_REAR', size === bodySizes.truck ? 'Solid axle' : 'Independent'],
    ),
    SF: isOnePiece(['AIRBAGS', car.modelYear < 2008 ? 4 : 6]),
    WR: isOnePiece(['WARRANTY_BASIC', '3 years / 36,000 miles'], ['WARRANTY_POWERTRAIN', '5 years / 60,000 miles']),
    TL: isOnePiece(['TOW_CPY', size.tow, 'LB']),
    CL: isOnePiece(['COOLANT_CPY', cylinders > 4 ? 11 : 7.5, 'QT', 'F'], ['REFRIGERANT_CPY', 18, 'OZ', 'F']),
    WI: isOnePiece(['WIPER_SIZE', size.wiper, 'IN'], ['WASHER_FLUID_CPY', 4, 'QT', 'F']),
    MI: isOnePiece(['BATTERY', size === bodySizes.truck ? 'Group 65' : 'Group 35']),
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
    return [...configurations]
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

type NamedCar = Pick<Vehicle, 'modelYear' | 'modelMake' | 'modelName' | 'modelTrim'>;

export function carsLike({ modelYear, modelMake, modelName, modelTrim }: NamedCar): CarConfiguration[] {
  if (!modelYear || !modelMake || !modelName) return [];
  return findCars({ year: String(modelYear), make: modelMake, model: modelName, trim: modelTrim });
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
