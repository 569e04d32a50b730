import { PLACEHOLDER_OWNER_ID } from '#model/owner';
import {
  paymentMethods,
  type Repair,
  type RepairItem,
  type RepairOrderStatus,
  repairOrderStatuses,
  type RepairStatus,
} from '#model/repair';
import {
  amount,
  type Fields,
  number,
  oneOf,
  optionalText,
  readFields,
  readRecord,
  reference,
  text,
} from '../frame/fields.ts';
import type { Api, OfShop } from '../frame/resource.ts';
import { type Store, table } from '../frame/store.ts';
import { chatTable } from '../resources/chat.ts';
import { concernTable } from '../resources/concern.ts';
import { removeInspectionOf } from '../resources/inspection.ts';
import { ownerTable } from '../resources/owner.ts';
import { partialPaymentTable } from '../resources/payment.ts';
import { ShopConfigs } from '../resources/shop-config.ts';
import { vehicleTable } from '../resources/vehicle.ts';
import { shopTable } from '../seed/shop.ts';
import { computeTotals } from './totals.ts';
import { Workflow } from './workflow.ts';

export type StoredRepair = OfShop<Repair> & {
  /** How a finished repair was taxed: it must not change any more when the shop changes its rule. */
  taxBeforeDiscount?: boolean | null;
};
export const repairTable = table<StoredRepair>('repair', ['shopId', 'vehicleId', 'status', 'invoice']);
export const repairItemTable = table<RepairItem>('repair_item', ['repairId', 'concernId', 'orderId']);

type ComputedField =
  | 'priceLabor'
  | 'priceParts'
  | 'priceOther'
  | 'discountLabor'
  | 'discountParts'
  | 'taxesLabor'
  | 'taxesParts'
  | 'taxesOther'
  | 'totalAmount'
  | 'totalHours';
type OwnField = 'id' | 'shopId' | 'vehicleId' | 'timeStarted' | 'timeEnded' | 'maintenanceCorrection';
type AttachedField = 'items' | 'chats' | 'vehicle' | 'owner';

/** Lines, messages, totals and times have ways of their own: screens send the whole record back as they once read it. */
export const repairFields: Fields<Omit<Repair, ComputedField | OwnField | AttachedField>> = {
  workerId: reference,
  invoice: number,
  status: oneOf<RepairStatus>(['Q', ...repairOrderStatuses], 'I'),
  description: text,
  notes: optionalText,
  notesPrint: oneOf(['T', 'F'], null),
  saveParts: oneOf(['Y', 'N'], null),
  insuranceCompany: optionalText,
  insuranceClaim: optionalText,
  odometer: number,
  odometerOut: number,
  paymentMethod: oneOf(paymentMethods, null),
  amountPaid: amount,
  amountFee: amount,
  taxPrcLabor: amount,
  taxPrcParts: amount,
  customerUrl: optionalText,
  maintenanceMileage: optionalText,
};

/** Not just there to record maintenance. */
export const IS_ORDINARY = "coalesce(data ->> '$.maintenanceCorrection', 0) = 0";

const isOrder = (status: RepairStatus) => repairOrderStatuses.includes(status as RepairOrderStatus);

export class Repairs {
  private readonly store: Store;
  private readonly configs: ShopConfigs;
  private readonly workflow: Workflow;
  private readonly repairs;
  private readonly items;
  private readonly vehicles;

  constructor({ store, secrets }: Pick<Api, 'store' | 'secrets'>) {
    this.store = store;
    this.configs = new ShopConfigs(store, secrets);
    this.workflow = new Workflow(store);
    this.repairs = store.open(repairTable);
    this.items = store.open(repairItemTable);
    this.vehicles = store.open(vehicleTable);
  }

  itemsOf(repairId: number): RepairItem[] {
    return this.items.query("repairId = ? ORDER BY data ->> '$.lineNo', id", [repairId]);
  }

  /** With its lines, messages, vehicle and customer. */
  whole({ taxBeforeDiscount: _kept, ...repair }: StoredRepair): Repair {
    const vehicle = this.vehicles.get(repair.vehicleId);
    return {
      ...repair,
      items: this.itemsOf(repair.id),
      chats: this.store.open(chatTable).find({ repairId: repair.id }),
      vehicle: vehicle ?? null,
      owner: vehicle ? (this.store.open(ownerTable).get(vehicle.ownerId ?? PLACEHOLDER_OWNER_ID) ?? null) : null,
    };
  }

  create(shopId: number, vehicleId: number, body: Partial<Repair>): StoredRepair {
    const { taxLabor, taxParts } = this.store.open(shopTable).get(shopId)!;
    const isOfCar = !!this.vehicles.get(vehicleId);
    const repair = this.repairs.insert({
      ...readRecord(repairFields, { taxPrcLabor: taxLabor, taxPrcParts: taxParts, ...body }),
      ...computeTotals([], { taxPrcLabor: 0, taxPrcParts: 0, taxBeforeDiscount: false }),
      shopId,
      vehicleId,
      invoice: isOfCar ? this.nextInvoice(shopId) : null,
      timeStarted: Date.now(),
      timeEnded: null,
    });
    if (repair.status === 'I' && isOfCar) this.copyRejectedByRule(repair);
    return this.recalculate(repair.id);
  }

