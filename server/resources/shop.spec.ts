/*
 * These tests drive a shop's own data through requests: signing up, saving its record and
 * timetable, and retaxing its orders after a change of rates. Most share one server, while the
 * limit on sign-ups and the filling in of a currency use an instance of their own. Several tests
 * sign up a shop first and then log in as its worker, because the shop's id and the rights being
 * checked come with that login. Expected values often differ in form from what was sent, since
 * normalising the input is part of what is checked.
 */
import { afterAll, expect, it } from 'vitest';
import type { PriceCalc, PriceCalcMatrix } from '#model/price-calc';
import type { Repair } from '#model/repair';
import type { OrderToTax, Shop, ShopTaxes, ShopTimetable } from '#model/shop';
import type { ShopConfig } from '#model/shop-config';
import type { Worker } from '#model/worker';
import { createApp } from '../frame/app.ts';
import { shopTable } from '../tables/shop.ts';
import { openTestShop, startTestServer } from '../testing.ts';

const server = await startTestServer();
afterAll(() => server.stop());

/**
 * Logs in without a token first, then returns a client that carries the token received, along with
 * the id of the worker's shop.
 */
async function signIn(phoneNumber: string, password: string) {
  const { body } = await server.as().send<Worker>('POST', '/auth/worker/login', { phoneNumber, password });
  return { client: server.as(body.token), shopId: body.shopId };
}

it('saves a record that a screen read long ago without undoing what has its own requests', async () => {
  const grace = await server.signIn('Grace');
  const { body: old } = await grace.get<Shop>('/shop/100');
  // Although a GET, this request changes the shop: it sets the invoice template that the stale
  // record below must not put back.
  await grace.get('/invoice/choose?nameInvoice=Modern&nameImg=x');
  await grace.send('PUT', '/shop/100/status', { status: 'N' });

  // `old` still holds the former template and status, and both are expected to survive. The comma
  // in '8,75' is read as a decimal point, and an undefined rate is left out of the JSON, so the
  // stored one stays.
  const { body: saved } = await grace.send<Shop>('PUT', '/shop', { ...old, taxParts: '8,75', rateStandard: undefined });
  expect(saved).toEqual({ ...old, taxParts: 8.75, invoiceTemplate: 'Modern', status: 'N' });
});

it('signs up a shop whose workers can start at once', async () => {
  const first = { workerPhoneNumber: '52 5555 0100', passcode: 'secret', nameFirst: 'Eva', email: 'eva@east.example' };
  const request = {
    ...first,
    companyName: 'East',
    addressCountry: 'MX',
    officePhoneNumber: '525555550199',
    workerLanguage: 'ES',
  };
  const { body } = await server.as().send<object>('POST', '/shop/signupShop?overwrite=false', request);
  // The spaces are gone from the number, and it is this form that the login below uses.
  expect(body).toEqual({ saved: true, workerPhoneNumber: '5255550100' });
  expect((await server.as().send('POST', '/shop/signupShop', request)).status).toBe(409);
  // Name and spelling of the number differ; its digits are the same as those of East's office
  // phone, and that is enough to find the shop.
  const alike = { companyName: 'Other', phoneNumber: '+52 5555 550199' };
  expect((await server.as().send('POST', '/shop/findShopByNameAndAddress', alike)).body).toMatchObject([
    { companyName: 'East' },
  ]);

  const { client: eva, shopId } = await signIn('5255550100', 'secret');
  const shop = (await eva.get<Shop>(`/shop/${shopId}`)).body;
  const preferred = (await eva.get<ShopConfig[]>('/shop/config/findByAppArea?appArea=CUSTOMIZATION')).body;
  expect(preferred).toMatchObject([{ paramName: 'PREFERRED_LANGUAGE', paramValue: 'ES' }]);
  expect(shop).toMatchObject({ metricCurrency: 'MXN' });
  expect(shop).toMatchObject({ companyName: 'East', status: 'A', phones: ['525555550199'], timezone: null });
  // Sign-up gave neither street nor city, so there is no position until the address is saved.
  expect(shop.latitude).toBeNull();
  const address = { addressStreet: 'Calle 5', addressCity: 'Puebla' };
  const { body: moved } = await eva.send<Shop>('PUT', '/shop', { ...shop, ...address });
  expect(moved.latitude).toBeGreaterThan(0);

  const technician = { nameFirst: 'Leo', phone: '5255550101', email: 'leo@east.example', role: 'TECHNICIAN' };
  await eva.send('POST', '/auth/worker/signup', { ...technician, passcode: 'secret' });
  const { client: leo } = await signIn(technician.phone, 'secret');
  // Sends the whole record with nothing but the time zone changed, so the status depends on that
  // field.
  const setZone = async (timezone: string) => (await leo.send('PUT', '/shop', { ...moved, timezone })).status;
  // The zone was null until now, and a technician may fill it in; changing it once it is set is
  // refused.
  expect(await setZone('America/Mexico_City')).toBe(200);
  expect(await setZone('America/Tijuana')).toBe(403);

  // Whoever opens a customer or the prices first sets them up, and so may both.
  const addRule = async (client: typeof eva) => {
    const usual = { relatedTo: 'D', nameShort: 'Default' };
    const { id: pricecalcId } = (await client.send<PriceCalc>('POST', '/pricecalc', usual)).body;
    await client.send('POST', '/pricecalc/matrix', { pricecalcId, priceFrom: 0.01, priceTo: -1 });
    return (await client.get<PriceCalcMatrix[]>(`/pricecalc/${pricecalcId}/matrices`)).body.map(({ id }) => id);
  };
  const rule = await addRule(eva);
  expect(rule).toHaveLength(1);
  // The second worker sends the same two requests and gets the same single row, so repeating the
  // setup adds no duplicate.
  expect(await addRule(leo)).toEqual(rule);
});

