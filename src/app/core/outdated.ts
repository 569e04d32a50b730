/** Every browser says it in its own words. */
const MISSING_FILE = /dynamically imported module|importing a module script/i;

/** A page never gets a file that it couldn't fetch once, though the server is back or has others since. A new one does. */
export async function needsNewPage(failure: unknown): Promise<boolean> {
  if (!MISSING_FILE.test(String(failure))) return false;
  try {
    return (await fetch('/', { method: 'HEAD', cache: 'no-store' })).ok;
  } catch {
    return false;
  }
}
