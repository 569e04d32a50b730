import { Component, computed, inject, signal } from '@angular/core';
import { format } from 'date-fns/format';
import { injectDayText } from '#core/day-text';
import { DiagnosticService } from '#core/obd/diagnostic.service';
import { injectRead } from '#core/read';
import { ToastService } from '#core/toast/toast.service';
import { TranslatePipe } from '#core/translate/translate.pipe';
import type { ObdCommand } from '#model/diagnostic';
import type { SeriesChart } from '#shared/chart/chart-data';
import { ChartComponent } from '#shared/chart/chart.component';
import { EmptyComponent } from '#shared/controls/empty.component';
import { LoadingSpinnerComponent } from '#shared/controls/loading-spinner.component';
import { DialogService } from '#shared/dialog/dialog.service';
import { IconButtonComponent } from '#shared/icon/icon-button.component';
import { IconComponent } from '#shared/icon/icon.component';
import { injectWayBack } from '#shared/leaving/way-back';
import { InfoButtonComponent } from '#shared/screen/info-button.component';
import { ScreenComponent } from '#shared/screen/screen.component';
import { DiagnosticTitleComponent } from '../reading/diagnostic-title.component';
import { ReadingStore } from '../reading/reading-store';
import { videoHelpButtons } from '../reading/video-help';
import { LiveRecorder, MOST_VALUES } from './live-recorder';

/** By the place of the value. They tie a gauge to its line. */
const lineChartColors = ['#E4B14B', '#BE4549', '#9A3F67', '#79463B', '#31243E'];

/** Up to five values of a running car, as gauges and over time. */
@Component({
  selector: 'kvx-live-data',
  imports: [
    ChartComponent,
    DiagnosticTitleComponent,
    EmptyComponent,
    IconButtonComponent,
    IconComponent,
    InfoButtonComponent,
    LoadingSpinnerComponent,
    ScreenComponent,
    TranslatePipe,
  ],
  providers: [LiveRecorder, ReadingStore],
  templateUrl: './live-data.component.html',
  styleUrl: './live-data.component.scss',
})
export class LiveDataComponent {
  protected readonly store = inject(ReadingStore);
  protected readonly recorder = inject(LiveRecorder);
  private readonly diagnostics = inject(DiagnosticService);
  private readonly dialogs = inject(DialogService);
  private readonly toast = inject(ToastService);
  private readonly goBack = injectWayBack();
  private readonly dayText = injectDayText();

  protected readonly videoHelpButtons = videoHelpButtons;
  protected readonly isMenuExpanded = signal(false);
  protected readonly mostValues = MOST_VALUES;
  private readonly commands = injectRead({
    params: () => ({}),
    load: () => this.diagnostics.getAvailableCommands(),
    initial: [],
  }).value;

  protected readonly isBusy = computed(() => this.store.isBusy() || this.recorder.isFinishing());
  protected readonly gauges = computed(() => {
    const last = this.recorder.samples().at(-1)?.diagnosticPids;
    return this.recorder.chosenPid().map((command, place) => {
      const { value, min, max } = { value: null, ...command, ...last?.find(({ pid }) => pid === command.pid) };
      const colour = lineChartColors[place % lineChartColors.length];
      return { command, colour, data: { value: value ?? min, min, max, colour } };
    });
  });

  protected readonly chart = computed<SeriesChart>(() => {
    const samples = this.recorder.samples();
    return {
      isBare: true,
      labels: samples.map(({ timeStart }) => `${this.dayText(timeStart)} ${format(timeStart, 'hh:mm:ss a')}`),
      series: this.gauges().map(({ command: { pid, description }, colour }) => ({
        name: description,
        kind: 'area',
        colour,
        values: samples.map((sample) => sample.diagnosticPids.find((value) => value.pid === pid)?.value ?? null),
      })),
    };
  });

  protected async openEditCommands(): Promise<void> {
    const inputs = { commands: this.commands(), selectedCommands: this.recorder.chosenPid() };
    const chosen = await this.dialogs.open<unknown, ObdCommand[]>(
      () => import('./commands-select.component').then((module) => module.CommandsSelectComponent),
      { inputs, size: 'modal-md' },
    );
    if (chosen) this.recorder.choose(chosen);
  }

  protected async recordSave(): Promise<void> {
    if (!(await this.recorder.finish())) return;
    this.goBack();
    this.toast.successPopup('Data saved to database.');
  }

  protected delete(): void {
    this.recorder.giveUp();
    this.goBack();
  }
}
