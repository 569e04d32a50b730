/** The text of a piece of markup, read in a document that loads and runs nothing. */
export function plainText(markup: string | null | undefined): string {
  return new DOMParser().parseFromString(markup ?? '', 'text/html').body.textContent ?? '';
}
