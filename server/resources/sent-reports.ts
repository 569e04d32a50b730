/*
 * Sends workers a letter with a link to a report, and builds the file when the link is opened. The
 * link itself carries the sealed description of the file, a SentFile, so the page at the end needs
 * no record of what was sent. The accounting files go through AccountingFiles: what was repeated
 * or changed is told in the letter, and what a file held is noted when it is fetched. The fleet
 * table takes the shorter way, with neither period nor notes.
 */
import { Readable } from 'node:stream';
import type { ReportRequest } from '#model/report';
import { openHouse } from '../documents/frame/document.ts';
import { letterAddress } from '../documents/frame/links.ts';
import { fileName } from '../documents/frame/sheet.ts';
import { sendReportCsv } from '../documents/report-table.ts';
import { Failure, invalid } from '../frame/failure.ts';
import { sendGone } from '../frame/html.ts';
import { translator } from '../frame/labels.ts';
import type { Call, Resource } from '../frame/resource.ts';
import { EXCHANGE_DATA } from '../frame/rights.ts';
import {
  AccountingFiles,
  type AccountingPeriod,
  type ChangedFile,
  changeText,
  inWindowsLetters,
  quickbooksFile,
  quickenFile,
} from '../rules/accounting-files.ts';
import { plainTable } from '../rules/report-files.ts';
import { daysOf, type Span } from '../rules/report-periods.ts';
import { Reports } from '../rules/reports.ts';
import { timeZoneAt } from '../rules/shop-day.ts';
import { readSpan } from './report.ts';

const DAY = 86_400_000;
const DAYS_TO_FETCH = 30;

/** A file that an e-mail leads to. */
interface SentFile {
  report: 'quickbook' | 'quicken' | 'fleet';
  shopId: number;
  /**
   * Left out for the fleet table, which has no period.
   */
  span?: Span;
  /** Neither program's file has a place for it: where there are several, each has a file of its own. */
  currency?: string;
  /**
   * Decides the letters of the file: UTF-8 if set, windows-1252 if not.
   */
  isMac?: boolean;
  language?: string;
  /**
   * The moment, in milliseconds, after which the link leads to nothing.
   */
  until: number;
}

const noEmail = () => new Failure(400, 'WORKER.ERROR', 'NO_EMAIL', 'You have no e-mail address in your profile.');

/**
 * Names the letter, the file and the entries in the news, so that a worker can match them. Without
 * a currency the trim takes away the blank at the end.
 */
const accountingName = ({ report, span, currency = '' }: AccountingPeriod) =>
  `${report === 'quicken' ? 'Quicken' : 'QuickBooks'} ${daysOf(span)} ${currency}`.trim();

