/*
 * Follows the money on a repair: what a card page, a changed amount or a part payment does to the
 * amount paid and its method. The tests send changes over HTTP and then read the repair back,
 * where a divided payment shows as `SPLITP` and its parts are listed under `/partialPayment`. All
 * share one server and worker, but each makes its own car and repairs, so that their sums don't
 * mix.
 */
import { afterAll, expect, it } from 'vitest';
import type { CloverPaymentAnswer, PartialPayment } from '#model/payment';
import type { Repair } from '#model/repair';
import { startTestServer } from '../testing.ts';

const server = await startTestServer();
afterAll(() => server.stop());
const grace = await server.signIn('Grace');

it('takes a card payment once, however often its page is opened and sent', async () => {
  const paramValue = '{"clientAPIKey":"key"}';
  await grace.send('POST', '/shop/config', { appArea: 'CREADER.1', paramName: 'CLOVER', paramValue });
  const { vehicleId } = await grace.addCar();
  const { id } = (await grace.send<Repair>('POST', '/repair', { vehicleId })).body;
  const line = { repairId: id, type: 'OT', workDescription: 'Towing', workPrice: 80, workTax: 0 };
  const { id: lineId } = (await grace.send<{ id: number }>('POST', '/repairItem', line)).body;

  const start = async () =>
    (await grace.send<CloverPaymentAnswer>('POST', '/payment/clover', { repairId: String(id) })).body.location!;
  const pay = async (page: string, card: string) => {
    // A form sent as plain text has one `name=value` line per field, ended by a carriage return
    // and a line feed, and this builds the same by hand.
    const body = `card=${card}\r\n`;
    return (await fetch(page, { method: 'POST', body, headers: { 'content-type': 'text/plain' } })).text();
  };
  const paid = async () => (await grace.get<Repair>(`/repair/${id}`)).body;

  // This page asks for 80. Once the line costs 100 it must be gone, while starting twice without a
  // change in between gives the same page.
  const outdated = await start();
  await grace.send('PUT', '/repairItem', { id: lineId, workPrice: 100 });
  const page = await start();
  expect(await start()).toBe(page);
  expect((await fetch(outdated)).status).toBe(404);

  expect(await pay(page, 'declined')).toContain('declined');
  // The answer for this card isn't looked at. What counts is that neither it nor the declined one
  // has added to the amount paid.
  await pay(page, 'silent');
  expect(await paid()).toMatchObject({ amountPaid: 0 });
  expect(await pay(page, 'good')).toContain('received');
  // Sending a paid page again is answered like the first time, but the repair stays at 100 and
  // does not rise to 200.
  expect(await pay(page, 'good')).toContain('received');
  expect(await paid()).toMatchObject({ amountPaid: 100, paymentMethod: 'CLOVER' });
  expect(await start()).not.toBe(page);

  // Cash is taken while the page is open.
  await grace.send('PUT', '/repair', { id, amountPaid: 0 });
  // This page is for the full 100. With 60 taken in cash meanwhile, sending it must charge
  // nothing, and a new page asks for the remaining 40.
  const whole = await start();
  await grace.send('PUT', '/repair', { id, amountPaid: 60, paymentMethod: 'CASH' });
  expect(await pay(whole, 'good')).toContain('changed');
  await grace.send('PUT', '/repair', { id, paymentMethod: 'CLOVER' });
  const rest = await start();
  expect(await (await fetch(rest)).text()).toContain('Pay $40.00');
  await pay(rest, 'good');
  expect(await paid()).toMatchObject({ amountPaid: 100, paymentMethod: 'SPLITP' });
  // The cash noted on the repair has become a part of its own, and money from the Clover page is
  // listed as `CCARD`.
  expect((await grace.get<PartialPayment[]>(`/partialPayment/repair/${id}`)).body).toMatchObject([
    { amount: 60, paymentMethod: 'CASH' },
    { amount: 40, paymentMethod: 'CCARD' },
  ]);
});

it('counts a part that is brought back, and what was paid since', async () => {
  const { vehicleId } = await grace.addCar();
  const { id } = (await grace.send<Repair>('POST', '/repair', { vehicleId })).body;
  await grace.send('POST', '/partialPayment', { repairId: id, amount: 50 });
  await grace.send('DELETE', `/partialPayment/repair/${id}`);
  await grace.send('PUT', '/repair', { id, amountPaid: 30, paymentMethod: 'CASH' });
  // The first entry listed is taken to be the part of 50 that was just deleted. Brought back
  // beside the 30 in cash, it makes 80 and a divided payment.
  const deleted = await grace.send<{ id: number }[]>('POST', '/recovery/filter', { tableName: 'payment' });
  await grace.get(`/recovery/${deleted.body[0].id}/recover`);
  expect((await grace.get<Repair>(`/repair/${id}`)).body).toMatchObject({ amountPaid: 80, paymentMethod: 'SPLITP' });
});

it('ends a division without the money that somebody else has noted meanwhile', async () => {
  const { vehicleId } = await grace.addCar();
  const { id } = (await grace.send<Repair>('POST', '/repair', { vehicleId })).body;
  const note = async (amount: number) =>
    (await grace.send<{ id: number }>('POST', '/partialPayment', { repairId: id, amount })).body.id;
  const known = await note(50);
  // `last` limits the deletion to the parts its sender knew of. Were 0 read as no limit, this 200
  // would be deleted too; with the id of the first part, only the 50 goes.
  await note(200);
  // Before the first one, nobody has been asked about any.
  for (const last of [0, known]) await grace.send('DELETE', `/partialPayment/repair/${id}?last=${last}`);
  expect((await grace.get<Repair>(`/repair/${id}`)).body).toMatchObject({ amountPaid: 200, paymentMethod: 'SPLITP' });
});

