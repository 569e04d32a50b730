import { createHash } from 'node:crypto';
import { promisify } from 'node:util';
import { gunzip, gzip } from 'node:zlib';
import { inPieces, inPortions, jsonInPieces } from '../frame/background.ts';
import type { Store } from '../frame/store.ts';
import { fold } from '../frame/texts.ts';
import { accountingFileTable, type FiledInvoice } from '../tables/accounting.ts';
import { dayOf, type Span } from './report-periods.ts';
import { type InvoiceRow, Reports } from './reports.ts';

/** What a file is about. */
export interface AccountingPeriod {
  report: 'quickbook' | 'quicken';
  span: Span;
  /** Neither program's file has a place for it: where there are several, each has a file of its own. */
  currency?: string;
}

/** So many earlier files are looked through. */
const MOST_FILES = 24;

/** What the accounting gets in files, and whether it still holds. */
export class AccountingFiles {
  private readonly shopId: number;
  private readonly store: Store;
  private readonly fetched;

  constructor(store: Store, shopId: number) {
    this.store = store;
    this.shopId = shopId;
    this.fetched = store.open(accountingFileTable);
  }

  /** Of a period. What the shop's former program had is in the books already. */
  async invoices({ span, currency: own }: AccountingPeriod): Promise<InvoiceRow[]> {
    const reports = new Reports(this.store, this.shopId);
    const rows: InvoiceRow[] = [];
    for await (const page of reports.invoices(span, { by: 'timeEnded' })) {
      const isOwn = ({ isImported, currency = reports.currency }: InvoiceRow) =>
        !isImported && currency === (own ?? currency);
      rows.push(...page.filter(isOwn));
    }
    return rows;
  }

  private within({ report, span }: AccountingPeriod) {
    return this.fetched
      .find({ shopId: this.shopId, report })
      .filter((file) => file.from >= span.from && file.to <= span.to);
  }

  /** Earlier files of some of the same days: their import has to go before these are read again. */
  repeated({ report, span }: AccountingPeriod): AccountingPeriod[] {
    const isOfSameDays = (file: Pick<Span, 'from' | 'to'>) => file.from <= span.to && file.to >= span.from;
    return this.fetched.find({ shopId: this.shopId, report }).filter(isOfSameDays).map(periodOf);
  }

  /** To be called when a file is fetched: it takes the place of those of the same days. */
  async note(period: AccountingPeriod, rows: InvoiceRow[]): Promise<void> {
    const { report, span, currency } = period;
    const packed = await pack(await filed(rows));
    this.store.transaction(() => {
      const former = this.within(period).filter((file) => (file.currency ?? currency) === currency);
      for (const { id } of former) this.fetched.remove(id);
      this.fetched.insert({ shopId: this.shopId, report, ...span, currency, packed });
    });
  }

  /** What would be another in earlier files of the same kind by now, but for those that new ones of that period replace. */
  async changed(period: AccountingPeriod): Promise<ChangedFile[]> {
    const { report } = period;
    const replaced = new Set(this.within(period).map(({ id }) => id));
    const others = this.fetched.find({ shopId: this.shopId, report }).filter(({ id }) => !replaced.has(id));
    const found: ChangedFile[] = [];
    for (const { id, packed, digest, ...file } of others.slice(-MOST_FILES)) {
      const other = periodOf(file);
      const rows = await this.invoices(other);
      const invoices = await filed(rows);
      const changes = packed ? changesOf(await unpack(packed), invoices) : undefined;
      if (changes ? changes.length : digest !== (await digestOf(rows)))
        found.push({ id, period: other, changes, packed: await pack(invoices) });
    }
    return found;
  }

  /** To be called when they are told: somebody corrects them by hand, and hears of each only once. */
  tell(files: ChangedFile[]): void {
    for (const { id, packed } of files) if (this.fetched.get(id)) this.fetched.merge({ id, packed });
  }
}

/** An invoice that was corrected, that is gone (without `now`), or that the file lacked (without `then`). */
interface Change {
  then?: FiledInvoice;
  now?: FiledInvoice;
}
export interface ChangedFile {
  id: number;
  period: AccountingPeriod;
  /** Undefined where nobody has noted what was in it. */
  changes?: Change[];
  packed: string;
}

const periodOf = ({
  report,
  from,
  to,
  timeZone,
  currency,
}: Omit<AccountingPeriod, 'span'> & Pick<Span, 'from' | 'to'> & Partial<Span>): AccountingPeriod => ({
  report,
  span: { from, to, timeZone },
  currency,
});

async function filed(rows: InvoiceRow[]): Promise<FiledInvoice[]> {
  const invoices: FiledInvoice[] = [];
  for await (const piece of inPieces(rows)) {
    invoices.push(
      ...piece.map((row) => ({ id: row.id, invoice: row.invoice, customer: row.account, accounts: accountsOf(row) })),
    );
  }
  return invoices;
}

/** Years of invoices: as they are, each look at the list of files would hold up all others. */
async function pack(invoices: FiledInvoice[]): Promise<string> {
  const lines: string[] = [];
  for await (const piece of inPieces(invoices)) lines.push(JSON.stringify(piece));
  return (await promisify(gzip)(lines.join('\n'))).toString('base64');
}

