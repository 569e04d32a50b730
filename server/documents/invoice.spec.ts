import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import type { Repair, RepairItem } from '#model/repair';
import { startTestServer } from '../testing.ts';

let server: Awaited<ReturnType<typeof startTestServer>>;
let grace: Awaited<ReturnType<typeof server.signIn>>;
beforeAll(async () => {
  server = await startTestServer();
  grace = await server.signIn('Grace');
});
afterAll(() => server.stop());

async function addRepair(lines: Partial<RepairItem>[], changes: Partial<Repair> = {}, owner = {}) {
  const car = await grace.addCar({ nameLast: 'Quinn', email: 'quinn@example.com', ...owner });
  const { id } = (await grace.send<Repair>('POST', '/repair', { vehicleId: car.vehicleId })).body;
  for (const line of lines) await grace.send('POST', '/repairItem', { status: 'AP', ...line, repairId: id });
  await grace.send('PUT', '/repair', { id, status: 'P', ...changes });
  return { id, ...car };
}

async function open(path: string, token = '') {
  const answer = await fetch(`${server.address}/deze-ravo${path}&pubtoken=${token}`);
  return { ...answer, status: answer.status, url: answer.url, headers: answer.headers, text: await answer.text() };
}
const invoiceOf = (id: number, more = '') =>
  open(`/worker/invoice/view?repairId=${id}&language=EN&offset=0${more}`, grace.token);

/** The names and amounts of the sums, as they are read. */
function sumsIn(page: string): [name: string, cents: number][] {
  const table = /<table class="sums">(.*?)<\/table>/s.exec(page)![1];
  const rows = [...table.matchAll(/<th scope="row">(.*?)<\/th><td class="number">(.*?)<\/td>/gs)];
  return rows.map(([, name, amount]) => {
    const figure = amount.replace('−', '-').replace(/[^\d.-]/g, '');
    return [name.replace(/<.*/s, '').trim(), Math.round(Number(figure) * 100)];
  });
}

const labor = (workHours: number, workPrice: number, more = {}) => ({
  type: 'L' as const,
  workHours,
  workPrice,
  ...more,
});
const part = (qty: number, workPrice: number, more = {}) => ({ type: 'P' as const, qty, workPrice, ...more });

it.each<[what: string, lines: Partial<RepairItem>[], changes: Partial<Repair>]>([
  ['halves of a cent', [labor(0.35, 95.5), labor(1.005, 100), part(3, 0.335)], { taxPrcLabor: 7.125 }],
  ['binary fractions', [part(0.1, 3), part(1.1, 1.1), part(3, 19.99)], { amountPaid: 0.1 }],
  [
    'discounts, taxes of single lines and what was turned down',
    [
      part(2, 71.25, { workTax: 0 }),
      part(1, 64.9),
      labor(9, 95, { status: 'RJ' }),
      { type: 'DISCOUNT_P', workPrice: 12.34, workDescription: 'Offer' },
      { type: 'OT', qty: 4, workPrice: 1.75, workTax: 10 },
    ],
    { amountPaid: 500, paymentMethod: 'CASH' },
  ],
  [
    'a group printed short',
    [{ type: 'GH_START_S', workDescription: 'Group: Oil' }, labor(0.5, 95), part(5, 8.95), { type: 'GH_END_S' }],
    {},
  ],
  ['no lines at all', [], { amountPaid: 20 }],
])('says the repair page’s figures to the cent: %s', async (_what, lines, changes) => {
  const { id } = await addRepair(lines, changes);
  const repair = (await grace.get<Repair>(`/repair/recalculateRepair/${id}`)).body;
  const sums = sumsIn((await invoiceOf(id)).text);
  const total = Math.round(repair.totalAmount * 100);
  const paid = Math.round(Number(repair.amountPaid) * 100);

  const place = sums.findIndex(([name]) => name === 'Total');
  expect(sums.slice(0, place).reduce((sum, [, cents]) => sum + cents, 0)).toBe(total);
  expect(sums.slice(place)).toEqual([
    ['Total', total],
    ...(paid ? [['Paid', -paid]] : []),
    ['Amount due', total - paid],
  ]);
});

