import { computed, DestroyRef, inject, Injectable, signal } from '@angular/core';
import { Router } from '@angular/router';
import { VehicleService } from '#core/clients/vehicle.service';
import { toApiError } from '#core/http/api-error';
import { injectTask } from '#core/task';
import { TranslateService } from '#core/translate/translate.service';
import { PLACEHOLDER_OWNER_ID } from '#model/owner';
import type { Vehicle } from '#model/vehicle';
import { MessageModalService } from '#shared/message/message-modal.service';
import { ConfigurationChooser } from './configuration-chooser.service';
import type { NewCustomer, VehicleSearchData } from './hand-over';
import {
  completed,
  DEFAULT_AVERAGE_MILEAGE,
  DEFAULT_ODOMETER_VALUE,
  hasSameName,
  isNamed,
  isUntouched,
  losesName,
  newVehicle,
  unchangedSince,
  vehicleChanges,
  type VehicleFormValue,
  vehicleOf,
  withFound,
} from './vehicle-rules';
import { VehicleTab } from './vehicle-tab';

/** The vehicles of the customer on the screen: their tabs and saves. */
@Injectable()
export class VehicleStore {
  private readonly vehicleService = inject(VehicleService);
  private readonly message = inject(MessageModalService);
  private readonly translate = inject(TranslateService);
  private readonly chooser = inject(ConfigurationChooser);
  private readonly router = inject(Router);
  private readonly task = injectTask();

  readonly loading = this.task.loading;
  readonly ownerId = signal(0);
  readonly tabs = signal<VehicleTab[]>([]);
  /** The tab of a vehicle yet to be added; it stands behind the others. */
  readonly adding = signal(new VehicleTab());
  readonly activeIndex = signal(0);
  readonly current = computed(() => this.tabs()[this.activeIndex()] ?? this.adding());
  private isLeft = false;

  constructor() {
    inject(DestroyRef).onDestroy(() => (this.isLeft = true));
  }

  async load(ownerId: number): Promise<boolean> {
    this.ownerId.set(ownerId);
    const vehicles = await this.task.run(() => this.vehicleService.getVehiclesByOwnerId(ownerId));
    if (vehicles) this.show(vehicles);
    return !!vehicles;
  }

  /**
   * The vehicle of a quote without a customer. The hand-over and the usual mileage only fill in what the
   * stored vehicle lacks.
   */
  async loadForQuote(quote: VehicleSearchData): Promise<boolean> {
    this.ownerId.set(PLACEHOLDER_OWNER_ID);
    const vehicle = await this.task.run(() => this.vehicleService.getVehicleById(quote.vehicleId));
    if (!vehicle) return false;
    this.show([vehicle]);
    const handedOver: Partial<Vehicle> = {
      modelYear: Number(quote.vehicleModelYear) || null,
      modelMake: quote.vehicleModelMake,
      modelName: quote.vehicleModelName,
      modelTrim: quote.modelTrim,
      vin: quote.vehicleVin,
      licensePlate: quote.vehicleLicensePlate,
      odometer: DEFAULT_ODOMETER_VALUE,
      averageMileage: DEFAULT_AVERAGE_MILEAGE,
    };
    this.current().form.value.update((form) => completed(form, handedOver));
    return true;
  }

  /** Vehicles that are on the screen already keep their forms. */
  private show(vehicles: Vehicle[]): void {
    const open = this.tabs();
    this.tabs.set(
      vehicles.map((vehicle) => open.find(({ stored }) => stored()!.id === vehicle.id) ?? new VehicleTab(vehicle)),
    );
  }

  /** Opens the tab of a vehicle, if the customer has it. */
  select(vehicleId: number | null | undefined): boolean {
    const index = this.tabs().findIndex(({ stored }) => stored()!.id === vehicleId);
    if (index >= 0) this.activeIndex.set(index);
    return index >= 0;
  }

  /** The same for a vehicle that may have come a moment ago. */
  async reveal(vehicleId: number): Promise<void> {
    if (this.select(vehicleId)) return;
    this.show(await this.vehicleService.getVehiclesByOwnerId(this.ownerId()));
    this.select(vehicleId);
  }

  /** Adds a vehicle that was looked up, or leaves it in the add tab when its name is still incomplete. */
  async offer(vehicle: Partial<Vehicle>, tab = new VehicleTab()): Promise<void> {
    tab.form.value.update((form) => withFound(form, vehicle));
    this.adding.set(tab);
    this.activeIndex.set(this.tabs().length);
    await this.afterTrimSelection(tab);
  }

  // Saving

  /** A field of the form was left: a vehicle that has its name is kept at once. */
  async afterTrimSelection(tab: VehicleTab): Promise<void> {
    if (isNamed(tab.form.value()) && (tab.form.isChanged() || !tab.stored())) await this.save(tab);
  }

  /** The screen's save button. */
  async saveCurrent(): Promise<void> {
    const tab = this.current();
    if (!tab.stored() && isUntouched(tab.form.value())) return;
    tab.refused = undefined;
    if (this.isComplete()) await this.save(tab);
  }

