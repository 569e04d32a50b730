/** What a tour's selector names, of what is on the screen now. */
export function pageElements(selector: string): HTMLElement[] {
  const [text, end] = selector.split(/:(first|last)\b/);
  const elements = [...document.querySelectorAll<HTMLElement>(text)];
  const chosen = end === 'first' ? elements.slice(0, 1) : end === 'last' ? elements.slice(-1) : elements;
  return chosen.filter((element) => element.getBoundingClientRect().height > 0);
}
