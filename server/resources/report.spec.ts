/*
 * Checks the report routes against orders that the tests enter themselves through the HTTP API.
 * The helper finish enters a car, an order and its lines and closes the order; a report is then
 * mostly asked for a period that begins at a time noted just before, which keeps earlier orders
 * out. The test on charts and hours asks for the whole day instead and counts what the first test
 * left behind. The order of the tests therefore matters, and the second one deletes its owner at
 * the end. The last test sets the shop's currency back to dollars.
 */
import { afterAll, expect, it } from 'vitest';
import type {
  DailySalesRow,
  DailySalesTotals,
  FinancialTableRow,
  FinancialTableTotals,
  GraphPoint,
  GraphType,
  ReportPeriod,
  ReportTableResult,
  WorkedHoursRow,
} from '#model/report';
import type { PageEnd } from '#model/page';
import type { PartOrder } from '#model/part-order';
import type { Repair, RepairItem } from '#model/repair';
import type { Worker } from '#model/worker';
import type { WorkflowStepState } from '#model/workflow';
import { startOfDay } from '../rules/time-zones.ts';
import { settings } from '../settings.ts';
import { startTestServer } from '../testing.ts';

const server = await startTestServer();
afterAll(() => server.stop());
// The demonstration shop has repairs of its own, other ones each day.
const eve = await server.signInElsewhere();

type Financial = ReportTableResult<FinancialTableRow, FinancialTableTotals>;
type Sales = ReportTableResult<DailySalesRow, DailySalesTotals>;

/**
 * The fields in more stand last in the final request and can add a payment or override the status.
 * The lines go in one after another, and the answer is the finished order with its totals.
 */
async function finish(owner: object, lines: Partial<RepairItem>[], more: Partial<Repair> = {}): Promise<Repair> {
  const { vehicleId } = await eve.addCar(owner);
  const { id } = (await eve.send<Repair>('POST', '/repair', { vehicleId })).body;
  for (const line of lines) await eve.send('POST', '/repairItem', { repairId: id, ...line });
  return (await eve.send<Repair>('PUT', '/repair', { id, status: 'F', ...more })).body;
}

/** What stands behind that word in the printed invoice. */
async function printed({ id }: Repair, word: string): Promise<number> {
  // The word must be a row heading of the English page and the amount in dollars, or the pattern
  // finds nothing and the destructuring throws. An amount of 1,234.50 loses its comma and becomes
  // 1234.5.
  const path = `/deze-ravo/worker/invoice/view?repairId=${id}&language=EN&pubtoken=${eve.token}`;
  const page = await (await fetch(server.address + path)).text();
  const [, amount] = new RegExp(`<th scope="row">${word}</th><td class="number">\\$([\\d,.]+)<`).exec(page)!;
  return Number(amount.replaceAll(',', ''));
}