  /** Tells what is missing. */
  isComplete(): boolean {
    const tab = this.current();
    const isComplete = tab.stored() ? !losesName(tab.form.changes()) : isNamed(tab.form.value());
    if (!isComplete) this.warn('LBL.OWNER_VEHICLE.REQUIRED_FIELDS', 'LBL.OWNER_VEHICLE.ADD_VEHICLE');
    return isComplete;
  }

  /** Sends what stands in the form now, though its turn may come when the next field is half typed. */
  private async save(tab: VehicleTab): Promise<void> {
    const form = tab.form.value();
    const isAdded = await this.task.run(() =>
      tab.inTurn(() => (tab.stored() ? this.update(tab, form) : this.create(tab, form))),
    );
    if (isAdded) void this.chooser.offer(tab);
  }

  private async update(tab: VehicleTab, form: VehicleFormValue): Promise<boolean> {
    const changes = unchangedSince(form, tab.form.changes());
    if (!Object.keys(changes).length) return false;
    const vehicle = await this.vehicleService.updateVehicle({ id: tab.stored()!.id, ...vehicleChanges(changes) });
    tab.accept({ ...tab.stored(), ...vehicle }, form);
    return false;
  }

  /** True when the server has a new vehicle. */
  private async create(tab: VehicleTab, form: VehicleFormValue): Promise<boolean> {
    const lost = tab.unanswered && (await this.findLost(tab.unanswered));
    if (lost) {
      this.add(tab, lost, tab.unanswered!);
      await this.update(tab, form);
      return true;
    }
    const vehicle = form === tab.refused ? undefined : await this.send(tab, form);
    if (vehicle) this.add(tab, vehicle, form);
    return !!vehicle;
  }

  /** The add tab becomes the vehicle's own, and an empty one takes its place behind it. The user stays in place. */
  private add(tab: VehicleTab, vehicle: Vehicle, sent: VehicleFormValue): void {
    const active = this.current();
    tab.accept(vehicle, sent);
    if (this.adding() === tab) this.adding.set(new VehicleTab());
    this.tabs.update((tabs) => [...tabs, tab]);
    const index = this.tabs().indexOf(active);
    this.activeIndex.set(index < 0 ? this.tabs().length : index);
  }

  private async send(tab: VehicleTab, form: VehicleFormValue): Promise<Vehicle | undefined> {
    try {
      return await this.vehicleService.createVehicle(newVehicle(form, this.ownerId()));
    } catch (failure) {
      const { type, code } = toApiError(failure);
      if (type === 'SYSTEM.ERROR') {
        tab.unanswered = form;
        throw failure;
      }
      tab.refused = form;
      if (code === 'VIN_DUPLICATE') {
        const reason = this.translate.translateRef('VEHICLE.ERROR.VIN_DUPLICATE');
        this.message.warning(
          'VIN Duplicate',
          `<b>${reason}</b><br><b>Change VIN in order to save this vehicle.</b><br>` +
            '<b>Add, for example, suffix or prefix.</b>',
        );
      } else this.warn('LBL.OWNER_VEHICLE.VIN_NOT_FOUND');
      return undefined;
    }
  }

  /** The vehicle whose answer never came, if the server has it. */
  private async findLost(sent: VehicleFormValue): Promise<Vehicle | undefined> {
    const shown = new Set(this.tabs().map(({ stored }) => stored()!.id));
    const vehicles = await this.vehicleService.getVehiclesByOwnerId(this.ownerId());
    return vehicles.find((vehicle) => !shown.has(vehicle.id) && hasSameName(vehicleOf(vehicle), sent));
  }

  async delete({ id }: Vehicle): Promise<boolean> {
    const isDeleted = await this.task.run(async () => {
      await this.vehicleService.deleteVehicle(id);
      return true;
    });
    if (!isDeleted) return false;
    this.tabs.update((tabs) => tabs.filter(({ stored }) => stored()!.id !== id));
    this.activeIndex.set(0);
    return true;
  }

  // To other customers

  /** The quote's vehicle gets its customer, and nothing else than what was typed changes. */
  async giveTo(ownerId: number): Promise<boolean> {
    const tab = this.current();
    const isGiven = await this.task.run(() =>
      tab.inTurn(async () => {
        const changes = vehicleChanges(tab.form.changes());
        await this.vehicleService.updateVehicle({ id: tab.stored()!.id, ownerId, ...changes });
        return true;
      }),
    );
    return !!isGiven;
  }

  /** Gives the vehicle to another customer and goes there. */
  async moveTo(ownerId: number, vehicle: Vehicle): Promise<boolean> {
    const moved = await this.task.run(() => this.vehicleService.updateVehicle({ id: vehicle.id, ownerId }));
    return !!moved && this.openCustomer(ownerId, vehicle.id);
  }

  /** An answer that comes late takes nobody away from another screen. */
  async openCustomer(ownerId: number, vehicleSearchId?: number, info?: NewCustomer): Promise<boolean> {
    if (this.isLeft) return false;
    return this.router.navigate(['/main/addOwnerVehicle', ownerId], { queryParams: { vehicleSearchId }, info });
  }

  warn(text: string, title = 'LBL.REPAIR.WARNING'): void {
    this.message.warning(this.translate.translateRef(title), this.translate.translateRef(text));
  }
}