async function unpack(packed: string): Promise<FiledInvoice[]> {
  const text = (await promisify(gunzip)(Buffer.from(packed, 'base64'))).toString();
  const invoices: FiledInvoice[] = [];
  await inPortions(text ? text.split('\n') : [], (lines) => {
    for (const line of lines) invoices.push(...(JSON.parse(line) as FiledInvoice[]));
    return true;
  });
  return invoices;
}

function changesOf(former: FiledInvoice[], latter: FiledInvoice[]): Change[] {
  const left = new Map(latter.map((invoice) => [invoice.id, invoice]));
  const said = (entry?: FiledInvoice) => entry && JSON.stringify([entry.invoice, entry.accounts]);
  const known = former.map((then): Change => {
    const now = left.get(then.id);
    left.delete(then.id);
    return { then, now };
  });
  const isOther = ({ then, now }: Change) => said(then) !== said(now);
  return [...known.filter(isOther), ...[...left.values()].map((now) => ({ now }))];
}

/** As it says in a letter: its number and customer, and each account then and now. */
export function changeText({ then, now }: Change): string {
  const numbers = [...new Set([then, now].flatMap((one) => (one ? [one.invoice ?? '?'] : [])))].join(' → ');
  const amountOf = (one: FiledInvoice | undefined, account: string) =>
    (one?.accounts.find(([name]) => name === account)?.[1] ?? 0).toFixed(2);
  const accounts = new Set([then, now].flatMap((one) => one?.accounts.map(([name]) => name) ?? []));
  const sums = [...accounts].map((name) => `${name} ${amountOf(then, name)} → ${amountOf(now, name)}`);
  return `${numbers}, ${(now ?? then)!.customer}: ${sums.join(', ')}`;
}

async function digestOf(rows: InvoiceRow[]): Promise<string> {
  const hash = createHash('sha256');
  const said = (row: InvoiceRow) => [row.invoice, row.repairEnded, row.totalAmount, accountsOf(row)];
  for await (const text of jsonInPieces(rows, said)) hash.update(text);
  return hash.digest('base64');
}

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

const windowsBytes = new Map(
  [...new TextDecoder('windows-1252').decode(Uint8Array.from({ length: 256 }, (_, byte) => byte))].map(
    (letter, byte) => [letter, byte],
  ),
);

/** Both programs read the letters of Windows, and would take Peña for PeÃ±a. Those that it lacks lose their accents. */
export async function* inWindowsLetters(texts: AsyncIterable<string>): AsyncGenerator<Buffer> {
  const byteOf = (letter: string): number => {
    const plain = fold(letter);
    const known = [letter, letter.toLowerCase() === letter ? plain : plain.toUpperCase()];
    return known.map((other) => windowsBytes.get(other)).find((byte) => byte !== undefined) ?? 0x3f;
  };
  for await (const text of texts) yield Buffer.from([...text.normalize('NFC')].map(byteOf));
}

/** A tab or a new line would begin something else. */
const plain = (text: string) => text.replace(/[\t\r\n]+/g, ' ').trim();

const dateOf = ({ repairEnded }: InvoiceRow, timeZone: string | undefined) => {
  const [year, month, day] = dayOf(repairEnded!, timeZone).split('-');
  return `${month}/${day}/${year}`;
};

/** Invoices for QuickBooks, which reads tables parted by tabs. */
export async function* quickbooksFile(
  rows: InvoiceRow[],
  timeZone: string | undefined,
  isMac: boolean,
): AsyncGenerator<string> {
  const written = (lines: (string | number)[][]) =>
    lines.map((line) => line.join('\t') + (isMac ? '\n' : '\r\n')).join('');
  const fields = ['TRNSTYPE', 'DATE', 'ACCNT', 'NAME', 'AMOUNT', 'DOCNUM', 'MEMO'];
  yield written([['!TRNS', ...fields], ['!SPL', ...fields], ['!ENDTRNS']]);
  const linesOf = (row: InvoiceRow) => {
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
    const shares = accountsOf(row).map(([account, amount]) => line('SPL', account, -amount));
    return [line('TRNS', 'Accounts Receivable', row.totalAmount), ...shares, ['ENDTRNS']];
  };
  for await (const piece of inPieces(rows)) yield written(piece.flatMap(linesOf));
}

/** The same for Quicken, which reads one field a line. */
export async function* quickenFile(rows: InvoiceRow[], timeZone: string | undefined): AsyncGenerator<string> {
  yield '!Type:Invoice\r\n';
  const linesOf = (row: InvoiceRow) => [
    `D${dateOf(row, timeZone)}`,
    `T${row.totalAmount.toFixed(2)}`,
    ...(row.invoice ? [`N${row.invoice}`] : []),
    `P${plain(row.account)}`,
    `M${plain(row.vehicle)}`,
    ...accountsOf(row).flatMap(([account, amount]) => [`S${account}`, `$${amount.toFixed(2)}`]),
    '^',
  ];
  for await (const piece of inPieces(rows)) yield piece.flatMap(linesOf).join('\r\n') + '\r\n';
}