it('prints what the shop and its customer should read, and nothing else', async () => {
  const lines: Partial<RepairItem>[] = [
    { type: 'GH_START', workDescription: 'Group: Brakes', notes: 'Front only', notesPrint: 'T' },
    labor(1, 95, { workDescription: 'Replace pads', notes: 'Worn down', notesPrint: 'T' }),
    part(1, 48.9, { workDescription: 'Pads', notes: 'Bought cheap', notesPrint: 'F' }),
    { type: 'GH_END', workDescription: 'End of Group' },
    { type: 'GH_START_S', workDescription: 'Oil change' },
    part(5, 8.95, { workDescription: 'Engine oil', notes: 'Synthetic', notesPrint: 'T' }),
    { type: 'GH_END_S', workDescription: 'End of Group' },
    { type: 'GH', workDescription: 'Every 5,000 mi' },
    labor(1, 95, { workDescription: '- Rotate tires', status: 'RJ' }),
    labor(1, 95, { workDescription: '- Change wiper blades' }),
    { type: 'GH', workDescription: 'Every 60,000 mi' },
    labor(1, 95, { workDescription: '- Change transmission fluid', status: 'RJ' }),
    { type: 'GH', workDescription: 'Declined: unsafe to drive' },
    labor(2, 95, { workDescription: 'Turned down', status: 'RJ' }),
  ];
  const about = { description: 'Squeaks', notes: 'Wheel key in glove box', notesPrint: 'F' } as const;
  const { id, vehicleId } = await addRepair(lines, about, { language: 'ES' });
  const { text } = await invoiceOf(id);
  const { token } = (await grace.get<{ token: string }>(`/auth/owner/${id}/login`)).body;
  const page = await (await fetch(`${server.address}/public/${id}/${token}`)).text();
  expect(text).toContain('Factura');
  for (const shown of [
    'Every 5,000 mi',
    'Declined: unsafe',
    'Brakes<',
    'Replace pads',
    'Worn down',
    'Front only',
    'Oil change',
    'Synthetic',
    '44.75',
  ]) {
    for (const sheet of [text, page]) expect(sheet).toContain(shown);
  }
  for (const hidden of [
    'Every 60,000 mi',
    'Bought cheap',
    'Engine oil',
    'End of Group',
    'Turned down',
    'Wheel key',
    'Group:',
  ]) {
    for (const sheet of [text, page]) expect(sheet).not.toContain(hidden);
  }
  // Somebody has begun a concern and never described it.
  await grace.send('POST', '/schedule', { vehicleId, repairId: id, issueDescription: '' });
  const card = await open(`/jobcard/view?repairId=${id}&isCustomLogo=false`, grace.token);
  expect(card.text).toContain('<li>Squeaks</li>');
  expect(card.text).toContain('Wheel key');
  expect(card.text).toContain('Engine oil');
  expect(card.text).not.toMatch(/\$|95\.00|44\.75|Turned down/);
});

