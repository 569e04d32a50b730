import { Component, inject, input } from '@angular/core';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { IconButtonComponent } from '../icon/icon-button.component';
import { IconComponent } from '../icon/icon.component';
import { NewLineStore, type SentLines } from './new-line-store';
import type { NewLine } from './rules/line-form';
import { iconOfType } from './type-button.component';

/** A line on its way to the server, or one that didn't get there. */
@Component({
  selector: 'tr[kvx-sent-item]',
  imports: [IconButtonComponent, IconComponent, TranslatePipe],
  template: `
    <td role="cell" class="item-component-cell item-component-link"></td>
    <td role="cell" class="item-component-cell is-description">{{ line().workDescription }}</td>
    <td role="cell" class="item-component-cell type">
      <span class="no-button"><kvx-icon [name]="icon(line().type)" /></span>
    </td>
    <td role="cell" class="item-component-cell failure">
      @if (sent().isFailed && line() === sent().lines[0]) {
        <span role="alert">{{ 'LBL.LINES.NOT_ADDED' | translate }}</span>
        <button type="button" class="tonal sm" (click)="newLine.sendAgain(sent())">
          {{ 'LBL.SHARED.TRY_AGAIN' | translate }}
        </button>
        @if (sent().form && !newLine.isTyped()) {
          <button
            kvx-icon-button
            class="sm"
            icon="edit"
            label="LBL.LINES.EDIT"
            (click)="newLine.takeBack(sent())"
          ></button>
        }
        <button
          kvx-icon-button
          data-aimed
          class="sm"
          icon="close"
          label="LBL.LINES.DISCARD"
          (click)="newLine.discard(sent())"
        ></button>
      }
    </td>
  `,
  host: { role: 'row', class: 'is-sent', '[class.is-failed]': 'sent().isFailed' },
})
export class SentItemComponent {
  readonly sent = input.required<SentLines>();
  readonly line = input.required<NewLine>();
  protected readonly newLine = inject(NewLineStore);
  protected readonly icon = iconOfType;
}
