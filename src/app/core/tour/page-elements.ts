/** What a tour's selector names, of what is on the screen now. */
export function pageElements(selector: string): HTMLElement[] {
  const [text, end] = selector.split(/:(first|last)\b/);
  const elements = [...document.querySelectorAll<HTMLElement>(text)];
  const chosen = end === 'first' ? elements.slice(0, 1) : end === 'last' ? elements.slice(-1) : elements;
  return chosen.filter((element) => element.getBoundingClientRect().height > 0);
}

/** On a small screen the element may stand in a list that this button unfolds. */
export function unfolder(selector: string): HTMLElement | undefined {
  let parent = document.querySelector(selector.split(/:(?:first|last)\b/)[0])?.parentElement;
  for (; parent; parent = parent.parentElement) {
    const [button] = parent.id ? pageElements(`[aria-controls="${parent.id}"]`) : [];
    if (button) return button;
  }
  return undefined;
}
