import { computed, inject, Injectable, linkedSignal, signal } from '@angular/core';
import { Router } from '@angular/router';
import { VehicleService } from '#core/clients/vehicle.service';
import { isRefusal, toApiError } from '#core/http/api-error';
import { Moment } from '#core/moment';
import type { Draft } from '#core/saving';
import { injectTask } from '#core/task';
import { TranslateService } from '#core/translate/translate.service';
import type { ApiError } from '#model/api-error';
import { PLACEHOLDER_OWNER_ID } from '#model/owner';
import { isFinished } from '#model/repair-status';
import type { Vehicle } from '#model/vehicle';
import { MessageModalService } from '#shared/message/message-modal.service';
import { noMileage, unreadable } from '#shared/controls/unreadable';
import { isYear } from '#shared/vehicle-input/model-year';
import { ConfigurationChooser } from './configuration-chooser.service';
import type { NewCustomer, VehicleSearchData } from '../customer/hand-over';
import {
  completed,
  corrected,
  DEFAULT_AVERAGE_MILEAGE,
  DEFAULT_ODOMETER_VALUE,
  fits,
  halfName,
  hasSameName,
  isNamed,
  isUntouched,
  newVehicle,
  vehicleChanges,
  type VehicleFormValue,
  vehicleOf,
  withFound,
} from './vehicle-rules';
import { VehicleTab } from './vehicle-tab';

const nameMissing: ApiError = {
  status: 'WARNING',
  type: 'LBL.OWNER_VEHICLE',
  code: 'REQUIRED_FIELDS',
  message: '',
};

const mileages = { odometer: 'mi', averageMileage: 'mi' } as const;

/** The vehicles of the customer on the screen: their tabs and saves. */
@Injectable()
export class VehicleStore {
  private readonly vehicleService = inject(VehicleService);
  private readonly message = inject(MessageModalService);
  private readonly translate = inject(TranslateService);
  private readonly chooser = inject(ConfigurationChooser);
  private readonly moment = inject(Moment);
  private readonly router = inject(Router);
  private readonly task = injectTask();

  readonly loading = this.task.loading;
  readonly ownerId = signal(0);
  /** One for each vehicle; the last one is for a vehicle yet to be added. */
  readonly tabs = signal([this.newTab()]);
  readonly cars = computed(() => this.tabs().slice(0, -1));
  readonly adding = computed(() => this.tabs().at(-1)!);
  readonly current = linkedSignal<VehicleTab[], VehicleTab>({
    source: this.tabs,
    computation: (tabs, former) => (former && tabs.includes(former.value) ? former.value : tabs[0]),
  });

