import { Component, computed, effect, inject, input, signal } from '@angular/core';
import { DomSanitizer } from '@angular/platform-browser';
import { firstIcons } from './first-icons';
import type { IconName } from './icons';

/** The pictures of all icons, once a screen has asked for one that does not come with the first bundle. */
const otherIcons = signal<((name: string) => string) | undefined>(undefined);

function fetchOtherIcons(): void {
  if (otherIcons()) return;
  import('./icons').then(
    ({ iconOf }) => otherIcons.set(iconOf),
    // The texts beside the icons do without them.
    (error: unknown) => console.warn(error),
  );
}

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

  protected readonly svg = computed(() => {
    const name = this.name();
    return this.sanitizer.bypassSecurityTrustHtml(firstIcons[name] ?? otherIcons()?.(name) ?? '');
  });

  constructor() {
    effect(() => {
      if (!(this.name() in firstIcons)) fetchOtherIcons();
    });
  }
}