it('shows whatever was typed as it was typed', async () => {
  const typed = `'}</style><img src=x onerror=alert(1)>"\\`;
  const lines = [part(1, 1, { workDescription: typed, notes: typed, notesPrint: 'T', partNumber: typed })];
  const { id } = await addRepair(lines, { notes: typed, notesPrint: 'T', description: typed }, { nameLast: typed });
  const { text } = await invoiceOf(id);
  expect(text.match(/<\/style>/g)).toHaveLength(1);
  expect(text).not.toContain('<img src=x');
  // Each text of the page's margins ends where its line does.
  expect(text.match(/@top-left \{ content: '[^'<>"}]*' \}/g)).toHaveLength(2);
});

it('opens for the shop’s own workers, and for whoever got the link', async () => {
  const { id, vehicleId } = await addRepair([part(1, 20, { workDescription: 'Wiper' })]);
  const path = `/worker/invoice/view?repairId=${id}`;
  expect((await (await server.signInElsewhere()).get(path)).status).toBe(404);
  expect((await (await server.signInHelper()).get(path)).status).toBe(403);
  expect((await open(path)).status).toBe(401);

  const shown = await invoiceOf(id);
  expect(shown.url).not.toContain('pubtoken');
  expect((await fetch(`${shown.url.slice(0, -3)}AAA`)).status).toBe(404);
  const file = await invoiceOf(id, '&download=true');
  expect(file.headers.get('content-disposition')).toMatch(/^attachment; .*Invoice%20\d+\.html$/);

  const mail = async (reader: string) => {
    expect((await grace.get(`/${reader}/invoice?repairId=${id}&language=EN&offset=0`)).status).toBe(200);
    return /http\S+\/document\/[\w-]+/.exec(await (await fetch(`${server.address}/outbox`)).text())![0];
  };
  const links = [await mail('owner'), await mail('worker')];
  for (const link of links) expect(await (await fetch(link)).text()).toContain('Wiper');
  const other = await grace.addCar({ nameLast: 'Buyer' });
  await grace.send('PUT', '/vehicle', { id: vehicleId, ownerId: other.ownerId });
  for (const link of links) expect((await fetch(link)).status).toBe(404);
});

it('leaves a finished invoice its currency, and shows what the car said where the order has no reading', async () => {
  const { id, vehicleId } = await addRepair([labor(1, 100)]);
  await grace.send('PUT', '/vehicle', { id: vehicleId, odometer: 54321 });
  expect((await invoiceOf(id)).text).toContain('54,321');
  await grace.send('PUT', '/repair', { id, status: 'F' });
  await grace.send('PUT', '/vehicle', { id: vehicleId, odometer: 60000 });
  const { id: open } = await addRepair([labor(1, 100)]);
  await grace.send('PUT', '/shop', { id: 100, metricCurrency: 'CAD' });
  const finished = (await invoiceOf(id)).text;
  const canadian = /CAD\s100\.00/;
  expect([finished.includes('54,321'), finished.includes('$100.00'), canadian.test(finished)]).toEqual([
    true,
    true,
    false,
  ]);
  expect((await invoiceOf(open)).text).toMatch(canadian);
  await grace.get(`/owner/invoice?repairId=${id}`);
  const letter = await (await fetch(`${server.address}/outbox`)).text();
  expect(letter).toContain('Total: $100.00');
  expect(letter).not.toMatch(canadian);
  await grace.send('PUT', '/shop', { id: 100, metricCurrency: 'USD' });
});

it('tells the customer what was paid and what is due, on the page and in the letter too', async () => {
  const { id } = await addRepair([labor(1, 100)], { amountPaid: 30 });
  const { token } = (await grace.get<{ token: string }>(`/auth/owner/${id}/login`)).body;
  const page = await (await fetch(`${server.address}/public/${id}/${token}`)).text();
  expect(page).toMatch(/Paid<.*?>−30\.00<.*?Amount due<.*?>70\.00</s);
  await grace.get(`/owner/invoice?repairId=${id}`);
  expect(await (await fetch(`${server.address}/outbox`)).text()).toMatch(/Paid: −\$30\.00\s+Amount due: \$70\.00/);
});

it('is mailed with the total that its sender sees, or not at all', async () => {
  const { id } = await addRepair([labor(1, 100)]);
  const mail = (total: number) => grace.get<{ message: string }>(`/worker/invoice?repairId=${id}&total=${total}`);
  const { status, body } = await mail(90);
  expect([status, body.message]).toEqual([409, 'The total is now $100.00. Check it, then send it.']);
  expect((await mail(100)).status).toBe(200);
});

it('asks, and demands nothing, as long as some of an order’s work waits for its customer', async () => {
  const lines = [
    labor(1, 100, { workDescription: 'Brakes' }),
    labor(1, 3500, { workDescription: 'Engine', status: 'SG' }),
  ];
  const { id } = await addRepair(lines, { status: 'C', amountPaid: 30 });
  const { token } = (await grace.get<{ token: string }>(`/auth/owner/${id}/login`)).body;
  const read = async () => {
    await grace.get(`/owner/invoice?repairId=${id}`);
    const letter = /<article>[^]*?<\/article>/.exec(await (await fetch(`${server.address}/outbox`)).text())?.[0];
    const page = await (await fetch(`${server.address}/public/${id}/${token}`)).text();
    return [(await invoiceOf(id)).text, page, letter ?? ''];
  };
  const [paper, ...others] = await read();
  expect(paper).toMatch(/<h1>Quote/);
  expect(paper).toContain('I authorize the work');
  for (const text of [paper, ...others]) {
    expect(text.match(/Waiting for your approval/g)).toHaveLength(1);
    expect(text).toMatch(/Engine[^]*Waiting for your approval/);
    expect(text).not.toContain('Amount due');
  }
  const { items } = (await grace.get<Repair>(`/repair/${id}`)).body;
  await grace.send('PUT', '/repairItem', { id: items![1].id, status: 'AP' });
  // Work on it has yet to begin.
  for (const text of await read()) {
    expect(text).toMatch(/Left to pay[^]*3,570\.00/);
    expect(text).not.toContain('Amount due');
  }
  await grace.send('PUT', '/repair', { id, status: 'P' });
  for (const text of await read()) expect(text).toMatch(/Amount due[^]*3,570\.00/);
});

it('writes a paper in one language, that of its texts', async () => {
  const words = { type: 'LBL.REPORT.INVOICE_CUSTOM', code: 'HEADER_QUOTE' };
  const country = { type: 'LBL.CUSTOM.LANGUAGES', language: 'EN' };
  const added = ['SE', 'BR', 'CA', 'DK'].map((code) => ({ ...country, code, label: code }));
  await grace.send('POST', '/reference/items', added);
  await grace.send('POST', '/reference/shop/addTranslation/items', [{ ...words, language: 'SE', label: 'Offert' }]);
  vi.useFakeTimers({ toFake: ['Date'], now: Date.UTC(2027, 0, 2, 20) });
  const read = async (language: string) => {
    const { id } = await addRepair([labor(1, 100, { status: 'SG' })], { status: 'Q' }, { language });
    const { text } = await invoiceOf(id);
    return /<html lang="(..)">[^]*<h1>(\S+)[^]*?<p>([^<]*)</.exec(text)!.slice(1).join(' ');
  };
  for (const language of ['FA', 'AR', 'TH', 'ZH', 'DE', 'CA', 'DK']) {
    expect(await read(language)).toBe('en Quote January 2, 2027');
  }
  expect(await read('MX')).toBe('es Presupuesto 2 de enero de 2027');
  expect(await read('BR')).toBe('pt Orçamento 2 de janeiro de 2027');
  // The shop rewords what stands there.
  const listed = await grace.get(`/reference/byType?type=${words.type}&code=${words.code}&language=BR`);
  expect(listed.body).toMatchObject([{ label: 'Orçamento', language: 'BR' }]);
  expect(await read('SE')).toBe('sv Offert 2 januari 2027');
  vi.useRealTimers();
});

it('calls a way to pay as the shop does', async () => {
  const own = { type: 'LBL.REPAIR', code: 'CASH', language: 'ES', label: 'En la caja' };
  await grace.send('POST', '/reference/shop/addTranslation/items', [own]);
  const { id } = await addRepair([labor(1, 100)], { amountPaid: 30, paymentMethod: 'CASH' }, { language: 'ES' });
  expect((await invoiceOf(id)).text).toContain('Pagado <small>En la caja</small>');
});

it('names a company once that has nobody to name', async () => {
  const { id } = await addRepair([], {}, { nameLast: '', companyName: 'Acme Fleet' });
  expect((await invoiceOf(id)).text).toMatch(/<strong>Acme Fleet<\/strong>\s*<address><\/address>/);
});

it('brings the letters of names along that a device may lack', async () => {
  const read = async (nameLast: string) => (await invoiceOf((await addRepair([], {}, { nameLast })).id)).text;
  expect(await read('ใจดี')).toMatch(/@font-face .*; unicode-range: U\+e43,/);
  expect(await read('Groß')).not.toContain('@font-face');
});
