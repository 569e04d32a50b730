import { Component, inject, input, linkedSignal, type OnInit, output, signal } from '@angular/core';
import { LocalStorageService } from '#core/storage/local-storage.service';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { TrimPasteDirective } from '#shared/controls/trim-paste.directive';
import { IconButtonComponent } from '#shared/icon/icon-button.component';
import { LabelEditComponent } from '#shared/label-edit/label-edit.component';
import { injectUnsaved } from '#shared/leaving/unsaved';
import type { Vehicle } from '#model/vehicle';
import type { UnknownVehicle } from '../../customer/hand-over';
import { VehicleCameraService } from '../vehicle-camera.service';

/** Starts a new customer from a vehicle: by its plate or its VIN. */
@Component({
  selector: 'kvx-vehicle-lookup',
  imports: [IconButtonComponent, LabelEditComponent, TranslatePipe, TrimPasteDirective],
  templateUrl: './vehicle-lookup.component.html',
  styleUrls: ['../../customer/search-field.scss', './vehicle-lookup.component.scss'],
})
export class VehicleLookupComponent implements OnInit {
  private readonly camera = inject(VehicleCameraService);

  /** What another screen has searched for already. */
  readonly unknown = input<UnknownVehicle | null>(null);
  readonly searchByVinFnc = output<string>();
  readonly searchByLPFnc = output<{ state: string; plate: string }>();

  private readonly usualState = inject(LocalStorageService).get('addressState') ?? '';
  protected readonly state = signal(this.usualState);
  protected readonly plate = linkedSignal(() => this.unknown()?.licensePlate ?? '');
  protected readonly vin = linkedSignal(() => this.unknown()?.vehicleVin ?? '');
  private readonly unsaved = injectUnsaved('lookup', {
    isChanged: () => this.isTyped(),
    save: async () => undefined,
    // It was typed to find somebody: no way to another screen asks about it.
    settle: async () => true,
    draft: () => ({ state: this.state(), plate: this.plate(), vin: this.vin() }),
    resume: ({ state, plate, vin }) => {
      this.state.set(state);
      this.plate.set(plate);
      this.vin.set(vin);
    },
  });

  ngOnInit(): void {
    this.unsaved.resume();
  }

  private isTyped(): boolean {
    const { licensePlate, vehicleVin } = this.unknown() ?? {};
    const isSearched = this.plate() === (licensePlate ?? '') && this.vin() === (vehicleVin ?? '');
    return !isSearched || this.state() !== this.usualState;
  }

  /** What was typed of a vehicle that nobody has looked up. */
  typed(): Partial<Vehicle> | undefined {
    const [vin, licensePlate] = [this.vin().trim(), this.plate().trim()];
    const plate = licensePlate ? { licensePlate, licenseState: this.state() } : {};
    return vin || licensePlate ? { vin, ...plate } : undefined;
  }

  protected searchByLP(): void {
    this.searchByLPFnc.emit({ state: this.state(), plate: this.plate() });
  }

  protected searchByVin(): void {
    this.searchByVinFnc.emit(this.vin());
  }

  /** Whoever gives up the scan goes on with what is typed. */
  protected async scanBarcode(): Promise<void> {
    const scanned = await this.camera.readVin();
    if (scanned?.vin) this.vin.set(scanned.vin);
    if (scanned) this.searchByVin();
  }

  protected async searchCustomerByLP(): Promise<void> {
    const found = await this.camera.readPlate();
    if (!found) return;
    this.plate.set(found.plate);
    this.state.set(found.state);
    this.searchByLP();
  }
}
