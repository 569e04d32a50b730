import { Component, inject, input } from '@angular/core';
import { TranslateService } from '#core/translate/translate.service';
import { IconComponent } from './icon.component';
import type { IconName } from './icons';

/** A button that shows an icon alone, and tells its label to those who don't see it. */
@Component({
  selector: 'button[kvx-icon-button]',
  imports: [IconComponent],
  template: '<kvx-icon [name]="icon()" />',
  host: { type: 'button', class: 'icon', '[attr.aria-label]': 'translate.translateRef(label())' },
})
export class IconButtonComponent {
  readonly icon = input.required<IconName>();
  readonly label = input.required<string>();
  protected readonly translate = inject(TranslateService);
}
