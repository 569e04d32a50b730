import { inject, Injectable } from '@angular/core';
import type { RefVehicle, VehicleInputModel } from '#model/vehicle';
import { HttpService } from '../http/http.service';

type ModelFields = Pick<VehicleInputModel, 'modelMake' | 'modelName' | 'modelYear' | 'modelTrim'>;

@Injectable({ providedIn: 'root' })
export class RefVehicleService {
  private readonly http = inject(HttpService);

  /** The known configurations of a model; of several the user chooses one. */
  getPreVehicles(vehicle: Partial<ModelFields>): Promise<RefVehicle[]> {
    return this.http.get('/refVehicle/vehicles', {
      params: {
        make: vehicle.modelMake ?? '',
        model: vehicle.modelName ?? '',
        year: vehicle.modelYear ?? '',
        trim: vehicle.modelTrim ?? '',
      },
    });
  }

  /** What a car of the shop can be, by all that its record says. */
  getFitting(vehicleId: number): Promise<RefVehicle[]> {
    return this.http.get('/refVehicle/vehicles', { params: { vehicleId } });
  }
}
