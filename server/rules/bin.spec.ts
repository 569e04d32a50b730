import { afterAll, expect, it, vi } from 'vitest';
import type { ChatMessage } from '#model/chat';
import type { Concern } from '#model/concern';
import type { InventoryItem, PartDetail } from '#model/inventory';
import type { Owner } from '#model/owner';
import type { PartOrder } from '#model/part-order';
import type { Repair, RepairItem } from '#model/repair';
import type { Vehicle } from '#model/vehicle';
import { atWork } from '../frame/at-work.ts';
import { Files } from '../frame/files.ts';
import { Secrets } from '../frame/secrets.ts';
import type { HasId, Table } from '../frame/store.ts';
import { appointmentTable } from '../tables/appointment.ts';
import { deletedTable } from '../tables/bin.ts';
import { chatTable } from '../tables/chat.ts';
import { concernTable } from '../tables/concern.ts';
import { mediaTable } from '../tables/media.ts';
import { partOrderTable } from '../tables/part-order.ts';
import { linesOf, partialPaymentTable, repairItemTable, repairTable } from '../tables/repair.ts';
import { timetableTable } from '../tables/shop.ts';
import { vehicleTable } from '../tables/vehicle.ts';
import { hoursTable } from '../tables/worked-hours.ts';
import { openTestShop } from '../testing.ts';
import { deletedKinds, deleteForGood, restore } from './bin.ts';
import { removeOldQuotes } from './quotes.ts';
import { sectionOf } from './removal.ts';
import { Repairs } from './repairs.ts';
import { timeZoneAt, todayAt } from './shop-day.ts';
import { startOfDay } from './time-zones.ts';
import { WorkedHours } from './worked-hours.ts';

const { store, settings, worker, send, close } = await openTestShop();
afterAll(close);
const { shopId } = worker;
const secrets = new Secrets(settings);

const post = async <T>(path: string, payload: object) => (await send<T>('POST', path, payload)).body;
const lastDeleted = () => store.open(deletedTable).query('TRUE ORDER BY id DESC LIMIT 1')[0];
const bringBack = (id = lastDeleted().id) => store.transaction(() => restore({ store, secrets }, shopId, id));