it('adds up what the printed invoices say, to the cent', async () => {
  const startTimeEpoch = Date.now();
  // The amounts don't come out at full cents, so a report that rounds differently from the invoice
  // can be caught: 1.35 × 95.55 = 128.9925. The refused line must not count.
  const lines: Partial<RepairItem>[] = [
    { type: 'L', workDescription: 'Brakes', workPrice: 95.55, workHours: 1.35, workTax: 3.125 },
    { type: 'P', workDescription: 'Pads', workPrice: 33.33, qty: 3, workTax: 8.25 },
    { type: 'OT', workDescription: 'Towing', workPrice: 80.01, workTax: 1 },
    { type: 'DISCOUNT_P', workDescription: 'Loyal customer', workPrice: 7.77 },
    { type: 'P', workDescription: 'Refused', workPrice: 500, qty: 1, status: 'RJ' },
  ];
  const whole = await finish({ nameLast: 'Ünal', phone: '14155550188' }, lines, { amountPaid: 50 });
  const split = await finish({ nameLast: 'Split' }, lines.slice(1), { paymentMethod: 'SPLITP' });
  const gone = await finish({ nameLast: 'Gone' }, lines);
  const payment = { repairId: split.id, amount: 12.34, paymentMethod: 'CASH', payerType: 'OWNER' };
  await eve.send('POST', '/partialPayment', payment);
  // Deleting the car takes this invoice out of the table, so the list below holds just the other
  // two.
  expect((await eve.send('DELETE', `/vehicle/${gone.vehicleId}`)).status).toBe(200);

  const ask = async (query = '') =>
    (
      await eve.send<Financial>('POST', `/report/financialTable?byEndedDate=true${query}`, {
        startTimeEpoch,
        endTimeEpoch: Date.now(),
      })
    ).body;
  const { data, summary } = await ask();
  expect(data.map(({ invoice }) => invoice)).toEqual([whole.invoice, split.invoice]);
  const sum = async (word: string) =>
    Math.round(((await printed(whole, word)) + (await printed(split, word))) * 100) / 100;
  // The amount paid is 50 from the first order itself and 12.34 from the single payment on the
  // second.
  expect(summary).toMatchObject({
    totalAmount: await sum('Total'),
    amountPaid: 62.34,
    balance: await sum('Amount due'),
  });

  // The stored number is 14155550188, yet the customer is found by the number as people write it.
  const phone = encodeURIComponent('(415) 555-0188');
  expect((await ask(`&customer=${phone}&paid=NOT_PAID`)).data).toMatchObject([{ owner: 'Ünal', amountPaid: 50 }]);
  expect((await ask(`&customer=${phone}&paid=PAID`)).data).toEqual([]);
});

it('gives the invoices of a period page by page, with the sums of all', async () => {
  const startTimeEpoch = Date.now();
  const { ownerId, vehicleId } = await eve.addCar({ nameLast: 'Many', phone: '14155550177' });
  const numbers: number[] = [];
  // These orders add up to 150; the one of 20 is paid in full, so the unpaid ones make 130.
  for (const workPrice of [10, 20, 30, 40, 50]) {
    const { id } = (await eve.send<Repair>('POST', '/repair', { vehicleId })).body;
    await eve.send('POST', '/repairItem', { repairId: id, type: 'OT', workDescription: 'Towing', workPrice });
    const change = { id, status: 'F', amountPaid: workPrice === 20 ? 20 : 0 };
    numbers.push((await eve.send<Repair>('PUT', '/repair', change)).body.invoice!);
  }
  const read = async (query: string, after = '') => {
    const path = `/report/financialTable?customer=5550177&pageSize=2&after=${encodeURIComponent(after)}&${query}`;
    type Page = ReportTableResult<FinancialTableRow & PageEnd, FinancialTableTotals | null>;
    return (await eve.send<Page>('POST', path, { startTimeEpoch, endTimeEpoch: Date.now() })).body;
  };
  // Follows the place in the last row of a page to the next page until none is given. A full page
  // still gives one, so four unpaid orders end with an empty page, while five orders end with a
  // short page that gives none. The sums come from the first page, as the type allows null on
  // others.
  const all = async (query: string) => {
    const pages = [await read(query)];
    for (let place = pages[0].data.at(-1)?.place; place; place = pages.at(-1)!.data.at(-1)?.place) {
      pages.push(await read(query, place));
    }
    return [pages.map(({ data }) => data.map(({ invoice }) => invoice)), pages[0].summary!.totalAmount];
  };
  const [one, two, three, four, five] = numbers;
  expect(await all('byEndedDate=true')).toEqual([[[one, two], [three, four], [five]], 150]);
  expect(await all('paid=NOT_PAID')).toEqual([[[one, three], [four, five], []], 130]);
  expect((await eve.send('POST', '/report/financialTable?after=x', { startTimeEpoch, endTimeEpoch: 1 })).status).toBe(
    400,
  );
  await eve.send('DELETE', `/owner/${ownerId}`);
});

