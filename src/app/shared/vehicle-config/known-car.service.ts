import { type DestroyRef, inject, Injectable } from '@angular/core';
import { RefVehicleService } from '#core/clients/ref-vehicle.service';
import { LocalStorageService } from '#core/storage/local-storage.service';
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
  private readonly storage = inject(LocalStorageService);
  private readonly dialogs = inject(DialogService);
  private readonly answered = new WeakSet<DestroyRef>();

  /**
   * Of several configurations the user chooses one, which then holds for the other screens, too. A screen that asks
   * again wants another one. The dialog ends with its screen.
   */
  async find(vehicle: TechDocVehicle, screen: DestroyRef): Promise<KnownCar> {
    const { modelYear = '', modelMake, modelName, modelTrim } = vehicle;
    const cars = await this.client.getPreVehicles({
      modelYear,
      modelMake: modelMake ?? '',
      modelName: modelName ?? '',
      modelTrim: modelTrim ?? '',
    });
    const isAgain = this.answered.has(screen);
    const likely = isAgain ? cars : this.withEngine(cars);
    const chosen = this.storage.get('chosenCar');
    const known = likely.length > 1 && !isAgain ? likely.find(({ id }) => id === chosen) : undefined;
    const car = known ?? (likely.length > 1 ? await this.choose(likely, screen) : likely[0]);
    if (car) this.answered.add(screen);
    return { car, count: cars.length };
  }

  private async choose(cars: RefVehicle[], screen: DestroyRef): Promise<RefVehicle | undefined> {
    const car = await this.dialogs.open<unknown, RefVehicle>(
      () => import('./select-config-modal.component').then((module) => module.SelectConfigModalComponent),
      { inputs: { dataConfig: cars }, size: 'modal-lg', screen },
    );
    if (!car) return undefined;
    this.storage.save('chosenCar', car.id);
    const { engineConfiguration, engineCylinders, engineSize } = car;
    this.storage.setEngineInput({
      configuration: engineConfiguration ?? '',
      cylinders: String(engineCylinders ?? ''),
      size: String(engineSize ?? ''),
    });
    return car;
  }

  /** The engine may be known already, from where the car was named. */
  private withEngine(cars: RefVehicle[]): RefVehicle[] {
    const { configuration, cylinders, size } = this.storage.getEngineInput() ?? {};
    const isSame = (wanted: string | undefined, value: unknown) =>
      !wanted || wanted.toLowerCase() === String(value).toLowerCase();
    const fitting = cars.filter(
      (car) =>
        isSame(configuration, car.engineConfiguration) &&
        isSame(cylinders, car.engineCylinders) &&
        isSame(size, car.engineSize),
    );
    return fitting.length ? fitting : cars;
  }
}
