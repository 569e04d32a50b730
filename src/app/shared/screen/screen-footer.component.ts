import { Component, input } from '@angular/core';
import type { HelpItem } from './help-item';
import { MfbMenuComponent } from './mfb-menu.component';
import { ZopimComponent } from './zopim.component';

/** Help at the left, the screen's commands in the middle, the live chat at the right. */
@Component({
  selector: 'kvx-screen-footer',
  imports: [MfbMenuComponent, ZopimComponent],
  template: `
    <div class="left standard-footer-left"><kvx-mfb-menu [helps]="helps()" /></div>
    <div class="center"><ng-content /></div>
    <div class="right"><kvx-zopim /></div>
  `,
  styleUrl: './bar.scss',
  host: { class: 'standard-footer', role: 'contentinfo' },
})
export class ScreenFooterComponent {
  readonly helps = input<(HelpItem | null)[]>([]);
}
