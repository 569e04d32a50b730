import { Component, input } from '@angular/core';
import { LoadingSpinnerComponent } from '../controls/loading-spinner.component';

/** Covers what holds it, or the whole page, as long as something can't be used. */
@Component({
  selector: 'loader',
  imports: [LoadingSpinnerComponent],
  template: `
    @if (showLoader()) {
      <div class="loader-component">
        <div [class]="inContainer() ? 'loader-component-container--inside' : 'loader-component-container--full-page'">
          <kvx-loading-spinner class="loader-component-loader" />
          @if (loaderText()) {
            <p [class]="inContainer() ? 'loader-component-text--black' : 'loader-component-text'">
              {{ loaderText() }}
            </p>
          }
        </div>
      </div>
    }
  `,
  styles: `
    .loader-component > div {
      inset: 0;
      z-index: 900;
      display: grid;
      place-content: center;
      justify-items: center;
      gap: 8px;
      padding: 16px;
      text-align: center;
    }
    .loader-component-container--inside {
      position: absolute;
      border-radius: inherit;
      background: rgb(255 255 255 / 82%);
    }
    .loader-component-container--full-page {
      position: fixed;
      background: rgb(23 33 43 / 55%);
    }
    .loader-component-text {
      color: #fff;
      font-weight: 600;
    }
    .loader-component-text--black {
      color: var(--tx);
      font-weight: 600;
    }
    .loader-component-container--full-page .loader-component-loader {
      color: #fff;
    }
  `,
})
export class LoaderComponent {
  readonly showLoader = input.required<boolean>();
  readonly loaderText = input('');
  /** What holds it must be positioned itself. */
  readonly inContainer = input(false);
}
