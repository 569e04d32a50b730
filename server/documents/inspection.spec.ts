import { afterAll, expect, it } from 'vitest';
import type { VehicleInspection } from '#model/inspection';
import type { Repair, RepairItem } from '#model/repair';
import { startTestServer } from '../testing.ts';

const server = await startTestServer();
afterAll(() => server.stop());

it('tells what was found and where, to the customer in their own language', async () => {
  const grace = await server.signIn('Grace');
  const { vehicleId } = await grace.addCar({ nameLast: 'Quinn', email: 'quinn@example.com', language: 'ES' });
  const { id: repairId } = (await grace.send<Repair>('POST', '/repair/quota', { vehicleId })).body;
  await grace.send('PUT', '/repair', { id: repairId, odometer: 41234 });
  const { id: repairItemId } = (await grace.send<RepairItem>('POST', '/repairItem', { repairId, type: 'LD' })).body;
  // Since then the car has gone on.
  await grace.send('PUT', '/vehicle', { id: vehicleId, odometer: 52345 });
  const found = {
    inLights: 'R',
    inAc: 'N',
    inHeating: 'G',
    uhOther: 'Y-<b>Hose</b>',
    uvOther: 'R-',
    comments: 'Soon, please',
  };
  const record = { ...found, title: 'Short check', vehicleId, repairItemId, dateCheck: Date.now() };
  const { id } = (await grace.send<VehicleInspection>('POST', '/vehicle/inspection', record)).body;
  const damage = { vehicleId, side: 'TOP', pointX: 12, pointY: 34, pointType: 'CR', severity: 'RED' };
  await grace.send('POST', '/vehicle/bodydamage', { ...damage, description: 'Sunroof' });

  const mailed = async (to: 'owner' | 'worker') => {
    expect((await grace.get(`/${to}/inspection?inspectionId=${id}&language=EN`)).status).toBe(200);
    const outbox = await (await fetch(`${server.address}/outbox`)).text();
    const links = [...outbox.matchAll(/http\S+\/document\/[\w-]+/g)].map(([link]) => link);
    return Promise.all(links.map(async (link) => (await fetch(link)).text()));
  };
  const [spanish] = await mailed('owner');
  for (const text of [
    'Inspección',
    'Luces',
    '&lt;b&gt;Hose',
    'Soon, please',
    'Otro, bajo el vehículo',
    '41,234',
    'left: 12%; top: 34%',
    'Sunroof',
  ]) {
    expect(spanish).toContain(text);
  }
  expect(spanish).not.toContain('A/C');
  expect((await mailed('worker')).some((page) => page.includes('Lights'))).toBe(true);
});
