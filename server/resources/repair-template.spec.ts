import { afterAll, expect, it } from 'vitest';
import type { Repair } from '#model/repair';
import { TEMPLATE_VEHICLE_ID } from '#model/vehicle';
import { startTestServer } from '../testing.ts';

const server = await startTestServer();
afterAll(() => server.stop());

it('taxes another charge that comes out of a template without a tax like parts', async () => {
  const grace = await server.signIn();
  const begin = async (vehicleId: number) => (await grace.send<Repair>('POST', '/repair', { vehicleId })).body;
  const { id: templateId } = await begin(TEMPLATE_VEHICLE_ID);
  for (const workTax of ['', 3]) {
    const line = { repairId: templateId, type: 'OT', workDescription: 'Disposal', workTax };
    await grace.send('POST', '/repairItem', line);
  }
  const { id, taxPrcParts } = await begin((await grace.addCar()).vehicleId);
  const { items } = (await grace.get<Repair>(`/repair/${id}/addRepairTemplate?templateId=${templateId}`)).body;
  expect(items!.map(({ workTax }) => workTax)).toEqual([taxPrcParts, 3]);
});
