import { DialogRef } from '@angular/cdk/dialog';
import { Component, inject, input, output } from '@angular/core';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { IconButtonComponent } from '../icon/icon-button.component';
import { IconComponent } from '../icon/icon.component';

/**
 * Header, body and footer of a dialog. The body is the content; buttons carry the attribute
 * `dialogFooter`, those beside the title `dialogTools`. The cross closes the dialog without a result.
 */
@Component({
  selector: 'kvx-dialog-frame',
  imports: [IconButtonComponent, IconComponent, TranslatePipe],
  template: `
    <header>
      @if (icon()) {
        <kvx-icon [name]="icon()" [class]="iconClass()" />
      }
      <h2 [id]="titleId">{{ title() | translate }}</h2>
      <ng-content select="[dialogTools]" />
    </header>
    <div class="body"><ng-content /></div>
    <footer><ng-content select="[dialogFooter]" /></footer>
    <!-- Last, so that the dialog's first field or button has the focus. -->
    <button kvx-icon-button class="sm" icon="close" label="Close" (click)="close()"></button>
  `,
  styleUrl: './dialog-frame.component.scss',
  // Else the browser would show the key wherever the mouse rests.
  host: { '[attr.title]': 'null' },
})
export class DialogFrameComponent {
  /** A label key or a plain text. */
  readonly title = input('');
  readonly icon = input('');
  /** 'warn', 'info' or 'bad' colours the icon. */
  readonly iconClass = input('');
  readonly crossed = output();
  private readonly dialog = inject(DialogRef);
  /** Names the dialog to a screen reader. */
  protected readonly titleId = `${this.dialog.id}-title`;

  protected close(): void {
    this.crossed.emit();
    this.dialog.close();
  }
}
