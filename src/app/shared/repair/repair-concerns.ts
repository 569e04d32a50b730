import { computed, signal } from '@angular/core';
import type { VehicleService } from '#core/clients/vehicle.service';
import type { Concern } from '#model/concern';
import { isFinished } from '#model/repair-status';
import type { RepairStore } from './repair-store';

/** What is wrong with the car of the repair on the screen, or falls due on it. */
export class RepairConcerns {
  private readonly repair: RepairStore;
  private readonly vehicles: VehicleService;

  /** Undefined until they were read: nobody knows yet which of them are gone. */
  readonly all = signal<Concern[] | undefined>(undefined);
  /** They couldn't be read yet: there may be more than are shown. */
  readonly hasFailed = signal(false);
  private isRead = false;
  /** Those that a line takes care of. */
  readonly linked = computed(() => new Set(this.repair.items().flatMap(({ concernId }) => concernId ?? [])));

  /** Its text is being changed on the screen. */
  isTyped: (id: number) => boolean = () => false;
  private reads = 0;

  constructor(repair: RepairStore, vehicles: VehicleService) {
    this.repair = repair;
    this.vehicles = vehicles;
  }

  /** What was created, changed or deleted here since it was asked for stays so, and what is typed into stays. */
  async read(): Promise<void> {
    if (this.repair.isTemplate()) return;
    const { id, vehicleId, status } = this.repair.repair()!;
    const [before, number] = [this.all() ?? [], ++this.reads];
    const ask = isFinished({ status })
      ? this.vehicles.getDoneConcern(id, vehicleId)
      : this.vehicles.getIncompleteConcern(id, vehicleId);
    const concerns = await ask.catch(() => null);
    if (number !== this.reads) return;
    this.isRead ||= !!concerns;
    this.hasFailed.set(!this.isRead && concerns === null);
    if (!concerns) return;
    const now = this.all() ?? [];
    const isSame = (concern: Concern) => (other: Concern) => other.id === concern.id;
    const own = now.filter((concern) => !before.includes(concern));
    // They keep their places: one that moves would lose the cursor.
    const left = now.flatMap((concern) => {
      if (own.includes(concern)) return concern;
      return concerns.find(isSame(concern)) ?? (this.isTyped(concern.id) ? concern : []);
    });
    const added = concerns.filter((concern) => ![...now, ...before].some(isSame(concern)));
    this.all.set([...left, ...added]);
  }

  /** It is gone from the server: no line may name it any more. */
  async forget(id: number): Promise<void> {
    this.all.update((concerns) => concerns?.filter((concern) => concern.id !== id));
    const linked = this.repair.items().filter(({ concernId }) => concernId === id);
    await Promise.all(linked.map((item) => this.repair.changeItem(item, { concernId: null })));
  }
}