it('tells charts, hours and sold parts of the same repairs, with the whole of the last day', async () => {
  const timeZone = 'America/Los_Angeles';
  // The locale en-CA writes a date as YYYY-MM-DD, the form startOfDay is given here. The named
  // zone, not that of the machine, decides which day it is.
  const midnight = startOfDay(timeZone, new Date().toLocaleDateString('en-CA', { timeZone }));
  // Start and end are the same midnight; the last day counts as a whole, so this still means all
  // of today.
  const today = { startTimeEpoch: midnight, endTimeEpoch: midnight };
  const query = `startTimeEpoch=${midnight}&endTimeEpoch=${midnight}`;
  const figure = async (type: GraphType) =>
    (await eve.send<GraphPoint[]>('POST', '/report/data', { ...today, type })).body.map(([, value]) => value);
  const { summary } = (await eve.send<Financial>('POST', '/report/financialTable', today)).body;

  expect(await figure('repairsCount')).toEqual([2]);
  expect(await figure('ownersCount')).toEqual([2]);
  expect(await figure('totalRevenue')).toEqual([summary.totalAmount]);

  type Hours = ReportTableResult<WorkedHoursRow, null>;
  // Two orders had the labor line, the one of the deleted car included: 2 × 1.35 = 2.7 hours at
  // 95.55.
  const hours = (await eve.get<Hours>(`/report/workedHours?${query}`)).body.data;
  // What was done on the deleted car was done all the same.
  expect(hours.map(({ laborHours }) => laborHours)).toEqual([{ 95.55: 2.7 }]);

  const sales = (await eve.get<Sales>(`/report/dailySales?${query}`)).body;
  // Six pads are 3 from each remaining order, and 6 × 33.33 = 199.98. No purchase is linked to
  // them, so their profit stays null and they count as one unknown cost.
  expect(sales.data).toMatchObject([{ name: 'Pads', priceList: 33.33, qtySold: 6, qtyRemains: null }]);
  expect(sales.summary).toMatchObject({ priceList: 199.98, qtyRemains: null, profit: null, unknownCosts: 1 });

  const csv = await fetch(
    `${server.address}/deze-ravo/report/export/financialTable?${query}&type=CSV&pubtoken=${eve.token}`,
  );
  // Nobody has noted what the pads were bought for.
  expect(await csv.text()).toMatch(/Ünal.*,unknown,99.99,/);
});

it('takes discounts off the profit, from each part its share', async () => {
  const since = Date.now();
  const part = async (workDescription: string, workPrice: number, priceUnit: number) => {
    const { body } = await eve.send<PartOrder>('POST', '/parts/order', { priceUnit, transactionDate: since });
    return { type: 'P', workDescription, workPrice, orderId: body.id } as const;
  };
  const off = { type: 'DISCOUNT_P', workDescription: '50 %', workPrice: 66.67 } as const;
  const belt = await part('Belt', 33.33, 10);
  await finish({ nameLast: 'Half' }, [belt, await part('Bulb', 100, 60), off]);
  const profits = async () => {
    const query = `startTimeEpoch=${since}&endTimeEpoch=${Date.now()}`;
    const { data, summary } = (await eve.get<Sales>(`/report/dailySales?${query}`)).body;
    return [...data, summary].map(({ profit }) => profit);
  };
  // The parts sell for 133.33 together, and the 66.67 off is split by price: 16.67 for the belt,
  // 50.00 for the bulb. That leaves 33.33 - 16.67 - 10 = 6.66 and 100 - 50 - 60 = -10, in sum
  // -3.34.
  expect(await profits()).toEqual([6.66, -10, -3.34]);
  // It was the customer's own.
  await eve.send('PUT', `/parts/order/${belt.orderId}`, { status: 'canceled' });
  // With its purchase canceled the belt has no known cost and so no profit. It still bears its
  // share of the discount, so the bulb stays at -10, and the sum covers the bulb alone.
  expect(await profits()).toEqual([null, -10, -10]);
});

