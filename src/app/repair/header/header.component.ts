import { Component, computed, inject, type Signal } from '@angular/core';
import { Router, RouterLink } from '@angular/router';
import { RepairService } from '#core/clients/repair.service';
import { VehicleService } from '#core/clients/vehicle.service';
import { PlatformService } from '#core/device/platform.service';
import { injectRead } from '#core/read';
import { LocalStorageService } from '#core/storage/local-storage.service';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { personName, vehicleName } from '#model/names';
import { PLACEHOLDER_OWNER_ID, realPhone } from '#model/owner';
import { CheckboxSliderComponent } from '#shared/controls/checkbox-slider.component';
import { IconComponent } from '#shared/icon/icon.component';
import { LabelEditComponent } from '#shared/label-edit/label-edit.component';
import { VehicleIconComponent } from '#shared/media/vehicle-icon.component';
import { PhonePipe } from '#shared/phone/phone.pipe';
import { NewLineStore } from '#shared/lines/new-line-store';
import { RepairStore } from '#shared/repair/repair-store';
import { DocumentSearch } from '#shared/techdoc/document-search.service';
import { CustomerHandOver } from './customer-hand-over';
import { RepairFieldComponent } from './repair-field.component';

/** The car, whose it is, who pays for it, and the ways to all that is known of it. */
@Component({
  selector: 'kvx-header',
  imports: [
    CheckboxSliderComponent,
    IconComponent,
    LabelEditComponent,
    PhonePipe,
    RepairFieldComponent,
    RouterLink,
    TranslatePipe,
    VehicleIconComponent,
  ],
  templateUrl: './header.component.html',
  styleUrl: './header.component.scss',
  host: { '(click)': 'newLine.lookAway()' },
})
export class HeaderComponent {
  protected readonly store = inject(RepairStore);
  protected readonly newLine = inject(NewLineStore);
  protected readonly customer = inject(CustomerHandOver);
  protected readonly documents = inject(DocumentSearch);
  private readonly storage = inject(LocalStorageService);
  private readonly router = inject(Router);
  private readonly vehicles = inject(VehicleService);
  private readonly orders = inject(RepairService);

  protected readonly owner = computed(() => {
    const owner = this.store.owner();
    return owner && owner.id > PLACEHOLDER_OWNER_ID ? owner : null;
  });
  /** An old order may have no customer any more, though its car has one. */
  protected readonly isNobodys = computed(
    () => (this.store.vehicle()?.ownerId ?? PLACEHOLDER_OWNER_ID) === PLACEHOLDER_OWNER_ID,
  );
  protected readonly ownerName = computed(() => personName(this.owner()));
  protected readonly phone = computed(() => realPhone(this.owner()?.phone));
  protected readonly vehicle = computed(() => {
    const { licensePlate, vin } = this.store.vehicle() ?? {};
    const plate = licensePlate ? ` - LP: ${licensePlate}` : '';
    return { title: vehicleName(this.store.vehicle()), marks: plate + (vin ? ` - VIN: ${vin}` : '') };
  });
  protected readonly vehicleId = computed(() => this.store.vehicle()?.id);
  /** None for a record from elsewhere, which has no page to come back to. */
  protected readonly repairId = computed(() => (this.store.isReadOnly() ? undefined : this.store.repair()?.id));
  protected readonly short = inject(PlatformService).isDevice() ? '_SHORT' : '';

  private readonly repairs = this.read(this.vehicleId, (id) => this.vehicles.getVehicleRepairs(id));
  private readonly diagnostics = this.read(this.vehicleId, (id) => this.orders.getHistory(id));
  private readonly ownerVehicles = this.read(
    computed(() => this.owner()?.id),
    (id) => this.vehicles.getVehiclesByOwnerId(id),
  );
  protected readonly repairCount = computed(() => this.repairs().length);
  protected readonly diagnosticCount = computed(() => this.diagnostics().length);
  /** With the place of the car among the customer's. */
  protected readonly profile = computed(() => {
    const place = this.ownerVehicles().findIndex(({ id }) => id === this.vehicleId());
    return ['/main/addOwnerVehicle', this.owner()!.id, ...(place < 0 ? [] : [place])];
  });

  /** Nothing of a record from elsewhere is asked for. */
  private read<T>(id: Signal<number | undefined>, load: (id: number) => Promise<T[]>): Signal<T[]> {
    return injectRead<T[], number | undefined>({
      params: () => (this.store.isReadOnly() ? undefined : id()),
      load,
      initial: [],
    }).value;
  }

  protected updateSavePartsValue(isOn: boolean): void {
    void this.store.change({ saveParts: isOn ? 'Y' : 'N' });
  }

  protected async openRepairList(): Promise<void> {
    const owner = this.store.owner();
    this.storage.setOwnersSearchData({
      dataFilter: {
        ownerPhone: this.phone(),
        ownerNameFirst: owner?.nameFirst ?? '',
        ownerNameLast: owner?.nameLast ?? '',
        vehicleModelMake: '',
        vehicleModelName: '',
        vehicleModelYear: '',
        vehicleVin: '',
        vehicleLicensePlate: '',
        repairStatus: '',
      },
    });
    const queryParams = { vehicleId: this.vehicleId(), isFromRepair: true };
    await this.router.navigate(['/main/ownerVehicles'], { queryParams });
  }

  protected async goToMaintenance(): Promise<void> {
    const { modelMake, modelName, modelTrim, modelYear, odometer, id: vehicleId } = this.store.vehicle()!;
    this.storage.setDataDocsVehicle({ modelMake, modelName, modelTrim, modelYear, odometer });
    const { id: repairId, status: repairStatus } = this.store.repair()!;
    const queryParams = this.store.isReadOnly() ? {} : { vehicleId, repairId, repairStatus };
    await this.router.navigate(['/main/maintenance'], { queryParams });
  }
}