it('counts what was paid before the payment was divided', async () => {
  const { vehicleId } = await grace.addCar();
  const cases = [
    { before: 'CHECK', isDivided: true, first: 'CHECK' },
    // By a colleague, whose part comes all the same.
    { before: 'CLOVER', isDivided: false, first: 'CCARD' },
  ];
  // In both cases 60.49 and 380 make 440.49, whether the payment was divided beforehand or by the
  // new part. An earlier `CLOVER` payment is listed as `CCARD`.
  for (const { before, isDivided, first } of cases) {
    const { id } = (await grace.send<Repair>('POST', '/repair', { vehicleId })).body;
    await grace.send('PUT', '/repair', { id, amountPaid: 60.49, paymentMethod: before });
    if (isDivided) await grace.send('PUT', '/repair', { id, paymentMethod: 'SPLITP' });
    await grace.send('POST', '/partialPayment', { repairId: id, amount: 380 });
    expect((await grace.get<Repair>(`/repair/${id}`)).body).toMatchObject({ amountPaid: 440.49 });
    expect((await grace.get<PartialPayment[]>(`/partialPayment/repair/${id}`)).body).toMatchObject([
      { amount: 60.49, paymentMethod: first },
      { amount: 380, paymentMethod: 'CASH' },
    ]);
  }
});

it('lets money that comes later stand beside what was paid before', async () => {
  const { vehicleId } = await grace.addCar();
  // Each case starts from 300 in cash. `paidBy` names how the money so far was paid, while
  // `paymentMethod` is already that of the rest: 800 then means 500 more by card. Without
  // `paidBy`, the whole 800 counts as one card payment and there are no parts.
  const cases: [changes: Partial<Repair>[], paid: Partial<Repair>, parts: [string, number][]][] = [
    // A card is chosen for the rest, or the deposit was paid by card after all.
    [
      [{ paymentMethod: 'CCARD', paidBy: 'CASH' }, { amountPaid: 800 }],
      {},
      [
        ['CASH', 300],
        ['CCARD', 500],
      ],
    ],
    [[{ paymentMethod: 'CCARD' }, { amountPaid: 800 }], { paymentMethod: 'CCARD' }, []],
    // Another payment in the same way, and one more of a divided one.
    [
      [{ amountPaid: 500, paidBy: 'CASH' }],
      { amountPaid: 500 },
      [
        ['CASH', 300],
        ['CASH', 200],
      ],
    ],
    [
      [
        { amountPaid: 500, paidBy: 'CASH' },
        { amountPaid: 800, paymentMethod: 'CHECK', paidBy: 'SPLITP' },
      ],
      {},
      [
        ['CASH', 300],
        ['CASH', 200],
        ['CHECK', 300],
      ],
    ],
    // What was written there was wrong.
    [
      [{ paymentMethod: 'CCARD', paidBy: 'CASH' }, { amountPaid: 30 }],
      { amountPaid: 30, paymentMethod: 'CCARD', paidBy: 'CASH' },
      [],
    ],
  ];
  for (const [changes, paid, parts] of cases) {
    const { id } = (await grace.send<Repair>('POST', '/repair', { vehicleId })).body;
    for (const change of [{ amountPaid: 300, paymentMethod: 'CASH' }, ...changes]) {
      await grace.send('PUT', '/repair', { id, ...change });
    }
    // The usual end is a divided payment of 800, and a case names just what differs from it. Its
    // fields must be spread last to win.
    const expected = { amountPaid: 800, paymentMethod: 'SPLITP', paidBy: null, ...paid };
    expect((await grace.get<Repair>(`/repair/${id}`)).body).toMatchObject(expected);
    const list = (await grace.get<PartialPayment[]>(`/partialPayment/repair/${id}`)).body;
    // The order of the parts is compared too, and an empty list means that the payment was not
    // divided.
    expect(list.map(({ paymentMethod, amount }) => [paymentMethod, amount])).toEqual(parts);
  }
});

it('takes all payments that waited on one device', async () => {
  const { vehicleId } = await grace.addCar();
  const { id } = (await grace.send<Repair>('POST', '/repair', { vehicleId })).body;
  await grace.send('PUT', '/repair', { id, amountPaid: 300, paymentMethod: 'CASH' });
  // From here on the 300 counts as cash, and what follows as paid by card.
  await grace.send('PUT', '/repair', { id, paymentMethod: 'CCARD', paidBy: 'CASH' });
  // It has yet to hear that the first one has divided the payment.
  for (const [amountPaid, shown] of [
    [500, 300],
    [600, 500],
  ]) {
    // Tells what the device showed for this repair when the change was made, with the amount as
    // text. The difference is the new part: 500 after 300 adds 200, and 600 after 500 adds 100.
    const seen = JSON.stringify({ [id]: { amountPaid: String(shown), paidBy: '' } });
    // The second change still names cash for the earlier money, although the first has divided the
    // payment. It must add one more card part and leave the cash at 300.
    await grace.send('PUT', '/repair', { id, amountPaid, paidBy: 'CASH' }, { seen });
  }
  const parts = (await grace.get<PartialPayment[]>(`/partialPayment/repair/${id}`)).body;
  expect(parts.map(({ paymentMethod, amount }) => [paymentMethod, amount])).toEqual([
    ['CASH', 300],
    ['CCARD', 200],
    ['CCARD', 100],
  ]);
});
