import { Component, effect, inject, input, model, signal } from '@angular/core';
import { LocalStorageService } from '#core/storage/local-storage.service';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { IconButtonComponent } from '../icon/icon-button.component';
import { IconComponent } from '../icon/icon.component';

/**
 * Pages beside their menu, which can be made narrow. A phone shows one of both. The entries stand in
 * `<ng-container ngProjectAs="[menuEntries]">`: links or buttons, each an icon and a span; the page is the rest.
 */
@Component({
  selector: 'kvx-side-menu',
  imports: [IconButtonComponent, IconComponent, TranslatePipe],
  template: `
    <div class="frame" [class.min]="!isExpanded()" [class.menu-shown]="isShown() || !title()">
      <button
        type="button"
        class="switch card"
        [attr.aria-controls]="menuId()"
        [attr.aria-expanded]="isShown()"
        (click)="isShown.set(true)"
      >
        <kvx-icon [name]="icon()" />
        <span>
          <strong>{{ title() || name() | translate }}</strong>
          @if (section(); as section) {
            <small>{{ section | translate }}</small>
          }
        </span>
        <kvx-icon name="keyboard_arrow_down" />
      </button>
      <nav [id]="menuId()" class="card" [attr.aria-label]="name() | translate">
        <ng-content select="[menuEntries]" />
        <button
          kvx-icon-button
          class="toggle sm"
          [icon]="isExpanded() ? 'chevron_left' : 'chevron_right'"
          [label]="isExpanded() ? 'LBL.CONF.MENU_NARROW' : 'LBL.CONF.MENU_WIDE'"
          (click)="toggle()"
        ></button>
      </nav>
      <div class="page"><ng-content /></div>
    </div>
  `,
  styleUrl: './side-menu.component.scss',
})
export class SideMenuComponent {
  readonly menuId = input.required<string>();
  readonly name = input.required<string>();
  /** Of the page that is open; without one the menu shows. */
  readonly title = input<string>();
  readonly section = input<string>();
  readonly icon = input.required<string>();
  /** Where it is kept how wide the menu is. */
  readonly remember = input.required<'configsMenuExpanded' | 'dataAndAnalyticsMenuExpanded' | 'CRM_MENU_STATUS'>();
  /** On a phone the menu takes the page's place. */
  readonly isShown = model(false);
  readonly isExpanded = signal(true);
  private readonly storage = inject(LocalStorageService);

  constructor() {
    effect(() => this.isExpanded.set(this.storage.get(this.remember()) !== false));
  }

  protected toggle(): void {
    this.isExpanded.update((isExpanded) => !isExpanded);
    this.storage.save(this.remember(), this.isExpanded());
  }
}
