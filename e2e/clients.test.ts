// @vitest-environment jsdom
import '@angular/compiler';
import { subscribe } from 'node:diagnostics_channel';
import { globSync, readFileSync } from 'node:fs';
import { provideHttpClient, withInterceptors, withXhr, withXsrfConfiguration } from '@angular/common/http';
import { inject, type Type } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { BrowserTestingModule, platformBrowserTesting } from '@angular/platform-browser/testing';
import { provideRouter } from '@angular/router';
import { ChatService } from '#core/clients/chat.service';
import { IntegrationService } from '#core/clients/integration.service';
import { OwnerService } from '#core/clients/owner.service';
import { PartsService } from '#core/clients/parts.service';
import { PaymentService } from '#core/clients/payment.service';
import { RepairItemService } from '#core/clients/repair-item.service';
import { RepairService } from '#core/clients/repair.service';
import { SignInService } from '#core/clients/sign-in.service';
import { VehicleService } from '#core/clients/vehicle.service';
import { WorkerService } from '#core/clients/worker.service';
import { WorkflowTimelineService } from '#core/clients/workflow-timeline.service';
import { AppConstants } from '#core/settings/app-constants';
import { ApiInterceptor } from '#core/http/api.interceptor';
import { WsService } from '#core/notifications/ws.service';
import { LocalStorageService } from '#core/storage/local-storage.service';
import type { NotificationMessage } from '#model/notification';
import type { PartOrder } from '#model/part-order';
import type { FastifyInstance } from 'fastify';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { WebSocket } from 'ws';
import { findCars, makeVin } from '../server/cars/cars.ts';
import { startServer } from '../server/main.ts';
import { workers } from '../server/seed/workers.ts';
import { settings } from '../server/settings.ts';
import { formOf } from '../src/app/parts/orders/rules/order-form';
import { amountsOf } from '../src/app/parts/orders/rules/order-prices';

// The client's own clients against a running server, without a screen.

const routes: string[] = [];
// Has to be in place before the server is started. Fastify announces a new instance on this
// channel, and a route declared before the hook is added would be missing from the list.
subscribe('fastify.initialization', (message) =>
  (message as { fastify: FastifyInstance }).fastify.addHook('onRoute', ({ method, url }) => {
    // Kept without the common prefix, in the form GET /owner/:id, as the clients write their
    // addresses without it too.
    routes.push(`${String(method)} ${url.replace('/deze-ravo', '')}`);
  }),
);

/**
 * The server listens on the simulated page's own host name, so cookies and requests belong to the
 * same host.
 */
const HOST = location.hostname;
/**
 * The data lives in memory, so every run starts from the same seed and leaves nothing behind.
 */
const server = await startServer({ ...settings, host: HOST, port: 8080, brokerPort: 1884, data: ':memory:' });
afterAll(() => server.stop());

/**
 * The first match serves as the pattern for every vehicle made below.
 */
const [civic] = findCars({ year: '2015', make: 'Honda', model: 'Civic' });

const get = <T>(service: Type<T>) => TestBed.inject(service);

beforeAll(async () => {
  // The sign-in below is made once for all tests, so the services that hold it must not be
  // destroyed after the first.
  TestBed.initTestEnvironment(BrowserTestingModule, platformBrowserTesting(), {
    teardown: { destroyAfterEach: false },
  });
  TestBed.configureTestingModule({
    providers: [
      provideRouter([]),
      provideHttpClient(
        withXhr(),
        withXsrfConfiguration({ cookieName: 'XSRF-TOKEN', headerName: 'X-XSRF-TOKEN' }),
        withInterceptors([(request, next) => inject(ApiInterceptor).intercept(request, next)]),
      ),
    ],
  });
  const signIn = get(SignInService);
  await signIn.checkLogin();
  // The answer has to be kept before the permissions are asked for, as that request is made by the
  // signed-in worker.
  signIn.keepSignIn(await signIn.signInUser({ phoneNumber: workers[0].phone, password: settings.demoPasscode }));
  get(LocalStorageService).setPermissions(await get(WorkerService).getWorkerPermissions());
});

/**
 * Gives each quote a VIN of its own; a repeated one would find the vehicle of an earlier test.
 */
let serial = 0;

/**
 * Goes the way of a first visit: customer, VIN, vehicle, quote. Each step needs the id or the data
 * of the one before.
 */
async function newQuote() {
  const owner = await get(OwnerService).addOwner({ nameFirst: 'Iris', nameLast: 'Quill', phone: '' }, true);
  const vin = makeVin(civic, ++serial);
  // No vehicle has this VIN yet, so the answer is decoded from the number alone.
  const [decoded] = await get(VehicleService).getVehicleByVin(vin);
  expect(decoded).toMatchObject({ vin, modelYear: 2015, modelMake: 'Honda', modelName: 'Civic' });
  const vehicle = await get(VehicleService).createVehicle(
    {
      ...decoded,
      modelTrim: civic.modelTrim,
      ownerId: owner!.id,
    },
    {},
  );
  // The same question now finds the stored vehicle with its id and owner, and only that one.
  expect(await get(VehicleService).getVehicleByVin(vin)).toMatchObject([{ id: vehicle.id, ownerId: owner!.id }]);
  return (await get(RepairService).createRepairQuota({ vehicleId: vehicle.id, description: 'Brakes' }))!;
}

