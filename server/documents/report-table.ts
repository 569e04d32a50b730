import type { Readable } from 'node:stream';
import { streamCsv } from '../frame/csv.ts';
import { firstOf } from '../frame/pages.ts';
import type { Call } from '../frame/resource.ts';
import { type FileTable, written } from '../rules/report-files.ts';
import type { House } from './frame/document.ts';
import { pdfFile } from './frame/pdf-file.ts';
import { fileName } from './frame/sheet.ts';

/** Some four hundred pages. To lay out many more fills the memory, and nobody reads them. */
const MOST_ROWS = 5000;

/** What it is about, such as its days, stands in the file's name. */
export function sendReportCsv<Row>(
  { reply }: Pick<Call, 'reply'>,
  { name, columns, pages }: FileTable<Row>,
  about: string[],
  { shop }: Pick<House, 'shop'>,
): Readable {
  const cells = columns.map(({ heading, value }): [string, typeof value] => [heading.join(', '), value]);
  reply.header('content-disposition', `attachment; ${fileName(`${[name, ...about].join(' ')}.csv`)}`);
  return streamCsv({ reply }, shop, (heading) => heading, cells, pages);
}

export async function sendReportPdf<Row>(
  { reply }: Pick<Call, 'reply'>,
  { name, columns, pages, totals, note }: FileTable<Row>,
  about: string[],
  { shop, logo, text }: House,
): Promise<Buffer> {
  const rows = await firstOf(
    eachOf(pages, (row: Row) => columns.map(({ value, kind }) => written(value(row), shop, kind))),
    MOST_ROWS + 1,
  );
  const rest = rows.length > MOST_ROWS ? text('LBL.REPORT.FIRST_ROWS', { count: String(MOST_ROWS) }) : '';
  const pdf = await pdfFile({
    title: name,
    about: [...about, note ?? '', rest].filter(Boolean),
    house: { shop, logo },
    page: text('LBL.REPORT.INVOICE_CUSTOM.FOOTER_PAGE'),
    isWide: true,
    // A year's sums are wide.
    fontSize: columns.length > 10 ? 7 : columns.filter(({ kind }) => kind === 'wide').length > 1 ? 7.5 : 9.5,
    content: [
      {
        columns: columns.map(({ heading, kind }) => ({
          title: heading.join('\n'),
          isFigure: kind === 'money' || kind === 'hours' || kind === 'count',
          isWide: kind === 'wide',
        })),
        rows: rows.slice(0, MOST_ROWS),
        totals: totals?.map((sums) => sums.map((value, place) => written(value, shop, columns[place].kind))),
      },
    ],
  });
  reply.header('cache-control', 'no-store').type('application/pdf');
  return pdf;
}

async function* eachOf<Row, Result>(
  pages: Iterable<Row[]> | AsyncIterable<Row[]>,
  work: (row: Row) => Result,
): AsyncGenerator<Result[]> {
  for await (const rows of pages) yield rows.map(work);
}
