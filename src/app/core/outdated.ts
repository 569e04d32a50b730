/** After an update the server no longer has the files that an open page still asks for. */
export async function isOutdated(): Promise<boolean> {
  const bundle = document.querySelector<HTMLScriptElement>('script[src*="main"]')?.getAttribute('src');
  try {
    const page = await fetch('/', { cache: 'no-store' });
    return !!bundle && page.ok && !(await page.text()).includes(bundle);
  } catch {
    return false;
  }
}