it('takes a customer, a vehicle by VIN, a quote, three lines and a payment, right to the cent', async () => {
  const { id: repairId } = await newQuote();
  const items = get(RepairItemService);
  await items.addRepairItem({
    repairId,
    type: 'L',
    workDescription: 'Front brakes',
    workHours: 1.35,
    workPrice: 94.99,
  });
  await items.addRepairItem({ repairId, type: 'P', workDescription: 'Brake pads', qty: 3, workPrice: 19.99 });
  await items.addRepairItem({ repairId, type: 'OT', workDescription: 'Shop supplies', workPrice: 4.5 });

  // 1.35 h at 94.99 is 128.2365; 8.25 % of the parts is 4.947525.
  const repair = await get(RepairService).recalculateRepair(repairId);
  expect(repair).toMatchObject({ priceLabor: 128.24, priceParts: 59.97, priceOther: 4.5, taxesParts: 4.95 });
  // Each amount is rounded before the sum: 128.24 + 59.97 + 4.50 + 4.95 = 197.66. Adding the
  // unrounded values would give 197.654025 and so a cent less.
  expect(repair.totalAmount).toBe(197.66);

  await get(RepairService).updateRepair({ id: repairId, paymentMethod: 'SPLITP' }, {});
  const payment = { repairId, paymentMethod: 'CASH', payerName: 'Iris Quill', amount: 97.66 } as const;
  await get(PaymentService).createPartialPayment(payment, {});
  await get(PaymentService).createPartialPayment({ ...payment, amount: 100, paymentMethod: 'CHECK' }, {});
  // A failed payment is listed but doesn't count: 97.66 + 100 covers the total, and the 50 is left
  // out.
  await get(PaymentService).createPartialPayment({ ...payment, amount: 50, status: 'FAILED' }, {});
  expect(await get(PaymentService).getPaymentsListByRepairId(repairId)).toHaveLength(3);
  expect(await get(RepairService).getRepairById(repairId)).toMatchObject({ amountPaid: 197.66 });
});