/** Reports that come by e-mail, as a link to their file. */
const resource: Resource = ({ getAndChange, post, page, store, secrets, files, outbox }) => {
  function send(
    { reply, shopId, worker }: Call,
    name: string,
    file: Omit<SentFile, 'shopId' | 'until'>,
    more: string[] = [],
  ): string {
    if (!worker.email) throw noEmail();
    // 30 days of 86,400,000 ms make 2,592,000,000 ms from now. The date is sealed in with the
    // rest, so it can't be changed in the address.
    const link = secrets.seal({ ...file, shopId, until: Date.now() + DAYS_TO_FETCH * DAY } satisfies SentFile);
    const text = translator(worker.language);
    outbox.send({
      mediaType: 'EMAIL',
      to: worker.email,
      subject: name,
      text: [text('LBL.REPORT.FILE_LETTER', { name: worker.nameFirst, days: DAYS_TO_FETCH }), ...more].join('\n\n'),
      attachments: [letterAddress(reply.request, `/report-file/${link}`)],
    });
    return 'OK';
  }

  post('/report/send/accountingData', EXCHANGE_DATA, async (call) => {
    const request = call.body<ReportRequest>();
    const report = (['quickbook', 'quicken'] as const).find((name) => name === request.type);
    if (!report) throw invalid('There is no such file.');
    const span = readSpan(call, store, request);
    const currencies = await new Reports(store, call.shopId).currenciesIn(span);
    const accountingFiles = new AccountingFiles(store, call.shopId);
    const changed = await accountingFiles.changed({ report, span });
    // All waiting is done before this function. It has no await of its own, so no other request
    // comes between looking up the repeated files, sending the letters and marking the changes as
    // told.
    return () => {
      const news = newsOf(call, accountingFiles.repeated({ report, span }), changed);
      // A period without any currency still gets one letter, with a file that names none.
      for (const currency of currencies.length ? currencies : [undefined]) {
        const file = { report, span, currency, isMac: call.query.os === 'mac' };
        // splice empties the list while handing it over: with two currencies the first letter has
        // all the news and the second has none.
        send(call, accountingName(file), file, news.splice(0));
      }
      // This comes after the letters: where a worker has no e-mail address, send throws first and
      // the changes stay untold.
      accountingFiles.tell(changed);
      return 'OK';
    };
  });

  /** What is to be done by hand: programs that read such files can't tell what they had. */
  function newsOf({ worker }: Call, repeated: AccountingPeriod[], changed: ChangedFile[]): string[] {
    const text = translator(worker.language);
    const named = (periods: AccountingPeriod[]) => periods.map(accountingName).join(', ');
    // An empty list of changes counts as known, too; it is a missing one that makes a file
    // unknown.
    const known = changed.filter(({ changes }) => changes);
    const unknown = changed.filter(({ changes }) => !changes).map(({ period }) => period);
    return [
      ...(repeated.length ? [text('LBL.REPORT.FILES_REPEATED', { files: named(repeated) })] : []),
      ...(known.length ? [text('LBL.REPORT.FILES_CHANGED')] : []),
      ...known.map(({ period, changes }) => [accountingName(period), ...changes!.map(changeText)].join('\n')),
      ...(unknown.length ? [text('LBL.REPORT.FILES_UNKNOWN', { files: named(unknown) })] : []),
    ];
  }

  getAndChange('/report/send/fleetinfo', EXCHANGE_DATA, (call) => {
    // The language goes into the link as well, so the table is later written in the one that its
    // letter was named in.
    const language = call.query.language || call.worker.language;
    return send(call, translator(language)('LBL.REPORT.TABLES_TYPES.FLEET_TABLE'), { report: 'fleet', language });
  });

  page('/report-file/:link', async (request, reply) => {
    const file = secrets.unseal<SentFile>((request.params as { link: string }).link);
    // Links to other things are sealed, too.
    if (!file?.report || file.until < Date.now()) return sendGone(request, reply);
    const { report, span, currency, isMac = false, language } = file;
    // The address holds the link to the file: no-referrer keeps it from being passed on to other
    // pages, and no-store keeps the file out of caches.
    reply.header('cache-control', 'no-store').header('referrer-policy', 'no-referrer');
    // The check of the span also tells the compiler that the accounting files below have one.
    if (report === 'fleet' || !span) {
      const house = openHouse({ store, secrets, files }, file.shopId, language ?? '');
      const figures = await new Reports(store, file.shopId).plain('FLEET_TABLE');
      return sendReportCsv({ reply }, plainTable('FLEET_TABLE', figures, house), [], house);
    }
    const period = { report, span, currency };
    const accountingFiles = new AccountingFiles(store, file.shopId);
    const rows = await accountingFiles.invoices(period);
    // Noted at each opening of the link, not when the letter goes out, and from the same rows that
    // the file is written from.
    await accountingFiles.note(period, rows);
    const isQuicken = report === 'quicken';
    reply
      .header(
        'content-disposition',
        `attachment; ${fileName(`${accountingName(period)}.${isQuicken ? 'qif' : 'iif'}`)}`,
      )
      .type(`text/plain; charset=${isMac ? 'utf-8' : 'windows-1252'}`);
    const timeZone = timeZoneAt(store, file.shopId);
    const texts = isQuicken ? quickenFile(rows, timeZone) : quickbooksFile(rows, timeZone, isMac);
    // The bytes have to agree with the charset named in the header above, so both hang on isMac.
    // The file is streamed piece by piece.
    return Readable.from(isMac ? texts : inWindowsLetters(texts));
  });
};
export default resource;
