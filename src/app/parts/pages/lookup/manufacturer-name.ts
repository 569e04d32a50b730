const capital = (text: string) => text.charAt(0).toUpperCase() + text.slice(1);
/** Three letters are mostly an abbreviation. */
const first = (text: string) => (text.length === 3 ? text.toUpperCase() : capital(text));

/** A maker's name as its key in the catalogue tells it. */
export function manufacturerName(key: string | null | undefined): string {
  if (!key) return '';
  if (key === 'beck_arnley') return 'Beck/Arnley';
  if (key.includes('_')) {
    const [start, ...others] = key.split('_');
    return [first(start), ...others.map(capital)].join(' ');
  }
  return key.includes('-am-') ? key.split('-am-').map(capital).join('&') : first(key);
}
