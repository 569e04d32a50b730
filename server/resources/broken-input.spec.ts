import { afterAll, expect, it } from 'vitest';
import { startTestServer } from '../testing.ts';

const server = await startTestServer();
afterAll(() => server.stop());
const grace = await server.signIn();

it.each<[method: string, path: string, body: unknown, status: number]>([
  ['POST', '/vehicle/getMaintenances', { vehicleId: 110, vehicleFilter: { engineCode: null } }, 400],
  ['POST', '/vehicle/getMaintenances', { vehicleId: 110, searchTerm: 5 }, 200],
  ['POST', '/specification/filter', { vehicleId: 110, system: 5 }, 400],
  ['POST', '/repairItem/items/concern', { repairId: 200, concerns: [null] }, 400],
  ['POST', '/shop/100/process/repairs?pageSize=1e99&page=1e99', {}, 200],
  ['GET', '/refVehicle/makes?make=Ho&make=To', undefined, 200],
])('answers broken input: %s %s %j', async (method, path, body, status) => {
  expect((await grace.send(method, path, body)).status).toBe(status);
});
