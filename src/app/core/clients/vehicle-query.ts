import type { VehicleInputModel } from '#model/vehicle';

export type VehicleListField = 'year' | 'make' | 'model' | 'trim';

/**
 * What a list of years, makes, models, trims or engines is asked with: the text typed into its field, or all that is
 * known of the vehicle. A model counts only under its year and make, a trim only under its model.
 */
export function vehicleListQuery(
  input: string | VehicleInputModel,
  field: VehicleListField,
): Record<string, string | number | undefined> {
  if (typeof input === 'string') return { [field]: input };
  const { modelYear: year, modelMake: make, modelName, modelTrim, engineObject: engine } = input;
  const model = year && make ? modelName : undefined;
  return {
    year: year || undefined,
    make: make || undefined,
    model: model || undefined,
    trim: (model && modelTrim) || undefined,
    engineConfiguration: engine?.configuration || undefined,
    engineCylinders: engine?.cylinders || undefined,
    engineSize: engine?.size || undefined,
  };
}
