import { Component } from '@angular/core';
import { InfoButtonComponent } from '#shared/screen/info-button.component';
import { ScreenComponent } from '#shared/screen/screen.component';
import { RecoveryComponent } from './recovery.component';

/** The same list for whoever has no reports around it. */
@Component({
  selector: 'kvx-recovery-page',
  imports: [InfoButtonComponent, RecoveryComponent, ScreenComponent],
  template: `
    <kvx-screen title="Recovery">
      <recovery />
      <kvx-info-button screenFooter />
    </kvx-screen>
  `,
  styles: `
    recovery ::ng-deep h2 {
      display: none;
    }
  `,
})
export class RecoveryPageComponent {}
