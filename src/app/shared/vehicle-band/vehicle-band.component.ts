import { booleanAttribute, Component, computed, inject, input, linkedSignal, output, signal } from '@angular/core';
import { Router, RouterLink } from '@angular/router';
import { RepairService } from '#core/clients/repair.service';
import { DistancePipe } from '#core/distance.pipe';
import { toApiError } from '#core/http/api-error';
import { changeSeen } from '#core/http/change-seen';
import { LocalStorageService } from '#core/storage/local-storage.service';
import { injectTask } from '#core/task';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { personName, vehicleName } from '#model/names';
import { readNumber } from '#model/numbers';
import { type Owner, PLACEHOLDER_OWNER_ID, realPhone } from '#model/owner';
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
  /** As the server has it now. */
  readonly odometerSaved = output<Pick<Repair, 'odometer'>>();

  private readonly repairs = inject(RepairService);
  private readonly storage = inject(LocalStorageService);
  private readonly router = inject(Router);
  private readonly task = injectTask();

  protected readonly isOwnerInfoIsVisible = signal(false);
  protected readonly currentVehicleTitle = computed(() => vehicleName(this.vehicle()));
  protected readonly distanceUnit = this.storage.getDistanceUnit();
  /** Quoted without a customer, a car has a placeholder. */
  private readonly isWithoutCustomer = computed(() => this.owner()?.id === PLACEHOLDER_OWNER_ID);
  /** An old order may lack one, though its car has an owner. */
  protected readonly mayAddCustomer = computed(() => {
    const ownerId = this.vehicle()?.ownerId ?? PLACEHOLDER_OWNER_ID;
    return !!this.repair()?.id && this.isWithoutCustomer() && ownerId === PLACEHOLDER_OWNER_ID;
  });
  protected readonly customer = computed(() => (this.isWithoutCustomer() ? null : this.owner()));
  protected readonly ownerName = computed(() => personName(this.owner()));
  protected readonly phoneNumber = computed(() => realPhone(this.owner()?.phone));
  protected readonly wholeTitle = computed(() => {
    const { modelTrim, licenseState, licensePlate } = this.vehicle() ?? {};
    const plate = [licenseState, licensePlate].filter(Boolean).join(' ');
    return [[this.currentVehicleTitle(), modelTrim].filter(Boolean).join(' '), plate].filter(Boolean).join(' - ');
  });

  /** Nobody has read it for a quote that was just made. */
  protected readonly reading = computed(() => this.repair()?.odometer || this.vehicle()?.odometer || 0);
  private readonly storedOdometer = computed(() => String(this.reading()));
  /** As typed; only that of a repair can be corrected. */
  protected readonly odometer = linkedSignal(() => this.storedOdometer());
  private readonly sent = linkedSignal(() => this.storedOdometer());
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

  /** Also when the field is left: nobody has to think of the button. */
  protected async updateOdometer(event: Event): Promise<void> {
    event.preventDefault();
    const odometer = this.odometer();
    if (!odometer) this.odometer.set(this.storedOdometer());
    if (!odometer || odometer === this.sent() || readNumber(odometer) === null) return;
    this.sent.set(odometer);
    const { id, workerId, odometer: seen } = this.repair() as Repair;
    const saved = await this.task.run(async () => {
      const changes = { id, odometer: Number(odometer) };
      try {
        return await changeSeen({ id, odometer: seen }, changes, (change, write) =>
          this.repairs.updateRepair(change, write, workerId),
        );
      } catch (failure) {
        const { theirs } = toApiError(failure);
        if (theirs) this.odometerSaved.emit(theirs as Pick<Repair, 'odometer'>);
        throw failure;
      }
    });
    if (saved) this.odometerSaved.emit(saved);
    else this.sent.set(this.storedOdometer());
  }
}
