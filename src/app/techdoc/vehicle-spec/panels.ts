import type { Vehicle, VehicleConfig } from '#model/vehicle';
import type {
  SpecificationGroup,
  SpecificationSystem,
  VehicleBySpec,
  VehicleSpecification,
} from '#model/vehicle-specification';
import { withPlainUnits } from '../plain-units';

export interface ConfigurationEntry {
  configuration: string;
  /** Tells it from the others; may be empty. */
  title: string;
  fields: VehicleSpecification[];
}

export interface SpecificationPanel {
  system: SpecificationSystem;
  entries: ConfigurationEntry[];
}

/** So many configurations are shown before somebody asks for all. */
export const MIN_SIZE = 5;

/** What tells a configuration from the others isn't said twice. */
export function configurationTitle(description: string, difference: string): string {
  const [name, whole] = [description.trim(), difference.trim()];
  const [, value] = whole.slice(name.length).split(' - ');
  const isSaid = !!value && (name.includes(value) || name.endsWith(shortDrive(value)));
  return withPlainUnits(isSaid ? name : whole);
}

/** "Four Wheel Drive" is 4WD. */
const shortDrive = (text: string) => text.replace(/^Four/, '4').replace(/^(\w)\w* Wheel Drive$/, '$1WD');

export function toPanels(
  groups: SpecificationGroup[],
  nameOf: (head: VehicleSpecification, group: SpecificationGroup) => string,
): SpecificationPanel[] {
  return groups
    .filter((group) => group.length)
    .map((group) => ({
      system: group[0].system,
      entries: group.map((head) => {
        const fields = [{ ...head, children: null }, ...(head.children ?? [])];
        const title = nameOf({ ...head, children: fields }, group);
        return { configuration: head.configuration, title, fields };
      }),
    }));
}

/** What the configurations are called, or how many there are. */
export function getDescriptions(entries: ConfigurationEntry[], translate: (key: string) => string): string {
  const titles = entries.map(({ title }) => title).filter(Boolean);
  if (titles.length) return titles.join(` ${translate('LBL.SPEC_MAIN_PAGE.OR')} `);
  return entries.length > 1 ? `${entries.length} ${translate('LBL.SPEC_MAIN_PAGE.CONFS').toLowerCase()}` : '';
}

/** Of several equal ones the last. A number may have been stored as text. */
export function savedEntry(entries: ConfigurationEntry[], saved?: VehicleConfig): ConfigurationEntry | undefined {
  return saved && entries.findLast(({ configuration }) => String(configuration) === String(saved.configuration));
}

/** What the vehicle's record itself says of a system. */
const compared: Partial<Record<SpecificationSystem, (keyof Vehicle)[]>> = {
  EG: ['engineSize', 'horsePower', 'engineCylinders', 'engineConfiguration'],
  EX: ['submodel'],
  IN: ['numberDoors'],
  TN: ['transmissionType', 'transmissionSpeeds', 'driveType'],
};

export const fieldsToCompare = (system: SpecificationSystem, vehicle: Vehicle): (keyof Vehicle)[] =>
  (compared[system] ?? []).filter((field) => vehicle[field]);

export const agrees = (vehicle: Vehicle, implied: VehicleBySpec, fields: (keyof Vehicle)[]): boolean =>
  fields.every((field) => String(vehicle[field]).toLowerCase() === String(implied[field] ?? '').toLowerCase());