it('has a quote after its last day, and leaves it alone once somebody has brought it back', async () => {
  // The shop's other quotes are younger.
  const year = 365 * 86_400_000;
  await send('POST', '/shop/config', { appArea: 'QUOTA_REPAIR', paramName: 'TIME_TO_LIVE', paramValue: year });
  const { repair, line } = await addCustomer('12095550101');
  const quotes = () => {
    removeOldQuotes({ store, secrets });
    return store.open(repairTable).find({ vehicleId: repair.vehicleId, status: 'Q' }).length;
  };
  const today = startOfDay(timeZoneAt(store, shopId), todayAt(store, shopId));
  const begin = (timeStarted: number) =>
    store.open(repairTable).merge({ id: repair.id, timeStarted, lastUsed: timeStarted });
  begin(today - year);
  expect(quotes()).toBe(1);

  // Nobody loses what is still in use.
  const { id: repairId, shopId: shop } = repair;
  begin(today - year - 1);
  // What has waited on a device for as long is used now.
  atWork.run({ moment: today - year - 1 }, () => new Repairs({ store, secrets }).addUp(repairId));
  expect(quotes()).toBe(1);
  begin(today - year - 1);
  await post('/chat', { repairId, message: 'Half of what is to be sent tomo' });
  expect(quotes()).toBe(1);
  begin(today - year - 1);
  const { ownerId } = store.open(vehicleTable).get(repair.vehicleId)!;
  const bought = await post<PartOrder>('/parts/order', { status: 'paid', transactionDate: Date.now() });
  const answer = { shopId: shop, repairId, direction: 'TO_MECH', timeSend: 1, timeRead: 2 };
  for (const [table, record] of [
    [chatTable, answer],
    [partialPaymentTable, { repairId, amount: 5 }],
    [appointmentTable, { shopId: shop, ownerId, timeEnd: Date.now() }],
    [hoursTable, { itemId: line.id, hours: 1 }],
    [repairItemTable, { repairId, type: 'L', status: 'AP' }],
    [repairItemTable, { repairId, type: 'P', status: 'SG', orderId: bought.id }],
  ] as [Table<HasId>, object][]) {
    const { id } = store.open(table).insert(record);
    expect(quotes(), table.name).toBe(1);
    store.open(table).remove(id);
  }

  // Nothing tells how long.
  const noLifetime = { appArea: 'QUOTA_REPAIR', paramName: 'TIME_TO_LIVE', paramValue: null };
  await send('PUT', '/shop/config', noLifetime);
  begin(today - year - 1);
  expect(quotes()).toBe(1);

  // Of a Friday evening, when the shop opens on Monday
  await send('POST', '/shop/config', { appArea: 'QUOTA_REPAIR', paramName: 'TIME_TO_LIVE', paramValue: year / 365 });
  const timetable = store.open(timetableTable).get(shop)!;
  const weekend = timetable.workHours.map((day, weekday) =>
    weekday % 6 ? { ...day, openTime: '08:00', closeTime: '17:00' } : { ...day, openTime: null, closeTime: null },
  );
  store.open(timetableTable).merge({ id: shop, workHours: weekend });
  const { id: repairItemId } = await post<RepairItem>('/repairItem', { repairId, type: 'LD' });
  const { vehicleId } = repair;
  const inspection = await post<HasId>('/vehicle/inspection', { vehicleId, repairItemId });
  await send('PUT', '/vehicle/inspection', { id: inspection.id, lfBreaksPads: 'R' });
  begin(Date.parse('2027-03-12T16:50-08:00'));
  vi.useFakeTimers({ toFake: ['Date'], now: Date.parse('2027-03-15T16:30-07:00') });
  expect(quotes()).toBe(1);
  vi.setSystemTime(Date.parse('2027-03-15T17:00-07:00'));
  expect(quotes()).toBe(0);
  vi.useRealTimers();
  // The brakes are still worn.
  const waiting = async () => (await send<Concern[]>('GET', `/vehicle/${vehicleId}/incompleteConcerns`)).body;
  expect(await waiting()).toMatchObject([{ issueDescription: 'Brake pads, left front', inspectionId: null }]);
  store.open(timetableTable).merge(timetable);
  bringBack();
  expect(quotes()).toBe(1);
  expect(await waiting()).toMatchObject([{ inspectionId: inspection.id }]);
  await send('DELETE', `/repair/${repairId}`);
  expect(await waiting()).toEqual([]);
});

/** Every record and file of the shop, but what the bin holds and what the stock counts by itself. */
function everything(): string[] {
  const own = ['deleted', 'deleted_content', 'inventory', 'part_order', 'sequence', 'answered', 'file'];
  const tables = store.database.prepare("SELECT name FROM sqlite_master WHERE type = 'table'").all();
  const names = tables.map(({ name }) => String(name)).filter((name) => !own.includes(name));
  const records = names.map((name) => `SELECT '${name} ' || data AS record FROM "${name}"`).join(' UNION ALL ');
  return store.database
    .prepare(`${records} UNION ALL SELECT path || length(data) FROM file ORDER BY record`)
    .all()
    .map(({ record }) => String(record));
}

async function addCustomer(phone: string) {
  const owner = await post<Owner>('/owner?isNew=true', { nameFirst: 'Ida', nameLast: 'Berg', phone });
  const vehicle = await post<Vehicle>('/vehicle', { ownerId: owner.id, modelMake: 'Honda', vin: `VIN${phone}` });
  const repair = await post<Repair>('/repair/quota', { vehicleId: vehicle.id, description: 'It squeaks' });
  const line = await post<RepairItem>('/repairItem', { repairId: repair.id, type: 'L', workPrice: 95, workHours: 1 });
  return { owner, vehicle, repair, line };
}

