import { Component } from '@angular/core';
import { RouterOutlet } from '@angular/router';
import { generalHelp } from '#shared/screen/general-help';
import { InfoButtonComponent } from '#shared/screen/info-button.component';
import { ScreenFooterComponent } from '#shared/screen/screen-footer.component';

/** The signed-out area. */
@Component({
  selector: 'kvx-auth',
  imports: [InfoButtonComponent, RouterOutlet, ScreenFooterComponent],
  template: `
    <router-outlet />
    <kvx-screen-footer [helps]="videoHelpButtons"><kvx-info-button /></kvx-screen-footer>
  `,
  styles: `
    :host {
      display: flex;
      flex-direction: column;
      min-height: 100dvh;
      /* The screens inside share the height with the footer. */
      --screen-height: 0;
    }
    :host ::ng-deep > router-outlet + * {
      display: flex;
      flex: 1;
    }
  `,
})
export class AuthComponent {
  protected readonly videoHelpButtons = generalHelp;
}
