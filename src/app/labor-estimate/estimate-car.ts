import { computed, DestroyRef, inject, Injectable, linkedSignal, signal } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { type EstimateVehicle, LaborService } from '#core/clients/labor.service';
import { RepairService } from '#core/clients/repair.service';
import { gestureBegan } from '#core/gesture';
import { Moment } from '#core/moment';
import { injectRead, onReturn } from '#core/read';
import { LocalStorageService } from '#core/storage/local-storage.service';
import { injectTask } from '#core/task';
import { ToastService } from '#core/toast/toast.service';
import { TranslateService } from '#core/translate/translate.service';
import type { SimilarVehicle } from '#model/labor';
import type { VehicleAttributeFilter } from '#model/maintenance';
import { vehicleName } from '#model/names';
import type { Repair } from '#model/repair';
import type { RefVehicle } from '#model/vehicle';
import { DialogService } from '#shared/dialog/dialog.service';
import { KnownCarService } from '#shared/vehicle-config/known-car.service';
import { allTicked, type FilterForm } from './rules/filter';
import type { OfferedVehicle } from './select-vehicle/select-vehicle-modal.component';

/** What a car has of its own when it hasn't both. */
export type OwnHalf = 'maintenance' | 'labor';
type Counts = Pick<SimilarVehicle, 'operations' | 'maintenances'>;
export type Sources = Record<OwnHalf, EstimateVehicle>;

/** Whose times and schedule an estimate shows: those of the car itself, or of a similar one where it has none. */
@Injectable()
export class EstimateCar {
  private readonly labor = inject(LaborService);
  private readonly orders = inject(RepairService);
  private readonly storage = inject(LocalStorageService);
  private readonly dialogs = inject(DialogService);
  private readonly toast = inject(ToastService);
  private readonly translate = inject(TranslateService);
  private readonly known = inject(KnownCarService);
  private readonly moment = inject(Moment);
  private readonly screen = inject(DestroyRef);
  private readonly route = inject(ActivatedRoute).snapshot.paramMap;
  private readonly task = injectTask();

  readonly repairId = Number(this.route.get('repairId')) || null;
  readonly vehicleId = Number(this.route.get('vehicleId')) || null;
  /** Of a customer; else it is only looked up, and nothing can be added. */
  readonly fullMode = !!this.vehicleId;
  readonly repair = injectRead<Repair | null, number | undefined>({
    params: () => this.repairId ?? undefined,
    load: (id) => this.orders.getRepairByIdWithOwnerAndVehicle(id),
    initial: null,
  });
  private readonly lookedUp = this.storage.getIsDocsVehicle() ? this.storage.getDataDocsVehicle() : null;
  private readonly refVehicle = signal<RefVehicle | undefined>(undefined);
  /** It may be one of several, and none was chosen. */
  readonly isUndecided = signal(false);
  /** A customer's car: undefined while its engine is asked for. */
  private readonly asked = signal<EstimateVehicle | undefined>(undefined);
  readonly title = computed(() =>
    vehicleName((this.fullMode ? this.repair.value()?.vehicle : this.lookedUp) as object),
  );

  readonly substitute = signal<SimilarVehicle | null>(null);
  readonly half = signal<OwnHalf | null>(null);
  readonly similarVehicle = computed(() => {
    const { year, make, model, modelTrim } = this.substitute() ?? {};
    return [year, make, model, modelTrim].filter(Boolean).join(' ');
  });

  private readonly own = computed<EstimateVehicle | undefined>(() => {
    if (this.fullMode) return this.asked();
    const refVehicle = this.refVehicle();
    return refVehicle && { refVehicleId: refVehicle.id };
  });
  /** Nothing as long as nobody knows the car. */
  readonly sources = computed<Sources | undefined>(() => {
    const [own, substitute, half] = [this.own(), this.substitute(), this.half()];
    if (!own) return undefined;
    const of = (part: OwnHalf) => (substitute && part !== half ? { ...own, refVehicleId: substitute.id } : own);
    return { maintenance: of('maintenance'), labor: of('labor') };
  });

