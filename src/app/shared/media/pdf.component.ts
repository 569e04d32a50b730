import { Component, input } from '@angular/core';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { SafeResourceUrlPipe } from '../controls/safe-resource-url.pipe';

/** A document within the page. Phones show none there, and tablets its first page alone: so it opens by itself, too. */
@Component({
  selector: 'kvx-pdf',
  imports: [SafeResourceUrlPipe, TranslatePipe],
  template: `
    <a class="button tonal" target="_blank" rel="noopener" [href]="url()">{{ 'LBL.MEDIA.OPEN' | translate }}</a>
    <object type="application/pdf" [data]="url() | safeResourceUrl" [attr.aria-label]="label()"></object>
  `,
  styles: `
    :host {
      display: grid;
      justify-items: start;
      gap: 10px;
      width: 100%;
    }
    object {
      width: 100%;
      height: max(400px, 70dvh);
      border-radius: var(--r);
      background: var(--surf);
    }
    @media (max-width: 700px) and (pointer: coarse) {
      object {
        display: none;
      }
    }
  `,
})
export class PdfComponent {
  readonly url = input.required<string>();
  readonly label = input('');
}
