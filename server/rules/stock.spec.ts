import { afterAll, expect, it } from 'vitest';
import type { InventoryItem, InventoryTransaction } from '#model/inventory';
import type { OrderStatus, PartOrder } from '#model/part-order';
import type { Repair, RepairItem } from '#model/repair';
import { STOCK_VEHICLE_ID, type Vehicle } from '#model/vehicle';
import { Secrets } from '../frame/secrets.ts';
import { FIRST_ID } from '../frame/store.ts';
import { deletedTable } from '../tables/bin.ts';
import { openTestShop } from '../testing.ts';
import { restore } from './bin.ts';

const { store, settings, worker, send, close } = await openTestShop();
afterAll(close);
const post = async <T>(path: string, payload: object) => (await send<T>('POST', path, payload)).body;

/** One part, and what a shop does with it. */
class Shelf {
  private static count = 0;
  private readonly part = { partNumber: `HV-${++Shelf.count}`, manufacturer: 'Halvermark', description: 'Brake pads' };
  private readonly orders: PartOrder[] = [];
  private readonly lines: RepairItem[] = [];

  async order(qty: number, status: OrderStatus = 'received') {
    this.orders.push(await post('/parts/order', { ...this.part, qty, status, poNumber: '7', transactionDate: 1 }));
  }
  async change(changes: Partial<PartOrder>) {
    await send('PUT', `/parts/order/${this.orders[0].id}`, changes);
  }
  async use(qty: number, vehicleId = FIRST_ID) {
    const { id: repairId } = await post<Repair>('/repair', { vehicleId });
    return this.add(repairId, qty);
  }
  async add(repairId: number, qty: number) {
    const line = { ...this.part, repairId, type: 'P', qty, orderId: this.orders[0].id, workDescription: 'Pads' };
    const { status, body } = await send<RepairItem>('POST', '/repairItem', line);
    if (status === 200) this.lines.push(body);
    return status;
  }
  async alter(changes: Partial<RepairItem>) {
    return (await send('PUT', '/repairItem', { ...changes, id: this.lines[0].id })).status;
  }
  async deleteLine() {
    await send('DELETE', `/repairItem/${this.lines[0].id}`);
  }
  get repairId() {
    return this.lines[0].repairId;
  }
  async deleteRepair() {
    expect((await send('DELETE', `/repair/${this.repairId}`)).status).toBe(200);
  }
  /** On a car that goes afterwards, with the repair that is finished by then. */
  async useUp(qty: number) {
    const { ownerId } = (await send<Vehicle>('GET', `/vehicle/${FIRST_ID}`)).body;
    const { id } = await post<Vehicle>('/vehicle', { ownerId, modelMake: 'Honda', modelName: 'Civic' });
    await this.use(qty, id);
    await send('PUT', '/repair', { id: this.lines[0].repairId, status: 'F' });
    await send('DELETE', `/vehicle/${id}`);
    expect((await send('GET', `/repair/${this.lines[0].repairId}`)).status).toBe(404);
  }
  async deleteOrder() {
    await this.change({ status: 'canceled' });
    await send('DELETE', `/parts/order/${this.orders[0].id}`);
  }
  /** `place`: among the deleted records, the last one first. */
  restore(place = 0) {
    const [{ id }] = store.open(deletedTable).query('TRUE ORDER BY id DESC LIMIT 1 OFFSET ?', [place]);
    store.transaction(() => restore({ store, secrets: new Secrets(settings) }, worker.shopId, id));
  }
  bought() {
    return post<PartOrder[]>('/parts/order/ordersList', { ...this.part, status: 'any', exactMatch: true });
  }
  async item() {
    const filter = { ...this.part, description: '', exactMatch: true };
    return (await post<InventoryItem[]>('/parts/inventory/inventoryList', filter))[0];
  }
}

