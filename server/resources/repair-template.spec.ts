/*
 * Checks which terms a template's lines get when they are added to a real order: tax and hourly
 * rates come from the order, the customer and the day, unless somebody typed them. Both tests
 * build a template over the server's own requests, add it to a new repair and read the lines in
 * their order. The clock is mocked in the second test, as weekday and Sunday rates differ, and is
 * restored after each.
 */
import { afterAll, afterEach, expect, it, vi } from 'vitest';
import type { ShopRate } from '#model/price-calc';
import type { Repair, RepairItem } from '#model/repair';
import { TEMPLATE_VEHICLE_ID } from '#model/vehicle';
import { startTestServer } from '../testing.ts';

const server = await startTestServer();
afterAll(() => server.stop());
afterEach(() => vi.restoreAllMocks());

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
  // The empty tax becomes that of the order's parts, while the typed 3 stays.
  expect(items!.map(({ workTax }) => workTax)).toEqual([taxPrcParts, 3]);
  // The first charge keeps following the order: without tax on parts it drops to 0, and the typed
  // 3 still stands.
  await grace.send('PUT', '/repair', { id, taxPrcParts: 0 });
  const exempt = (await grace.get<Repair>(`/repair/${id}`)).body;
  expect(exempt.items!.map(({ workTax }) => workTax)).toEqual([0, 3]);
});

it('charges the rate of the customer and the day for what nobody has typed into a template', async () => {
  const eve = await server.signInElsewhere();
  const create = async (path: string, body: object) => (await eve.send<{ id: number }>('POST', path, body)).body.id;
  const fleet = { customerGroup: 'Fleet', rateStandard: 85, rateOvertime: 120 };
  const { id: shopRateId, shopId } = (await eve.send<ShopRate>('POST', '/shop/rate', fleet)).body;
  const setRates = (rateStandard: number, rateDiagnostic = 150) =>
    eve.send('PUT', '/shop', { id: shopId, rateStandard, rateDiagnostic, rateOvertime: 171 });
  const templateId = await create('/repair', { vehicleId: TEMPLATE_VEHICLE_ID });
  const add = (line: Partial<RepairItem>) => create('/repairItem', { repairId: templateId, workHours: 1, ...line });
  // With 131 as standard and 171 as overtime rate, those two prices count as the shop's own. 145
  // and 0 match no rate and count as typed, so a free hour stays free.
  await setRates(131);
  // The last but one was written on a Sunday.
  for (const workPrice of [131, 145, 171, 0]) await add({ type: 'L', workPrice });
  await add({ type: 'LD', workPrice: 150 });

  const [private_, van] = [await eve.addCar(), await eve.addCar({ companyName: 'Tenvan' })];
  await eve.send('PUT', '/connection', { ownerId: van.ownerId, shopRateId });
  const pricesFor = async ({ vehicleId }: { vehicleId: number }) => {
    const id = await create('/repair', { vehicleId });
    const { items } = (await eve.get<Repair>(`/repair/${id}/addRepairTemplate?templateId=${templateId}`)).body;
    return items!.map(({ workPrice }) => workPrice);
  };
  // A Wednesday, so standard rates apply; four days later it is Sunday.
  const wednesday = Date.parse('2027-01-06T20:00Z');
  vi.spyOn(Date, 'now').mockReturnValue(wednesday);
  expect(await pricesFor(private_)).toEqual([131, 145, 131, 0, 150]);
  // The fleet pays its 85 where the shop's rate stood. Its group names no diagnostic rate, so
  // those hours stay at the shop's 150.
  expect(await pricesFor(van)).toEqual([85, 145, 85, 0, 150]);
  // What somebody has typed is the shop's rate now.
  await setRates(145);
  expect(await pricesFor(van)).toEqual([85, 145, 85, 0, 150]);
  // The template itself follows the shop: 131 and 171 now read 145 like the typed one, the free
  // hour adds nothing, and diagnostics add 150.
  expect((await eve.get<Repair>(`/repair/${templateId}`)).body).toMatchObject({ totalAmount: 145 * 3 + 150 });
  vi.spyOn(Date, 'now').mockReturnValue(wednesday + 4 * 86_400_000);
  // On Sunday the overtime rate of 120 replaces each rate nobody typed, diagnostics included.
  expect(await pricesFor(van)).toEqual([120, 145, 120, 0, 120]);
});
