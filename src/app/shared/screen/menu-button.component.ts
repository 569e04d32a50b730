import { Component, inject, input } from '@angular/core';
import { Router } from '@angular/router';
import { StepsService } from '#core/tour/steps.service';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { LazyDirective } from '../controls/lazy.directive';
import { IconComponent } from '../icon/icon.component';

/** Leads to the main menu, or commands the guided tour that runs. */
@Component({
  selector: 'kvx-menu-button',
  imports: [IconComponent, LazyDirective, TranslatePipe],
  template: `
    @if (steps.step()) {
      <ng-container [kvxLazy]="tourMenu" />
    } @else if (menu()) {
      <button type="button" class="tonal" (click)="openMenu()">
        <kvx-icon name="apps" />
        <span>{{ 'LBL.MAIN.MENU' | translate }}</span>
      </button>
    }
  `,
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
  /** Without it the button only shows while a tour runs. */
  readonly menu = input(true);
  protected readonly steps = inject(StepsService);
  protected readonly tourMenu = () => import('./tour-menu.component').then((file) => file.TourMenuComponent);
  private readonly router = inject(Router);

  openMenu(): void {
    void this.router.navigateByUrl('/main');
  }
}
