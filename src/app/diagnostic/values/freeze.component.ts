import { Component, inject } from '@angular/core';
import { DiagnosticService } from '#core/obd/diagnostic.service';
import { EmptyComponent } from '#shared/controls/empty.component';
import { ReadingStore } from '../reading/reading-store';
import { ReadingComponent } from '../reading/reading.component';
import { ValuesComponent } from './values.component';

/** The values that a car kept from the moment in which it set a trouble code. */
@Component({
  selector: 'kvx-freeze',
  imports: [EmptyComponent, ReadingComponent, ValuesComponent],
  providers: [ReadingStore],
  template: `
    <kvx-reading heading="LBL.DIAGNOSTIC.FREEZE" (take)="startDiagnostic()" (retake)="startDiagnostic()">
      @if (store.record()?.diagnosticPids; as values) {
        @if (values.length) {
          <kvx-reading-values labels="LBL.DIAGNOSTIC_FREEZE" [values]="values" />
        } @else {
          <kvx-empty text="LBL.DIAGNOSTIC.NOTHING_FROZEN" />
        }
      }
    </kvx-reading>
  `,
})
export class FreezeComponent {
  protected readonly store = inject(ReadingStore);
  private readonly diagnostics = inject(DiagnosticService);

  constructor() {
    this.store.resume(() => this.startDiagnostic());
  }

  protected startDiagnostic(): Promise<void> {
    return this.store.take(async (hear) => ({ diagnosticPids: await this.diagnostics.freeze(hear) }));
  }
}
