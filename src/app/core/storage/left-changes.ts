import { inject, Injectable } from '@angular/core';
import type { RepairItem } from '#model/repair';
import { LocalStorageService } from './local-storage.service';

/** What somebody has typed into a line. */
export interface LeftChange {
  changes: Partial<RepairItem> & Pick<RepairItem, 'id'>;
  /** Whose its hours are. */
  typedFor: string;
}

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

  keep(repairId: number, { changes, typedFor }: LeftChange): void {
    const all = this.read(repairId);
    const former = all.find((left) => left.changes.id === changes.id);
    const left = { changes: { ...former?.changes, ...changes }, typedFor: typedFor || (former?.typedFor ?? '') };
    this.write(repairId, [...all.filter((other) => other !== former), left]);
  }

  /** The first one for these lines: from now on it stands in its fields. */
  take(repairId: number, lines: readonly RepairItem[]): LeftChange | undefined {
    const all = this.read(repairId);
    const left = all.find(({ changes }) => lines.some(({ id }) => id === changes.id));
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
