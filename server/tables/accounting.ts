import type { OfShop } from '../frame/resource.ts';
import { type HasId, table } from '../frame/store.ts';

/** A shop's link to its accounting service. */
interface AccountingLink extends HasId {
  isConnected: boolean;
  /** When the last synchronization ended; 0 while the first one is to come. */
  lastRun: number;
}
export const accountingLinkTable = table<OfShop<AccountingLink>>('accounting_link', ['shopId']);

/** An invoice as the service has it. */
interface BookedInvoice extends HasId {
  repairId: number;
  invoice: number | null;
  customer: string;
  total: number;
  currency?: string;
  accounts: [name: string, amount: number][];
  time: number;
  /** Its repair was taken up again since: it has to be told what became of it. */
  isOutdated?: boolean;
}
/** An invoice as a file had it. */
export interface FiledInvoice {
  id: number;
  invoice: number | null;
  customer: string;
  accounts: [name: string, amount: number][];
}
/** A file for an accounting program that somebody has fetched. */
interface AccountingFile extends HasId {
  report: 'quickbook' | 'quicken';
  from: number;
  to: number;
  timeZone?: string;
  currency?: string;
  /** What the books have of it, also by hand since, packed. Of files from before only a digest is known. */
  packed?: string;
  digest?: string;
}
export const accountingFileTable = table<OfShop<AccountingFile>>('accounting_file', ['shopId']);
export const bookedInvoiceTable = table<OfShop<BookedInvoice>>('booked_invoice', ['shopId', 'invoice'], {
  lists: [['repairId', 'isOutdated']],
});
