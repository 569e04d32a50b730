import { dayOf } from './report-periods.ts';
import type { InvoiceRow } from './reports.ts';

/** What an invoice is made of, by the name of its account. */
export function accountsOf(row: InvoiceRow): [account: string, amount: number][] {
  const cents = (amount: number) => Math.round(amount * 100);
  const labor = cents(row.priceLabor) - cents(row.discountLabor);
  const parts = cents(row.priceParts) - cents(row.discountParts);
  const taxes = cents(row.taxesLabor) + cents(row.taxesParts) + cents(row.taxesOther);
  const other = cents(row.totalAmount) - labor - parts - taxes;
  const accounts: [string, number][] = [
    ['Labor Income', labor],
    ['Parts Income', parts],
    ['Other Income', other],
    ['Sales Tax Payable', taxes],
  ];
  return accounts.filter(([, amount]) => amount).map(([account, amount]) => [account, amount / 100]);
}

/** A tab or a new line would begin something else. */
const plain = (text: string) => text.replace(/[\t\r\n]+/g, ' ').trim();

const dateOf = ({ repairEnded }: InvoiceRow, timeZone: string | undefined) => {
  const [year, month, day] = dayOf(repairEnded!, timeZone).split('-');
  return `${month}/${day}/${year}`;
};

/** Invoices for QuickBooks, which reads tables parted by tabs. */
export function quickbooksFile(rows: InvoiceRow[], timeZone: string | undefined, isMac: boolean): string {
  const fields = ['TRNSTYPE', 'DATE', 'ACCNT', 'NAME', 'AMOUNT', 'DOCNUM', 'MEMO'];
  const lines: (string | number)[][] = [['!TRNS', ...fields], ['!SPL', ...fields], ['!ENDTRNS']];
  for (const row of rows) {
    const line = (kind: string, account: string, amount: number) => [
      kind,
      'INVOICE',
      dateOf(row, timeZone),
      account,
      plain(row.account),
      amount.toFixed(2),
      row.invoice,
      plain(row.vehicle),
    ];
    lines.push(line('TRNS', 'Accounts Receivable', row.totalAmount));
    lines.push(...accountsOf(row).map(([account, amount]) => line('SPL', account, -amount)), ['ENDTRNS']);
  }
  return lines.map((line) => line.join('\t') + (isMac ? '\n' : '\r\n')).join('');
}

/** The same for Quicken, which reads one field a line. */
export function quickenFile(rows: InvoiceRow[], timeZone: string | undefined): string {
  const records = rows.map((row) => [
    `D${dateOf(row, timeZone)}`,
    `T${row.totalAmount.toFixed(2)}`,
    `N${row.invoice}`,
    `P${plain(row.account)}`,
    `M${plain(row.vehicle)}`,
    ...accountsOf(row).flatMap(([account, amount]) => [`S${account}`, `$${amount.toFixed(2)}`]),
    '^',
  ]);
  return ['!Type:Invoice', ...records.flat(), ''].join('\r\n');
}
