import { Component, input, linkedSignal, output } from '@angular/core';
import { IconComponent } from '../icon/icon.component';
import { LabelEditComponent } from '../label-edit/label-edit.component';

/** The line under a table that asks for more rows, or folds a list open and shut. */
@Component({
  selector: 'kvx-show-more',
  imports: [IconComponent, LabelEditComponent],
  template: `<button type="button" class="text" (click)="clicked()">
    @if (isMore()) {
      <kvx-label-edit ref="LBL.AUTOPART.SHOW_MORE" />
      <kvx-icon name="keyboard_arrow_down" />
    } @else {
      <kvx-label-edit ref="LBL.AUTOPART.SHOW_LESS" />
      <kvx-icon name="keyboard_arrow_up" />
    }
  </button>`,
  styles: `
    :host {
      display: block;
      border-top: 1px solid var(--line);
    }
    button {
      width: 100%;
      border-radius: 0;
    }
  `,
})
export class ShowMoreComponent {
  /** True offers more, false less. */
  readonly showMore = input(false);
  /** A click leaves the offer as it is. */
  readonly noChangeDirection = input(false);
  readonly onClick = output<boolean>();
  protected readonly isMore = linkedSignal(() => this.showMore());

  protected clicked(): void {
    if (!this.noChangeDirection()) this.isMore.update((isMore) => !isMore);
    this.onClick.emit(this.isMore());
  }
}
