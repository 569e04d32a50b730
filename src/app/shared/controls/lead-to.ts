import { afterNextRender, inject, Injector } from '@angular/core';
import { gestureBegan } from '#core/gesture';

let scrolled = 0;
const note = ({ timeStamp }: Event) => (scrolled = timeStamp);
for (const name of ['wheel', 'touchmove']) addEventListener(name, note, { capture: true, passive: true });

/** A key that is still held down has not been pressed there. */
function ignoreHeldKey(element: HTMLElement): void {
  const ignore = (event: KeyboardEvent) => event.repeat && event.preventDefault();
  element.addEventListener('keydown', ignore);
  element.addEventListener('blur', () => element.removeEventListener('keydown', ignore), { once: true });
}

/** The browser would scroll to where a bar at the edge stood if it didn't stick there. */
function isSeen(element: HTMLElement): boolean {
  const { left, top, width, height } = element.getBoundingClientRect();
  return element.contains(document.elementFromPoint(left + width / 2, top + height / 2));
}

/** Whether the user is still where they were, also if that has gone meanwhile. */
export const hasStayed = (from: Element | null) => [from, document.body, null].includes(document.activeElement);

/**
 * Where one goes on by keyboard after a step is done: to the first of these elements that stands there, by their ids, or
 * their class where a list has one in each row.
 * Nobody is called back from where they have gone since it began: a step that waits for an answer says where that was.
 */
export function injectLeadTo(): (ids: string[], from?: Element | null) => Promise<void> {
  const injector = inject(Injector);
  return (ids, from = document.activeElement) =>
    new Promise((resolve) => {
      const lead = () => {
        const find = (id: string) => document.querySelector<HTMLElement>(`:is(#${id}, .${id}):not(:disabled)`);
        const element = ids.map(find).find((one) => one?.offsetParent);
        const preventScroll = !!element && isSeen(element);
        // Whoever has scrolled since the last press reads on there.
        if (element && hasStayed(from) && (preventScroll || scrolled < gestureBegan())) {
          element.focus({ preventScroll });
          ignoreHeldKey(element);
        }
        resolve();
      };
      afterNextRender(lead, { injector });
    });
}
