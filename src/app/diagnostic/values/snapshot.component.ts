import { Component, inject } from '@angular/core';
import { DiagnosticService } from '#core/obd/diagnostic.service';
import { ReadingStore } from '../reading/reading-store';
import { ReadingComponent } from '../reading/reading.component';
import { ValuesComponent } from './values.component';

/** All values that a car tells, as they are now. */
@Component({
  selector: 'kvx-snapshot',
  imports: [ReadingComponent, ValuesComponent],
  providers: [ReadingStore],
  template: `
    <kvx-reading heading="LBL.DIAGNOSTIC.SNAPSHOT" (take)="getSnapshot()" (retake)="getSnapshot()">
      @if (store.record()?.diagnosticPids; as values) {
        <kvx-reading-values labels="LBL.DIAGNOSTIC_SNAPSHOT" [values]="values" />
      }
    </kvx-reading>
  `,
})
export class SnapshotComponent {
  protected readonly store = inject(ReadingStore);
  private readonly diagnostics = inject(DiagnosticService);

  constructor() {
    this.store.resume(() => this.getSnapshot());
  }

  protected getSnapshot(): Promise<void> {
    return this.store.take(async (hear) => ({ diagnosticPids: await this.diagnostics.snapshot(hear) }));
  }
}
