export function isYear(text: string): boolean {
  return /^\s*(18|19|20)\d\d\s*$/.test(text);
}