it('brings a customer back whole: cars, repairs, lines, messages, payments, files', async () => {
  // One of the shop's own, with all that the years have left
  const [{ recordId }] = store.open(mediaTable).find({ recordTable: 'vehicle' });
  const { ownerId } = store.open(vehicleTable).get(recordId)!;
  for (const { id } of store.open(vehicleTable).find({ ownerId })) {
    const quote = await post<Repair>('/repair/quota', { vehicleId: id });
    await post('/repairItem', { repairId: quote.id, type: 'P', workPrice: 9 });
    await post('/partialPayment', { repairId: quote.id, amount: 5 });
    await post<ChatMessage>('/chat', { repairId: quote.id, message: 'Hello' });
    store.prepare("UPDATE repair SET data = json_set(data, '$.status', 'F') WHERE vehicleId = ?").run(id);
    const repairs = store.open(repairTable).find({ vehicleId: id });
    new WorkedHours(store).count(repairs.flatMap((repair) => linesOf(store, repair.id)));
  }
  const before = everything();
  expect((await send('DELETE', `/owner/${ownerId}`)).status).toBe(200);
  expect(everything()).not.toEqual(before);
  expect(lastDeleted()).toMatchObject({ tableName: 'owner', shopId });
  bringBack();
  expect(everything()).toEqual(before);
  expect(() => bringBack(ownerId!)).toThrow('no such record');
});

it('has no address for the files of deleted records, and none at all once they are deleted for good', async () => {
  const [picture] = store.open(mediaTable).find({ recordTable: 'vehicle' });
  const name = picture.fileLocation.split('/').pop()!;
  const count = () => store.prepare('SELECT count(*) AS count FROM "file"').get()!.count;
  const before = Number(count());
  await send('DELETE', `/mediaAttachment/${picture.id}`);
  expect(new Files(store).read('/media/vehicle/', name)).toBeUndefined();
  expect(count()).toBe(before);
  deleteForGood(store, shopId, lastDeleted().id);
  expect(count()).toBe(before - 1);
  expect(deletedKinds(store, shopId)).not.toContainEqual(expect.objectContaining({ value: 'media' }));
});

it('counts a repair anew with the line that came back, but has no place for that of a deleted repair', async () => {
  const { repair, line } = await addCustomer('4155550111');
  const total = async () => (await send<Repair>('GET', `/repair/${repair.id}`)).body.totalAmount;
  await send('DELETE', `/repairItem/${line.id}`);
  const { id, description } = lastDeleted();
  expect(JSON.parse(description)).toMatchObject({ workHours: 1, workPrice: 95 });
  expect(await total()).toBe(0);
  await send('DELETE', `/repair/${repair.id}`);
  expect(() => bringBack(id)).toThrow('Restore that one first');
  // Its number was the last one, and is its own for good.
  const next = await post<Repair>('/repair', { vehicleId: repair.vehicleId });
  bringBack();
  const { invoice } = (await send<Repair>('GET', `/repair/${repair.id}`)).body;
  expect([next.invoice, invoice]).toEqual([repair.invoice! + 1, repair.invoice]);
  await post('/recovery/latest', { tableName: 'repairItem', id: line.id });
  expect(await total()).toBe(95);
});

it("leaves a former owner's invoices alone when the buyer goes, or the car, and brings all back in any order", async () => {
  const [seller, buyer, next] = [
    await addCustomer('4155550114'),
    await addCustomer('4155550115'),
    await addCustomer('4155550116'),
  ];
  const { id: vehicleId, vin } = seller.vehicle;
  const own = (path: string) => send<Repair>('GET', path);
  const invoice = await post<Repair>('/repair', { vehicleId });
  const { id: concernId } = await post<Concern>('/schedule', { vehicleId, issueDescription: 'It squeaks' });
  await post('/repairItem', { repairId: invoice.id, type: 'L', workPrice: 80, workHours: 1, concernId });
  await send('PUT', '/repair', { id: invoice.id, status: 'F' });
  await send('PUT', '/vehicle', { id: vehicleId, ownerId: buyer.owner.id });
  const bought = await post<Repair>('/repair', { vehicleId });
  await post('/schedule', { vehicleId, issueDescription: 'It pulls to the left' });
  await send('PUT', '/repair', { id: bought.id, status: 'F' });
  const before = everything();

  const isKept = async () => {
    const paper = (await own(`/repair/${invoice.id}`)).body;
    expect(paper).toMatchObject({ totalAmount: 80, owner: { id: seller.owner.id }, vehicle: { vin } });
    expect((await own(`/repair/${bought.id}`)).status).toBe(404);
    expect((await send('GET', `/vehicle/${vin}/findByVin`)).body).toMatchObject([{ id: vehicleId, ownerId: null }]);
  };
  for (const path of [`/vehicle/${vehicleId}`, `/owner/${buyer.owner.id}`]) {
    expect((await send('DELETE', path)).status).toBe(200);
    await isKept();
    expect(store.open(concernTable).find({ vehicleId })).toMatchObject([{ id: concernId }]);
    bringBack();
    expect(everything()).toEqual(before);
  }

  await send('DELETE', `/owner/${seller.owner.id}`);
  const first = lastDeleted().id;
  await send('DELETE', `/owner/${buyer.owner.id}`);
  const second = lastDeleted().id;
  bringBack(first);
  await isKept();
  // Somebody else brings the car.
  await send('PUT', '/vehicle', { id: vehicleId, ownerId: next.owner.id });
  bringBack(second);
  expect((await own(`/repair/${bought.id}`)).body.owner!.id).toBe(buyer.owner.id);
  expect((await own(`/repair/${invoice.id}`)).body.owner!.id).toBe(seller.owner.id);
});

