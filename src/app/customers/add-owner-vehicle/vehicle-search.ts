import { inject, Injectable } from '@angular/core';
import { VehicleService } from '#core/clients/vehicle.service';
import { injectTask } from '#core/task';
import { PLACEHOLDER_OWNER_ID } from '#model/owner';
import type { Vehicle } from '#model/vehicle';
import { completed, isFound, ownerIdOf } from './vehicle-rules';
import { VehicleStore } from './vehicle-store';
import type { VehicleTab } from './vehicle-tab';

/** Looks vehicles up by VIN or plate. One that has an owner leads to that customer. */
@Injectable()
export class VehicleSearch {
  private readonly vehicleService = inject(VehicleService);
  private readonly store = inject(VehicleStore);
  private readonly task = injectTask();

  readonly loading = this.task.loading;

  // From a vehicle's form: what is found joins the customer on the screen

  async getByVin(tab: VehicleTab): Promise<void> {
    const { vin } = tab.form.value();
    if (!vin) return this.store.warn('LBL.OWNER_VEHICLE.VIN_NOT_FOUND');
    if (/[^A-Z0-9]/.test(vin)) return this.store.warn('VEHICLE.ERROR.INVALID_VIN');
    await this.find(tab, () => this.vehicleService.getVehicleByVin(vin), true);
  }

  async searchByLicensePlate(tab: VehicleTab): Promise<void> {
    const { licensePlate, licenseState } = tab.form.value();
    if (!licensePlate || licenseState.length < 2) return;
    await this.find(tab, () => this.findByPlate(licensePlate, licenseState));
  }

  private async find(tab: VehicleTab, search: () => Promise<Vehicle[]>, isByVin = false): Promise<void> {
    await this.task.run(async () => {
      const vehicles = await tab.inTurn(search);
      if (isFound(vehicles)) await this.take(tab, vehicles[0], isByVin);
      else if (vehicles.length) this.store.warn('Such vehicle not found.');
    });
  }

  private async take(tab: VehicleTab, vehicle: Vehicle, isByVin: boolean): Promise<void> {
    const ownerId = ownerIdOf(vehicle);
    const isSame = !!vehicle.id && vehicle.id === tab.stored()?.id;
    if (!ownerId && this.store.ownerId() === PLACEHOLDER_OWNER_ID) {
      return tab.form.value.update((form) => completed(form, vehicle));
    }
    if (isSame) return;
    if (!vehicle.id && !tab.stored()) return this.store.offer(vehicle, tab);
    tab.forgetSearch();
    if (ownerId && ownerId !== this.store.ownerId()) {
      await this.store.openCustomer(ownerId, isByVin ? vehicle.id : undefined);
    } else if (vehicle.id) {
      if (!ownerId) await this.vehicleService.updateVehicle({ id: vehicle.id, ownerId: this.store.ownerId() });
      await this.store.reveal(vehicle.id);
    } else await this.store.offer(vehicle);
  }

  // From the bar of an empty screen: gives the vehicle found if it has no owner

  async searchByVinFnc(vin: string): Promise<Vehicle | undefined> {
    if (vin.length < 17) {
      this.store.warn('LBL.OWNER_VEHICLE.VIN_NOT_FOUND');
      return undefined;
    }
    const vehicles = await this.task.run(() => this.vehicleService.getVehicleByVin(vin));
    if (!vehicles?.length) return undefined;
    if (!isFound(vehicles)) this.store.warn('Such vehicle not found.');
    return isFound(vehicles) ? this.withoutOwner(vehicles[0], vehicles[0].id) : undefined;
  }

  async searchByLPFnc(state: string, plate: string): Promise<Vehicle | undefined> {
    if (!plate || !state) return undefined;
    if (state.length < 2) {
      this.store.warn('VIN_BY_PLATE.ERROR.NOT_FOUND');
      return undefined;
    }
    const vehicles = await this.task.run(() => this.findByPlate(plate, state));
    if (vehicles && !isFound(vehicles)) this.store.warn('Current license plate not found.Try search by vin');
    return vehicles && isFound(vehicles) ? this.withoutOwner(vehicles[0]) : undefined;
  }

  private findByPlate(plate: string, state: string): Promise<Vehicle[]> {
    return this.vehicleService.getVehiclesByLicensePlate(plate.replace(' ', ''), state);
  }

  private async withoutOwner(vehicle: Vehicle, vehicleSearchId?: number): Promise<Vehicle | undefined> {
    const ownerId = ownerIdOf(vehicle);
    if (!ownerId) return vehicle;
    await this.store.openCustomer(ownerId, vehicleSearchId);
    return undefined;
  }
}
