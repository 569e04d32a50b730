import { inject, Injectable } from '@angular/core';
import { Router } from '@angular/router';
import { LocalStorageService } from '#core/storage/local-storage.service';
import { RepairStore } from '#shared/repair/repair-store';

/** Leads to the screen that gives the car of a quote its customer, and from there back to the quote. */
@Injectable()
export class CustomerHandOver {
  private readonly store = inject(RepairStore);
  private readonly storage = inject(LocalStorageService);
  private readonly router = inject(Router);

  async openAddCustomerPage(becomesOrder = false): Promise<void> {
    const { vehicle, id: repairId } = this.store.repair()!;
    if (!vehicle) return;
    this.storage.setVehicleSearchData({
      vehicleModelMake: vehicle.modelMake,
      vehicleModelName: vehicle.modelName,
      vehicleModelYear: vehicle.modelYear,
      vehicleVin: vehicle.vin,
      vehicleLicensePlate: vehicle.licensePlate,
      isQuotaNavBar: true,
      becomesOrder,
      repairId,
      modelTrim: vehicle.modelTrim,
      vehicleId: vehicle.id,
    });
    await this.router.navigate(['/main/addOwnerVehicle', 1]);
  }
}
