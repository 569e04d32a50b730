import type { Owner } from './owner.ts';
import type { Vehicle } from './vehicle.ts';

/** How names are compared: neither capitals nor accents count, which many leave out as they type. */
export function fold(text: unknown): string {
  return String(text ?? '')
    .normalize('NFD')
    .replace(/\p{M}/gu, '')
    .toLowerCase();
}

/** "2015 Honda Civic", or as much of it as is known. */
export function vehicleName(vehicle?: Partial<Pick<Vehicle, 'modelYear' | 'modelMake' | 'modelName'>> | null): string {
  return [vehicle?.modelYear, vehicle?.modelMake, vehicle?.modelName].filter(Boolean).join(' ');
}

/** "Maria Alvarez" */
export function personName(person?: Partial<Pick<Owner, 'nameFirst' | 'nameLast'>> | null): string {
  return [person?.nameFirst, person?.nameLast].filter(Boolean).join(' ');
}
