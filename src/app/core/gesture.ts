let begun: number | undefined;
for (const name of ['pointerdown', 'keydown']) {
  addEventListener(name, ({ timeStamp }) => (begun = timeStamp), { capture: true, passive: true });
}

/** When the click or key began that the page works on: what it has shown since, nobody could know of. */
export const gestureBegan = (): number => begun ?? performance.now();