it('credits hours to whoever worked them, whoever opened the order or takes it over later', async () => {
  const startTimeEpoch = Date.now();
  const hire = async (nameFirst: string) => {
    const worker = { nameFirst, email: `${nameFirst}@elsewhere.example`, role: 'TECHNICIAN' };
    return (await eve.send<Worker>('POST', '/auth/worker/signup', worker)).body.id;
  };
  const [sam, ana, dan] = [await hire('Sam'), await hire('Ana'), await hire('Dan')];
  const { vehicleId } = await eve.addCar({ nameLast: 'Hours' });
  const { id } = (await eve.send<Repair>('POST', '/repair', { vehicleId })).body;
  // The price differs from line to line in this test and is the key in laborHours, so the report
  // shows which line the hours came from.
  const add = async (line: Partial<RepairItem>) =>
    (await eve.send<RepairItem>('POST', '/repairItem', { repairId: id, type: 'L', workHours: 1, ...line })).body.id;
  const change = (id: number, line: Partial<RepairItem>) => eve.send('PUT', '/repairItem', { id, ...line });
  // Puts a worker on the labor step, who then gets the hours of lines that name nobody.
  const give = async (workerId: number) => {
    const steps = (await eve.get<WorkflowStepState[]>(`/repair/${id}/workflow`)).body;
    await eve.send('PUT', '/workflow', { id: steps.find(({ step }) => step === 'LABOR')!.id, workerId });
  };

  await give(sam);
  await change(await add({ workPrice: 1 }), { timeDone: 7 });
  const [anas, named] = [await add({ workPrice: 2, workerId: ana }), await add({ workPrice: 3 })];
  await change(anas, { timeDone: 5 });
  await change(named, { timeDone: 3 });
  // With hoursOf, the 3 hours already noted for Sam move to Ana. The next change of name comes
  // without it, so Ana keeps her 5 hours and Dan gets the difference, 6.5 - 5 = 1.5.
  await eve.send('PUT', `/repairItem?hoursOf=${sam}`, { id: named, workerId: ana });
  await change(anas, { workerId: dan });
  await change(anas, { timeDone: 6.5 });
  await add({ workPrice: 4 });
  // The line at 4 has no time noted. Its planned hour goes to Dan, who has the labor step when the
  // order is finished, and not to Ana, who is given the order itself.
  await give(dan);
  await eve.send('PUT', '/repair', { id, status: 'F', workerId: ana });

  const read = async (start: number, end: number) => {
    const query = `startTimeEpoch=${start}&endTimeEpoch=${end}`;
    return (await eve.get<ReportTableResult<WorkedHoursRow, null>>(`/report/workedHours?${query}`)).body.data;
  };
  const paid = Date.now();
  const data = await read(startTimeEpoch, paid);
  expect(data).toMatchObject([
    { workerNameFirst: 'Ana', laborHours: { 2: 5, 3: 3 } },
    { workerNameFirst: 'Dan', laborHours: { 2: 1.5, 4: 1 } },
    { workerNameFirst: 'Sam', laborHours: { 1: 7 } },
  ]);

  // Nobody looks again for hours in a month that was paid.
  await eve.send('PUT', '/repair', { id, status: 'P' });
  await add({ workPrice: 5, workerId: sam });
  await eve.send('PUT', '/repair', { id, status: 'F' });
  // The hour added later falls into the time after paid, and the answer for the earlier period
  // must stay equal down to the last field.
  expect(await read(startTimeEpoch, paid)).toEqual(data);
  expect(await read(paid + 1, Date.now())).toMatchObject([{ workerNameFirst: 'Sam', laborHours: { 5: 1 } }]);
});

