import { inject, Injectable } from '@angular/core';
import type { RepairItem } from '#model/repair';
import { LocalStorageService } from './local-storage.service';

/** What somebody has typed into a line. */
export type LeftChange = Partial<RepairItem> & Pick<RepairItem, 'id'>;

/** Changes of lines whose order was finished meanwhile and stays so: they wait on the device until it is open again. */
@Injectable({ providedIn: 'root' })
export class LeftChanges {
  private readonly storage = inject(LocalStorageService);

  private keyOf(repairId: number): string {
    return `left ${this.storage.getWorker()?.id} ${repairId}`;
  }

  private read(repairId: number): LeftChange[] {
    return (this.storage.get(this.keyOf(repairId)) as LeftChange[] | null) ?? [];
  }

  /** Gives what takes it back. */
  keep(repairId: number, changes: LeftChange): () => void {
    const former = this.read(repairId).find(({ id }) => id === changes.id);
    const put = (change?: LeftChange) => {
      const others = this.read(repairId).filter(({ id }) => id !== changes.id);
      this.write(repairId, change ? [...others, change] : others);
    };
    put({ ...former, ...changes });
    return () => put(former);
  }

  /** The first one for these lines: from now on it stands in its fields. */
  take(repairId: number, lines: readonly RepairItem[]): LeftChange | undefined {
    const all = this.read(repairId);
    const left = all.find((change) => lines.some(({ id }) => id === change.id));
    if (left)
      this.write(
        repairId,
        all.filter((other) => other !== left),
      );
    return left;
  }

  private write(repairId: number, all: LeftChange[]): void {
    const key = this.keyOf(repairId);
    if (all.length) this.storage.saveString(key, JSON.stringify(all));
    else this.storage.remove(key);
  }
}
