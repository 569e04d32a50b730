/** In milliseconds: a hand that has not moved for so long is on its way to nothing. */
const REST = 1000;

/** Waits until no pointer moves: a window that opens takes the click away that it is on its way to. */
export function pointerRest(): Promise<void> {
  return new Promise((resolve) => {
    const resting = new AbortController();
    const end = () => {
      resting.abort();
      resolve();
    };
    let rest = setTimeout(end, REST);
    const wait = () => {
      clearTimeout(rest);
      rest = setTimeout(end, REST);
    };
    const options = { signal: resting.signal, capture: true, passive: true };
    for (const name of ['pointermove', 'pointerdown']) document.addEventListener(name, wait, options);
  });
}
