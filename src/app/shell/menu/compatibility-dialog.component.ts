import { DialogRef } from '@angular/cdk/dialog';
import { Component, computed, inject, input } from '@angular/core';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { TranslateService } from '#core/translate/translate.service';
import { DialogFrameComponent } from '#shared/dialog/dialog-frame.component';

/** Says how much does not suit the client. Its answer tells whether to look at it now. */
@Component({
  selector: 'kvx-compatibility-dialog',
  imports: [DialogFrameComponent, TranslatePipe],
  template: `
    <kvx-dialog-frame title="Compatibility" icon="check">
      <p>{{ 'There are incompatibilities -' | translate }} {{ counts() }}.</p>
      <p>
        {{ 'Please click on' | translate }}
        <button type="button" class="link" (click)="dialog.close('fix')">{{ 'this link' | translate }}</button>
        {{ 'or press' | translate }} <b>"{{ 'Fix it' | translate }}"</b> {{ 'button.' | translate }}
      </p>
      <button type="button" dialogFooter class="text" (click)="dialog.close('later')">
        {{ 'Remind later' | translate }}
      </button>
      <button type="button" dialogFooter class="filled" cdkFocusInitial (click)="dialog.close('fix')">
        {{ 'Fix it' | translate }}
      </button>
    </kvx-dialog-frame>
  `,
  styles: `
    .link {
      display: inline;
      min-height: 0;
      padding: 0;
      color: var(--p);
      font-weight: 650;
      text-decoration: underline;
    }
  `,
})
export class CompatibilityDialogComponent {
  readonly criticalCounter = input.required<number>();
  readonly warningCounter = input.required<number>();
  protected readonly dialog = inject<DialogRef<'fix' | 'later'>>(DialogRef);
  private readonly translate = inject(TranslateService);
  protected readonly counts = computed(() => {
    const text = (key: string) => this.translate.translateRef(key);
    const count = (number: number, kind: string) => (number ? [`${number} "${text(kind)}"`] : []);
    return [...count(this.criticalCounter(), 'important'), ...count(this.warningCounter(), 'warning')].join(
      ` ${text('and')} `,
    );
  });
}