it("books every tax of an invoice as tax, and the rest as the shop's income", async () => {
  // The end lies a minute ahead because the order is finished after this line.
  const period = { startTimeEpoch: Date.now(), endTimeEpoch: Date.now() + 60_000 };
  const invoice = await finish({ nameLast: 'Peña Šimek Yılmaz' }, [
    { type: 'L', workDescription: 'Brakes', workPrice: 95.55, workHours: 1, workTax: 3.125 },
    { type: 'OT', workDescription: 'Towing', workPrice: 80.01, workTax: 1 },
  ]);
  await eve.send('POST', '/report/send/accountingData', { ...period, type: 'quickbook' });
  const outbox = await (await fetch(`${server.address}/outbox?key=${settings.outboxKey}`)).text();
  const file = await (await fetch(/http[^"<\s]*report-file[^"<\s]*/.exec(outbox)![0])).arrayBuffer();
  // As these programs read it.
  const booked = new TextDecoder('windows-1252')
    .decode(file)
    .split('\r\n')
    .map((line) => line.split('\t'));
  // The encoding windows-1252 has ñ and Š but no dotless ı, so that letter is written as i. The
  // bookings cancel out: 95.55 + 80.01 + 3.79 tax (2.99 + 0.80) = 179.35, the total owed.
  expect(
    booked
      .filter(([, , , , name]) => name === 'Peña Šimek Yilmaz')
      .map(([, , , account, , amount]) => [account, amount]),
  ).toEqual([
    ['Accounts Receivable', invoice.totalAmount.toFixed(2)],
    ['Labor Income', '-95.55'],
    ['Other Income', '-80.01'],
    ['Sales Tax Payable', '-3.79'],
  ]);
});

it('names once what was corrected, deleted or added since an accounting file was fetched', async () => {
  const startTimeEpoch = Date.now();
  const towing = { type: 'OT', workDescription: 'Towing', workPrice: 80, workTax: 0 } as const;
  const [late, gone] = [await finish({ nameLast: 'Late' }, [towing]), await finish({ nameLast: 'Gone' }, [towing])];
  const month = { startTimeEpoch, endTimeEpoch: Date.now() + 60_000 };
  // Has the file sent and also fetches it, since later letters compare with what was fetched. The
  // result starts with whether the letter speaks of days already sent, followed by the sums it
  // corrects.
  const ask = async (period: ReportPeriod) => {
    await eve.send('POST', '/report/send/accountingData', { ...period, type: 'quicken' });
    const outbox = await (await fetch(`${server.address}/outbox?key=${settings.outboxKey}`)).text();
    const [letter] = outbox.split('</article>');
    await (await fetch(/http[^"<\s]*report-file[^"<\s]*/.exec(letter)![0])).text();
    const isAgain = letter.includes('already had some of these days');
    return [isAgain, ...(letter.match(/Other Income [\d.]+ → [\d.]+/g) ?? [])];
  };
  // This period holds none of the orders, and still its letter has to name the changes in days
  // that an earlier file covered.
  const next = { startTimeEpoch: 0, endTimeEpoch: 1 };
  expect([await ask(month), await ask(next)]).toEqual([[false], [false]]);

  const { items } = (await eve.get<Required<Repair>>(`/repair/${late.id}`)).body;
  await eve.send('PUT', '/repair', { id: late.id, status: 'C' });
  await eve.send('PUT', '/repairItem', { id: items[0].id, workPrice: 60 });
  await eve.send('PUT', '/repair', { id: late.id, status: 'F' });
  await eve.send('PUT', '/repair', { id: gone.id, status: 'I' });
  await finish({ nameLast: 'New' }, [{ ...towing, workPrice: 70 }]);
  const changes = ['80.00 → 60.00', '80.00 → 0.00', '0.00 → 70.00'].map((sums) => `Other Income ${sums}`);
  // The calls run in order: the first letter tells the three changes, and the later two are silent
  // about them, even the one for the month itself.
  expect([await ask(next), await ask(next), await ask(month)]).toEqual([[true, ...changes], [true], [true]]);
});