it('knows whose a deleted invoice was, though others have got the car since, even typed anew', async () => {
  const [seller, buyer, next] = [
    await addCustomer('4155550117'),
    await addCustomer('4155550118'),
    await addCustomer('4155550119'),
  ];
  const { id: vehicleId, vin } = seller.vehicle;
  const { id } = await post<Repair>('/repair', { vehicleId });
  const isSellers = async () => {
    const { body } = await send<Repair>('GET', `/repair/${id}`);
    expect(body).toMatchObject({ owner: { id: seller.owner.id }, vehicle: { vin } });
    return body.vehicleId;
  };
  for (const status of ['F', 'C']) await send('PUT', '/repair', { id, status });
  await send('DELETE', `/repair/${id}`);
  await send('PUT', '/vehicle', { id: vehicleId, ownerId: buyer.owner.id });
  bringBack();
  await isSellers();

  await send('PUT', '/repair', { id, status: 'F' });
  await send('DELETE', `/owner/${seller.owner.id}`);
  const { id: deletedId } = lastDeleted();
  await send('DELETE', `/owner/${buyer.owner.id}`);
  const typed = await post<Vehicle>('/vehicle', { ownerId: next.owner.id, modelMake: 'Honda', vin });
  bringBack(deletedId);
  expect(await isSellers()).toBe(typed.id);
});

it('gives nobody a phone number or VIN that another one has by now', async () => {
  const { owner, vehicle } = await addCustomer('4155550112');
  await send('DELETE', `/owner/${owner.id}`);
  const { id } = lastDeleted();
  const other = await addCustomer('4155550112');
  const before = everything();
  expect(() => bringBack(id)).toThrow('Another record');
  expect(everything()).toEqual(before);
  await send('PUT', `/recovery/${id}/withoutTaken`, {});
  bringBack(id);
  const vinOf = async ({ id }: HasId) => (await send<Vehicle>('GET', `/vehicle/${id}`)).body.vin;
  expect([await vinOf(vehicle), await vinOf(other.vehicle)]).toEqual(['', vehicle.vin]);
  expect((await send<Owner>('GET', `/owner/${owner.id}`)).body.phone).toBe(`T-${owner.id}`);
});

it("tells a part's deleted picture by its address", async () => {
  const { id: inventoryId } = await post<InventoryItem>('/parts/inventory', { partNumber: 'PIC-1' });
  const { id } = await post<PartDetail>('/parts/details', { inventoryId, valuePath: 'https://x.example/1.png' });
  await send('DELETE', `/parts/details/${id}`);
  const { tableName, description } = lastDeleted();
  expect([sectionOf(tableName), JSON.parse(description)]).toEqual([
    'ORDER_AND_INVENTORY',
    { valuePath: 'https://x.example/1.png' },
  ]);
});

it('brings lines back to where they stood, though the others were moved since', async () => {
  const { repair } = await addCustomer('4155550121');
  const items = async () => (await send<Repair>('GET', `/repair/${repair.id}`)).body.items!;
  for (const type of ['GH_START', 'L', 'P', 'GH_END', 'GH_START', 'L', 'GH_END']) {
    await post<RepairItem>('/repairItem', { repairId: repair.id, type });
  }
  const before = (await items()).map(({ id }) => id);
  const [start, labor, part, end] = before.slice(-7);
  for (const id of [start, end, labor, part]) await send('DELETE', `/repairItem/${id}`);
  const numbers = (await items()).map(({ id }, place) => ({ id, lineNo: place + 1 }));
  await send('PUT', '/repairItem/rearrangeLineNo', numbers);
  for (let times = 0; times < 3; times++) bringBack();
  expect((await items()).map(({ id }) => id)).toEqual(before);
});

