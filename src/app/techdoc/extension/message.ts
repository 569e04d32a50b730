import type { Integration } from '#model/integration';
import type { TechDocResult } from '#model/techdoc';

/** What the browser extension is told to open, and how. */
export interface ExtensionMessage {
  type: 'FROM_KVX';
  source: TechDocResult['sourceExtensionName'];
  /** Where the extension gets the sign-in to the library. */
  getCookieUrl: string;
  /** JSON of the steps through the library's pages. */
  array: string;
  page: string;
  url: string | null | undefined;
  /** The number of the library card. */
  library?: string | null;
}

const PLACES = ['year', 'make', 'model', 'select', 'data'];

/** "tree: Engine: Cooling" is a tree called Engine. */
function pairOf(text: string): [key: string, value: string] {
  const [key, value = ''] = text.split(':');
  return [key, value.trim()];
}

/** Year, make, model, selection and data each have a place of their own, null where there is none; the tree follows. */
export function stepsOf(texts: string[]): (Record<string, string> | null)[] {
  const pairs = texts.map(pairOf);
  const fixed = PLACES.map((place) => {
    const found = pairs.findLast(([key]) => key === place);
    return found ? { [place]: found[1] } : null;
  });
  const tree = pairs.filter(([key]) => key === 'tree').map(([, value]) => ({ tree: value }));
  return [...fixed, ...tree];
}

export function messageFor(
  { sourceExtensionName: source, sourceExtensionData: texts = [], sourceLink }: TechDocResult,
  link: Integration | null | undefined,
  restUrl: string,
): ExtensionMessage {
  const isLinked = link?.status === 'ACTIVE';
  const isUnlinked = source === 'CHILTON' && !isLinked;
  return {
    type: 'FROM_KVX',
    source,
    getCookieUrl: `${restUrl}${isUnlinked ? '/vehicle/techDocs' : '/techdoc'}/haynes/login`,
    array: JSON.stringify(source === 'HAYNES' ? texts : stepsOf(texts)),
    page: pairOf(texts[0] ?? '')[1],
    url: source === 'HAYNES' ? sourceLink : isUnlinked ? null : (link?.serviceUrl ?? null),
    library: link?.username ?? undefined,
  };
}
