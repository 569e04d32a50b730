/*
 * Draws the progress of one source and, once the bar is full, a line on what came of it. Both
 * parts read the same two signals of the source, its bar and its outcome, and no result is put
 * into words below 100 percent. The host has no box of its own, so the bar and the text become
 * cells in the grid of the row around them.
 */
import { Component, computed, input } from '@angular/core';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { ProgressComponent } from '#shared/progress/progress.component';
import type { SearchBar } from './search-run';

/** How far a source is, then what it has. */
@Component({
  selector: 'kvx-outcome',
  imports: [ProgressComponent, TranslatePipe],
  template: `
    @let outcome = source().outcome();
    <kvx-progress
      thin
      [percent]="source().bar()"
      [label]="name()"
      [outcome]="ending()"
      [class.over]="source().bar() === 100"
    />
    <span
      class="text"
      role="status"
      [class.is-failed]="outcome.isFailed"
      [class.mute]="!outcome.count && !outcome.response"
    >
      @if (source().bar() < 100) {
        {{ source().bar() }}%
      } @else if (outcome.count) {
        @if (outcome.isAll && hasKeyword()) {
          {{ 'LBL.AUTOPART.NOT_FOUND_BY' | translate }}
        }
        {{ (outcome.isAll ? 'LBL.AUTOPART.TOTAL' : 'LBL.AUTOPART.FOUND') | translate }}
        <strong>{{ outcome.count }}</strong>
        {{ 'LBL.AUTOPART.PARTS_COUNT' | translate }}
      } @else if (outcome.response) {
        {{ 'LBL.AUTOPART.OWN_CATALOG' | translate }}
      } @else {
        {{ outcome.failMsg ?? '' | translate }}
      }
    </span>
  `,
  styles: `
    :host {
      display: contents;
    }
    kvx-progress {
      grid-column: bar;
    }
    .text {
      grid-column: result;
      overflow-wrap: anywhere;
    }
    .is-failed {
      color: var(--bad);
    }
    @media (max-width: 700px) {
      .text {
        grid-area: result;
      }
      kvx-progress {
        grid-area: bar;

        &.over {
          display: none;
        }
      }
    }
  `,
})
export class OutcomeComponent {
  readonly source = input.required<SearchBar>();
  /** Whose bar it is, for those who don't see it. */
  readonly name = input('');
  /**
   * Matters only when everything is listed: without words, the remark that nothing was found by
   * them is left out.
   */
  readonly hasKeyword = input(true);

  protected readonly ending = computed(() => {
    const { isFailed, count, response } = this.source().outcome();
    if (this.source().bar() < 100) return '';
    // What was found outweighs a failure: 3 parts and a failure give "done", 0 parts and a failure
    // "failed", and 0 parts without one "empty".
    return count || response ? 'done' : isFailed ? 'failed' : 'empty';
  });
}
