import { afterAll, expect, it } from 'vitest';
import type { MaintenanceRepair } from '#model/maintenance';
import type { Repair, RepairItem } from '#model/repair';
import { startTestServer } from '../testing.ts';

const server = await startTestServer();
afterAll(() => server.stop());

it('says nowhere that a car was in a shop today once the day of its maintenance elsewhere is corrected', async () => {
  const grace = await server.signIn();
  const { vehicleId } = await grace.addCar();
  const today = { vehicleId, maintenanceMileage: 30_000, timeStarted: Date.now() };
  const { body } = await grace.send<MaintenanceRepair>('POST', '/repair/maintenance', today);
  const timeEnded = Date.UTC(2025, 4, 5, 12);
  await grace.send('PUT', '/repair/maintenance', { ...body, timeEnded });
  const [{ timeStarted }] = (await grace.get<MaintenanceRepair[]>(`/repair/maintenanceRepairs/${vehicleId}`)).body;
  expect(timeStarted).toBe(timeEnded);
});

it('serves with the next order what was refused before and is done there', async () => {
  const grace = await server.signIn();
  const { vehicleId } = await grace.addCar();
  const post = async <T>(path: string, body: object) => (await grace.send<T>('POST', path, body)).body;
  const first = await post<Repair>('/repair', { vehicleId });
  const due = { repairId: first.id, type: 'L', workDescription: '- Inspect brakes', maintenanceId: 4, status: 'RJ' };
  await post<RepairItem>('/repairItem', due);
  await grace.send('PUT', '/repair', { id: first.id, maintenanceMileage: '30000,M12', status: 'F' });
  const next = await post<Repair>('/repair', { vehicleId });
  await grace.send('PUT', '/repair', { id: next.id, maintenanceMileage: '35000' });
  await post(`/repair/${next.id}/previous/copyRejectedItems`, {});
  const [, served] = (await grace.get<MaintenanceRepair[]>(`/repair/maintenanceRepairs/${vehicleId}`)).body;
  const line = expect.objectContaining({ maintenanceId: 4, status: 'SG' });
  expect(served).toMatchObject({ id: next.id, maintenanceMileage: '35000, 30000, M12', items: [line] });
});
