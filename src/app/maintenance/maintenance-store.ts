import { computed, DestroyRef, inject, Injectable, linkedSignal, signal } from '@angular/core';
import { ActivatedRoute, Router } from '@angular/router';
import type { EstimateVehicle } from '#core/clients/labor.service';
import { MaintenanceService } from '#core/clients/maintenance.service';
import { RepairItemService } from '#core/clients/repair-item.service';
import { RepairService } from '#core/clients/repair.service';
import { gestureBegan } from '#core/gesture';
import { Moment } from '#core/moment';
import { pause } from '#core/pause';
import { injectRead } from '#core/read';
import { PermissionService } from '#core/permission/permission.service';
import { LocalStorageService } from '#core/storage/local-storage.service';
import { injectTask } from '#core/task';
import { ToastService } from '#core/toast/toast.service';
import type { MaintenanceItem, MaintenanceRepair } from '#model/maintenance';
import type { Repair } from '#model/repair';
import type { Vehicle } from '#model/vehicle';
import { AppSection } from '#model/worker';
import { LaborPriceService } from '#shared/estimate/labor-price.service';
import { injectUnsaved } from '#shared/leaving/unsaved';
import { KnownCarService } from '#shared/vehicle-config/known-car.service';
import { linesOf } from './maintenance-lines';
import {
  columnsOf,
  dueAt,
  type DueGroup,
  groupsOf,
  isOfMonths,
  leftOf,
  type MileageColumn,
  rowsOf,
  type ScheduleRow,
  type Served,
  without,
  withServed,
} from './schedule';

/** A car that is only looked up is shown at so many miles. */
const LOOKED_UP_AT = 10_000;
/** In milliseconds: a line that stands still keeps nobody here for longer. */
const PATIENCE = 5000;

interface Schedule {
  items: MaintenanceItem[];
  records: MaintenanceRepair[];
}

/** The factory's schedule of a car, what of it was done, and what of it goes into the repair. */
@Injectable()
export class MaintenanceStore {
  private readonly maintenance = inject(MaintenanceService);
  private readonly repairs = inject(RepairService);
  private readonly items = inject(RepairItemService);
  private readonly prices = inject(LaborPriceService);
  private readonly permissions = inject(PermissionService);
  private readonly storage = inject(LocalStorageService);
  private readonly toast = inject(ToastService);
  private readonly known = inject(KnownCarService);
  private readonly moment = inject(Moment);
  private readonly router = inject(Router);
  private readonly screen = inject(DestroyRef);
  private readonly query = inject(ActivatedRoute).snapshot.queryParamMap;
  private readonly finding = injectTask();
  private readonly task = injectTask();

  private readonly vehicleId = Number(this.query.get('vehicleId')) || null;
  readonly repairId = Number(this.query.get('repairId')) || null;
  /** Of a customer, with a repair to fill. */
  readonly fullMode = !!this.vehicleId && !!this.repairId;
  readonly isWorking = this.task.loading;

  constructor() {
    // The repair would be shown without what is being added.
    injectUnsaved('maintenance', {
      isChanged: this.isWorking,
      save: () => Promise.race([this.task.ended(), pause(PATIENCE)]),
      settle: async () => true,
      isSent: () => true,
    });
  }

  // The car

  private readonly read = injectRead<Repair | null, number | undefined>({
    params: () => (this.fullMode ? this.repairId! : undefined),
    load: async (id) => {
      const repair = await this.repairs.getRepairByIdWithOwnerAndVehicle(id);
      if (repair.vehicleId === this.vehicleId) return repair;
      void this.router.navigate(['/main']);
      return null;
    },
    initial: null,
    tell: (error) => {
      this.toast.errorPopupApi(error);
      void this.router.navigate(['/main']);
    },
  });
  readonly repair = linkedSignal(() => this.read.value());
  private readonly lookedUp = signal<Partial<Vehicle> | null>(null);
  readonly vehicle = computed<Partial<Vehicle> | null>(() => this.repair()?.vehicle ?? this.lookedUp());
  /** Nobody has read it for a quote that was just made. */
  readonly odometer = computed(() => this.repair()?.odometer || this.vehicle()?.odometer || 0);
  readonly noVehicle = signal(false);
  /** The name means more than one car. */
  readonly showChangeSpec = signal(false);
  /** A customer's car: undefined while its engine is asked for, null when that stays open. */
  private readonly settled = signal<EstimateVehicle | null | undefined>(undefined);
  /** It may be one of several, and nobody has told which. */
  readonly isUndecided = computed(() =>
    this.fullMode ? this.settled() === null : this.showChangeSpec() && !this.vehicle()?.id,
  );

  private readonly isLookupFailed = signal(false);

  /** A car without a customer is known by its name alone; of a customer's the engine may be missing. */
  async findCar(): Promise<void> {
    this.isLookupFailed.set(false);
    if (this.fullMode) {
      const begun = gestureBegan();
      const mayAsk = () => this.moment.pauseSince(begun);
      const car = await this.finding.run(() => this.known.settle(this.vehicleId!, this.screen, mayAsk));
      this.isLookupFailed.set(car === undefined);
      return this.settled.set(car);
    }
    const { modelYear, modelMake, modelName, modelTrim } = this.storage.getDataDocsVehicle() ?? {};
    const named = { modelYear, modelMake, modelName, modelTrim };
    const found = await this.finding.run(() => this.known.find(named, this.screen));
    if (!found) return this.isLookupFailed.set(true);
    this.showChangeSpec.set(found.count > 1);
    this.noVehicle.set(!found.count);
    const { car } = found;
    if (!car && this.lookedUp()?.id) return;
    this.lookedUp.set({ ...named, ...car, odometer: car && LOOKED_UP_AT } as Partial<Vehicle>);
  }

