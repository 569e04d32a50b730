import { pause } from '#core/pause';

/** In milliseconds: first comes what somebody waits for. */
const LATER = 5000;

/**
 * Brings the files of all other screens and dialogs into the browser's cache: in a dead spot they open from there. A
 * page never gets a file that it couldn't fetch once.
 */
export async function fetchAhead(): Promise<void> {
  await pause(LATER);
  const answer = await fetch('files.json');
  // A development build has no list.
  if (!answer.ok) return;
  for (const name of (await answer.json()) as string[]) {
    const file = await fetch(name, { priority: 'low' });
    // Only whole files are kept.
    await file.blob();
  }
}
