import { Component, computed, input, output } from '@angular/core';
import { IconButtonComponent } from '../icon/icon-button.component';

/** Firefox lets one pick a day alone, which is no moment as long as there is no time. */
const picksOnlyDays = () => CSS.supports('-moz-appearance', 'none');

/** At the end of a field that one may type in: the browser's own calendar, as `type` has it. */
@Component({
  selector: 'kvx-moment-picker',
  imports: [IconButtonComponent],
  template: `
    <button
      kvx-icon-button
      class="sm"
      icon="calendar_month"
      label="LBL.SHARED.PICK_DATE"
      [disabled]="disabled()"
      (click)="field.showPicker()"
    ></button>
    <input
      #field
      tabindex="-1"
      aria-hidden="true"
      [type]="shownType()"
      [min]="shownType() === 'date' ? min().slice(0, 10) : min()"
      [attr.step]="shownType() === 'date' ? null : step()"
      [value]="value()"
      (change)="field.value ? picked.emit(field.value) : (field.value = value())"
    />
  `,
  styles: `
    button {
      position: absolute;
      right: 1px;
      bottom: 1px;
      height: calc(100% - 2px);
      min-height: 0;
    }
    input {
      position: absolute;
      inset: 0;
      z-index: -1;
      opacity: 0;
      pointer-events: none;
    }
  `,
})
export class MomentPickerComponent {
  readonly type = input.required<'date' | 'datetime-local'>();
  readonly value = input.required<string>();
  readonly min = input('');
  /** In seconds. */
  readonly step = input<number>();
  readonly disabled = input(false);
  /** As the browser writes it: without a time where only a day was picked. */
  readonly picked = output<string>();
  protected readonly shownType = computed(() => (!this.value() && picksOnlyDays() ? 'date' : this.type()));
}
