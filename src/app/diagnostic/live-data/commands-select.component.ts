import { DialogRef } from '@angular/cdk/dialog';
import { Component, inject, input, linkedSignal } from '@angular/core';
import { TranslatePipe } from '#core/translate/translate.pipe';
import type { ObdCommand } from '#model/diagnostic';
import { EmptyComponent } from '#shared/controls/empty.component';
import { DialogFrameComponent } from '#shared/dialog/dialog-frame.component';
import { MOST_VALUES } from './live-recorder';

/** Which values are to be read. Answers them, those chosen before first. */
@Component({
  selector: 'kvx-commands-select',
  imports: [DialogFrameComponent, EmptyComponent, TranslatePipe],
  template: `
    <kvx-dialog-frame title="LBL.DIAGNOSTIC_CHARTS.SELECT" icon="list">
      <div class="options">
        @for (command of commands(); track command.pid) {
          <label class="check" [class.mute]="isFull() && !isChecked(command)">
            <input
              #box
              type="checkbox"
              [checked]="isChecked(command)"
              [disabled]="isFull() && !isChecked(command)"
              (change)="clickOnCheck(box.checked, command)"
            />
            {{ command.description }}
          </label>
        } @empty {
          <kvx-empty />
        }
      </div>
      <button type="button" dialogFooter class="text" (click)="dialog.close()">
        {{ 'LBL.MAIN.CANCEL_BTN' | translate }}
      </button>
      <button
        type="button"
        dialogFooter
        class="filled"
        [disabled]="!commands().length"
        (click)="dialog.close(chosen())"
      >
        {{ 'LBL.MAIN.OK' | translate }}
      </button>
    </kvx-dialog-frame>
  `,
  styles: `
    .options {
      display: grid;
      grid-template-columns: repeat(auto-fit, minmax(200px, 1fr));
      gap: 2px 16px;
    }
  `,
})
export class CommandsSelectComponent {
  readonly commands = input.required<readonly ObdCommand[]>();
  readonly selectedCommands = input.required<readonly ObdCommand[]>();
  protected readonly dialog = inject<DialogRef<readonly ObdCommand[]>>(DialogRef);
  protected readonly chosen = linkedSignal(() => this.selectedCommands());

  protected isChecked({ pid }: ObdCommand): boolean {
    return this.chosen().some((command) => command.pid === pid);
  }

  protected isFull(): boolean {
    return this.chosen().length >= MOST_VALUES;
  }

  protected clickOnCheck(isChecked: boolean, command: ObdCommand): void {
    this.chosen.update((chosen) =>
      isChecked ? [...chosen, command] : chosen.filter(({ pid }) => pid !== command.pid),
    );
  }
}
