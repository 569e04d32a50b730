/*
 * Reduces the texts of a piece of work to plain words and shows each under its label.
 */
import { Component, computed, input } from '@angular/core';
import { plainText } from '#core/plain-text';
import type { TitleTexts } from '#model/labor';
import { LabelEditComponent } from '#shared/label-edit/label-edit.component';

/**
 * The order here is the order on the screen, and the labels must differ from each other because
 * the template tracks by them.
 */
const kinds = [
  ['Description', 'LBL.ESTIMATE.DESCR'],
  ['Symptoms', 'LBL.ESTIMATE.SYMPTOMS'],
  ['BestPractices', 'LBL.ESTIMATE.BEST_PRACTICES'],
] as const;

/** What the catalog has to say about some work, without its markup. */
@Component({
  selector: 'kvx-estimate-texts',
  imports: [LabelEditComponent],
  template: `
    @for (text of shown(); track text.label) {
      <div class="text">
        <strong><kvx-label-edit [ref]="text.label" /></strong>
        {{ text.words }}
      </div>
    }
  `,
  styles: `
    .text {
      max-width: 800px;
      padding: 4px 16px 4px 42px;

      &:first-child {
        padding-top: 12px;
      }
      &:last-child {
        padding-bottom: 12px;
      }
    }
    strong {
      margin-right: 4px;
      font-weight: 600;
    }
    @media (max-width: 960px) {
      .text {
        padding-inline: 16px;
      }
    }
  `,
})
export class EstimateTextsComponent {
  readonly texts = input.required<TitleTexts>();

  protected readonly shown = computed(() =>
    kinds.flatMap(([kind, label]) => {
      // A text without any words left yields an empty array, which flatMap drops, so no label
      // stands alone. Texts of {} therefore show nothing.
      const words = plainText(this.texts()[kind]);
      return words ? [{ label, words }] : [];
    }),
  );
}
