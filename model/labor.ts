/** Asks for the hours of one catalog operation on a vehicle; an empty part of the key is '<EMPTY>'. */
export interface LaborTimeRequest {
  keyCaty: string;
  keySubcaty: string;
  keyTitle: string;
  keyAction: string;
  keyExtension: string;
  vehicleMake: string;
  vehicleModel: string;
  vehicleYear: string | number;
  refVehicleId: number | null;
}

export interface LaborTime {
  hours: number;
}
