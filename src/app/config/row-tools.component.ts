import { Component, input, output } from '@angular/core';
import { RouterLink } from '@angular/router';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { IconButtonComponent } from '#shared/icon/icon-button.component';
import { IconComponent } from '#shared/icon/icon.component';
import { LabelEditComponent } from '#shared/label-edit/label-edit.component';

/** The last cell of a row that is edited where it stands, or on a screen of its own. What few rows offer is written into it, and comes first. */
@Component({
  selector: 'td[kvxRowTools]',
  imports: [IconButtonComponent, IconComponent, LabelEditComponent, RouterLink, TranslatePipe],
  host: { class: 'tools', '[class.of-read]': '!edited()' },
  template: `
    <ng-content />
    @if (edited()) {
      <button type="button" class="filled sm" [disabled]="saving()" (click)="save.emit()">
        <kvx-label-edit ref="LBL.MAIN.SAVE_BTN" />
      </button>
    } @else if (editor(); as address) {
      <a class="button icon sm" [attr.aria-label]="'LBL.MAIN.EDIT_BTN' | translate" [routerLink]="address"
        ><kvx-icon name="edit"
      /></a>
    } @else {
      <button
        kvx-icon-button
        class="sm"
        icon="edit"
        label="LBL.MAIN.EDIT_BTN"
        [disabled]="disabled()"
        (click)="edit.emit()"
      ></button>
    }
    @if (removal() === 'cancel') {
      <button type="button" class="text sm" (click)="remove.emit()">
        <kvx-label-edit ref="LBL.MAIN.CANCEL_BTN" />
      </button>
    } @else if (removal()) {
      <button
        kvx-icon-button
        data-aimed
        class="sm"
        icon="delete"
        label="LBL.MAIN.DEL_BTN"
        [disabled]="disabled()"
        (click)="remove.emit()"
      ></button>
    }
  `,
  styles: `
    button,
    a {
      vertical-align: middle;
    }
  `,
})
export class RowToolsComponent {
  readonly edited = input(false);
  /** Where it is edited instead. */
  readonly editor = input<string>();
  /** Another row comes first: this one can neither be opened nor deleted. */
  readonly disabled = input(false);
  readonly saving = input(false);
  /** A new row is only given up, and some stay for good. */
  readonly removal = input<'delete' | 'cancel' | null>('delete');
  readonly edit = output();
  readonly save = output();
  readonly remove = output();
}
