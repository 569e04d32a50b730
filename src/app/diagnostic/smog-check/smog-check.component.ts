import { Component, computed, inject, signal } from '@angular/core';
import { DiagnosticService } from '#core/obd/diagnostic.service';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { IconComponent } from '#shared/icon/icon.component';
import { LabelEditComponent } from '#shared/label-edit/label-edit.component';
import { ReadingStore } from '../reading/reading-store';
import { ReadingComponent } from '../reading/reading.component';

/** Whether a car would pass the emission test: its check engine light, and what its own tests have found. */
@Component({
  selector: 'kvx-smog-check',
  imports: [IconComponent, LabelEditComponent, ReadingComponent, TranslatePipe],
  providers: [ReadingStore],
  templateUrl: './smog-check.component.html',
  styleUrl: './smog-check.component.scss',
})
export class SmogCheckComponent {
  protected readonly store = inject(ReadingStore);
  private readonly diagnostics = inject(DiagnosticService);
  protected readonly steps = [1, 2, 3, 4].map((step) => `LBL.DIAGNOSTIC.NO_SMOG_${step}`);
  protected readonly smog = computed(() => this.store.record()?.smog);
  private readonly isUnready = signal(false);
  protected readonly notAvailableMonitors = computed(() => this.isUnready() || this.smog()?.available === 0);

  constructor() {
    this.store.resume(() => this.startDiagnostic());
  }

  protected startDiagnostic(): Promise<void> {
    return this.store.take(async (hear) => {
      let { hex, data } = await this.diagnostics.smogCheck(false, hear);
      // The adapter may only have lost its settings.
      if (!data.available) ({ hex, data } = await this.diagnostics.smogCheck(true, hear));
      this.isUnready.set(!data.available);
      const answer = { pid: 'SMOG', description: hex, value: null, units: '', min: 0, max: 0, status: !data.mil };
      return data.available ? { smog: data, diagnosticPids: [answer] } : undefined;
    });
  }
}
