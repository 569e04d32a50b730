import { Component, computed, inject, input, resource } from '@angular/core';
import { DomSanitizer } from '@angular/platform-browser';
import { firstIcons } from './first-icons';
import type { IconName } from './icons';

/** A decoration beside a text; a button that has only an icon names itself with aria-label. */
@Component({
  selector: 'kvx-icon',
  template: '',
  styles: `
    :host {
      display: inline-flex;
      flex: none;
      width: 20px;
      height: 20px;
    }
    :host ::ng-deep svg {
      width: 100%;
      height: 100%;
      fill: currentColor;
    }
  `,
  host: { 'aria-hidden': 'true', '[innerHTML]': 'svg()' },
})
export class IconComponent {
  /** Former icon classes are understood too. */
  readonly name = input.required<IconName | (string & {})>();
  private readonly sanitizer = inject(DomSanitizer);
  private readonly fetched = resource({
    params: () => (this.name() in firstIcons ? undefined : this.name()),
    loader: async ({ params }) => (await import('./icons')).iconOf(params),
  });

  protected readonly svg = computed(() => {
    const svg = firstIcons[this.name()] ?? (this.fetched.hasValue() ? this.fetched.value() : '');
    return this.sanitizer.bypassSecurityTrustHtml(svg);
  });
}
