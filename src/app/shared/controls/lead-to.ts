import { afterNextRender, inject, Injector } from '@angular/core';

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
        if (hasStayed)
          ids
            .map((id) => document.getElementById(id))
            .find((element) => element?.offsetParent)
            ?.focus();
        resolve();
      };
      afterNextRender(lead, { injector });
    });
  };
}
