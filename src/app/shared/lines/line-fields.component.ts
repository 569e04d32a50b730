import { Component, computed, inject, input, model, output, viewChildren } from '@angular/core';
import { type FieldTree, FormField } from '@angular/forms/signals';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { isLabor, isOrdinary, isText } from '#model/line-kinds';
import { type RepairItem, repairItemStatuses, type RepairItemType } from '#model/repair';
import { SteadyTextDirective } from '../controls/steady-text.directive';
import { IconButtonComponent } from '../icon/icon-button.component';
import { IconComponent } from '../icon/icon.component';
import { LabelEditComponent } from '../label-edit/label-edit.component';
import { HoursSplitComponent } from '#shared/repair/hours-split.component';
import { RepairStore } from '#shared/repair/repair-store';
import { WhoseHours, type Worked } from '#shared/repair/whose-hours';
import { NumberFieldDirective } from './number-field.directive';
import type { LineForm } from './rules/line-form';
import { formatAmount } from './rules/line-numbers';
import { statusLabel } from './rules/line-status';
import { readersOf } from './rules/note-readers';
import { UnitChoiceComponent } from './unit-choice.component';

/** Everything of a line but its description: price and count, and what is seldom needed behind "More". */
@Component({
  selector: 'kvx-line-fields',
  imports: [
    FormField,
    HoursSplitComponent,
    IconButtonComponent,
    IconComponent,
    LabelEditComponent,
    NumberFieldDirective,
    SteadyTextDirective,
    TranslatePipe,
    UnitChoiceComponent,
  ],
  templateUrl: './line-fields.component.html',
})
export class LineFieldsComponent {
  readonly type = input.required<RepairItemType>();
  readonly fields = input.required<FieldTree<LineForm>>();
  readonly isMoreShown = model.required<boolean>();
  /** Nothing of a new line, whose note has no dialog of its own yet. */
  readonly item = input<RepairItem>();
  readonly openNote = output();

  protected readonly repair = inject(RepairStore);
  private readonly whoseHours = inject(WhoseHours);
  private readonly numbers = viewChildren(NumberFieldDirective);
  protected readonly problem = computed(() =>
    this.numbers()
      .find((field) => field.problem())
      ?.problem(),
  );

  /** Whoever has the step of a new line is known from the others in it. */
  protected readonly worked = computed<Worked>(() => {
    const other = this.repair.items().find(({ type, worked }) => type === this.type() && worked?.place === 'step');
    const worked = other && { ...other.worked!, shares: [] };
    return this.item() ?? { workerId: null, timeDone: null, worked };
  });
  protected readonly typedFor = computed(() => {
    const { typedFor, workerId } = this.fields()().value();
    const line = { ...this.worked(), workerId: Number(workerId) || null };
    return Number(typedFor) || this.whoseHours.typedFor(line, this.repair.repair()?.workerId);
  });
  protected readonly noteReaders = computed(() => readersOf(this.fields()().value()));
  protected readonly nothing = formatAmount(0);
  protected readonly hasPrice = computed(() => !isText({ type: this.type() }));
  protected readonly hasHours = computed(() => isLabor({ type: this.type() }));
  protected readonly isOrdinary = computed(() => isOrdinary({ type: this.type() }));
  protected readonly statuses = computed(() =>
    repairItemStatuses.map((code) => ({ code, label: statusLabel(this.type(), code) })),
  );

  /** Without a name it is whoever has the order. */
  protected passOn(workerId: number): void {
    const { value } = this.fields().typedFor();
    const ofRepair = this.repair.repair()?.workerId;
    const passedOn = () => this.whoseHours.passedOn(this.worked(), +value(), workerId || (ofRepair ?? 0), ofRepair);
    if (value()) value.set(`${passedOn()}`);
  }

  protected togglePrinted(): void {
    this.fields()
      .isNotePrinted()
      .value.update((isPrinted) => !isPrinted);
  }
}
