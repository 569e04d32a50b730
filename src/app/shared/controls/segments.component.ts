import { Component, inject, input, model, output } from '@angular/core';
import type { FormValueControl } from '@angular/forms/signals';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { TranslateService } from '#core/translate/translate.service';
import { IconComponent } from '../icon/icon.component';
import type { IconName } from '../icon/icons';

export interface Segment<T> {
  value: T;
  /** A label key or a plain text. */
  label: string;
  icon?: IconName;
}

let groups = 0;

/** A few choices side by side, one of which holds. */
@Component({
  selector: 'kvx-segments',
  imports: [IconComponent, TranslatePipe],
  template: `
    @for (option of options(); track option.value) {
      <label>
        <input
          type="radio"
          [name]="group"
          [checked]="option.value === value()"
          [disabled]="disabled()"
          (click)="picked.emit(option.value)"
          (change)="value.set(option.value)"
        />
        @if (option.icon) {
          <kvx-icon [name]="option.icon" />
        }
        {{ option.label | translate }}
      </label>
    }
  `,
  styleUrl: './segments.component.scss',
  host: { role: 'radiogroup', '[attr.aria-label]': 'label() && translate.translateRef(label())' },
})
export class SegmentsComponent<T> implements FormValueControl<T> {
  readonly options = input.required<readonly Segment<T>[]>();
  readonly value = model.required<T>();
  readonly disabled = input(false);
  /** Names the choice to screen readers where no text beside it does. */
  readonly label = input('');
  /** Also the choice that holds already. */
  readonly picked = output<T>();
  protected readonly translate = inject(TranslateService);
  protected readonly group = `segments-${++groups}`;
}
