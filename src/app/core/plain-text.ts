/** The text of a piece of markup, read in a document that loads and runs nothing. */
export function plainText(markup: string | null | undefined): string {
  return new DOMParser().parseFromString(markup ?? '', 'text/html').body.textContent ?? '';
}

/** A text from outside as it stands, in the midst of markup. */
export const asMarkup = (text: string): string => text.replace(/[&<>]/g, (sign) => `&#${sign.charCodeAt(0)};`);