  /** Changes with the times that are shown: those of several engines are others than those of the one that is told. */
  readonly shown = computed(() => JSON.stringify([this.sources(), this.isUndecided()]));

  private readonly ownValues = injectRead<VehicleAttributeFilter, EstimateVehicle | undefined>({
    // One that was chosen for this look needs no ticks.
    params: () => (this.asked()?.refVehicleId ? undefined : this.asked()),
    load: ({ vehicleId }) => this.labor.getFilterOptionsByVehId(vehicleId!, ''),
    initial: {},
    // The catalog shows the same without them.
    tell: () => undefined,
  });
  /** What is ticked: at first all that the car is. */
  readonly filter = linkedSignal<FilterForm>(() => (this.substitute() ? {} : allTicked(this.ownValues.value())));

  readonly loading = this.task.loading;
  /** Whether it is one of several, nobody knows yet. */
  private isLookupFailed = false;

  constructor() {
    onReturn(() => this.isLookupFailed && void this.findCar());
  }

  /** A car without a customer is known by its name alone; of a customer's the engine may be missing. */
  async findCar(): Promise<void> {
    const { lookedUp, vehicleId } = this;
    if (vehicleId) return this.settle(vehicleId);
    if (!lookedUp) return;
    const found = await this.task.run(() => this.known.find(lookedUp, this.screen));
    this.isLookupFailed = !found;
    this.refVehicle.set(found?.car);
    this.isUndecided.set(!!found && !found.car && found.count > 0);
  }

  private async settle(vehicleId: number): Promise<void> {
    const begun = gestureBegan();
    const mayAsk = () => this.moment.pauseSince(begun);
    const car = await this.task.run(() => this.known.settle(vehicleId, this.screen, mayAsk));
    this.isLookupFailed = car === undefined;
    // What was ticked is that of several engines.
    if (this.asked()) this.filter.set({});
    this.isUndecided.set(!car);
    this.asked.set(car ?? { vehicleId });
  }

  /** The nearest car that has what this one lacks. */
  async fillUp(half: OwnHalf): Promise<void> {
    if (!this.fullMode) return;
    const similar = await this.task.run(() => this.labor.getSimilarVehicles(this.own()!, ''));
    if (!similar?.length) return;
    this.half.set(half);
    this.substitute.set(similar[0]);
  }

  /** Lets the user choose whose times to take. `count`: what a car has. */
  async choose(search: string, count: (car: EstimateVehicle) => Promise<Counts>): Promise<void> {
    const car = this.own();
    const answers = await this.task.run(() =>
      Promise.all([this.labor.getSimilarVehicles(car ?? {}, search), car && count(car)]),
    );
    if (!answers) return;
    const [similar, own] = answers;
    if (!similar.length) {
      this.toast.errorPopup(this.translate.translateRef('LBL.LABOR_ESTIMATE.NOT_FOUND'));
      return;
    }
    const current = this.substitute();
    const isListed = !current || similar.some(({ id }) => id === current.id);
    const preVehicles = [...(this.half() ? [] : [this.itself(own)]), ...(isListed ? [] : [current]), ...similar];
    const chosen = await this.dialogs.open<unknown, OfferedVehicle>(
      () =>
        import('./select-vehicle/select-vehicle-modal.component').then((module) => module.SelectVehicleModalComponent),
      { inputs: { preVehicles, currentVehicle: current, vehicle: car }, size: 'modal-lg', screen: this.screen },
    );
    if (chosen) this.substitute.set(chosen.isOrig ? null : chosen);
  }

  private itself(own?: Counts): OfferedVehicle {
    const vehicle = this.fullMode ? this.repair.value()?.vehicle : this.lookedUp;
    return {
      id: 0,
      year: Number(vehicle?.modelYear) || null,
      make: vehicle?.modelMake ?? '',
      model: vehicle?.modelName ?? '',
      modelTrim: vehicle?.modelTrim ?? '',
      operations: own?.operations ?? '-',
      maintenances: own?.maintenances ?? '-',
      isOrig: true,
    };
  }
}