  private nextInvoice(shopId: number): number {
    const last = this.store.prepare('SELECT max(invoice) AS last FROM repair WHERE shopId = ?').get(shopId)!.last;
    return Number(last ?? 1000) + 1;
  }

  update(former: StoredRepair, body: Partial<Repair>): StoredRepair {
    const changes = readFields(repairFields, body);
    const repair = this.repairs.merge({ ...changes, id: former.id });
    if (repair.status !== former.status) this.move(repair, former.status);
    return this.recalculate(repair.id);
  }

  private move(repair: StoredRepair, former: RepairStatus): void {
    const { id, status, shopId } = repair;
    const now = Date.now();
    this.workflow.move({ ...repair, status: former }, status, now);
    if (former === 'Q') this.repairs.merge({ id, timeStarted: now });
    if (status === 'F') {
      this.repairs.merge({ id, timeEnded: now, taxBeforeDiscount: this.isTaxedFirst(shopId) });
      for (const item of this.itemsOf(id)) {
        if (item.status !== 'RJ') this.items.merge({ id: item.id, status: 'CM' });
      }
    } else if (former === 'F') this.repairs.merge({ id, timeEnded: null, taxBeforeDiscount: null });
  }

  private isTaxedFirst(shopId: number): boolean {
    return this.configs.get(shopId, 'TAX_ALGORITHM', 'BEFORE_DISCOUNT')?.paramValue === 'true';
  }

  /** To be called after every change of a line. */
  recalculate(id: number): StoredRepair {
    const { shopId, taxPrcLabor, taxPrcParts, taxBeforeDiscount } = this.repairs.get(id)!;
    const isTaxedFirst = taxBeforeDiscount ?? this.isTaxedFirst(shopId);
    const totals = computeTotals(this.itemsOf(id), { taxPrcLabor, taxPrcParts, taxBeforeDiscount: isTaxedFirst });
    return this.repairs.merge({ id, ...totals });
  }

  /** Once the last check of a car is done, its customer is asked to approve the work. */
  endInspection(repairId: number): void {
    const repair = this.repairs.get(repairId)!;
    const checks = this.itemsOf(repairId).filter(({ type, status }) => /^(LD|OD)$/.test(type) && status !== 'RJ');
    if (repair.status !== 'D' || checks.some(({ status }) => status !== 'CM')) return;
    this.move(this.repairs.merge({ id: repairId, status: 'C' }), 'D');
  }

  /** Appends lines in their order; the numbers they come with are those of another list. */
  addItems(repairId: number, items: Omit<RepairItem, 'id' | 'repairId' | 'lineNo'>[]): RepairItem[] {
    let lineNo = Math.max(0, ...this.itemsOf(repairId).map((item) => item.lineNo ?? 0));
    const added = items.map((item) => this.items.insert({ ...item, repairId, lineNo: ++lineNo }));
    this.recalculate(repairId);
    return added;
  }

  // Work that the customer turned down the last time

  rejectedBefore(repair: Repair): RepairItem[] {
    const isOrderBefore = `vehicleId = ? AND id < ? AND status <> 'Q' AND ${IS_ORDINARY} ORDER BY id DESC LIMIT 1`;
    const [former] = this.repairs.query(isOrderBefore, [repair.vehicleId, repair.id]);
    return former ? this.itemsOf(former.id).filter((item) => item.status === 'RJ') : [];
  }

  copyRejected(repair: Repair): RepairItem[] {
    return this.addItems(
      repair.id,
      this.rejectedBefore(repair).map((item) => copyOf(item)),
    );
  }

  private copyRejectedByRule(repair: StoredRepair): void {
    const rule = this.configs.get(repair.shopId, 'MANAGE_REPAIR', 'COPY_PREV_REJECT_ITEMS')?.paramValue;
    if (rule === 'AUTO_COPY') this.copyRejected(repair);
  }
}

/** A line as a suggestion for another repair: nothing on it has been done or ordered yet. */
export function copyOf({ id: _former, ...item }: RepairItem): Omit<RepairItem, 'id'> {
  return { ...item, status: 'SG', timeDone: null, orderId: null, workerId: null };
}

/** Unfinished repair orders of a vehicle. */
export function openOrders(store: Store, vehicleId: number): StoredRepair[] {
  return store
    .open(repairTable)
    .query(`vehicleId = ? AND ${IS_ORDINARY}`, [vehicleId])
    .filter(({ status }) => isOrder(status) && status !== 'F');
}

export function removeItem(store: Store, id: number): void {
  removeInspectionOf(store, id);
  store.open(repairItemTable).remove(id);
}

/** Takes everything along but the car's complaints, which wait for the next visit. */
export function removeRepair(store: Store, id: number): void {
  for (const item of store.open(repairItemTable).find({ repairId: id })) removeItem(store, item.id);
  const concerns = store.open(concernTable);
  for (const concern of concerns.find({ repairId: id })) concerns.merge({ id: concern.id, repairId: null });
  for (const chat of store.open(chatTable).find({ repairId: id })) store.open(chatTable).remove(chat.id);
  const payments = store.open(partialPaymentTable);
  for (const payment of payments.find({ repairId: id })) payments.remove(payment.id);
  new Workflow(store).forget(id);
  store.open(repairTable).remove(id);
}
