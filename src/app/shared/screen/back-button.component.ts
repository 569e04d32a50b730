import { Location } from '@angular/common';
import { Component, inject, output } from '@angular/core';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { IconComponent } from '../icon/icon.component';

/** One step back in the history. A host may undo something on `back`, before the page changes. */
@Component({
  selector: 'kvx-back-button',
  imports: [IconComponent, TranslatePipe],
  template: `<button
    type="button"
    class="icon kvx-back-button"
    [attr.aria-label]="'LBL.MAIN.BACK' | translate"
    (click)="goBack()"
  >
    <kvx-icon name="arrow_back" />
  </button>`,
})
export class BackButtonComponent {
  readonly back = output();
  private readonly location = inject(Location);

  goBack(): void {
    this.back.emit();
    this.location.back();
  }
}