it('asks for nothing that the server does not know', () => {
  // Reads the sources as text and collects each address that is handed to the HTTP client or to
  // generateUrl as a literal.
  const asked = globSync('src/app/**/*.ts', { exclude: ['**/*.spec.ts'] }).flatMap((file) => {
    const requests =
      /(?:\bhttp\s*\.(get|post|put|delete|ask)(?:<[^()]*>)?|generateUrl)\(\s*(['`])((?:\/|\$\{this\.shop).+?)\2/gs;
    // For generateUrl no method is captured, so it counts as a GET.
    return [...readFileSync(file, 'utf8').matchAll(requests)].map(([, method = 'get', , path]) => {
      // The clients' ask is sent as a POST.
      const verb = method === 'ask' ? 'POST' : method.toUpperCase();
      return { file, request: `${verb} ${path.replace('${this.shopPath}', '/shop/${id}').replace(/\/$/, '')}` };
    });
  });
  // Should the pattern stop matching, nothing would be unknown and the test would pass empty; this
  // keeps it from doing so.
  expect(asked.length).toBeGreaterThan(300);
  const unknown = asked.filter(({ request }) => {
    // What is filled in may be any part of an address, and a code may stand for one that the server reads.
    const route = request
      .replace(/\$\{.+?\}/g, '*')
      .replace(/(?<=\/)[^/]+/g, (part) => (part.includes('*') ? '[^/]+' : part.replace(/^[A-Z_]+$/, '($&|:\\w+)')));
    // Anchored at both ends, so method and number of segments have to agree. GET /owner/${id}
    // becomes GET /owner/[^/]+ and matches GET /owner/:id.
    return !routes.some((one) => new RegExp(`^${route}$`).test(one));
  });
  expect(unknown).toEqual([]);
});

it('opens repair documentation with the card of a library, and with no other', async () => {
  const links = get(IntegrationService);
  const link = (await links.getIntegrationByShopAndServices('TECHDOC', 'CHILTON'))!;
  // Asks for ACTIVE each time and reads back what the server made of it.
  const statusWith = async (username: string | null) => {
    await links.update({ ...link, username, status: 'ACTIVE' }, {});
    return (await links.getById(link.id)).status;
  };
  // The wrong card comes first, so that the original user name is in place again afterwards.
  expect([await statusWith('1234567890123'), await statusWith(link.username)]).toEqual(['NOT_YET', 'ACTIVE']);
});

it('adds a manufacturer that the catalog lacks, once', async () => {
  const parts = get(PartsService);
  // The second call must return the same manufacturer. The search below compares whole arrays, so
  // a duplicate would fail it.
  for (const _ of [1, 2]) expect(await parts.callManufacturerById('acme_brakes')).toMatchObject({ id: 'acme_brakes' });
  expect(await parts.callManufacturerByName('ACME')).toMatchObject([{ id: 'acme_brakes', nameFull: 'Acme brakes' }]);
});

it('finds every picture that the constants name', async () => {
  const paths = [...Object.values(AppConstants.IMAGE_PATH), AppConstants.NEX_PART_LOGO].filter((path) =>
    /png$/.test(path),
  );
  expect(paths.length).toBeGreaterThan(8);
  // A picture that is found gives an empty array, a missing one its path; flattening leaves just
  // the missing paths.
  const missing = await Promise.all(paths.map(async (path) => ((await fetch(server.address + path)).ok ? [] : path)));
  expect(missing.flat()).toEqual([]);
});

it("gives the customer a link to the repair's page without telling another host", async () => {
  const { id: repairId } = await newQuote();
  const { token } = await get(ChatService).getPubTokenForOwner(repairId);
  const site = AppConstants.PUBLIC_SITE_URL;
  const link = await get(ChatService).getShortLink(`${site}/#/publicPage/${repairId}/${token}`);
  expect(link.startsWith(`${site}/s/`)).toBe(true);
  // Fetch follows the redirect, so its final url shows where the short link leads: the client's
  // #/publicPage/ address has become the server's /public/ page.
  expect((await fetch(link.trim())).url).toBe(`${site}/public/${repairId}/${token}`);
});

it("hears of the owner's message within a second, also after the broker was away", async () => {
  const { id: repairId } = await newQuote();
  const { token } = await get(ChatService).getPubTokenForOwner(repairId);
  const heard = vi.fn<(message: NotificationMessage) => void>();
  get(WsService).subscribe(heard);
  const write = async () => {
    // Forgets earlier messages, so that only the one caused by this request can satisfy the wait.
    heard.mockClear();
    await fetch(`${server.address}/public/${repairId}/${token}`, {
      method: 'POST',
      headers: { 'content-type': 'text/plain' },
      body: 'message=Is it ready?',
    });
    await vi.waitFor(() => expect(heard).toHaveBeenCalledWith({ type: 'CHAT', payload: { repairId } }), 1000);
  };

  // The simulated page's own can't leave it.
  vi.stubGlobal('WebSocket', WebSocket);
  await get(WsService).createSocket('shop', get(LocalStorageService).getShopId());
  // The socket may not be connected yet, and a message sent before that is lost. The whole step is
  // therefore repeated, with a new message each time.
  await vi.waitFor(() => write(), 5000);
  await server.broker.stop();
  // The same port as at the start, where the client has to find the broker again by itself.
  await server.broker.start(HOST, 1884);
  await vi.waitFor(() => write(), 10_000);
  // Ends the connection before the server is stopped, so that the client doesn't try to come back.
  get(WsService).disconnect();
}, 20_000);

it('receives no part whose order a colleague has canceled meanwhile', async () => {
  const parts = get(PartsService);
  // An order without an id is created; the result is the state that this user goes on seeing.
  const seen = (await parts.callOrderSave({ id: null, transactionDate: Date.now(), status: 'shipped' }, {}))!;
  await parts.callOrderSave({ id: seen.id, status: 'canceled' }, { seen });
  // Sent with the state from before the cancellation. The server's differs, so the update is
  // refused and the error carries the colleague's version.
  const received = get(WorkflowTimelineService).updateOrder(seen.id!, { status: 'received' }, { seen });
  await expect(received).rejects.toMatchObject({ theirs: { status: 'canceled' } });
});

// Cost per piece, rounded to the cent. With all charges it is (3 × 10 + 5 + 2.10) / 3 = 12.37.
// With a quantity of 0 it is 0, since there is nothing to divide the shipping among.
it.each<[what: string, cost: number, order: Partial<PartOrder>]>([
  ['with all charges', 12.37, { qty: 3, priceUnit: 10, priceShipping: 5, priceTax: 2.1 }],
  ['in a case of six for 50.00', 8.33, { qty: 6, priceUnit: 50 / 6, type: 'C', containerSize: 6, containerPrice: 50 }],
  ['taken in without an order', 5.1, { qty: 24, priceCost: 5.1, status: 'noord_income' }],
  ['that never came', 0, { qty: 0, priceUnit: 10, priceShipping: 5 }],
])('costs a part %s the same on the screen and in the server', async (_, cost, order) => {
  const saved = await get(PartsService).callOrderSave({ id: null, transactionDate: Date.now(), ...order }, {});
  // Compares three results: the form before saving, the form filled from the saved order, and the
  // cost that the server stored.
  expect([amountsOf(formOf(order)).cost, amountsOf(formOf(saved!)).cost, saved!.priceCost]).toEqual([cost, cost, cost]);
});
