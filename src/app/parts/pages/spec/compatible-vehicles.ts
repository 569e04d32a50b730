/** One line of the vehicles that a part fits. */
export interface CompatibleVehicle {
  make: string | null;
  model: string | null;
  year: string | null;
  trim: string | null;
  engine_size: string | null;
  engine_type: string | null;
  /** Remarks without a name of their own. */
  optional: string | null;
}

export const vehicleFields = ['make', 'model', 'year', 'trim', 'engine_size', 'engine_type', 'optional'] as const;
export type VehicleField = (typeof vehicleFields)[number];

/** Out of a text such as "make:Ford,Lincoln;year:2012;{Fits AWD only}". */
export function readCompatibility(text: string): CompatibleVehicle {
  const vehicle = Object.fromEntries(vehicleFields.map((field) => [field, null])) as unknown as CompatibleVehicle;
  const pieces = text
    .replaceAll(',', ', ')
    .replace(/\s\s/g, ' ')
    .split(';')
    .map((piece) => piece.split(':'));
  for (const [key, value] of pieces) {
    if (!key) continue;
    if (value) Object.assign(vehicle, { [key.trim()]: value.trim() });
    else vehicle.optional = (vehicle.optional ?? '') + key;
  }
  return { ...vehicle, optional: vehicle.optional?.replace(/[{}]/g, '') ?? null };
}

/** Those that hold every typed text in its field; what is missing holds none. */
export function filterVehicles<V extends CompatibleVehicle>(vehicles: V[], search: Record<VehicleField, string>): V[] {
  return vehicles.filter((vehicle) =>
    vehicleFields.every((field) => {
      const typed = search[field].toLowerCase();
      return !typed || !!vehicle[field]?.toLowerCase().includes(typed);
    }),
  );
}