it('gives each currency its own sums, and names a company before its people', async () => {
  const startTimeEpoch = Date.now();
  const fleet = { companyName: 'Fleet', nameFirst: 'Ida', nameLast: 'Berg' };
  const bulb = { type: 'P', workDescription: 'Bulb', workPrice: 80, workTax: 0 } as const;
  const { shopId } = await finish(fleet, [bulb]);
  await eve.send('PUT', '/shop', { id: shopId, metricCurrency: 'EUR' });
  const { id: invoiced } = await finish({ nameLast: 'Own' }, [bulb]);

  // The end is fixed here, which keeps the order in pesos, made further down, out of the
  // accounting files.
  const period = { startTimeEpoch, endTimeEpoch: Date.now() };
  const { data, summary } = (await eve.send<Financial>('POST', '/report/financialTable?byEndedDate=true', period)).body;
  expect(data).toMatchObject([{ owner: 'Fleet, Ida Berg', currency: 'USD' }, { owner: 'Own' }]);
  // Sums in different currencies aren't added up: the shop's present one leads, and the other
  // stands in others. For sold parts, the sum of prices is null instead.
  expect(summary).toMatchObject({ totalAmount: 80, currency: 'EUR', others: [{ totalAmount: 80, currency: 'USD' }] });
  const revenue = (await eve.send<GraphPoint[]>('POST', '/report/data', { ...period, type: 'totalRevenue' })).body;
  expect(revenue).toEqual([[expect.any(String), 80, { USD: 80 }]]);
  const query = `startTimeEpoch=${startTimeEpoch}&endTimeEpoch=${period.endTimeEpoch}`;
  expect((await eve.get<Sales>(`/report/dailySales?${query}`)).body).toMatchObject({
    data: [{ name: 'Bulb' }, { name: 'Bulb, USD' }],
    summary: { priceList: null },
  });

  // Where the money has no cents, invoices have none, either.
  await eve.send('PUT', '/shop', { id: shopId, metricCurrency: 'CLP' });
  const since = Date.now();
  // The lines come to 4.5 × 7991 = 35959.5 and 4.5 × 7993 = 35968.5. Rounding them one by one or
  // only their sum gives results one apart, so the report has to round where the invoice does.
  const oil = { type: 'P', workDescription: 'Oil', workPrice: 7991, qty: 4.5 } as const;
  const { priceParts } = await finish({ nameLast: 'Whole' }, [oil, { ...oil, workPrice: 7993 }]);
  const sold = (await eve.get<Sales>(`/report/dailySales?startTimeEpoch=${since}&endTimeEpoch=${Date.now()}`)).body;
  expect(sold.summary.priceList).toBe(priceParts);
  await eve.send('PUT', '/shop', { id: shopId, metricCurrency: 'EUR' });

  // Neither program's file tells of money what it is in.
  await eve.send('POST', '/report/send/accountingData', { ...period, type: 'quickbook' });
  const outbox = await (await fetch(`${server.address}/outbox?key=${settings.outboxKey}`)).text();
  // There is one file for each currency, and the first two links on the page are read. The
  // lookahead takes just those links that end at a quotation mark.
  const links = outbox.match(/http[^"<\s]*report-file[^"<\s]*(?=")/g)!.slice(0, 2);
  const files = await Promise.all(links.map(async (link) => (await fetch(link)).text()));
  expect(files.map((file) => file.match(/Receivable\t\S+/g))).toEqual([['Receivable\tFleet'], ['Receivable\tOwn']]);

  // What is read anew isn't to be corrected by hand, too.
  await eve.send('PUT', '/repair', { id: invoiced, status: 'C' });
  await eve.send('POST', '/report/send/accountingData', { ...period, type: 'quickbook' });
  const again = await (await fetch(`${server.address}/outbox?key=${settings.outboxKey}`)).text();
  const [news] = again.split('</article>').filter((letter) => letter.includes('already had some of these days'));
  expect(news).not.toMatch(/ EUR\n\d+, Own/);
  await eve.send('PUT', '/shop', { id: shopId, metricCurrency: 'USD' });
});
