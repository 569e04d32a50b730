import { Component, input, output } from '@angular/core';
import { RouterLink } from '@angular/router';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { IconComponent } from '../icon/icon.component';

/**
 * Stands where a list or a record would: says that there is nothing, or that it couldn't be loaded, and then offers
 * another try, or the way back to the list of a record that is gone. The content says what to do next, such as a button
 * that adds the first one.
 */
@Component({
  selector: 'kvx-empty',
  imports: [IconComponent, RouterLink, TranslatePipe],
  template: `
    <p role="status">
      {{ (isGone() ? 'LBL.SHARED.GONE' : failed() ? 'LBL.SHARED.NOT_LOADED' : text()) | translate }}
    </p>
    @if (isGone()) {
      <a class="button tonal" [routerLink]="list()"> <kvx-icon name="list" />{{ 'LBL.SHARED.TO_LIST' | translate }} </a>
    } @else if (failed()) {
      <button type="button" class="tonal" (click)="again.emit()">
        <kvx-icon name="refresh" />{{ 'LBL.SHARED.TRY_AGAIN' | translate }}
      </button>
    } @else {
      <ng-content />
    }
  `,
  styles: `
    :host {
      display: grid;
      justify-items: center;
      gap: 12px;
    }
  `,
  host: {
    class: 'empty',
    // The device has its line back.
    '(window:online)': 'failed() && !isGone() && again.emit()',
  },
})
export class EmptyComponent {
  /** A label key or a plain text. */
  readonly text = input('LBL.MAIN.LIST_EMPTY');
  readonly failed = input(false);
  readonly isGone = input(false);
  /** The address of the list in which the record stood. */
  readonly list = input('');
  readonly again = output();
}