  odometerSaved({ odometer }: Pick<Repair, 'odometer'>): void {
    this.repair.update((repair) => repair && { ...repair, odometer });
  }

  // The schedule

  private readonly schedule = injectRead<Schedule | null, EstimateVehicle | undefined>({
    params: () => {
      const id = this.vehicle()?.id;
      if (!id) return undefined;
      return this.fullMode ? (this.settled() ?? undefined) : { refVehicleId: id };
    },
    load: async ({ vehicleId, refVehicleId }) => {
      const [items, records] = await Promise.all([
        this.repairs.getMaintenances(vehicleId, null, refVehicleId),
        vehicleId ? this.maintenance.getMaintenanceRepairs(vehicleId) : [],
      ]);
      return { items: items ?? [], records };
    },
    initial: null,
  });
  readonly failed = computed(() => this.isLookupFailed() || this.schedule.failed());
  readonly isLoading = computed(() => this.read.loading() || this.finding.loading() || this.schedule.loading());
  readonly rows = computed(() => rowsOf(this.schedule.value()?.items ?? []));
  readonly columns = computed(() => columnsOf(this.rows(), this.schedule.value()?.records ?? [], this.odometer()));

  reload(): void {
    if (this.isLookupFailed()) void this.findCar();
    else this.schedule.reload();
  }

  readonly noMaintenance = computed(() => !!this.schedule.value() && !this.columns().length);

  // Into the repair

  /** What is due there. */
  addMaintenances(column: MileageColumn): Promise<void> {
    return this.serve(dueAt(this.rows(), column), { mileage: column.mileage });
  }

  /** What was refused there, or deleted. */
  addLeft(row: ScheduleRow, column: MileageColumn): Promise<void> {
    return this.serve(groupsOf({ ...row, items: leftOf(row, column) }), { mileage: column.mileage });
  }

  /** What falls due by the calendar alone. */
  includeMaintenances({ months }: ScheduleRow): Promise<void> {
    // What is done once counts as served along with what recurs.
    const due = this.rows().filter((row) => isOfMonths(row, months));
    return this.serve(
      due.flatMap((row) => groupsOf({ ...row, months: 0 })),
      { months },
    );
  }

  /** The lines come first: when only they arrive, the same button adds none of them again and notes what they served. */
  private async serve(due: DueGroup[], served: Served): Promise<void> {
    const { id, workerId, owner } = this.repair()!;
    if (this.isWorking() || !this.permissions.canUpdate(AppSection.QUOTAS_AND_REPAIRS, workerId)) return;
    await this.task.run(async () => {
      const [repair, price] = await Promise.all([this.repairs.getRepairByID(id), this.prices.priceFor(owner?.id)]);
      await this.addLines(repair, due, price);
      await this.note(served, repair);
    });
    this.reload();
  }

  /** Somebody else may note another mileage at the same moment, in place of this one. */
  private async note(served: Served, { id, workerId }: Repair): Promise<void> {
    for (let tries = 0; tries < 3; tries++) {
      const { maintenanceMileage } = await this.repairs.getRepairByID(id);
      const noted = withServed(maintenanceMileage, served);
      if (noted === maintenanceMileage) return;
      await this.repairs.updateRepair({ id, maintenanceMileage: noted }, {}, workerId);
    }
  }

  private async addLines({ id, items = [] }: Repair, due: DueGroup[], price: number): Promise<void> {
    const wanted = items.filter(({ status }) => status !== 'RJ');
    const groups = without(due, new Set(wanted.map(({ maintenanceId }) => maintenanceId)));
    const first = Math.max(0, ...items.map(({ lineNo }) => lineNo ?? 0)) + 1;
    const titleOf = (group: DueGroup) => this.maintenance.getTitleOfOperationGroup(group);
    const lines = linesOf(groups, { repairId: id, price, first, titleOf });
    if (groups.length) await this.items.addRepairItems(lines, items);
  }

  // Done elsewhere or earlier. Each of these is false when it was refused, which is told.

  async addRecord(column: MileageColumn, date: Date): Promise<boolean> {
    const record = await this.task.run(() =>
      this.maintenance.createFictitiousRepair({
        vehicleId: this.vehicleId!,
        timeStarted: date.toISOString(),
        maintenanceMileage: column.mileage,
      }),
    );
    if (!record) return false;
    await this.task.run(async () => {
      const price = await this.prices.priceFor(this.repair()!.owner?.id);
      await this.addLines(record, dueAt(this.rows(), column), price);
    });
    this.reload();
    return true;
  }

  changeRecord({ record }: MileageColumn, date: Date): Promise<boolean> {
    return this.change(() => this.maintenance.updateFictitiousRepair({ ...record!, timeEnded: date.getTime() }));
  }

  removeRecord({ record }: MileageColumn): Promise<boolean> {
    return this.change(() => this.maintenance.deleteFictitiousRepair(record!.id));
  }

  private async change(work: () => Promise<unknown>): Promise<boolean> {
    const isDone = await this.task.run(() => work().then(() => true));
    if (isDone) this.reload();
    return !!isDone;
  }
}
