import { Component, computed, inject, signal } from '@angular/core';
import { DistancePipe } from '#core/distance.pipe';
import { DiagnosticService, type Hear } from '#core/obd/diagnostic.service';
import { injectRead } from '#core/read';
import { LocalStorageService } from '#core/storage/local-storage.service';
import type { DiagnosticRecord } from '#model/diagnostic';
import { DayPipe } from '#shared/controls/day.pipe';
import { EmptyComponent } from '#shared/controls/empty.component';
import { IconComponent } from '#shared/icon/icon.component';
import { LabelEditComponent } from '#shared/label-edit/label-edit.component';
import { ReadingStore } from '../reading/reading-store';
import { ReadingComponent } from '../reading/reading.component';
import { CleanedComponent } from './cleaned.component';
import { CodeComponent } from './code.component';
import { mergeCodes } from './merge-codes';

/** The trouble codes in a car, what is known of them, and those that it had before. */
@Component({
  selector: 'kvx-dtc',
  imports: [
    CleanedComponent,
    CodeComponent,
    DayPipe,
    DistancePipe,
    EmptyComponent,
    IconComponent,
    LabelEditComponent,
    ReadingComponent,
  ],
  providers: [ReadingStore],
  templateUrl: './dtc.component.html',
  styleUrl: './dtc.component.scss',
})
export class DtcComponent {
  protected readonly store = inject(ReadingStore);
  private readonly diagnostics = inject(DiagnosticService);
  protected readonly distanceUnit = inject(LocalStorageService).getDistanceUnit();
  /** The car had no code of any kind when it was read last. */
  protected readonly notDtc = signal(false);
  protected readonly current = computed(() => this.store.record()?.current ?? []);
  private readonly earlier = injectRead<DiagnosticRecord[] | undefined, number | undefined>({
    params: () => (this.store.record()?.id ? this.store.vehicleId : undefined),
    load: (id) => this.diagnostics.getDTCHistory(id),
    initial: undefined,
  }).value;
  protected readonly dtcHistory = computed(() =>
    this.earlier()
      ?.filter(({ repairItemId }) => repairItemId !== this.store.repairItemId())
      .flatMap(({ current, timeStart, odometer }) =>
        current.map((code) => ({ ...code, time: timeStart, mileage: odometer ?? 0 })),
      ),
  );

  constructor() {
    this.store.resume((isToBeCleared) => this.getData(isToBeCleared));
  }

  /** Only whoever asks for it has the codes cleared in the car. */
  protected getData(isToBeCleared = false): Promise<void> {
    let isCleared = false;
    const read = async (hear: Hear) => {
      const hearAfterwards: Hear = (ask) =>
        hear(async () => {
          if (isToBeCleared) await this.clear();
          isCleared = isToBeCleared;
          return ask();
        });
      const [read, pending, permanent] = await this.diagnostics.getDTC(this.store.vehicleId, hearAfterwards);
      const current = isToBeCleared ? mergeCodes(this.current(), read) : read;
      this.notDtc.set(![read, pending, permanent].some((codes) => codes.length));
      // That codes have stayed away is worth keeping, too.
      return this.notDtc() && !current.length ? undefined : { current, pending, permanent };
    };
    return this.store.take(async (hear) => {
      try {
        return await read(hear);
      } catch (failure) {
        if (isCleared && this.current().length) await this.store.keep({ current: this.current() });
        throw failure;
      }
    }, isToBeCleared);
  }

  private async clear(): Promise<void> {
    await this.diagnostics.clearDTC();
    // They are gone from the car, whether it can be read now or not.
    const current = mergeCodes(this.current(), []);
    if (current.length) this.store.record.update((record) => ({ ...record, current }));
  }
}
