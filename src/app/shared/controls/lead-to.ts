import { afterNextRender, inject, Injector } from '@angular/core';

/** A key that is still held down has not been pressed there. */
function ignoreHeldKey(element: HTMLElement): void {
  const ignore = (event: KeyboardEvent) => event.repeat && event.preventDefault();
  element.addEventListener('keydown', ignore);
  element.addEventListener('blur', () => element.removeEventListener('keydown', ignore), { once: true });
}

/**
 * Where one goes on by keyboard after a step is done: to the first of these elements that stands there, by their ids.
 * Nobody is called back from where they have gone meanwhile.
 */
export function injectLeadTo(): (...ids: string[]) => Promise<void> {
  const injector = inject(Injector);
  return (...ids) => {
    const from = document.activeElement;
    return new Promise((resolve) => {
      const lead = () => {
        const hasStayed = [from, document.body, null].includes(document.activeElement);
        const element = ids.map((id) => document.getElementById(id)).find((one) => one?.offsetParent);
        if (hasStayed && element) {
          element.focus();
          ignoreHeldKey(element);
        }
        resolve();
      };
      afterNextRender(lead, { injector });
    });
  };
}
