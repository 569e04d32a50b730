import { computed, signal } from '@angular/core';
import type { VehicleService } from '#core/clients/vehicle.service';
import type { Concern } from '#model/concern';
import type { RepairStore } from './repair-store';

/** What is wrong with the car of the repair on the screen, or falls due on it. */
export class RepairConcerns {
  private readonly repair: RepairStore;
  private readonly vehicles: VehicleService;

  /** Undefined until they were read: nobody knows yet which of them are gone. */
  readonly all = signal<Concern[] | undefined>(undefined);
  /** Those that a line takes care of. */
  readonly linked = computed(() => new Set(this.repair.items().flatMap(({ concernId }) => concernId ?? [])));

  constructor(repair: RepairStore, vehicles: VehicleService) {
    this.repair = repair;
    this.vehicles = vehicles;
  }

  async read(): Promise<void> {
    if (this.repair.isTemplate()) return;
    const { id, vehicleId, status } = this.repair.repair()!;
    const before = this.all() ?? [];
    const read =
      status === 'F' ? this.vehicles.getDoneConcern(id, vehicleId) : this.vehicles.getIncompleteConcern(id, vehicleId);
    const concerns = await read.catch(() => undefined);
    if (!concerns) return;
    const known = new Set([...before, ...concerns].map((concern) => concern.id));
    const createdSince = (this.all() ?? []).filter((concern) => !known.has(concern.id));
    this.all.set([...createdSince, ...concerns]);
    this.dropLost();
  }

  /** The link to a concern that is gone goes too. Later there may be concerns of others that are not known here. */
  private dropLost(): void {
    if (this.repair.isFinished() || !this.repair.isEditable()) return;
    const known = new Set(this.all()!.map(({ id }) => id));
    const lost = this.repair.items().filter(({ concernId }) => concernId && !known.has(concernId));
    for (const item of lost) void this.repair.changeItem(item, { concernId: null });
  }

  /** It is gone from the server: no line may name it any more. */
  async forget(id: number): Promise<void> {
    this.all.update((concerns) => concerns?.filter((concern) => concern.id !== id));
    const linked = this.repair.items().filter(({ concernId }) => concernId === id);
    await Promise.all(linked.map((item) => this.repair.changeItem(item, { concernId: null })));
  }
}
