import sharp from 'sharp';
import { afterAll, expect, it } from 'vitest';
import type { Owner } from '#model/owner';
import type { Repair } from '#model/repair';
import type { ImportMode } from '#model/report';
import type { Shop } from '#model/shop';
import { startTestServer } from '../testing.ts';

const server = await startTestServer();
afterAll(() => server.stop());

it('leaves on an invoice what the shop said and granted when it was finished', async () => {
  const eve = await server.signInElsewhere();
  const { vehicleId } = await eve.addCar();
  const order = async () => (await eve.send<Repair & { shopId: number }>('POST', '/repair', { vehicleId })).body;
  const { id, shopId } = await order();
  const { id: undone } = await order();
  const move = (repairId: number, status: string, how = '') =>
    eve.send('PUT', `/repair${how}`, { id: repairId, status });
  const set = (changes: Partial<Shop>) => eve.send('PUT', '/shop', { id: shopId, ...changes });
  const open = async (repairId = id) => {
    const path = `/deze-ravo/worker/invoice/view?repairId=${repairId}&language=EN&pubtoken=${eve.token}`;
    return (await fetch(server.address + path)).text();
  };
  const logoOf = async () => /<img src="(.*?)"/.exec(await open())?.[1];
  const setLogo = async (background: string) => {
    const picture = sharp({ create: { width: 9, height: 9, channels: 3, background } });
    return eve.send('POST', '/shop/logo', (await picture.png().toBuffer()).toString('base64'));
  };
  const read = async (repairId = id) => {
    const paper = await open(repairId);
    const said = ['Old Road', 'New Road', 'Kim Autos', 'Kim Auto', '24 months', '6 months', 'Drive safely', 'Bye'];
    return said.filter((text) => paper.includes(text) && !(text === 'Kim Auto' && paper.includes('Kim Autos')));
  };
  const former = { companyName: 'Kim Autos', addressStreet: 'Old Road 1' };
  await set({ ...former, invoiceStaticText: '24 months', invoiceFooter: 'Drive safely' });
  await setLogo('red');
  await move(id, 'F');
  await move(undone, 'F');
  const logo = await logoOf();
  expect(logo).toContain('data:image');
  const first = ['Old Road', 'Kim Autos', '24 months', 'Drive safely'];
  expect(await read()).toEqual(first);

  await set({
    companyName: 'Kim Auto',
    addressStreet: 'New Road 2',
    invoiceStaticText: '6 months',
    invoiceFooter: 'Bye',
  });
  await setLogo('blue');
  expect(await logoOf()).toBe(logo);
  // Also when something is corrected; what wasn't finished after all gets those of its own day.
  await move(id, 'C');
  await move(id, 'F');
  await move(undone, 'C', '?wasFinished=false');
  await move(undone, 'F');
  expect(await read()).toEqual(first);
  expect(await read(undone)).toEqual(['New Road', 'Kim Auto', '6 months', 'Bye']);

  // The name was mistyped, and the shop has moved.
  expect((await eve.send('POST', '/shop/terms/isOnInvoices', former)).body).toBe(true);
  await eve.send('POST', '/shop/terms', { companyName: former.companyName });
  expect(await read()).toEqual(['Old Road', 'Kim Auto', '24 months', 'Drive safely']);
});

it('shows on imported invoices what a new shop says of itself later', async () => {
  const ida = await server.signInElsewhere({
    workerPhoneNumber: '14155550177',
    companyName: 'Ida',
    email: 'i@da.example',
  });
  const take = async (mode: ImportMode, text: string) => {
    await ida.send('POST', `/report/uploadCustomerData?mode=${mode}`, Buffer.from(text).toString('base64'));
    const progress = async () => (await ida.get(`/report/importStatus?mode=${mode}`)).body;
    await expect.poll(progress).toMatchObject({ bar: 100 });
  };
  await take('OWNER', 'Last name,Phone\nPaz,(209) 555-6001');
  await take('VEHICLE', 'Phone,VIN\n(209) 555-6001,X1');
  await take('REPAIR_ITEM', 'Invoice,VIN,Finished,Type,Description,Quantity,Price\n7,X1,01/05/2024,Labor,Oil,1,50');
  const [{ vehicles }] = (await ida.send<Required<Owner>[]>('POST', '/owner/ownerVehicles', {})).body;
  const [{ id, shopId }] = (await ida.get<Repair[]>(`/vehicle/${vehicles[0].id}/repairs`)).body;
  await ida.send('PUT', '/shop', { id: shopId, addressStreet: 'New Road 2' });
  const path = `/deze-ravo/worker/invoice/view?repairId=${id}&language=EN&pubtoken=${ida.token}`;
  expect(await (await fetch(server.address + path)).text()).toContain('New Road 2');
});
