import { Component, inject } from '@angular/core';
import { StepsService } from '#core/tour/steps.service';
import { StepPopupComponent } from './step-popup.component';

/** The current step of the tour that runs. It outlives every change of the screen. */
@Component({
  selector: 'kvx-steps-container',
  imports: [StepPopupComponent],
  template: `@for (step of [steps.step()]; track step) {
    @if (step) {
      <kvx-popup [step]="step" />
    }
  }`,
})
export class StepsContainerComponent {
  protected readonly steps = inject(StepsService);
}
