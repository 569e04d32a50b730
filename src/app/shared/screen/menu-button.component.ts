import { Component, inject } from '@angular/core';
import { Router } from '@angular/router';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { IconComponent } from '../icon/icon.component';

/** Leads to the main menu. */
@Component({
  selector: 'kvx-menu-button',
  imports: [IconComponent, TranslatePipe],
  template: `<button type="button" class="tonal" (click)="openMenu()">
    <kvx-icon name="apps" />
    <span>{{ 'LBL.MAIN.MENU' | translate }}</span>
  </button>`,
  styles: `
    @media (max-width: 700px) {
      span {
        position: absolute;
        width: 1px;
        height: 1px;
        overflow: hidden;
        clip-path: inset(50%);
      }
    }
  `,
})
export class MenuButtonComponent {
  private readonly router = inject(Router);

  openMenu(): void {
    void this.router.navigateByUrl('/main');
  }
}
