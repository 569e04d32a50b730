import { DialogRef } from '@angular/cdk/dialog';
import { Component, inject, input } from '@angular/core';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { DialogFrameComponent } from '../dialog/dialog-frame.component';
import { LabelEditComponent } from '../label-edit/label-edit.component';
import type { AboutDeletion } from './deletion';

const labels = { isWorked: 'LBL.REPAIR.NOT_WORKED', isOtherCar: 'LBL.REPAIR.WRONG_CAR' } as const;
const ticked = { isWorked: false, isOtherCar: true } as const;

/** What is to be known before a line or an order goes, and what goes along only if somebody says so. */
@Component({
  selector: 'kvx-deletion',
  imports: [DialogFrameComponent, LabelEditComponent, TranslatePipe],
  template: `
    <kvx-dialog-frame icon="delete" iconClass="bad" [title]="title()">
      @for (text of texts(); track text) {
        <p [innerHTML]="text"></p>
      }
      @for (box of boxes(); track box) {
        <label>
          <input type="checkbox" (change)="tick(box, $event)" />
          <kvx-label-edit [ref]="labels[box]" />
        </label>
      }
      <button type="button" dialogFooter class="text" cdkFocusInitial (click)="dialog.close()">
        {{ 'LBL.DIALOGS.CLOSE' | translate }}
      </button>
      <button type="button" dialogFooter data-aimed class="filled danger" (click)="dialog.close(answer)">
        {{ 'LBL.MAIN.DEL_BTN' | translate }}
      </button>
    </kvx-dialog-frame>
  `,
  styles: `
    p + p,
    label {
      margin-top: 8px;
    }
    label {
      display: flex;
      align-items: center;
      gap: 8px;
      min-height: 34px;
    }
  `,
})
export class DeletionComponent {
  readonly title = input.required<string>();
  /** Simple markup. */
  readonly texts = input.required<readonly string[]>();
  readonly boxes = input.required<readonly (keyof AboutDeletion)[]>();
  protected readonly dialog = inject<DialogRef<AboutDeletion>>(DialogRef);
  protected readonly labels = labels;
  protected answer: AboutDeletion = {};

  protected tick(box: keyof AboutDeletion, { target }: Event): void {
    const isTicked = (target as HTMLInputElement).checked;
    this.answer = { ...this.answer, [box]: isTicked ? ticked[box] : undefined };
  }
}
