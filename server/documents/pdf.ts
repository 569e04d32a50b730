import type { Column, Content, TableCell } from 'pdfmake/interfaces.js';
import sharp from 'sharp';
import { addressLines, phone } from '../frame/formats.ts';
import type { House } from './frame/document.ts';
import { usualFont, weightsOf, withFonts } from './frame/fonts.ts';

/** Plain data: another thread makes the file of it. */
export interface PdfSheet {
  /** Also of the file. */
  title: string;
  /** Under the title, such as the period. */
  about?: string[];
  house: Pick<House, 'shop' | 'logo'>;
  /** The word before the number of a page. */
  page: string;
  /** Of tables with many columns. */
  isWide?: boolean;
  content: (Content | PdfTable)[];
  /** Of the tables. */
  fontSize?: number;
}

export interface PdfColumn {
  title: string;
  /** Figures stand at the right. */
  isFigure?: boolean;
  /** Takes what the others leave. */
  isWide?: boolean;
}

export interface PdfTable {
  title?: string;
  columns: PdfColumn[];
  rows: string[][];
  /** A cell for each column; an empty one leaves its room to the next. Never alone on a page. */
  totals?: string[][];
}

const MUTE = '#5d6b7a';
const LINE = '#cfd7e0';
const MARGIN = 40;
/** The same in all fonts. */
const LINE_HEIGHT: object = { lineHeight: 1.35, lineHeightMode: 'css' };
/** As high as a logo and three lines. */
const HEAD = 96;

/** Loaded when the first file is asked for. */
async function openPrinter() {
  const { default: printer } = await import('pdfmake');
  const fonts = { normal: usualFont('Regular'), bold: usualFont('Medium') };
  printer.setFonts({ Roboto: fonts });
  // What stands in a record opens no file and no address.
  printer.setUrlAccessPolicy(() => false);
  printer.setLocalAccessPolicy((path) => Object.values(fonts).includes(path));
  return printer;
}
let printer: ReturnType<typeof openPrinter> | undefined;

/** A name and its lines at the left, others at the right. */
export function pdfFacts(left: string[], right: string[] = []): Content {
  const stack = (lines: string[]) => lines.filter(Boolean).map((text, place) => ({ text, bold: !place }));
  return { columns: [{ stack: stack(left) }, { stack: stack(right), alignment: 'right' }], margin: [0, 0, 0, 6] };
}

const isTable = (part: Content | PdfTable): part is PdfTable => typeof part === 'object' && 'rows' in part;

/** With its headings on each page. */
function layOut({ title, columns, rows, totals = [] }: PdfTable, fontSize?: number): Content {
  const alignment = columns.map(({ isFigure }) => (isFigure ? 'right' : 'left'));
  const cells = (texts: string[], style: object = {}): TableCell[] =>
    texts.map((text, place) => ({ text, alignment: alignment[place], ...style }));
  const heads: TableCell[][] = [
    // Words above figures take no more room than these, where columns are many.
    columns.map(({ title, isFigure }, place) => ({
      text: title,
      alignment: alignment[place],
      bold: true,
      color: MUTE,
      noWrap: !isFigure,
    })),
  ];
  if (title)
    heads.unshift([
      { text: title, bold: true, fontSize: 11, colSpan: columns.length },
      ...columns.slice(1).map(() => ''),
    ]);
  const body = [...heads, ...rows.map((row) => cells(row)), ...totals.map(totalCells)];
  const lastRow = heads.length + rows.length - 1;
  // A first column without width holds together what must not be parted: its cell reaches over the totals.
  const guard = (place: number): TableCell =>
    place === lastRow && rows.length ? { text: '', rowSpan: totals.length + 1 } : '';
  return {
    table: {
      headerRows: heads.length,
      keepWithHeaderRows: 1,
      dontBreakRows: true,
      widths: [0, ...columns.map(({ isWide }) => (isWide ? '*' : 'auto'))],
      body: body.map((row, place) => [guard(place), ...row]),
    },
    layout: {
      vLineWidth: () => 0,
      hLineWidth: (line) => (line < heads.length ? 0 : line === heads.length || line === lastRow + 1 ? 0.8 : 0.4),
      hLineColor: (line) => (line === heads.length || line === lastRow + 1 ? MUTE : LINE),
      paddingLeft: (column) => (column > 1 ? 6 : 0),
      paddingRight: (column) => (column > 0 && column < columns.length ? 6 : 0),
      paddingTop: () => 5,
      paddingBottom: () => 5,
    },
    // Room below it could open an empty page.
    margin: [0, 12, 0, 0],
    fontSize,
  };
}

function totalCells(texts: string[]): TableCell[] {
  let empty = 0;
  const cells: TableCell[] = texts.map(() => '');
  texts.forEach((text, place) => {
    if (!text) return void empty++;
    cells[place - empty] = { text, colSpan: empty + 1, alignment: 'right', bold: true };
    empty = 0;
  });
  return cells;
}

/** Whose it is and what it is stands on each page. */
export async function makePdf({
  title,
  about = [],
  isWide,
  house,
  page,
  content,
  fontSize,
}: PdfSheet): Promise<Buffer> {
  const { shop } = house;
  const logo = await logoOf(house);
  const head: Content = {
    columns: [
      ...(logo ? [{ width: 'auto', stack: [{ image: logo, fit: [90, 48] }] } satisfies Column] : []),
      {
        width: '*',
        stack: [
          { text: shop.companyName, bold: true, fontSize: 11 },
          ...[...addressLines(shop, shop), phone(shop.phones[0], shop)]
            .filter(Boolean)
            .map((line) => ({ text: line, color: MUTE })),
        ],
      },
      {
        width: '*',
        alignment: 'right',
        stack: [{ text: title, bold: true, fontSize: 18 }, ...about.map((line) => ({ text: line, color: MUTE }))],
      },
    ],
    columnGap: 12,
    margin: [MARGIN, 32, MARGIN, 0],
  };
  const fonts = new Set<string>();
  const parts = content.map((part) => (isTable(part) ? layOut(part, fontSize) : part));
  const written = withFonts({ head, content: parts, page: { text: page } }, fonts);
  const opened = await (printer ??= openPrinter());
  opened.addFonts(Object.fromEntries([...fonts].map((font) => [font, weightsOf(font)])));
  const made = opened.createPdf({
    pageSize: shop.addressCountry === 'US' || shop.addressCountry === 'CA' ? 'LETTER' : 'A4',
    pageOrientation: isWide ? 'landscape' : 'portrait',
    pageMargins: [MARGIN, 32 + HEAD, MARGIN, 48],
    info: { title, author: shop.companyName },
    defaultStyle: { font: 'Roboto', fontSize: 9.5, ...LINE_HEIGHT },
    header: () => written.head,
    footer: (current, count) => ({
      ...withFonts({ text: `${page} ${current} / ${count}` }, fonts),
      alignment: 'right',
      color: MUTE,
      margin: [MARGIN, 12, MARGIN, 0],
    }),
    content: written.content,
  });
  return made.getBuffer();
}

/** Shops keep theirs in kinds of pictures that a PDF doesn't know. */
async function logoOf({ logo }: PdfSheet['house']): Promise<string | undefined> {
  if (!logo) return undefined;
  const picture = Buffer.from(logo.slice(logo.indexOf(',') + 1), 'base64');
  const png = await sharp(picture)
    .resize({ width: 360, height: 192, fit: 'inside', withoutEnlargement: true })
    .png()
    .toBuffer()
    .catch(() => undefined);
  return png && `data:image/png;base64,${png.toString('base64')}`;
}
