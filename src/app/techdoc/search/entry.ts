import type { TechDocResult } from '#model/techdoc';

type Translate = (key: string) => string;

/** What somebody must have before a document opens. */
export type Lack = 'needChrome' | 'needExtension' | 'needChiltonCard';

export interface Equipment {
  isDevice: boolean;
  isChrome: boolean;
  hasExtension: boolean;
  hasCard: boolean;
}

export interface Entry {
  data: TechDocResult;
  title: string;
  /** Markup, still to be sanitized. */
  snippet: string;
  path: string[];
  bulletinTitle: string;
  /** Empty where there is nothing to unfold. */
  preview: string;
  substitution: string;
  lacks: Lack[];
}

export interface EntryOptions {
  keyword: string;
  equipment: Equipment;
  /** Of the server, for the installed app. */
  absoluteUrl: string;
  translate: Translate;
}

const MARKERS = ['tsb_number', 'tsb_type', 'issue_date'] as const;

export function prepareEntry(data: TechDocResult, options: EntryOptions): Entry {
  const { keyword, equipment, absoluteUrl, translate } = options;
  const { type, source, id = '', title = '', snippet = '' } = data;
  const isMarked = type !== 'bulletin' && type !== 'obd';
  const entry = {
    data,
    title: type === 'obd' && !title.includes(id) ? `${id} - ${title}` : title,
    snippet: isMarked ? markWords(snippet, keyword) : snippet,
    path: data.category ? pathOf(data, translate) : [],
    bulletinTitle: '',
    preview: previewOf(data, equipment.isDevice ? absoluteUrl : undefined),
    substitution: substitutionOf(data),
    lacks: lacksOf(data, equipment),
  };
  if (type !== 'bulletin' || data.category) return entry;
  return { ...entry, ...readBulletin(snippet, translate(`TECHDOC.FILTER_SOURCE.${source}`), translate) };
}

/** The words of the keyword in bold, wherever they stand as whole words in the text, never inside a tag. */
export function markWords(snippet: string, keyword: string): string {
  const words = keyword.split(/\s+/).filter(Boolean);
  if (!words.length) return snippet;
  const any = words.map((word) => word.replace(/[.*+?^${}()|[\]\\]/g, '\\$&')).join('|');
  // Older tablets can't look behind.
  const word = new RegExp(`(^|[^\\p{L}\\p{N}])(${any})(?![\\p{L}\\p{N}])`, 'giu');
  return snippet.replace(/<[^>]*>|&[#\w]+;|[^<&]+|[<&]/g, (piece) =>
    /^[<&]/.test(piece) ? piece : piece.replace(word, '$1<b>$2</b>'),
  );
}

function pathOf({ type, source, category = [] }: TechDocResult, translate: Translate): string[] {
  const list = source === 'CMD' ? 'TECHDOC.BULLETIN_SOURCE.' : 'TECHDOC.FILTER_SOURCE.';
  const first = type === 'obd' ? 'OBD' : translate(list + source);
  return [first, ...category];
}

/** Bulletins come as one text, with markers before what would be fields. */
function readBulletin(text: string, source: string, translate: Translate): Partial<Entry> {
  let snippet = text.replace(/[\r\n]/g, '');
  const [number, type, date] = MARKERS.map((marker) => snippet.split(marker)[1]?.split(' ')[1]);
  const [before, after] = snippet.split('file://');
  if (after !== undefined) snippet = `${before}<br>${after.split(' ').slice(3).join(' ')}`;
  for (const marker of MARKERS) {
    snippet = snippet.replace(marker, () => translate(`TECHDOC.BULLETIN.${marker.toUpperCase()}`));
  }
  return {
    snippet,
    bulletinTitle: number ? ` # ${number}` : '',
    path: [source, translate('Techinal Bulletins'), type, date].filter((part) => part !== undefined),
  };
}

function previewOf({ previewPath, source, type = '' }: TechDocResult, absoluteUrl?: string): string {
  const isOffered =
    !['HN', 'MOTOR'].includes(source ?? '') && !['bulletin', 'obd', 'component_location'].includes(type);
  if (!previewPath || !isOffered) return '';
  const path = previewPath.split('/media/techdoc/')[1] ?? previewPath;
  if (absoluteUrl === undefined) return path;
  return absoluteUrl + (path.startsWith('/') ? '' : '/') + path;
}

function substitutionOf({ substitutionData }: TechDocResult): string {
  if (!substitutionData) return '';
  const { modelMake, modelName, modelYear, modelTrim } = substitutionData;
  return [modelMake, modelName, modelYear, modelTrim].filter(Boolean).join(' ');
}

export function lacksOf(data: TechDocResult, equipment: Equipment): Lack[] {
  const { source = '', type, sourceExtensionName } = data;
  const { isDevice, isChrome, hasExtension, hasCard } = equipment;
  const isFree = source === 'CMD' || type === 'obd';
  const isChiltons = (type === 'bulletin' && source !== 'CMD') || sourceExtensionName === 'CHILTON';
  const lacks: Record<Lack, boolean> = {
    // What the data provider has is shown here, in any browser.
    needChrome: !isDevice && !isChrome && !isFree && source !== 'MOTOR',
    needExtension: !isDevice && !hasExtension && !isFree && !['HN', 'MOTOR'].includes(source),
    needChiltonCard: isChiltons && !hasCard,
  };
  return (Object.keys(lacks) as Lack[]).filter((lack) => lacks[lack]);
}
