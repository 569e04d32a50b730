import { setImmediate as pause } from 'node:timers/promises';
import type { UnimportedRepair } from '#model/report';
import { inBackground, inPortions } from '../frame/background.ts';
import type { Api } from '../frame/resource.ts';
import { FIRST_ID } from '../frame/store.ts';
import { accountingLinkTable, bookedInvoiceTable } from '../tables/accounting.ts';
import { ownerTable } from '../tables/owner.ts';
import { IS_FINISHED, IS_ORDINARY, repairTable } from '../tables/repair.ts';
import { vehicleTable } from '../tables/vehicle.ts';
import { accountsOf } from './accounting-files.ts';
import { noteErrors, type RunError } from './error-logs.ts';
import { Reports } from './reports.ts';
import { ShopConfigs } from './shop-configs.ts';

const DAY = 86_400_000;
/** Days between two synchronizations that nobody has to start. */
const schedules: Record<string, number> = { ED: 1, E2D: 2, E3D: 3, E4D: 4, E5D: 5, EW: 7, E2W: 14 };

/** So many are read before others have their turn. */
const AT_ONCE = 1000;

interface Place {
  place: number;
  id: number;
}
const REPAIRS = `SELECT timeEnded AS place, id FROM repair WHERE shopId = ? AND (timeEnded, id) > (?, ?)
                 ORDER BY timeEnded, id`;
const BOOKED = 'SELECT id AS place, id FROM booked_invoice WHERE shopId = ? AND (id, id) > (?, ?) ORDER BY id';

const NAME = `coalesce(nullif(owner.data ->> '$.companyName', ''),
                       (owner.data ->> '$.nameFirst') || ' ' || (owner.data ->> '$.nameLast'))`;
/**
 * Of these repairs, those that were never booked, or as something else. The books of a former program have theirs. With
 * the plus the index is used, whose numbers have no type.
 */
const CHANGED = `
  SELECT repair.id, repair.invoice, repair.timeStarted, repair.data ->> '$.description' AS description,
         repair.data ->> '$.totalAmount' AS totalAmount
  FROM (SELECT * FROM repair WHERE id IN (SELECT value FROM json_each(?)) AND ${IS_FINISHED} AND vehicleId >= ${FIRST_ID}
        AND ${IS_ORDINARY} AND data ->> '$.isImported' IS NULL) AS repair
  LEFT JOIN booked_invoice AS booked ON booked.repairId = +repair.id
  LEFT JOIN vehicle ON vehicle.id = repair.vehicleId
  LEFT JOIN owner ON owner.id = coalesce(repair.ownerId, vehicle.ownerId)
  WHERE booked.id IS NULL OR booked.isOutdated OR booked.invoice IS NOT repair.invoice
     OR booked.data ->> '$.total' <> repair.data ->> '$.totalAmount'
     OR trim(booked.data ->> '$.customer') <> trim(${NAME})
  ORDER BY repair.timeEnded, repair.id`;
/** Of these, the repairs that are gone and still stand there with their amount. */
const DELETED = `
  SELECT repairId AS id, invoice FROM booked_invoice
  WHERE id IN (SELECT value FROM json_each(?)) AND data ->> '$.total' <> 0
    AND NOT EXISTS (SELECT 1 FROM repair WHERE repair.id = +repairId)
  ORDER BY id`;

type BookingFault = 'QB-01' | 'QB-02' | 'QB-03';

/** Brings each finished invoice to the accounting service, and once more after it was corrected. */
export class Accounting {
  private readonly store;
  private readonly configs;
  private readonly links;
  private readonly booked;
  private readonly repairs;
  /** By shop; a run that failed stays here until another one has succeeded. */
  private readonly runs = new Map<number, 'RUNNING' | 'FAILED'>();

  constructor({ store, secrets }: Pick<Api, 'store' | 'secrets'>) {
    this.store = store;
    this.configs = new ShopConfigs({ store, secrets });
    this.links = store.open(accountingLinkTable);
    this.booked = store.open(bookedInvoiceTable);
    this.repairs = store.open(repairTable);
    store.open(vehicleTable);
    store.open(ownerTable);
  }

  linkOf(shopId: number) {
    return this.links.first({ shopId }) ?? this.links.insert({ shopId, isConnected: false, lastRun: 0 });
  }

  isSynchronized(shopId: number): boolean {
    return !this.runs.has(shopId) && !!this.links.first({ shopId })?.lastRun;
  }

  /** What the service doesn't have as it is, the first ones first. Read in pieces: a shop has years of repairs. */
  async unimported(shopId: number): Promise<UnimportedRepair[]> {
    const found: UnimportedRepair[] = [];
    const changed = this.store.prepare(CHANGED);
    for await (const ids of this.pages(REPAIRS, shopId)) {
      found.push(...(changed.all(ids) as unknown as UnimportedRepair[]));
    }
    const deleted = this.store.prepare(DELETED);
    for await (const ids of this.pages(BOOKED, shopId)) {
      for (const { id, invoice } of deleted.all(ids) as unknown as Pick<UnimportedRepair, 'id' | 'invoice'>[]) {
        found.push({ id, invoice, timeStarted: null, description: '', totalAmount: 0, isDeleted: true });
      }
    }
    return found;
  }

  /** Lists of ids, in the order of their places. */
  private async *pages(sql: string, shopId: number): AsyncGenerator<string> {
    const next = this.store.prepare(`${sql} LIMIT ${AT_ONCE}`);
    let last: Place = { place: 0, id: 0 };
    for (;;) {
      const page = next.all(shopId, last.place, last.id) as unknown as Place[];
      if (page.length) yield JSON.stringify(page.map(({ id }) => id));
      if (page.length < AT_ONCE) return;
      last = page.at(-1)!;
      await pause();
      if (!this.store.database.isOpen) return;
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
  private book(shopId: number, { id }: UnimportedRepair): BookingFault | undefined {
    const known = this.booked.first({ repairId: id });
    if (known && !this.repairs.get(id)) {
      // Its number stays taken in the books, and comes to nothing.
      this.booked.merge({ id: known.id, total: 0, accounts: [], time: Date.now() });
      return undefined;
    }
    const row = new Reports(this.store, shopId).invoice(id);
    if (!row) return undefined;
    if (!row.account) return 'QB-01';
    const { invoice } = row;
    const isTaken = ({ repairId }: { repairId: number }) =>
      repairId !== id && this.repairs.get(repairId)?.invoice === invoice;
    if (invoice && this.booked.find({ shopId, invoice }).some(isTaken)) return 'QB-02';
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
