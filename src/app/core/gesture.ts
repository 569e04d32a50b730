let begun: number | undefined;
const note = ({ timeStamp }: Event) => (begun = timeStamp);
for (const name of ['pointerdown', 'keydown']) addEventListener(name, note, { capture: true, passive: true });
// Screen readers press buttons without either.
addEventListener('click', (event) => event.detail || note(event), { capture: true, passive: true });

/** When the click or key began that the page works on: what it has shown since, nobody could know of. */
export const gestureBegan = (): number => begun ?? performance.now();
