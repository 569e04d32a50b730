import type { Content } from 'pdfmake';
import { personName } from '#model/names';
import { type PlainReport, plainTables, type ReportRequest } from '#model/report';
import { openHouse } from '../documents/frame/document.ts';
import { fullAddress } from '../documents/frame/links.ts';
import { tablePdf } from '../documents/frame/table-pdf.ts';
import { pdfFacts, pdfTable, sendPdf } from '../documents/pdf.ts';
import { sendCsv } from '../frame/csv.ts';
import { Failure, invalid } from '../frame/failure.ts';
import { addressLines, datesOf, figure, money, phone } from '../frame/formats.ts';
import { sendGone } from '../frame/html.ts';
import { translator } from '../frame/labels.ts';
import type { Call, Resource } from '../frame/resource.ts';
import { EXCHANGE_DATA, READ_REPORTS } from '../frame/rights.ts';
import { AccountingFiles, type AccountingPeriod, quickbooksFile, quickenFile } from '../rules/accounting-files.ts';
import {
  type FileColumn,
  type FileTable,
  financialTable,
  hoursTable,
  plainTable,
  written,
} from '../rules/report-files.ts';
import { dayOf, type Span } from '../rules/report-periods.ts';
import { Reports } from '../rules/reports.ts';
import { timeZoneAt } from '../rules/shop-day.ts';
import { ownerTable } from '../tables/owner.ts';
import { basisOf, readFilter, readSpan } from './report.ts';

const DAY = 86_400_000;
const DAYS_TO_FETCH = 30;

/** A file that an e-mail leads to. */
interface SentFile {
  report: 'quickbook' | 'quicken' | 'fleet';
  shopId: number;
  span?: Span;
  /** Neither program's file has a place for it: where there are several, each has a file of its own. */
  currency?: string;
  isMac?: boolean;
  language?: string;
  until: number;
}

const noEmail = () => new Failure(400, 'WORKER.ERROR', 'NO_EMAIL', 'You have no e-mail address in your profile.');

const attachment = (name: string) =>
  `attachment; filename*=UTF-8''${encodeURIComponent(Buffer.from(name).toString()).replace(/['()*]/g, '')}`;

function sendTableCsv<Row>({ reply }: Pick<Call, 'reply'>, name: string, columns: FileColumn<Row>[], rows: Row[]) {
  const cells = columns.map(({ heading, value }): [string, typeof value] => [heading.join(', '), value]);
  reply.header('content-disposition', attachment(`${name}.csv`));
  return sendCsv({ reply }, (heading) => heading, cells, rows);
}

