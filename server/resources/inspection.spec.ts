import { afterAll, expect, it } from 'vitest';
import type { VehicleInspection } from '#model/inspection';
import type { Repair, RepairItem } from '#model/repair';
import type { WorkerPermission } from '#model/worker';
import { startTestServer } from '../testing.ts';

const server = await startTestServer();
afterAll(() => server.stop());

it('lets a technician inspect a car, but neither open nor change the settings', async () => {
  const dan = await server.signIn('Dan');
  // The client asks for these before it sends an inspection.
  const [rights] = (await dan.get<WorkerPermission[]>(`/worker_permission/${dan.worker.id}`)).body;
  const needed = { myGet: 'n', myCreate: 'y', myUpdate: 'y', myDelete: 'y' };
  expect(rights).toMatchObject({ appSection: 'CONFIGURATIONS', ...needed });

  const { vehicleId } = await dan.addCar();
  const { id: repairId } = (await dan.send<Repair>('POST', '/repair', { vehicleId })).body;
  const { id: repairItemId } = (await dan.send<RepairItem>('POST', '/repairItem', { repairId, type: 'LD' })).body;
  const template = (await dan.get<VehicleInspection[]>('/shop/100/inspectionTemplates')).body[0];
  const copy = { ...template, inLights: null, vehicleId, repairItemId };
  const created = (await dan.send<VehicleInspection>('POST', '/vehicle/inspection', copy)).body;
  // Somebody else opens the same line.
  expect((await dan.send('POST', '/vehicle/inspection', copy)).body).toEqual(created);
  const saved = await dan.send<VehicleInspection>('PUT', '/vehicle/inspection', { ...created, inLights: 'R' });
  expect(saved).toMatchObject({ status: 200, body: { id: created.id, repairItemId, inLights: 'R' } });
  expect((await dan.send('DELETE', `/vehicle/inspection/${created.id}`)).status).toBe(200);

  const settings: [method: string, path: string, body?: object][] = [
    ['PUT', '/vehicle/inspection', { ...template, price: 1 }],
    ['POST', '/vehicle/inspection', { title: 'Mine' }],
    ['DELETE', `/vehicle/inspection/${template.id}`],
    ['PUT', '/worker_permission/list', [{ ...rights, myGet: 'y' }]],
  ];
  for (const [method, path, body] of settings) expect((await dan.send(method, path, body)).status).toBe(403);
});
