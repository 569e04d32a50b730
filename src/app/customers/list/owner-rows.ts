import { fold } from '#model/names';
import type { Owner } from '#model/owner';
import type { Repair } from '#model/repair';
import type { Vehicle } from '#model/vehicle';

/** A row of the list: a vehicle, or a customer without any. */
export interface OwnerVehicle {
  id: string;
  owner: Owner;
  vehicle?: Vehicle;
  /** The vehicle's place among the customer's. */
  index: number;
}

export function toRows(owners: Owner[]): OwnerVehicle[] {
  return owners.flatMap((owner) => {
    const vehicles = owner.vehicles?.length ? owner.vehicles : [undefined];
    return vehicles.map((vehicle, index) => ({ id: `${owner.id} ${vehicle?.id}`, owner, vehicle, index }));
  });
}

/** A customer whose vehicles came on two pages stands in one place. What is in the list stays as it is. */
export function mergeArrays(owners: Owner[], page: Owner[]): Owner[] {
  const merged = new Map(owners.map((owner) => [owner.id, owner]));
  for (const owner of page) {
    const present = merged.get(owner.id);
    const vehicles = present ? mergeVehicleArrays(present.vehicles, owner.vehicles) : owner.vehicles;
    merged.set(owner.id, { ...(present ?? owner), vehicles });
  }
  return [...merged.values()];
}

function mergeVehicleArrays(present: Vehicle[] = [], vehicles: Vehicle[] = []): Vehicle[] {
  const merged = new Map(present.map((vehicle) => [vehicle.id, vehicle]));
  for (const vehicle of vehicles) if (!merged.has(vehicle.id)) merged.set(vehicle.id, vehicle);
  return [...merged.values()];
}

/** Empty when the customer has no name, nor a company. */
export function nameOf({ nameFirst, nameLast, companyName }: Owner): string {
  return [nameLast, nameFirst].filter(Boolean).join(', ') || (companyName ?? '');
}

/** The company or other contact that a row was found by, where its name says nothing of it. */
export function foundBy({ companyName, otherName, ...owner }: Owner, typed: string): string {
  const sought = fold(typed).trim();
  const holds = (text: string | null | undefined) => ` ${fold(text)}`.includes(` ${sought}`);
  if (!sought || holds(owner.nameLast)) return '';
  const found = [companyName, otherName].find(holds) ?? '';
  return found === nameOf({ companyName, otherName, ...owner }) ? '' : found;
}

/** The customer's requests, as the list shows them. */
export function withReadableDescription(repair: Repair): Repair {
  return { ...repair, description: (repair.description ?? '').replaceAll(';', ', ') };
}