const resource: Resource = ({ get, getAndChange, post, page, store, secrets, files, outbox }) => {
  const reports = ({ shopId }: Pick<Call, 'shopId'>) => new Reports(store, shopId);
  const houseOf = ({ shopId, query, worker }: Call) =>
    openHouse({ store, secrets, files }, shopId, query.language || worker.language || '');
  const daysOf = ({ from, to, timeZone }: Span) => {
    const [first, last] = [from, to].map((time) => dayOf(time, timeZone));
    return first === last ? first : `${first} – ${last}`;
  };

  async function sendTable<Row>(call: Call, { name, columns, rows, totals, note }: FileTable<Row>, span?: Span) {
    const about = span ? [daysOf(span)] : [];
    if (call.query.type !== 'PDF') return sendTableCsv(call, [name, ...about].join(' '), columns, rows);
    const house = houseOf(call);
    const pdf = await tablePdf({
      title: name,
      about: [...about, ...(note ? [note] : [])],
      house: { shop: house.shop, logo: house.logo },
      page: house.text('LBL.REPORT.INVOICE_CUSTOM.FOOTER_PAGE'),
      // A year's sums are wide.
      fontSize: columns.length > 10 ? 7 : columns.filter(({ kind }) => kind === 'wide').length > 1 ? 7.5 : 9.5,
      tables: [
        {
          columns: columns.map(({ heading, kind }) => ({
            title: heading.join('\n'),
            isFigure: kind === 'money' || kind === 'count',
            isWide: kind === 'wide',
          })),
          rows: rows.map((row) => columns.map(({ value, kind }) => written(value(row), house.shop, kind))),
          totals: totals?.map((sums) => sums.map((value, place) => written(value, house.shop, columns[place].kind))),
        },
      ],
    });
    call.reply.header('cache-control', 'no-store').type('application/pdf');
    return pdf;
  }

  get('/report/export/financialTable', READ_REPORTS, async (call) => {
    const [span, filter] = [readSpan(call, store, call.query), readFilter(call.query)];
    const { text } = houseOf(call);
    return sendTable(
      call,
      financialTable(await reports(call).financial(span, filter), filter, text, span.timeZone),
      span,
    );
  });

  for (const type of Object.keys(plainTables) as PlainReport[]) {
    const { data, file, isOfPeriod } = plainTables[type];
    const spanOf = (call: Call) => (isOfPeriod ? readSpan(call, store, call.query) : undefined);
    get(`/report/${data}`, READ_REPORTS, (call) =>
      reports(call).plain(type, spanOf(call), call.count('maxRows') || undefined),
    );
    get(`/report/export/${file}`, READ_REPORTS, async (call) => {
      const span = spanOf(call);
      return sendTable(call, plainTable(type, await reports(call).plain(type, span), houseOf(call)), span);
    });
  }

  get('/report/export/workedHours', READ_REPORTS, async (call) => {
    const [span, by] = [readSpan(call, store, call.query), basisOf(call.query.byStartedTime === 'true')];
    const { text } = houseOf(call);
    return sendTable(call, hoursTable((await reports(call).workedHours(span, by)).data, by, text), span);
  });

  get('/report/statement', READ_REPORTS, (call) => {
    const owner = call.own(ownerTable, call.query.ownerId);
    const span = readSpan(call, store, call.query);
    const house = openHouse({ store, secrets, files }, call.shopId, owner.language || '');
    const dates = datesOf({ ...house.shop, timezone: span.timeZone ?? null }, house.language);
    const word = (name: string) => house.text(`LBL.REPORT.${name}`);
    const invoices = reports(call).statement(span, owner.id);
    const due = Number(call.query.dueDate);
    const { companyName, nameFirst, nameLast } = owner;
    const currencies = [...new Set(invoices.map(({ currency }) => currency))];
    const moneyIn =
      (metricCurrency = house.shop.metricCurrency) =>
      (amount: number) =>
        money(amount, { ...house.shop, metricCurrency });
    const figureIn = (amount: number) => figure(amount, house.shop);
    /** Those of each currency for themselves. */
    const totalsOf = (currency: string | undefined) =>
      (['totalAmount', 'amountPaid', 'balance'] as const).map((name) => {
        const own = invoices.filter((invoice) => invoice.currency === currency);
        return own.reduce((cents, invoice) => cents + Math.round(Number(invoice[name]) * 100), 0) / 100;
      });
    const content: Content[] = [
      pdfFacts(
        [companyName, personName({ nameFirst, nameLast }), ...addressLines(owner), phone(owner.phone, house.shop)],
        due ? [`${word('DUE_DATE')} ${dates.short(due)}`] : [],
      ),
      pdfTable({
        columns: [
          { title: word('DATE') },
          { title: word('INVOICE_NUMBER') },
          { title: word('DESCRIPTION'), isWide: true },
          ...['TOTAL', 'PAID', 'BALANCE'].map((title) => ({ title: word(title), isFigure: true })),
        ],
        rows: invoices.map(({ timeEnded, invoice, description, totalAmount, amountPaid, balance, currency }) => [
          dates.short(timeEnded!),
          String(invoice ?? ''),
          description.split(';').filter(Boolean).join(', '),
          ...[totalAmount, Number(amountPaid) || 0, balance].map(currency ? moneyIn(currency) : figureIn),
        ]),
        totals: (currencies.length ? currencies : [undefined]).map((currency) => {
          const [total, paid, balance] = totalsOf(currency);
          const write = currency ? moneyIn(currency) : figureIn;
          return ['', '', word('BALANCE_DUE'), write(total), write(paid), moneyIn(currency)(balance)];
        }),
      }),
    ];
    const about = [dates.short(span.from), dates.short(span.to)].join(' – ');
    return sendPdf(
      call.reply,
      { title: word('STATEMENT'), about: [about], whose: companyName || personName(owner), house, content },
      call.query.download === 'true',
    );
  });

  // By e-mail

  const accountingName = ({ report, span, currency = '' }: AccountingPeriod) =>
    `${report === 'quicken' ? 'Quicken' : 'QuickBooks'} ${daysOf(span)} ${currency}`.trim();

  function send(
    { reply, shopId, worker }: Call,
    name: string,
    file: Omit<SentFile, 'shopId' | 'until'>,
    changed: string[] = [],
  ): string {
    if (!worker.email) throw noEmail();
    const link = secrets.seal({ ...file, shopId, until: Date.now() + DAYS_TO_FETCH * DAY } satisfies SentFile);
    const text = translator(worker.language);
    outbox.send({
      mediaType: 'EMAIL',
      to: worker.email,
      subject: name,
      text: [
        text('LBL.REPORT.FILE_LETTER', { name: worker.nameFirst, days: DAYS_TO_FETCH }),
        ...(changed.length ? [text('LBL.REPORT.FILES_CHANGED', { files: changed.join(', ') })] : []),
      ].join('\n\n'),
      attachments: [fullAddress(reply.request, `/report-file/${link}`)],
    });
    return 'OK';
  }

  post('/report/send/accountingData', EXCHANGE_DATA, async (call) => {
    const request = call.body<ReportRequest>();
    const report = (['quickbook', 'quicken'] as const).find((name) => name === request.type);
    if (!report) throw invalid('There is no such file.');
    const span = readSpan(call, store, request);
    const currencies = reports(call).currenciesIn(span);
    const changed = (await new AccountingFiles(store, call.shopId).changed({ report, span })).map(accountingName);
    return () => {
      for (const currency of currencies.length ? currencies : [undefined]) {
        const file = { report, span, currency, isMac: call.query.os === 'mac' };
        send(call, accountingName(file), file, changed);
      }
      return 'OK';
    };
  });

  getAndChange('/report/send/fleetinfo', EXCHANGE_DATA, (call) => {
    const language = call.query.language || call.worker.language;
    return send(call, translator(language)('LBL.REPORT.TABLES_TYPES.FLEET_TABLE'), { report: 'fleet', language });
  });

  page('/report-file/:link', async (request, reply) => {
    const file = secrets.unseal<SentFile>((request.params as { link: string }).link);
    // Links to other things are sealed, too.
    if (!file?.report || file.until < Date.now()) return sendGone(request, reply);
    const { report, span, currency, isMac = false, language } = file;
    reply.header('cache-control', 'no-store').header('referrer-policy', 'no-referrer');
    if (report === 'fleet' || !span) {
      const house = openHouse({ store, secrets, files }, file.shopId, language ?? '');
      const { name, columns, rows } = plainTable('FLEET_TABLE', await reports(file).fleet(), house);
      return sendTableCsv({ reply }, name, columns, rows);
    }
    const period = { report, span, currency };
    const accountingFiles = new AccountingFiles(store, file.shopId);
    const rows = await accountingFiles.invoices(period);
    accountingFiles.note(period, rows);
    const isQuicken = report === 'quicken';
    reply
      .header('content-disposition', attachment(`${accountingName(period)}.${isQuicken ? 'qif' : 'iif'}`))
      .type('text/plain; charset=utf-8');
    const timeZone = timeZoneAt(store, file.shopId);
    return isQuicken ? quickenFile(rows, timeZone) : quickbooksFile(rows, timeZone, isMac);
  });
};
export default resource;
