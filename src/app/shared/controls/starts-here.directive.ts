import { MediaMatcher } from '@angular/cdk/layout';
import { afterNextRender, booleanAttribute, Directive, ElementRef, inject, input } from '@angular/core';

const TEXTS = 'input:enabled:not([type=checkbox], [type=radio]), textarea:enabled';

/** Puts the cursor into a field, or the first one within, as a screen opens. What it searched for last is selected. */
export function injectStart(): (element: HTMLElement | null) => void {
  const media = inject(MediaMatcher);
  return (element) => {
    const field = element?.matches(TEXTS) ? element : element?.querySelector<HTMLElement>(TEXTS);
    const focused = document.activeElement;
    const dialog = focused?.closest('.kvx-dialog');
    // Nobody is called away from what he types or goes to by keyboard.
    if (!field || focused?.matches(':focus-visible') || (dialog && !dialog.contains(field))) return;
    // On a touch screen the keyboard would cover what one has come to see.
    if (!media.matchMedia('(pointer: fine)').matches) return;
    field.focus({ preventScroll: true });
    if (field instanceof HTMLInputElement) field.select();
  };
}

/** Where one types next on a screen. */
@Directive({ selector: '[kvxStartsHere]' })
export class StartsHereDirective {
  readonly kvxStartsHere = input(true, { transform: booleanAttribute });

  constructor() {
    const start = injectStart();
    const element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    afterNextRender(() => this.kvxStartsHere() && start(element));
  }
}
