import { personName } from '#model/names';
import type { Owner } from '#model/owner';
import { addressLines, datesOf, figure, money, phone } from '../frame/formats.ts';
import type { Span } from '../rules/report-periods.ts';
import type { Owed } from '../rules/reports.ts';
import type { House } from './frame/document.ts';
import { pdfFacts, type PdfSheet, type PdfTable } from './pdf.ts';

interface Statement {
  owner: Owner;
  span: Span;
  invoices: Owed[];
  /** The last day to pay. */
  due?: number;
}

/** What a customer was charged, has paid and still owes. */
export function statementOf({ owner, span, invoices, due }: Statement, house: House): PdfSheet {
  const dates = datesOf({ ...house.shop, timezone: span.timeZone ?? null }, house.language);
  const word = (name: string) => house.text(`LBL.REPORT.${name}`);
  const { companyName, nameFirst, nameLast } = owner;
  return {
    title: word('STATEMENT'),
    about: [[dates.short(span.from), dates.short(span.to)].join(' – ')],
    house: { shop: house.shop, logo: house.logo },
    page: house.text('LBL.REPORT.INVOICE_CUSTOM.FOOTER_PAGE'),
    content: [
      pdfFacts(
        [
          companyName,
          personName({ nameFirst, nameLast }),
          ...addressLines(owner, house.shop),
          phone(owner.phone, house.shop),
        ],
        due ? [`${word('DUE_DATE')} ${dates.short(due)}`] : [],
      ),
      invoiceTable(invoices, house, word, dates.short),
    ],
  };
}

function invoiceTable(
  invoices: Owed[],
  { shop }: House,
  word: (name: string) => string,
  day: (time: number) => string,
): PdfTable {
  const moneyIn = (metricCurrency = shop.metricCurrency) => {
    return (amount: number) => money(amount, { ...shop, metricCurrency });
  };
  /** The shop's own goes without saying. */
  const amountIn = (currency?: string) => (currency ? moneyIn(currency) : (amount: number) => figure(amount, shop));
  const currencies = [...new Set(invoices.map(({ currency }) => currency))];
  return {
    columns: [
      { title: word('DATE') },
      { title: word('INVOICE_NUMBER') },
      { title: word('DESCRIPTION'), isWide: true },
      ...['TOTAL', 'PAID', 'BALANCE'].map((title) => ({ title: word(title), isFigure: true })),
    ],
    rows: invoices.map(({ timeEnded, invoice, description, totalAmount, amountPaid, balance, currency }) => [
      day(timeEnded!),
      String(invoice ?? ''),
      description.split(';').filter(Boolean).join(', '),
      ...[totalAmount, Number(amountPaid) || 0, balance].map(amountIn(currency)),
    ]),
    // Those of each currency for themselves.
    totals: (currencies.length ? currencies : [undefined]).map((currency) => {
      const own = invoices.filter((invoice) => invoice.currency === currency);
      const [total, paid, balance] = (['totalAmount', 'amountPaid', 'balance'] as const).map(
        (name) => own.reduce((cents, invoice) => cents + Math.round(Number(invoice[name]) * 100), 0) / 100,
      );
      const write = amountIn(currency);
      return ['', '', word('BALANCE_DUE'), write(total), write(paid), moneyIn(currency)(balance)];
    }),
  };
}
