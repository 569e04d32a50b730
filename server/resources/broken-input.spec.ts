/*
 * Sends values of the wrong type, size or shape to many routes and checks that each gets the
 * expected answer instead of a crash. The table rows run one after the other against one server,
 * with the car and the repair that are set up first. The last test makes two templates grow by
 * adding them to each other until the server refuses.
 */
import { afterAll, expect, it } from 'vitest';
import type { Repair } from '#model/repair';
import { startTestServer } from '../testing.ts';

const server = await startTestServer();
afterAll(() => server.stop());
const grace = await server.signIn();
/**
 * Awaited at the top level because the rows below use these ids while the table is being built,
 * before any test runs.
 */
const { ownerId, vehicleId } = await grace.addCar();
const { id: repairId } = (await grace.send<Repair>('POST', '/repair', { vehicleId })).body;
/**
 * Needs a shop with at least two templates. Both are used again in the last test.
 */
const [{ id: templateId }, { id: otherId }] = (
  await grace.get<Repair[]>(`/shop/${grace.worker.shopId}/repairTemplates`)
).body;

let endless: unknown = 'x';
// Ends as 500 lists inside each other, to try code that descends into what it is sent.
for (let depth = 0; depth < 500; depth++) endless = [endless];

// Rows without a code check the status alone. Those that expect 200 want odd input to be coped
// with: names like constructor and __proto__ exist on every plain object, so a careless lookup
// would find something. Lengths are judged by field as well as by request: 1001 characters are too
// long for a last name, while 50,000 pass as notes, and two million exceed what the route accepts
// at all. 8.64e15 is the last millisecond a Date can hold.
it.each<[method: string, path: string, body: unknown, status: number, code?: string]>([
  ['POST', '/vehicle/getMaintenances', { vehicleId, vehicleFilter: { engineCode: null } }, 400],
  ['POST', '/vehicle/getMaintenances', { vehicleId, searchTerm: 5 }, 200],
  ['GET', '/repair/getByPartNumber?partNumber=1&date=GE2026-13-45', undefined, 400],
  ['POST', '/report/financialTable', { startTimeEpoch: 0, endTimeEpoch: 8.64e15 }, 400],
  ['POST', '/parts/order/ordersList', { status: { a: 1 } }, 200],
  ['POST', '/parts/order/preparePartsTechOrder', { partNumber: '57356', manufacturer: true }, 200],
  ['POST', '/parts/spec/searchByParametersWithPaging', { description: 'filter', supplierIds: 5 }, 200],
  ['POST', '/parts/inventory/inventoryList', { qtyStatus: '__proto__', partNumber: 5 }, 200],
  ['POST', '/shopSupplier', { supplierId: 'NAPA', username: 'a', password: 'b', credentials: 0 }, 200],
  [
    'POST',
    '/diagnostic/saveDiagnostic',
    { repairItem: { repairId }, graphs: [{ id: 1, timeStart: 1, diagnosticPids: null }] },
    200,
  ],
  ['POST', '/specification/filter', { vehicleId, system: 5 }, 400],
  ['POST', '/repairItem/items/concern', { repairId, concerns: [null] }, 400],
  ['POST', '/shop/100/process/repairs?pageSize=1e99&page=1e99', {}, 200],
  ['POST', '/shop/100/process/repairs?after=[1]', {}, 400],
  ['POST', '/owner/ownerVehicles?after={}', {}, 400],
  ['GET', '/refVehicle/makes?make=Ho&make=To', undefined, 200],
  ['GET', '/reference/byType?type=LBL&language=__proto__', undefined, 200],
  ['GET', '/estimate/catalog/searchCatalogsDescription?language=__proto__', undefined, 200],
  ['POST', '/device', { platform: endless }, 400],
  ['POST', '/chat', { repairId, message: 'Hi', timeSend: 1e300 }, 400],
  ['PUT', '/shop', { id: grace.worker.shopId, timezone: 'Mars/Olympus' }, 400],
  ['POST', '/shop/config', { appArea: 'constructor', paramName: 'X', paramValue: 1 }, 200],
  ['POST', '/owner/ownerVehicles', { ownerNameLast: { toString: 1 } }, 400],
  ['POST', '/auth/worker/signup', { nameFirst: 'Al', email: 'al@mail.example', role: 'constructor' }, 200],
  ['PUT', '/shop', { id: grace.worker.shopId, addressCountry: 'constructor' }, 200],
  ['PUT', '/repair', { id: repairId, invoice: '99999999999999999999' }, 400],
  ['PUT', '/owner', { id: ownerId, nameLast: 'x'.repeat(2_000_000) }, 413, 'TOO_LARGE'],
  ['PUT', '/owner', { id: ownerId, nameLast: 'x'.repeat(1001) }, 400, 'TOO_LONG'],
  ['PUT', '/repair', { id: repairId, notes: 'x'.repeat(50_000) }, 200],
  ['POST', '/techdoc/search', { modelMake: 'Honda', engine: '1'.repeat(300_000) }, 400, 'TOO_LONG'],
  ['GET', `/owner?phone=${'1'.repeat(6000)}`, undefined, 400, 'TOO_LONG'],
  ['POST', '/report/uploadInventory', 'x'.repeat(36_000_000), 413, 'TOO_LARGE'],
  ['POST', '/shop/logo', 'eA'.repeat(1_000_000), 400, 'INVALID_REQUEST'],
  ['GET', `/repair/${templateId}/addRepairTemplate?templateId=${templateId}`, undefined, 404, 'NOT_FOUND'],
  ['GET', '/owner/newsletter', undefined, 404, 'NO_SUCH_REQUEST'],
  ['GET', '/owners', undefined, 404, 'NO_SUCH_REQUEST'],
  ['GET', '/owner/9999', undefined, 404, 'NOT_FOUND'],
])('answers broken input: %s %s', async (method, path, body, status, code) => {
  const answer = await grace.send<{ code: string }>(method, path, body);
  // Without an expected code both second entries are undefined, so the body isn't looked at.
  expect([answer.status, code && answer.body.code]).toEqual([status, code]);
});

it('lets two templates that are added to each other grow only as long as they can be opened', async () => {
  // Gives the error code, or undefined if the template was added.
  const add = async (id: number, from: number) =>
    (await grace.get<{ code?: string }>(`/repair/${id}/addRepairTemplate?templateId=${from}`)).body.code;
  let code: string | undefined;
  // If each addition copies all items, the sizes grow like 1, 1, 2, 3, 5, 8, so 20 rounds are
  // plenty. The second addition runs only if the first gave no code.
  for (let round = 0; round < 20 && !code; round++) {
    code = (await add(templateId, otherId)) ?? (await add(otherId, templateId));
  }
  // Fails as well if no limit was met in all rounds, since the code is then still undefined.
  expect(code).toBe('TOO_LONG');
});
