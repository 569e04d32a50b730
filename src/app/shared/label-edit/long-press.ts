const LONG = 500;

/** Runs the action when the element is held down. Gives a function that ends the watching. */
export function onLongPress(element: HTMLElement, action: () => void): () => void {
  const watching = new AbortController();
  let timer: ReturnType<typeof setTimeout> | undefined;
  let wasLong = false;
  const listen = (names: string[], listener: (event: Event) => void) => {
    for (const name of names) element.addEventListener(name, listener, { signal: watching.signal, capture: true });
  };
  listen(['pointerdown'], () => {
    wasLong = false;
    timer = setTimeout(() => {
      wasLong = true;
      action();
    }, LONG);
  });
  listen(['pointerup', 'pointerleave', 'pointercancel'], () => clearTimeout(timer));
  // The click that ends a long press is not meant for the button or link around the element.
  listen(['click'], (event) => {
    if (!wasLong) return;
    event.preventDefault();
    event.stopPropagation();
  });
  listen(['contextmenu'], (event) => event.preventDefault());
  return () => {
    clearTimeout(timer);
    watching.abort();
  };
}
