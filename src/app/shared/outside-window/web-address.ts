/** The whole address of a web page; nothing for anything else, which could do something in our own page. */
export function webAddress(text: string): string | undefined {
  const typed = text.trim();
  // Whoever types an address leaves its beginning out.
  const address = /^([a-z][a-z\d+.-]*:|\/)/i.test(typed) ? typed : `https://${typed}`;
  try {
    const { protocol, href } = new URL(address, location.href);
    return ['http:', 'https:'].includes(protocol) ? href : undefined;
  } catch {
    return undefined;
  }
}
