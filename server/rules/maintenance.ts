import type { MaintenanceFrequency, MaintenanceItem } from '#model/maintenance';
import type { CarConfiguration } from '../cars/cars.ts';

type Plan = Pick<
  MaintenanceItem,
  'intervalMileage' | 'intervalMonth' | 'action' | 'actionId' | 'item' | 'laborUnits'
> & {
  frequency?: MaintenanceFrequency;
  parts?: [number, string];
  fits?: (car: CarConfiguration) => boolean;
  description?: string;
};

const isElectric = (car: CarConfiguration) => !car.engineCylinders;
const burnsGas = (car: CarConfiguration) => !isElectric(car) && car.engineType !== 'Diesel';
const hasEngine = (car: CarConfiguration) => !isElectric(car);

function replace(item: string, hours: number, miles: number, months: number, more: Partial<Plan> = {}): Plan {
  return {
    action: 'Replace',
    actionId: 'RPLC',
    item,
    laborUnits: hours,
    intervalMileage: miles,
    intervalMonth: months,
    ...more,
  };
}

function inspect(item: string, hours: number, miles: number, months: number, more: Partial<Plan> = {}): Plan {
  return { ...replace(item, hours, miles, months, more), action: 'Inspect', actionId: 'INSPCT' };
}

/** Makers differ little in what they ask for; new entries go to the end, since an operation's id is its place. */
const plans: Plan[] = [
  replace('engine oil and filter', 0.5, 5000, 6, { parts: [1, 'KT'], fits: hasEngine }),
  replace('engine oil and filter when towing or in short trips', 0.5, 2500, 3, {
    frequency: 5,
    parts: [1, 'KT'],
    fits: hasEngine,
  }),
  { ...replace('tires', 0.5, 5000, 6), action: 'Rotate', actionId: 'ROTATE' },
  inspect('brake pads and rotors', 0.4, 10000, 12),
  inspect('steering linkage and ball joints', 0.3, 15000, 12),
  inspect('drive shaft boots', 0.2, 15000, 12),
  inspect('exhaust system', 0.2, 15000, 12, { fits: hasEngine }),
  replace('cabin air filter', 0.3, 15000, 12, { parts: [1, 'EA'] }),
  replace('engine air filter', 0.3, 30000, 36, { parts: [1, 'EA'], fits: hasEngine }),
  replace('brake fluid', 0.9, 0, 36, { parts: [3, 'PT'], description: 'It takes up water and then boils too early.' }),
  inspect('drive belt', 0.2, 30000, 24, { fits: hasEngine }),
  replace('automatic transmission fluid', 1.2, 60000, 0, {
    parts: [6, 'QT'],
    fits: (car) => car.transmissionType === 'A' && hasEngine(car),
  }),
  replace('manual transmission oil', 0.8, 60000, 0, { parts: [2, 'QT'], fits: (car) => car.transmissionType === 'M' }),
  replace('transfer case and differential oil', 0.9, 30000, 0, {
    parts: [3, 'QT'],
    fits: (car) => /AWD|4WD/.test(car.driveType),
  }),
  replace('spark plugs', 1.1, 100000, 0, { frequency: 3, parts: [1, 'ST'], fits: burnsGas }),
  replace('engine coolant', 1, 100000, 120, { frequency: 3, parts: [2, 'GA'] }),
  replace('engine coolant after the first time', 1, 50000, 60, { parts: [2, 'GA'], fits: hasEngine }),
  replace('fuel filter', 0.6, 15000, 12, { parts: [1, 'EA'], fits: (car) => car.engineType === 'Diesel' }),
  inspect('tire pressure sensors', 0.3, 0, 0, { frequency: 6 }),
  inspect('12 volt battery', 0.2, 0, 12),
];

/** The factory's operations for a car, whose words hold everything typed. */
export function maintenanceOf(car: CarConfiguration, typed: string): MaintenanceItem[] {
  const words = typed.toLowerCase().split(/\s+/).filter(Boolean);
  return plans.flatMap(({ parts, fits, frequency = 4, description, ...plan }, place) => {
    const text = `${plan.action} ${plan.item}`.toLowerCase();
    if ((fits && !fits(car)) || !words.every((word) => text.includes(word))) return [];
    return {
      id: place + 1,
      ...plan,
      frequency,
      dueDate: null,
      partUnits: parts?.[0] ?? null,
      partUom: parts?.[1] ?? null,
      itemDescription: description ?? null,
      engineCode: car.engineCode,
      driveType: car.driveType,
    };
  });
}
