import { type DestroyRef, inject, Injectable } from '@angular/core';
import { RefVehicleService } from '#core/clients/ref-vehicle.service';
import type { TechDocVehicle } from '#core/storage/records';
import type { RefVehicle } from '#model/vehicle';
import { DialogService } from '../dialog/dialog.service';

export interface KnownCar {
  /** None when nobody knows the car, or none was chosen. */
  car?: RefVehicle;
  /** How many it could have been. */
  count: number;
}

/** Which car a year, make, model and trim mean, for screens that work without a customer's car. */
@Injectable({ providedIn: 'root' })
export class KnownCarService {
  private readonly client = inject(RefVehicleService);
  private readonly dialogs = inject(DialogService);

  /** Of several configurations the user chooses one. The dialog ends with its screen. */
  async find(vehicle: TechDocVehicle, screen: DestroyRef): Promise<KnownCar> {
    const { modelYear = '', modelMake, modelName, modelTrim } = vehicle;
    const cars = await this.client.getPreVehicles({
      modelYear,
      modelMake: modelMake ?? '',
      modelName: modelName ?? '',
      modelTrim: modelTrim ?? '',
    });
    if (cars.length < 2) return { car: cars[0], count: cars.length };
    const car = await this.dialogs.open<unknown, RefVehicle>(
      () => import('./select-config-modal.component').then((module) => module.SelectConfigModalComponent),
      { inputs: { dataConfig: cars }, size: 'modal-lg', screen },
    );
    return { car, count: cars.length };
  }
}
