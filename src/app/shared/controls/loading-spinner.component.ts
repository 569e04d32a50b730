import { Component, input } from '@angular/core';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { IconComponent } from '../icon/icon.component';

/** Turns while something loads: in its place, or fixed in the middle of the screen. */
@Component({
  selector: 'kvx-loading-spinner',
  imports: [IconComponent, TranslatePipe],
  template: `
    <kvx-icon name="progress_activity" />
    <span class="hidden-label">{{ 'LBL.SHARED.LOADING' | translate }}</span>
  `,
  styles: `
    :host {
      display: grid;
      place-items: center;
      padding: 8px;
      color: var(--p);
    }
    :host(.fixed) {
      position: fixed;
      z-index: 999;
      top: 50%;
      left: 50%;
      width: 500px;
      max-width: 100vw;
      height: 200px;
      transform: translate(-50%, -50%);
      pointer-events: none;

      kvx-icon {
        width: 48px;
        height: 48px;
      }
    }
    kvx-icon {
      animation: turn 1s linear infinite;
    }
    @keyframes turn {
      to {
        transform: rotate(1turn);
      }
    }
  `,
  host: { role: 'status', '[class.fixed]': 'isFixed()' },
})
export class LoadingSpinnerComponent {
  readonly isFixed = input(false);
}
