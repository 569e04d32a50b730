import { DialogRef } from '@angular/cdk/dialog';
import { Component, inject } from '@angular/core';
import { DialogFrameComponent } from '#shared/dialog/dialog-frame.component';

/** What PartsTech has its users agree to. */
@Component({
  selector: 'kvx-terms',
  imports: [DialogFrameComponent],
  template: `
    <kvx-dialog-frame title="Terms Of Service (PartsTech)" icon="info" iconClass="info">
      <iframe src="assets/partstech-terms.html" title="Terms Of Service (PartsTech)"></iframe>
      <button type="button" dialogFooter class="filled" (click)="dialog.close()">OK</button>
    </kvx-dialog-frame>
  `,
  styles: `
    iframe {
      display: block;
      width: 100%;
      height: 400px;
      border: 0;
    }
  `,
})
export class TermsComponent {
  protected readonly dialog = inject(DialogRef);
}
