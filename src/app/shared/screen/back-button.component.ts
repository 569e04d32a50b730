import { Location } from '@angular/common';
import { Component, inject, output } from '@angular/core';
import { IconButtonComponent } from '../icon/icon-button.component';

/** One step back in the history. A host may undo something on `back`, before the page changes. */
@Component({
  selector: 'kvx-back-button',
  imports: [IconButtonComponent],
  template: `<button
    kvx-icon-button
    class="kvx-back-button"
    icon="arrow_back"
    label="LBL.MAIN.BACK"
    (click)="goBack()"
  ></button>`,
})
export class BackButtonComponent {
  readonly back = output();
  private readonly location = inject(Location);

  goBack(): void {
    this.back.emit();
    this.location.back();
  }
}
