import { booleanAttribute, Component, computed, inject, input, linkedSignal, output, signal } from '@angular/core';
import { Router, RouterLink } from '@angular/router';
import { RepairService } from '#core/clients/repair.service';
import { DistancePipe } from '#core/distance.pipe';
import { LocalStorageService } from '#core/storage/local-storage.service';
import { injectTask } from '#core/task';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { personName, vehicleName } from '#model/names';
import { type Owner, PLACEHOLDER_OWNER_ID } from '#model/owner';
import type { Repair } from '#model/repair';
import type { Vehicle } from '#model/vehicle';
import { DistanceInputComponent } from '../distance-input/distance-input.component';
import { IconButtonComponent } from '../icon/icon-button.component';
import { IconComponent } from '../icon/icon.component';
import { LabelEditComponent } from '../label-edit/label-edit.component';
import { PhonePipe } from '../phone/phone.pipe';

/**
 * Names the car at the top of a technical screen, and on demand its customer, plate and odometer. With a repair its
 * odometer is corrected here, and a car without a customer gets one.
 */
@Component({
  selector: 'kvx-vehicle-band',
  imports: [
    DistanceInputComponent,
    DistancePipe,
    IconButtonComponent,
    IconComponent,
    LabelEditComponent,
    PhonePipe,
    RouterLink,
    TranslatePipe,
  ],
  templateUrl: './vehicle-band.component.html',
  styleUrl: './vehicle-band.component.scss',
  host: { class: 'card' },
})
export class VehicleBandComponent {
  readonly vehicle = input.required<Partial<Vehicle> | null | undefined>();
  readonly owner = input<Owner | null>();
  /** Where maintenance is planned: the repair, or an empty record when there is none. */
  readonly repair = input<Partial<Repair>>();
  /** The car could have another configuration. */
  readonly showChangeSpec = input(false, { transform: booleanAttribute });
  readonly changeVehicle = output();
  /** The repair as the server has it now. */
  readonly odometerSaved = output<Repair>();

  private readonly repairs = inject(RepairService);
  private readonly storage = inject(LocalStorageService);
  private readonly router = inject(Router);
  private readonly task = injectTask();

  protected readonly isOwnerInfoIsVisible = signal(false);
  protected readonly currentVehicleTitle = computed(() => vehicleName(this.vehicle()));
  protected readonly distanceUnit = this.storage.getDistanceUnit();
  protected readonly isWithoutCustomer = computed(() => !!this.repair() && this.owner()?.id === PLACEHOLDER_OWNER_ID);
  protected readonly ownerName = computed(() => personName(this.owner()));
  protected readonly phoneNumber = computed(() => {
    const phone = this.owner()?.phone ?? '';
    if (phone.startsWith('T')) return '';
    return phone.length === 11 && phone.startsWith('1') ? phone.slice(1) : phone;
  });
  protected readonly wholeTitle = computed(() => {
    const { modelTrim, licenseState, licensePlate } = this.vehicle() ?? {};
    const plate = [licenseState, licensePlate].filter(Boolean).join(' ');
    return [[this.currentVehicleTitle(), modelTrim].filter(Boolean).join(' '), plate].filter(Boolean).join(' - ');
  });

  /** As typed; only that of a repair can be corrected. */
  protected readonly odometer = linkedSignal(() => String(this.repair()?.odometer ?? ''));
  protected readonly isSaving = this.task.loading;

  protected ownerInfoOpenClose(): void {
    this.isOwnerInfoIsVisible.update((isVisible) => !isVisible);
  }

  /** The customer's screen comes back here once the car has one. */
  protected addCustomerToQuota(): Promise<boolean> {
    const { modelMake, modelName, modelYear, modelTrim, vin, licensePlate, id } = this.vehicle() as Vehicle;
    this.storage.setVehicleSearchData({
      vehicleModelMake: modelMake,
      vehicleModelName: modelName,
      vehicleModelYear: modelYear,
      vehicleVin: vin,
      vehicleLicensePlate: licensePlate,
      modelTrim,
      isQuotaNavBar: true,
      isMaintenance: true,
      repairId: this.repair()!.id!,
      vehicleId: id,
    });
    return this.router.navigate(['/main/addOwnerVehicle', PLACEHOLDER_OWNER_ID]);
  }

  protected async updateOdometer(event: Event): Promise<void> {
    event.preventDefault();
    const { id, workerId } = this.repair() as Repair;
    const odometer = Number(this.odometer());
    const saved = await this.task.run(() => this.repairs.updateRepair({ id, odometer }, workerId));
    if (saved) this.odometerSaved.emit(saved);
  }
}
