import { Component, computed, inject, signal } from '@angular/core';
import { RepairService } from '#core/clients/repair.service';
import { injectRead } from '#core/read';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { shopSettings } from '#model/shop-config';
import { EmptyComponent } from '#shared/controls/empty.component';
import { LoadingSpinnerComponent } from '#shared/controls/loading-spinner.component';
import { CheckboxSliderComponent } from '#shared/controls/checkbox-slider.component';
import { LabelEditComponent } from '#shared/label-edit/label-edit.component';
import { injectShopConfigs } from '../shop-configs';
import { examples, type LaborExample, totalLabors } from './labor-examples';
import { PercentileChartComponent } from './percentile-chart.component';

/** The server's hours of a job without any are drawn so. */
const NO_HOURS = 2.4;

/** How the server estimates the hours of a job, explained by jobs that other labor guides know as well. */
@Component({
  selector: 'kvx-labor-estimate',
  imports: [
    EmptyComponent,
    LabelEditComponent,
    LoadingSpinnerComponent,
    PercentileChartComponent,
    CheckboxSliderComponent,
    TranslatePipe,
  ],
  templateUrl: './labor-estimate-config.component.html',
  styleUrl: './labor-estimate-config.component.scss',
})
export class LaborEstimateConfigComponent {
  private readonly repairService = inject(RepairService);

  protected readonly examples = examples;
  protected readonly methods = [
    { value: 'NONE', label: 'LBL.CONF_INVOICE.ADD_TO_1' },
    { value: 'EXCLUDE', label: 'LBL.CONF_INVOICE.ADD_TO_NEW' },
    { value: 'INCLUDE', label: 'LBL.CONF_INVOICE.ADD_TO_FIRST' },
  ];
  protected readonly units = [
    { value: '0.01', label: 'LBL.CONF_INVOICE.TWO_DECIMAL' },
    { value: '0.1', label: 'LBL.CONF_INVOICE.ONE_DECIMAL' },
  ];
  /** Hours, shown in minutes. */
  protected readonly overHours = Array.from({ length: 9 }, (_, place) => ({
    value: String(Number((place * 0.05).toFixed(2))),
    minutes: place * 3,
  }));
  protected readonly laborTimes = [
    { id: 'estimateQemOff', value: 'OFF', other: 'ON', label: 'Korvex' },
    { id: 'estimateQemOn', value: 'ON', other: 'OFF', label: 'OEM' },
  ];

  protected readonly configs = injectShopConfigs({
    ESTIMATE: shopSettings.ESTIMATE,
    MAINTENANCE_TIME: shopSettings.MAINTENANCE_TIME,
  });
  protected readonly estimate = computed(() => this.configs.values().ESTIMATE);
  protected readonly maintenance = computed(() => {
    const { ADD_METHOD, ADD_TEXT } = this.configs.values().MAINTENANCE_TIME;
    return { ADD_METHOD: ADD_METHOD === 'INCLUDE_ALL' ? 'INCLUDE' : ADD_METHOD, ADD_TEXT };
  });

  protected readonly selectedExample = signal<LaborExample>(examples.at(-1)!);
  protected readonly selectedTotalLabors = computed(() => totalLabors[this.selectedExample().laborIndex]);
  protected readonly time = injectRead<number | null, LaborExample | undefined>({
    params: () => (this.configs.loading() ? undefined : this.selectedExample()),
    load: async ({ keyData }) => (await this.repairService.getLaborTime(keyData))?.[0]?.hours ?? 0,
    initial: null,
  });
  protected readonly bars = computed(() => {
    const hours = this.time.value();
    if (hours === null) return [];
    const { OEM, CHILTON1, CHILTON2, MITCHELL, ALLDATA } = this.selectedExample().timeData;
    const bars = [
      { title: 'KVX', hours: hours || NO_HOURS, note: '', colour: 'rgb(85, 202, 245)' },
      { title: 'Chilton', hours: CHILTON1, note: 'LBL.ESTIMATE_CONFIG.REGULAR', colour: 'rgb(255, 127, 36)' },
      { title: 'Chilton', hours: CHILTON2, note: 'LBL.ESTIMATE_CONFIG.SEVERE', colour: 'rgb(255, 127, 36)' },
      { title: 'ALLDATA', hours: ALLDATA, note: '', colour: 'rgb(36, 176, 79)' },
      { title: 'Mitchell', hours: MITCHELL, note: '', colour: 'rgb(63, 72, 203)' },
      { title: 'OEM', hours: OEM, note: '', colour: 'rgb(220, 57, 18)' },
    ];
    const longest = Math.max(...bars.map((bar) => bar.hours));
    return bars.map((bar) => ({ ...bar, width: (bar.hours / longest) * 100 }));
  });

  protected changeExample(value: string): void {
    this.selectedExample.set(examples.find((example) => example.value === value)!);
  }

  /** The server takes the new setting into account only once it has it. */
  protected async changeConfig(
    ...[area, parameter, value]:
      | ['ESTIMATE', 'LABOR_ESTIMATE' | 'MIN_TIME_UNIT' | 'OVER_HOURS', string | number]
      | ['MAINTENANCE_TIME', 'ADD_METHOD', string]
  ): Promise<void> {
    const isSaved = await (area === 'ESTIMATE'
      ? this.configs.changeConfig(area, parameter, value)
      : this.configs.changeConfig(area, parameter, value));
    if (isSaved) this.time.reload();
  }
}
