import { Component, computed, inject } from '@angular/core';
import { form, FormField } from '@angular/forms/signals';
import { RepairService } from '#core/clients/repair.service';
import { ShopService } from '#core/clients/shop.service';
import { injectRead } from '#core/read';
import { LocalStorageService } from '#core/storage/local-storage.service';
import { TranslatePipe } from '#core/translate/translate.pipe';
import type { Worker } from '#model/worker';
import { optionalSteps, type WorkflowStepConfig } from '#model/workflow';
import { CheckboxSliderComponent } from '#shared/controls/checkbox-slider.component';
import { EmptyComponent } from '#shared/controls/empty.component';
import { LoadingSpinnerComponent } from '#shared/controls/loading-spinner.component';
import { SteadyTextDirective } from '#shared/controls/steady-text.directive';
import { LabelEditComponent } from '#shared/label-edit/label-edit.component';
import { injectEditedList } from '../edited-list';
import { onlyTyped } from '../row-form';
import { RowStartDirective } from '../row-start.directive';
import { RowToolsComponent } from '../row-tools.component';
import { numberText, typedNumber, TypedNumberDirective } from '../typed-number';

const times = ['timeExpected', 'timeWarning', 'timeAlert'] as const;
/** The first step has no worker before it. */
const SAME_AS_PREVIOUS = -1;

interface WorkerChoice {
  value: number;
  /** A label key or a name. */
  label: string;
  group?: '1';
}
const fixedChoices: WorkerChoice[] = [
  { value: 1, label: 'LBL.RACES.PRIME_ASSIGNED' },
  { value: 0, label: 'LBL.RACES.UNASSIGNED' },
  { value: SAME_AS_PREVIOUS, label: 'LBL.RACES.SAME_AS_PREVIOUS' },
];

/** How long a repair may take from step to step, and who does each. */
@Component({
  selector: 'kvx-workflow',
  imports: [
    CheckboxSliderComponent,
    EmptyComponent,
    FormField,
    LabelEditComponent,
    LoadingSpinnerComponent,
    RowStartDirective,
    RowToolsComponent,
    SteadyTextDirective,
    TranslatePipe,
    TypedNumberDirective,
  ],
  templateUrl: './workflow-config.component.html',
  styleUrls: ['../rows.scss', './workflow-config.component.scss'],
})
export class WorkflowConfigComponent {
  private readonly repairService = inject(RepairService);
  private readonly shopService = inject(ShopService);
  private readonly shopId = inject(LocalStorageService).getShopId();

  protected readonly times = times;
  protected readonly labels = {
    timeExpected: 'LBL.RACES.EXPECTED',
    timeWarning: 'LBL.REPAIR.WARNING',
    timeAlert: 'LBL.RACES.ALERT',
  };
  protected readonly edit = injectEditedList<WorkflowStepConfig, Record<(typeof times)[number], string> & Choices>(
    'workflow',
    (step) => ({
      timeExpected: numberText(step?.timeExpected),
      timeWarning: numberText(step?.timeWarning),
      timeAlert: numberText(step?.timeAlert),
      defaultWorker: String(step?.defaultWorker ?? ''),
      active: step?.active ?? 'Y',
    }),
    () => this.repairService.getWorkflowConfig(),
  );
  protected readonly stepForm = form(this.edit.value);
  private readonly shopWorkers = injectRead<Worker[] | null, boolean>({
    params: () => true,
    load: async () => (await this.shopService.getWorkersByShopId(this.shopId)) ?? [],
    initial: null,
    isKept: true,
  });
  /** None before the workers are there. */
  protected readonly allWorkers = computed<WorkerChoice[]>(() => {
    const people = this.shopWorkers.value();
    if (!people) return [];
    const choices = people.map(({ id, nameFirst, nameLast }): WorkerChoice => {
      return { value: id, label: `${nameFirst} ${nameLast}`, group: '1' };
    });
    return [...choices, ...fixedChoices];
  });
  protected readonly choices = computed(() => {
    const isFirst = this.edit.row()?.stepName === 'WAIT_START';
    const offered = this.allWorkers().filter(({ value }) => !isFirst || value !== SAME_AS_PREVIOUS);
    return { fixed: offered.filter(({ group }) => !group), workers: offered.filter(({ group }) => group) };
  });

  protected isOptional({ stepName }: WorkflowStepConfig): boolean {
    return optionalSteps.includes(stepName);
  }

  protected workerOf({ defaultWorker }: Pick<WorkflowStepConfig, 'defaultWorker'>): string {
    return this.allWorkers().find(({ value }) => String(value) === String(defaultWorker))?.label ?? '';
  }

  /** A time of 0 would count every car as late. */
  protected isMissing(time: (typeof times)[number]): boolean {
    return !typedNumber(this.edit.value()[time], false);
  }

  /** Who did the step has left the shop. */
  protected readonly isWorkerGone = computed(() => !this.workerOf({ defaultWorker: this.edit.value().defaultWorker }));

  protected async save(): Promise<void> {
    const isValid = !this.isWorkerGone() && !times.some((time) => this.isMissing(time));
    await this.edit.save(isValid, async (form, former, typed) => {
      const [timeExpected, timeWarning, timeAlert] = times.map((time) => typedNumber(form[time], false));
      const config = { ...former!, ...form, timeExpected, timeWarning, timeAlert };
      await this.repairService.updateWorkflowConfig(onlyTyped(config, typed));
      return config;
    });
  }
}

interface Choices {
  defaultWorker: string;
  active: WorkflowStepConfig['active'];
}
