/**
 * The entry that is highlighted as the list opens: the typed text itself, or the first that continues it. Going
 * through a filled field never changes it.
 */
export function firstHighlight(suggestions: string[], text: string, isTyped: boolean): number {
  const typed = text.trim().toLowerCase();
  if (!typed) return -1;
  const texts = suggestions.map((suggestion) => suggestion.toLowerCase());
  const same = texts.indexOf(typed);
  return same < 0 && isTyped ? texts.findIndex((suggestion) => suggestion.startsWith(typed)) : same;
}