it('counts miles wherever cars do', async () => {
  const british = { workerPhoneNumber: '447700900123', email: 'jo@leeds.example', addressCountry: 'GB' };
  await server.signInElsewhere(british);
  const { client, shopId } = await signIn(british.workerPhoneNumber, 'elsewhere');
  expect((await client.get<Shop>(`/shop/${shopId}`)).body.metric).toBe('USA');
});

it('founds only so many shops from one address', async () => {
  // A server of its own keeps these 22 sign-ups away from the other tests, and it runs with test
  // mode off.
  const town = await startTestServer({ testMode: false });
  const found = async (number: number) => {
    const first = { workerPhoneNumber: `1415555${1000 + number}`, passcode: 'secret', nameFirst: 'Al' };
    return (await town.as().send('POST', '/shop/signupShop', { ...first, companyName: 'Al', addressCountry: 'US' }))
      .status;
  };
  // The numbers run from 14155551000 to 14155551021, so no sign-up is refused for a repeated
  // phone. Of 22 sent at once 20 pass; which two get 429 doesn't matter.
  const statuses = await Promise.all(Array.from({ length: 22 }, (_, number) => found(number)));
  expect(statuses.filter((status) => status !== 200)).toEqual([429, 429]);
  await town.stop();
});

it('keeps a week whose days end at midnight, and none with half a day or a time that there is not', async () => {
  const grace = await server.signIn('Grace');
  const save = (openTime: string | null, closeTime: string | null) =>
    grace.send<ShopTimetable>('PUT', '/shop/100/timetable', { workHours: [{ dayCode: 'FR', openTime, closeTime }] });
  const { body } = await save('9:05', '24:00');
  // One day was sent, but a week comes back, starting on Sunday, which puts Friday at index 5.
  expect(body.workHours[5]).toMatchObject({ dayCode: 'FR', openTime: '09:05', closeTime: '24:00' });
  for (const [open, close] of [
    ['9:00', '24:30'],
    ['9:00', null],
  ]) {
    expect((await save(open, close)).status).toBe(400);
  }
});

it('gives a shop without a currency that of its country', async () => {
  const { store, settings, worker, close } = await openTestShop();
  // Written straight into the store, because the currency is filled in when an app is created on
  // it, not by a request.
  store.open(shopTable).merge({ id: worker.shopId, metricCurrency: null, addressCountry: 'BR' });
  const next = await createApp(store, settings, { notifyShop: () => undefined });
  expect(store.open(shopTable).get(worker.shopId)!.metricCurrency).toBe('BRL');
  await next.close();
  await close();
});

it('asks for the open orders whose taxes a shop has changed, and for none that somebody relies on', async () => {
  const eve = await server.signInElsewhere();
  const { vehicleId } = await eve.addCar();
  // The part is added before the changes are applied, so an order is finished or paid with its
  // line of 100 already in it.
  const order = async (changes: Partial<Repair> = {}, status = 'SG') => {
    const { id } = (await eve.send<Repair>('POST', '/repair', { vehicleId, status: 'I' })).body;
    const filter = { repairId: id, type: 'P', workDescription: 'Filter', workPrice: 100, status };
    await eve.send('POST', '/repairItem/', filter);
    await eve.send('PUT', '/repair', { id, ...changes });
    return id;
  };
  const totalOf = async (id: number) => (await eve.get<Repair>(`/repair/${id}`)).body.totalAmount;
  // Saves the new rate, asks with the former one and sends the listed orders back to be taxed. It
  // uses `shopId`, declared further down, so it can't be called before that line has run.
  const ask = async (taxParts: number, former: ShopTaxes) => {
    await eve.send('PUT', '/shop', { id: shopId, taxParts });
    const query = new URLSearchParams({ taxLabor: '0', taxParts: String(former.taxParts) });
    const orders = (await eve.get<OrderToTax[]>(`/shop/ordersToTax?${query}`)).body;
    await eve.send('PUT', '/shop/ordersToTax', { orders, former });
    return orders.map(({ id, isUntaxed }) => [id, isUntaxed]);
  };
  const [open, finished, approved] = [await order(), await order({ status: 'F' }), await order({}, 'AP')];
  const { shopId } = (await eve.get<Repair & { shopId: number }>(`/repair/${open}`)).body;
  // The finished order and the one with an approved line are left out and stay at 100; the open
  // one goes to 108.
  expect(await ask(8, { taxLabor: 0, taxParts: 0 })).toEqual([[open, true]]);
  expect(await Promise.all([open, finished, approved].map(totalOf))).toEqual([108, 100, 100]);

  // Created while the shop's rate is 8, so the partly paid order already stands at 108 and has to
  // stay there.
  const [exempt, own, paid] = [
    await order({ taxPrcParts: 0 }),
    await order({ taxPrcParts: 5 }),
    await order({ amountPaid: 20 }),
  ];
  // The open order carries the former 8 and isn't untaxed; the one at 0 is listed as untaxed. A
  // rate of 5 is neither, so that order isn't asked for and keeps its 105.
  expect(await ask(10, { taxLabor: 0, taxParts: 8 })).toEqual([
    [open, false],
    [exempt, true],
  ]);
  expect(await Promise.all([open, own, paid].map(totalOf))).toEqual([110, 105, 108]);
});
