import { booleanAttribute, Component, input } from '@angular/core';

/** How far something is. What is to be said about it stands beside the bar, or in the content. */
@Component({
  selector: 'kvx-progress',
  template: `
    <div
      class="track"
      role="progressbar"
      aria-valuemin="0"
      aria-valuemax="100"
      [attr.aria-valuenow]="percent()"
      [attr.aria-label]="label()"
    >
      <div class="bar" [class]="outcome() || 'running'" [style.width.%]="percent()"></div>
    </div>
    <ng-content />
  `,
  styles: `
    :host {
      display: flex;
      align-items: center;
      gap: 14px;
      font-weight: 550;
      white-space: nowrap;
    }
    .track {
      flex: 1;
      height: 8px;
      overflow: hidden;
      border-radius: 4px;
      background: var(--surf2);
    }
    :host(.thin) .track {
      height: 5px;
    }
    .bar {
      height: 100%;
      border-radius: 4px;
      transition: width 0.2s linear;

      &.running {
        background: var(--p);
      }
      &.done {
        background: var(--ok);
      }
      &.failed {
        background: var(--bad);
      }
      &.empty {
        background: #c3ccd6;
      }
    }
    :host(:not(.thin)) .running {
      background: repeating-linear-gradient(-55deg, var(--p) 0 10px, color-mix(in srgb, var(--p), #fff 28%) 10px 20px);
      background-size: 24.4px 100%;
      animation: run 1s linear infinite;
    }
    @keyframes run {
      to {
        background-position-x: 24.4px;
      }
    }
  `,
  host: { '[class.thin]': 'thin()' },
})
export class ProgressComponent {
  readonly percent = input.required<number>();
  /** What is on its way, for those who don't see it. */
  readonly label = input.required<string>();
  /** How it ended: 'empty' is an end without a result. */
  readonly outcome = input<'done' | 'failed' | 'empty' | ''>('');
  /** One of many in a list. */
  readonly thin = input(false, { transform: booleanAttribute });
}