  /** The form of a quote's vehicle as nobody has typed into it. */
  private handedOver?: VehicleFormValue;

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
    this.handedOver = this.current().form.value();
    return true;
  }

  private show(vehicles: Vehicle[]): void {
    this.tabs.set([...vehicles.map((vehicle) => this.newTab(vehicle)), this.newTab()]);
  }

  // Tabs

  select(tab: VehicleTab): void {
    this.moment.pass();
    this.current.set(tab);
  }

  find(vehicleId: number | null | undefined): VehicleTab | undefined {
    return this.tabs().find(({ stored }) => !!vehicleId && stored()?.id === vehicleId);
  }

  /** Opens the form for a new vehicle. One on its way to the server is a vehicle of its own already. */
  startAdding(): void {
    if (this.adding().isSent()) this.addTab();
    this.select(this.adding());
  }

  /** Adds a vehicle that was looked up, or leaves it in its form when its name is still incomplete. */
  async offer(vehicle: Partial<Vehicle>): Promise<void> {
    if (!isUntouched(this.adding().form.value())) this.addTab();
    this.select(this.adding());
    await this.fillIn(this.adding(), vehicle);
  }

  /** What a look-up knows of the vehicle itself. */
  async fillIn(tab: VehicleTab, vehicle: Partial<Vehicle>): Promise<void> {
    tab.form.value.update((form) => (tab.stored() ? completed(form, vehicle) : withFound(form, vehicle)));
    await this.afterTrimSelection(tab);
  }

  /** The VIN of a stored vehicle was wrong, and what followed from it. Of another model its trim may yet be to be told. */
  async correct(tab: VehicleTab, vehicle: Partial<Vehicle>, isOtherModel = false): Promise<void> {
    tab.form.value.update((form) => (isOtherModel ? withFound : corrected)(form, vehicle));
    if (!isOtherModel || isNamed(tab.form.value())) await this.afterTrimSelection(tab);
  }

  /** Gives the tab of a vehicle that may have come to the customer a moment ago. */
  async fetch(vehicleId: number): Promise<VehicleTab | undefined> {
    if (!this.find(vehicleId)) {
      const vehicles = await this.vehicleService.getVehiclesByOwnerId(this.ownerId());
      const vehicle = vehicles.find(({ id }) => id === vehicleId);
      if (vehicle) this.tabs.update((tabs) => [...tabs.slice(0, -1), this.newTab(vehicle), tabs.at(-1)!]);
    }
    return this.find(vehicleId);
  }

  private addTab(): void {
    this.tabs.update((tabs) => [...tabs, this.newTab()]);
  }

  private newTab(vehicle?: Vehicle): VehicleTab {
    const tab: VehicleTab = new VehicleTab(
      {
        read: vehicleOf,
        create: (form, write) => this.vehicleService.createVehicle(newVehicle(form, this.ownerId()), write),
        update: ({ id }, changes, write) =>
          this.vehicleService.updateVehicle({ id, ...vehicleChanges(changes) }, write),
        unready: (changes) => {
          const fields = halfName(changes);
          return unreadable(changes, mileages, fields && { fields, reason: nameMissing });
        },
        blamed: { VIN_DUPLICATE: 'vin' },
      },
      vehicle,
    );
    return tab;
  }

  // Saving

  /** A field of the form was left: a vehicle that has its name is kept at once. */
  async afterTrimSelection(tab: VehicleTab): Promise<void> {
    if (tab.form.isChanged() || isNamed(tab.form.value())) await this.save(tab, () => tab.keep());
  }

  /** Before another screen opens, which asks about what is left. */
  async keepAll(): Promise<boolean> {
    let isKept = true;
    for (const tab of this.tabs()) if (tab.isUnsaved()) isKept = (await this.save(tab, () => tab.keep())) && isKept;
    return isKept;
  }

  isChanged(): boolean {
    return this.tabs().some((tab) => tab.isUnsaved() && tab.form.value() !== this.handedOver);
  }

  isStuck(): boolean {
    return this.tabs().some((tab) => tab.isUnsaved() && tab.isStuck());
  }

  /**
   * Whatever has not reached the server yet, and what is typed meanwhile. The first vehicle that can't be saved is
   * shown to a user who still waits.
   */
  async saveAll(isWaiting = this.moment.hold()): Promise<boolean> {
    // Whoever has typed on may end that text first.
    if (!isWaiting()) await this.moment.pause();
    const current = this.current();
    const unsaved = this.tabs().filter((tab) => tab.isUnsaved());
    const stuck: VehicleTab[] = [];
    for (const tab of unsaved.sort((one, other) => Number(other === current) - Number(one === current))) {
      if (!(await this.save(tab, () => tab.save()))) stuck.push(tab);
    }
    if (stuck.length && isWaiting()) this.select(stuck[0]);
    return !stuck.length && (!this.isChanged() || this.saveAll(isWaiting));
  }

  draft(): Draft<VehicleFormValue>[] {
    return this.tabs().flatMap((tab) => (tab.isUnsaved() && tab.draft()) || []);
  }

  resume(drafts: Draft<VehicleFormValue>[]): void {
    for (const draft of drafts) {
      if (!draft.id && this.adding().isUnsaved()) this.addTab();
      const tab = draft.id ? this.find(draft.id) : this.adding();
      tab?.resume(draft);
      if (tab) this.select(tab);
    }
  }

  /** Tells what is missing. */
  isComplete(tab: VehicleTab): boolean {
    const isComplete = !halfName(tab.form.changes());
    if (!isComplete) this.tellIncomplete(tab);
    return isComplete;
  }

  private tellIncomplete({ form }: VehicleTab): void {
    const { modelYear } = form.value();
    const isWrongYear = !!modelYear.trim() && !isYear(modelYear);
    const text = isWrongYear ? 'LBL.OWNER_VEHICLE.WRONG_YEAR' : 'LBL.OWNER_VEHICLE.REQUIRED_FIELDS';
    this.warn(text, 'LBL.OWNER_VEHICLE.ADD_VEHICLE');
  }

  private async save(tab: VehicleTab, work: () => Promise<Vehicle | undefined>): Promise<boolean> {
    const isNew = !tab.stored();
    const vehicle = await this.task.run(async () => {
      try {
        return await work();
      } catch (failure) {
        const error = toApiError(failure);
        if (error === nameMissing) this.tellIncomplete(tab);
        else if (isNew && isRefusal(error) && error !== noMileage) this.tellRefused(error.code === 'VIN_DUPLICATE');
        else throw error;
        return undefined;
      }
    });
    const stored = tab.stored();
    if (stored && tab === this.adding()) this.addTab();
    // It may have been sent with a short form of its name, which the catalog completed later.
    const name = stored && vehicleOf(stored);
    if (name && tab.isNew && !(tab.lookedUp && hasSameName(tab.lookedUp, name))) {
      tab.lookedUp = name;
      void this.chooser.offer(tab, () => this.current() === tab);
    }
    return !!vehicle;
  }

  private tellRefused(isDuplicate: boolean): void {
    if (!isDuplicate) return this.warn('LBL.OWNER_VEHICLE.VIN_NOT_FOUND');
    const lines = [
      'VEHICLE.ERROR.VIN_DUPLICATE',
      'LBL.OWNER_VEHICLE.CHANGE_VIN',
      'LBL.OWNER_VEHICLE.CHANGE_VIN_EXAMPLE',
    ];
    const texts = lines.map((line) => `<b>${this.translate.translateRef(line)}</b>`);
    this.warn(texts.join('<br>'), 'VIN Duplicate');
  }

  async delete(vehicle: Vehicle): Promise<boolean> {
    const tab = this.find(vehicle.id)!;
    const isDeleted = await this.task.run(() => tab.delete(({ id }) => this.vehicleService.deleteVehicle(id)));
    if (isDeleted) this.tabs.update((tabs) => tabs.filter((other) => other !== tab));
    return !!isDeleted;
  }

  // To other customers

  /** The quote's vehicle gets its customer, and nothing else than what was typed changes. */
  async giveTo(ownerId: number, tab: VehicleTab): Promise<boolean> {
    const isGiven = await this.task.run(() =>
      tab.inTurn(async () => {
        const changes = vehicleChanges(tab.form.changes());
        await this.vehicleService.updateVehicle({ id: tab.stored()!.id, ownerId, ...changes }, {});
        return true;
      }),
    );
    return !!isGiven;
  }

  /** The one that the customer has already, as far as anybody can tell. */
  async findSame(ownerId: number, tab: VehicleTab): Promise<{ same?: Vehicle } | undefined> {
    const form = tab.form.value();
    const named = ['vin', 'licensePlate', 'modelYear', 'modelMake', 'modelName'] as const;
    return this.task.run(async () => {
      const vehicles = await this.vehicleService.getVehiclesByOwnerId(ownerId);
      const isSame = (vehicle: Vehicle) => !!form.modelName && fits(form, vehicle, named);
      return { same: vehicles.find(({ vin }) => vin && vin === form.vin) ?? vehicles.find(isSame) };
    });
  }

  /** The quote goes on with that vehicle, which gets what was typed and it lacks. */
  async join(vehicleId: number, tab: VehicleTab): Promise<boolean> {
    const changes = () => ({ id: tab.stored()!.id, ...vehicleChanges(tab.form.changes()) });
    return !!(await this.task.run(() => tab.inTurn(() => this.vehicleService.joinVehicle(changes(), vehicleId, {}))));
  }

  /** Whether anybody has an invoice for it; undefined when nobody knows. */
  hasInvoice({ id }: Vehicle): Promise<boolean | undefined> {
    return this.task.run(async () =>
      (await this.vehicleService.getVehicleRepairs(id)).some(({ status }) => isFinished({ status })),
    );
  }

  /** Gives the vehicle to another customer and goes there. */
  async moveTo(ownerId: number, id: number, isSamePerson = false): Promise<boolean> {
    const moved = await this.task.run(() => this.vehicleService.moveVehicle(id, ownerId, isSamePerson));
    return !!moved && this.openCustomer(ownerId, id);
  }

  /** An answer that comes late takes nobody away from another screen. */
  async openCustomer(ownerId: number, vehicleSearchId?: number, info?: NewCustomer): Promise<boolean> {
    if (this.moment.isLeft) return false;
    return this.router.navigate(['/main/addOwnerVehicle', ownerId], {
      queryParams: { vehicleSearchId },
      info,
      // The way back never ends at the emptied form of a new customer.
      replaceUrl: !this.ownerId(),
    });
  }

  /** Most warnings come with an answer: they wait until nobody is typing. */
  warn(text: string, title = 'LBL.REPAIR.WARNING'): void {
    void this.moment.pause().then(() => this.message.warning(title, text));
  }
}
