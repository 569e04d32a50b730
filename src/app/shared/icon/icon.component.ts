import { Component, computed, input, signal } from '@angular/core';
import { firstIcons } from './first-icons';
import type { IconName } from './icons';

/** The pictures of all icons, once a screen has asked for one that does not come with the first bundle. */
const otherIcons = signal<((name: string) => string) | undefined>(undefined);

function otherIcon(name: string): string | undefined {
  const iconOf = otherIcons();
  if (iconOf) return iconOf(name);
  import('./icons').then(
    (icons) => otherIcons.set(icons.iconOf),
    // The texts beside the icons do without them.
    (error: unknown) => console.warn(error),
  );
  return undefined;
}

/** A decoration beside a text; a button that has only an icon names itself with aria-label. */
@Component({
  selector: 'kvx-icon',
  // A list has hundreds: parsing each picture anew would take longer than all the rest of it.
  template: '<svg viewBox="0 -960 960 960"><path [attr.d]="path()" /></svg>',
  styles: `
    @layer theme {
      :host {
        display: inline-flex;
        flex: none;
        width: 20px;
        height: 20px;
      }
    }
    svg {
      width: 100%;
      height: 100%;
      fill: currentColor;
    }
  `,
  host: { 'aria-hidden': 'true' },
})
export class IconComponent {
  /** Former icon classes are understood too. */
  readonly name = input.required<IconName | (string & {})>();

  protected readonly path = computed(() => {
    const name = this.name();
    return / d="([^"]+)"/.exec(firstIcons[name] ?? otherIcon(name) ?? '')?.[1] ?? null;
  });
}
