import { afterAll, expect, it } from 'vitest';
import type { WsErrorlogEntry } from '#model/error-log';
import type { Repair } from '#model/repair';
import type { UnimportedRepair } from '#model/report';
import { startTestServer } from '../testing.ts';

const server = await startTestServer();
afterAll(() => server.stop());
const grace = await server.signIn('Grace');

const waiting = async () => (await grace.get<UnimportedRepair[]>('/qbo/unimported')).body;
async function synchronize() {
  expect((await grace.get('/qbo/synchronize')).status).toBe(200);
  await expect.poll(async () => (await grace.get('/qbo/checkSynchronization')).body, { timeout: 20_000 }).toBe(true);
}

it('shows the invoices to nobody who has left the shop', async () => {
  const marcus = await server.signIn('Marcus');
  const service = (await marcus.get<string>('/qbo/auth')).body;
  expect((await fetch(service)).status).toBe(200);
  await grace.send('DELETE', `/worker/${marcus.worker.id}`);
  expect((await fetch(service)).status).toBe(404);
});

it('sends each finished invoice once, and what was refused once it is corrected', async () => {
  expect((await grace.get('/qbo/synchronize')).status).toBe(409);
  const service = (await grace.get<string>('/qbo/auth')).body;
  await fetch(service, { method: 'POST', body: 'consent=yes\r\n', headers: { 'content-type': 'text/plain' } });
  expect((await grace.get('/qbo/checkKeysValidity')).body).toBe(true);
  await synchronize();
  expect(await waiting()).toEqual([]);

  const { vehicleId, ownerId } = await grace.addCar({ nameLast: '' });
  const { id, invoice } = (await grace.send<Repair>('POST', '/repair', { vehicleId })).body;
  const line = { repairId: id, type: 'OT', workDescription: 'Towing', workPrice: 80, workTax: 0 };
  await grace.send('POST', '/repairItem', line);
  await grace.send('PUT', '/repair', { id, status: 'F' });
  await synchronize();
  const log = async () => (await grace.get<WsErrorlogEntry[]>('/wsErrorlog/lastExecution?execType=QBO')).body;
  const related = { relatedTable: 'REPAIR', relatedColumn: String(invoice), relatedRecord: String(id) };
  expect(await log()).toMatchObject([{ errorCode: 'QB-01', ...related }]);

  await grace.send('PUT', '/owner', { id: ownerId, nameLast: 'Quinn' });
  await synchronize();
  await synchronize();
  expect(await log()).toEqual([]);
  expect(await waiting()).toEqual([]);
  const books = await (await fetch(service)).text();
  expect(books.split(`${invoice} Quinn: 80.00`).length).toBe(2);

  // Corrected after it was sent.
  await grace.send('PUT', '/repair', { id, status: 'C' });
  await grace.send('POST', '/repairItem', line);
  await grace.send('PUT', '/repair', { id, status: 'F' });
  expect(await waiting()).toMatchObject([{ id, totalAmount: 160 }]);
  await synchronize();
  expect(await waiting()).toEqual([]);
  const corrected = await (await fetch(service)).text();
  expect(corrected.match(new RegExp(`${invoice} Quinn: .*(?=<)`, 'g'))).toEqual([`${invoice} Quinn: 160.00 USD`]);

  // Whatever else changes what stands there.
  const read = async () => (await (await fetch(service)).text()).match(/(?<=<h2>)\d+ Qui.*(?=<)/g);
  for (const [change, expected] of [
    [() => grace.send('PUT', '/repair', { id, invoice: 90_210 }), '90210 Quinn: 160.00 USD'],
    [() => grace.send('PUT', '/owner', { id: ownerId, nameLast: 'Quint' }), '90210 Quint: 160.00 USD'],
    [() => grace.send('DELETE', `/owner/${ownerId}`), '90210 Quint: 0.00 USD'],
  ] as const) {
    expect((await change()).status).toBe(200);
    expect(await waiting()).toMatchObject([{ id }]);
    await synchronize();
    expect([await waiting(), await read()]).toEqual([[], [expected]]);
  }
});
