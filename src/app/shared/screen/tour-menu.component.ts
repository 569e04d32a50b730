import { CdkMenu, CdkMenuItem, CdkMenuTrigger } from '@angular/cdk/menu';
import { Component, inject } from '@angular/core';
import { StepsService } from '#core/tour/steps.service';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { IconComponent } from '../icon/icon.component';

/** In place of the menu's button while a guided tour runs. */
@Component({
  selector: 'kvx-tour-menu',
  imports: [CdkMenu, CdkMenuItem, CdkMenuTrigger, IconComponent, TranslatePipe],
  template: `
    <button type="button" [cdkMenuTriggerFor]="menu" [attr.aria-label]="'LBL.TOUR.MANAGER' | translate">
      <kvx-icon name="directions" />
      <span>{{ 'LBL.TOUR.MANAGER' | translate }}</span>
      <kvx-icon name="keyboard_arrow_down" />
    </button>
    <ng-template #menu>
      <div cdkMenu>
        <button type="button" cdkMenuItem (cdkMenuItemTriggered)="steps.recoverTour()">
          <kvx-icon name="refresh" />{{ 'LBL.TOUR.RECOVER' | translate }}
        </button>
        <button type="button" cdkMenuItem (cdkMenuItemTriggered)="steps.setCloseSteps()">
          <kvx-icon name="close" />{{ 'LBL.TOUR.CLOSE' | translate }}
        </button>
      </div>
    </ng-template>
  `,
  styles: `
    :host > button {
      position: relative;
      background: var(--ok-c);
      color: var(--ok);
      white-space: nowrap;
    }
    /* Only its opacity changes, which costs a slow tablet nothing. */
    :host > button::after {
      content: '';
      position: absolute;
      inset: 0;
      border-radius: inherit;
      box-shadow: 0 0 0 4px color-mix(in srgb, var(--ok) 60%, transparent);
      animation: pulse 3.5s infinite;
      pointer-events: none;
    }
    @keyframes pulse {
      70%,
      to {
        opacity: 0;
      }
    }
    @media (prefers-reduced-motion) {
      :host > button::after {
        content: none;
      }
    }
    @media (max-width: 900px) {
      span {
        display: none;
      }
    }
  `,
})
export class TourMenuComponent {
  protected readonly steps = inject(StepsService);
}
