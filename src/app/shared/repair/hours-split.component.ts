import { Component, computed, inject, input, output } from '@angular/core';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { nameAmong } from '#model/names';
import { readNumber } from '#model/numbers';
import type { Worker } from '#model/worker';
import { isTooLittle, sharesText, sharesWith, WhoseHours, type Worked } from './whose-hours';

/** Beside the hours of a line: whose they are, and how many of them others have. */
@Component({
  selector: 'kvx-hours-split',
  imports: [TranslatePipe],
  template: `
    @let split = shares();
    @if (split.others) {
      <small>{{ split.others }},</small>
    }
    <select
      #person
      [attr.aria-label]="'LBL.LINES.HOURS_FOR' | translate"
      [title]="'LBL.LINES.HOURS_FOR' | translate"
      (change)="choose.emit(+person.value)"
    >
      <option value="" hidden [selected]="!workerId()"></option>
      @for (worker of workers(); track worker.id) {
        <option
          [value]="worker.id"
          [hidden]="worker.isGone"
          [disabled]="worker.isGone"
          [selected]="worker.id === workerId()"
        >
          {{ called(worker) }}
        </option>
      }
    </select>
    @if (split.own) {
      <small>{{ split.own }}</small>
    }
    @if (split.problem) {
      <small class="wrong" role="alert">{{ split.problem }}</small>
    }
  `,
  styles: `
    :host {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      justify-content: flex-end;
      gap: 2px 6px;
    }
    small {
      color: var(--mute);
    }
    select {
      width: auto;
      max-width: 130px;
    }
    .wrong {
      /* It makes no column wider. */
      width: 0;
      min-width: 100%;
      text-align: right;
      color: var(--bad);
    }
  `,
})
export class HoursSplitComponent {
  readonly item = input.required<Worked>();
  /** As they are typed. */
  readonly hours = input.required<string>();
  /** Whom the hours that are typed are for. */
  readonly workerId = input.required<number | null | undefined>();
  readonly workers = input.required<readonly Worker[]>();
  readonly choose = output<number>();
  private readonly whoseHours = inject(WhoseHours);

  protected called(worker: Worker): string {
    return nameAmong(worker, this.workers());
  }

  protected readonly shares = computed(() => {
    const [item, workers, workerId] = [this.item(), this.workers(), this.workerId()];
    const hours = readNumber(this.hours(), 'hours');
    const { others, own } = sharesWith(item, hours ?? 0, workerId);
    // Those of the estimate aren't typed over.
    const isTyped = hours !== null || item.timeDone !== null;
    const isWrong = isTyped && isTooLittle(item, hours, workerId);
    return {
      others: sharesText(others, workers),
      own: others.length && own > 0 ? `${own} h` : '',
      problem: isWrong ? this.whoseHours.ofOthers(others, workers) : '',
    };
  });
}