it('takes a heading along with the last line below it, and brings both back', async () => {
  const { repair } = await addCustomer('4155550122');
  const lines = ['Every 5,000 mi', '- Rotate tires', 'Every 60,000 mi', '- Change fluid', '- Replace filter', 'Wipers'];
  const known = (await send<Repair>('GET', `/repair/${repair.id}`)).body.items!.length;
  const names = async () =>
    (await send<Repair>('GET', `/repair/${repair.id}`)).body.items!.slice(known).map((item) => item.workDescription);
  const ids: number[] = [];
  for (const workDescription of lines) {
    const type = workDescription.startsWith('Every') ? 'GH' : 'L';
    ids.push((await post<RepairItem>('/repairItem', { repairId: repair.id, type, workDescription })).id);
  }
  for (const place of [3, 4]) await send('DELETE', `/repairItem/${ids[place]}`);
  expect(await names()).toEqual([lines[0], lines[1], lines[5]]);
  for (let times = 0; times < 2; times++) bringBack();
  expect(await names()).toEqual(lines);
});

it('brings a group back with its end, and orders a part again that others have got', async () => {
  const { vehicle, repair } = await addCustomer('4155550113');
  const add = (line: object) => post<RepairItem>('/repairItem', { repairId: repair.id, ...line });
  const lines = async () => (await send<Repair>('GET', `/repair/${repair.id}`)).body.items!.map(({ type }) => type);
  const start = await add({ type: 'GH_START', workDescription: 'Brakes' });
  await add({ type: 'L' });
  const end = await add({ type: 'GH_END' });
  const before = await lines();
  for (const { id } of [start, end]) await send('DELETE', `/repairItem/${id}`);
  expect(await lines()).toHaveLength(before.length - 2);
  const { description } = lastDeleted();
  expect(JSON.parse(description)).toEqual({
    workDescription: 'Brakes',
    invoice: repair.invoice,
    vehicle: vehicle.modelMake,
    timeStarted: repair.timeStarted,
  });
  // A group that stood below it has been dragged to the top meanwhile.
  const items = async () => (await send<Repair>('GET', `/repair/${repair.id}`)).body.items!;
  const other = [await add({ type: 'GH_START' }), await add({ type: 'P' }), await add({ type: 'GH_END' })];
  const otherIds = other.map(({ id }) => id);
  const rest = (await items()).filter(({ id }) => !otherIds.includes(id));
  const positions = [...other, ...rest].map(({ id }, place) => ({ id, lineNo: place + 1 }));
  await send('PUT', '/repairItem/rearrangeLineNo', positions);
  bringBack();
  expect(await lines()).toEqual(['GH_START', 'P', 'GH_END', ...before]);

  const battery = { partNumber: 'BAT-1', status: 'received', qty: 1, transactionDate: 1 };
  const { id: orderId } = await post<PartOrder>('/parts/order', battery);
  const line = { type: 'P', partNumber: 'BAT-1', qty: 1, orderId };
  await send('DELETE', `/repairItem/${(await add(line)).id}`);
  await add(line);
  const { id } = lastDeleted();
  bringBack(id);
  const orders = store.open(partOrderTable).find({ shopId, partNumber: 'BAT-1' });
  expect(orders.map(({ status, qtyCurrent }) => [status, qtyCurrent])).toEqual([
    ['received', 0],
    ['suggested', 0],
  ]);
});

it('brings an invoice back in the money that it was paid in, whatever the shop counts in by now', async () => {
  const { vehicle } = await addCustomer('4155550129');
  const { id } = await post<Repair>('/repair', { vehicleId: vehicle.id });
  await send('PUT', '/repair', { id, status: 'F' });
  await send('DELETE', `/vehicle/${vehicle.id}`);
  await send('PUT', '/shop', { id: shopId, metricCurrency: 'EUR' });
  bringBack();
  expect((await send<Repair>('GET', `/repair/${id}`)).body.currency).toBe('USD');
  await send('PUT', '/shop', { id: shopId, metricCurrency: 'USD' });
});
