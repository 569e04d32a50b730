import { setImmediate as pause } from 'node:timers/promises';
import type { UnimportedRepair } from '#model/report';
import { inBackground, inPortions } from '../frame/background.ts';
import type { Api } from '../frame/resource.ts';
import { FIRST_ID } from '../frame/store.ts';
import { accountingLinkTable, bookedInvoiceTable } from '../tables/accounting.ts';
import { IS_ORDINARY } from '../tables/repair.ts';
import { accountsOf } from './accounting-files.ts';
import { noteErrors, type RunError } from './error-logs.ts';
import { Reports } from './reports.ts';
import { ShopConfigs } from './shop-configs.ts';

const DAY = 86_400_000;
/** Days between two synchronizations that nobody has to start. */
const schedules: Record<string, number> = { ED: 1, E2D: 2, E3D: 3, E4D: 4, E5D: 5, EW: 7, E2W: 14 };

/** So many are read before others have their turn. */
const AT_ONCE = 1000;

type BookingFault = 'QB-01' | 'QB-02' | 'QB-03';

/** Brings each finished invoice to the accounting service, and once more after it was corrected. */
export class Accounting {
  private readonly store;
  private readonly configs;
  private readonly links;
  private readonly booked;
  /** By shop; a run that failed stays here until another one has succeeded. */
  private readonly runs = new Map<number, 'RUNNING' | 'FAILED'>();

  constructor({ store, secrets }: Pick<Api, 'store' | 'secrets'>) {
    this.store = store;
    this.configs = new ShopConfigs({ store, secrets });
    this.links = store.open(accountingLinkTable);
    this.booked = store.open(bookedInvoiceTable);
  }

  linkOf(shopId: number) {
    return this.links.first({ shopId }) ?? this.links.insert({ shopId, isConnected: false, lastRun: 0 });
  }

  isSynchronized(shopId: number): boolean {
    return !this.runs.has(shopId) && !!this.links.first({ shopId })?.lastRun;
  }

  /** Finished repairs that the service doesn't have as they are, the first ones first. A new shop brings years of them. */
  async unimported(shopId: number): Promise<UnimportedRepair[]> {
    const sql = `SELECT id, invoice, timeStarted, timeEnded, data ->> '$.description' AS description,
                        data ->> '$.totalAmount' AS totalAmount
                 FROM repair WHERE shopId = ? AND (timeEnded, id) > (?, ?) AND status = 'F' AND vehicleId >= ${FIRST_ID}
                 AND ${IS_ORDINARY} AND NOT EXISTS
                   (SELECT 1 FROM booked_invoice WHERE repairId = +repair.id AND isOutdated IS NOT 1)
                 ORDER BY timeEnded, id LIMIT ${AT_ONCE}`;
    const found: (UnimportedRepair & { timeEnded: number })[] = [];
    for (;;) {
      const { timeEnded, id } = found.at(-1) ?? { timeEnded: 0, id: Number.MAX_SAFE_INTEGER };
      const page = this.store.prepare(sql).all(shopId, timeEnded, id) as unknown as typeof found;
      found.push(...page);
      if (page.length < AT_ONCE) return found;
      await pause();
    }
  }

  /** It runs by itself; a second one at the same time would have nothing to do. */
  start(shopId: number): void {
    if (this.runs.get(shopId) === 'RUNNING') return;
    this.store.afterwards(() => {
      this.runs.set(shopId, 'RUNNING');
      inBackground(
        () => this.run(shopId),
        () => this.runs.set(shopId, 'FAILED'),
      );
    });
  }

  private async run(shopId: number): Promise<void> {
    await pause();
    const errors: RunError[] = [];
    await inPortions(await this.unimported(shopId), (portion) => {
      if (!this.store.database.isOpen) return false;
      this.store.transaction(() => {
        for (const repair of portion) {
          const fault = this.book(shopId, repair);
          if (!fault) continue;
          const related = { relatedColumn: String(repair.invoice ?? repair.id), relatedRecord: String(repair.id) };
          errors.push({ errorCode: fault, relatedTable: 'REPAIR', ...related });
        }
      });
      return true;
    });
    if (!this.store.database.isOpen) return;
    this.store.transaction(() => {
      noteErrors(this.store, shopId, 'QBO', errors);
      this.links.merge({ id: this.linkOf(shopId).id, lastRun: Date.now() });
    });
    this.runs.delete(shopId);
  }

  /** What the service says to an invoice; what it refuses waits until it is corrected. */
  private book(shopId: number, { id, invoice }: UnimportedRepair): BookingFault | undefined {
    const row = new Reports(this.store, shopId).invoice(id);
    const known = this.booked.first({ repairId: id });
    if (!row || (known && !known.isOutdated)) return undefined;
    if (!row.account) return 'QB-01';
    if (this.booked.find({ shopId, invoice }).some(({ repairId }) => repairId !== id)) return 'QB-02';
    if (row.totalAmount < 0) return 'QB-03';
    const setting = (name: string) => this.configs.get(shopId, 'QBO.CONFIG', name)?.paramValue ?? '';
    const accounts = accountsOf(row)
      // Otherwise the service works them out itself.
      .filter(([account]) => account !== 'Sales Tax Payable' || setting('USE_QBO_NATIVE_TAXES') !== 'true')
      .map(([account, amount]): [string, number] => [setting('IMPORT_ACCOUNT_PREFIX') + account, amount]);
    const { account: customer, totalAmount: total, currency } = row;
    const record = { repairId: id, invoice, customer, total, currency, accounts, time: Date.now() };
    if (known) this.booked.merge({ ...record, id: known.id, isOutdated: false });
    else this.booked.insert({ ...record, shopId });
    return undefined;
  }

  /** To be called now and then: shops that want it are synchronized by themselves. */
  startDue(): void {
    for (const { shopId, lastRun } of this.links.find({ isConnected: true })) {
      if (this.configs.get(shopId, 'QBO.AUTO_SYNC', 'AUTO_SYNC')?.paramValue !== 'true') continue;
      const days = schedules[this.configs.get(shopId, 'QBO.SCD', 'SCD')?.paramValue ?? ''] ?? schedules.E3D;
      if (Date.now() - lastRun >= days * DAY) this.start(shopId);
    }
  }
}