const cases: [what: string, left: number, steps: (shelf: Shelf) => Promise<unknown>][] = [
  ['ordered, not there yet', 0, (shelf) => shelf.order(4, 'shipped')],
  ['received', 4, (shelf) => shelf.order(4)],
  ['taken in without an order', 4, (shelf) => shelf.order(4, 'noord_income')],
  ['used', 1, (shelf) => shelf.use(3)],
  ['taken out without a repair', 1, (shelf) => shelf.use(3, STOCK_VEHICLE_ID)],
  [
    'more taken out than there is',
    1,
    async (shelf) => {
      await shelf.use(3, STOCK_VEHICLE_ID);
      await shelf.alter({ qty: 6 });
      await shelf.change({ qty: 2 });
      // Nobody waits for it.
      expect(await shelf.bought()).toHaveLength(1);
    },
  ],
  ['partly returned', 2.5, (shelf) => shelf.use(3).then(() => shelf.alter({ qty: 1.5 }))],
  ['refused by the customer', 4, (shelf) => shelf.use(3).then(() => shelf.alter({ status: 'RJ' }))],
  ['line deleted', 4, (shelf) => shelf.use(3).then(() => shelf.deleteLine())],
  ['repair deleted', 4, (shelf) => shelf.use(3).then(() => shelf.deleteRepair())],
  ['fitted to a car that is deleted', 1, (shelf) => shelf.useUp(3)],
  [
    'ordered, also for a car that left without it and is deleted',
    2,
    async (shelf) => {
      await shelf.order(6, 'suggested');
      await shelf.useUp(4);
      await shelf.change({ status: 'received' });
    },
  ],
  [
    'fitted by an order that is taken up again and deleted',
    1,
    async (shelf) => {
      await shelf.use(3);
      for (const status of ['F', 'C']) await send('PUT', '/repair', { id: shelf.repairId, status });
      await shelf.deleteRepair();
    },
  ],
  [
    'fitted to a car that is deleted by mistake',
    1,
    async (shelf) => {
      await shelf.useUp(3);
      shelf.restore();
    },
  ],
  [
    'fitted to a car that comes back before their order',
    1,
    async (shelf) => {
      await shelf.useUp(3);
      await shelf.deleteOrder();
      shelf.restore(1);
      shelf.restore();
      await shelf.change({ status: 'received' });
    },
  ],
  ['order corrected', 2, (shelf) => shelf.use(3).then(() => shelf.change({ qty: 5 }))],
  ['sent back', 0, (shelf) => shelf.change({ status: 'canceled' })],
  [
    'line restored',
    1,
    async (shelf) => {
      await shelf.use(3);
      await shelf.deleteLine();
      shelf.restore();
    },
  ],
  [
    'repair restored',
    1,
    async (shelf) => {
      await shelf.use(3);
      await shelf.deleteRepair();
      shelf.restore();
    },
  ],
];
it.each(cases)('counts what is there: %s', async (what, left, steps) => {
  const shelf = new Shelf();
  if (!/^(ordered|received|taken in)/.test(what)) await shelf.order(4);
  await steps(shelf);
  const item = await shelf.item();
  expect(item?.qtyCurrent ?? 0).toBe(left);
  if (!item) return;
  const movements = (await send<InventoryTransaction[]>('GET', `/parts/inventory/${item.id}/transactions`)).body;
  const sum = (of: (movement: InventoryTransaction) => number) => movements.reduce((all, one) => all + of(one), 0);
  expect(sum(({ transactionType, qty }) => (transactionType === 'INCOME' ? qty : -qty))).toBe(left);
  expect(sum(({ qtyCurrent }) => qtyCurrent ?? 0)).toBe(left);
});

it('gives the last piece to one of two, but tells nobody that there is none while there is some', async () => {
  const shelf = new Shelf();
  await shelf.order(1, 'noord_income');
  expect((await Promise.all([shelf.use(1), shelf.use(1)])).sort()).toEqual([200, 409]);
  expect((await shelf.item())!.qtyCurrent).toBe(0);
  // Another purchase has enough for the whole line.
  await shelf.order(5);
  expect(await shelf.alter({ qty: 2 })).toBe(200);
  expect(await shelf.use(1)).toBe(200);
  expect((await shelf.item())!.qtyCurrent).toBe(3);
});

const onShelf: OrderStatus[] = ['received', 'noord_income'];
it.each(onShelf)('takes more from the oldest on that is %s, and orders only what is missing', async (income) => {
  const shelf = new Shelf();
  for (let count = 0; count < 3; count++) await shelf.order(2, income);
  await shelf.use(2);
  const ordered = async () => (await shelf.bought()).map(({ qty, status }) => [qty, status]);
  const former = await ordered();
  expect(await shelf.alter({ qty: 6 })).toBe(200);
  expect([(await shelf.item())!.qtyCurrent, await ordered()]).toEqual([0, former]);
  expect(await shelf.alter({ qty: 3 })).toBe(200);
  expect(await ordered()).toEqual([[1, 'suggested'], ...former]);
});

it('sells at its corrected price what was booked in at a wrong one, also where that was offered', async () => {
  const filter = { partNumber: 'HV-PRICE', manufacturer: 'Halvermark' };
  const income = { ...filter, status: 'noord_income', qty: 20, priceCost: 60, priceList: 120, transactionDate: 1 };
  const { id: orderId } = await post<PartOrder>('/parts/order', income);
  const { id: repairId } = await post<Repair>('/repair', { vehicleId: FIRST_ID });
  const wanted = { ...filter, repairId, type: 'P', qty: 1, orderId, workPrice: 120, workDescription: 'Filter' };
  for (const status of ['SG', 'AP']) await post('/repairItem', { ...wanted, status });
  await send('PUT', `/parts/order/${orderId}`, { qty: 10, priceUnit: 6, priceList: 12 });
  const { items } = (await send<Required<Repair>>('GET', `/repair/${repairId}`)).body;
  expect(items.map(({ workPrice }) => workPrice)).toEqual([12, 120]);
  const [item] = await post<InventoryItem[]>('/parts/inventory/inventoryList', filter);
  expect(item).toMatchObject({ qtyCurrent: 8, priceCost: 6, priceList: 12 });
});

it('counts a line in what its part is sold by, unless somebody says otherwise', async () => {
  const oil = { partNumber: 'HV-OIL', manufacturer: 'Halvermark', status: 'received', qty: 9, transactionDate: 1 };
  const { id: orderId } = await post<PartOrder>('/parts/order', { ...oil, qtyUom: 'QT' });
  const { id: repairId } = await post<Repair>('/repair', { vehicleId: FIRST_ID });
  const line = { repairId, type: 'P', qty: 5.5, qtyUom: 'EA', orderId, workDescription: 'Oil' };
  const { id, qtyUom } = await post<RepairItem>('/repairItem', line);
  expect(qtyUom).toBe('QT');
  expect((await send<RepairItem>('PUT', '/repairItem', { id, qtyUom: 'EA' })).body.qtyUom).toBe('EA');
});
