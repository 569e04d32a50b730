/*
 * Searches for parts from the line of a repair, in the shop's own stock and at several suppliers,
 * and checks what reaches the repair. The line is prepared by typing or on the server, an offer is
 * chosen in the page, and the repair is read back to compare quantities, prices and linked orders.
 * Slow, failing and silent suppliers are played by routes, which have to be in place before the
 * search that they are to affect. Several tests depend on what the page knew before something else
 * changed, so their order of steps matters.
 */
import type { Page } from '@playwright/test';
import type { InventoryItem } from '#model/inventory';
import type { Repair, RepairItem } from '#model/repair';
import { Person } from './person.ts';
import { expect, test, type TestShop } from './shop.ts';

const channel = (page: Page, name: string) => page.locator('kvx-channel-list', { hasText: name });
const seeParts = (page: Page, name: string) => channel(page, name).getByRole('button', { name: 'See parts' });
/**
 * An offer has a tbody to itself, so its quantity box, prices and buttons can all be found within
 * the one that is returned.
 */
const result = (page: Page, text: string | RegExp) => page.locator('tbody[kvx-result-line]', { hasText: text });

/** The new line of a repair, which is a part, with its words typed. */
async function typePart(page: Page, shop: TestShop, repairId: number, text: string) {
  // The type is set to Part before the words are typed, as the button that searches is wanted for
  // a part.
  await shop.open(page, `main/repair/${repairId}`);
  const description = page.locator('#owners-tour-repair-input-text');
  await description.click();
  await page.locator('#item-component-icon-id button').click();
  await page.getByRole('menuitemradio', { name: 'Part', exact: true }).click();
  await new Person(page, 1).fill(description, text);
  // Hands back the click instead of doing it. Awaiting typePart alone therefore searches nothing;
  // the caller has to call the result as well.
  return () => page.getByRole('button', { name: 'Search', exact: true }).click();
}

// Takes 5 pieces out of two deliveries with different prices, past a first attempt that is
// refused.
test('a part comes from the shelf onto the line, the oldest first', async ({ page, shop }) => {
  await shop.signIn(page);
  const { vehicles } = await shop.findCustomer(page);
  const { id } = await shop.ask<Repair>(page, 'POST', '/repair', { vehicleId: vehicles[0].id });
  const bulb = { partNumber: 'FOG-1', manufacturer: 'Lumora', description: 'Fog lamp bulb', status: 'received' };
  const order = (data: object) => shop.ask(page, 'POST', '/parts/order', { ...bulb, ...data });
  // The newer delivery is stored first, so taking them in the order of creation would give the
  // wrong prices. Together they make a stock of 6, which is why 7 can't be selected and 5 can.
  await order({ qty: 4, priceCost: 6.2, priceList: 12.4, transactionDate: 2000 });
  await order({ qty: 2, priceCost: 5.5, priceList: 11.35, transactionDate: 1000 });

  const search = await typePart(page, shop, id, 'fog lamp bulb');
  await search();
  await page.getByRole('button', { name: 'Browse' }).click();
  const row = result(page, 'FOG-1');
  await expect(row).toContainText('11.35');
  await row.getByRole('textbox').fill('7');
  await expect(row.getByRole('button', { name: 'Select' })).toBeDisabled();
  await row.getByRole('textbox').fill('5');

  // It fails the first time.
  let isRefused = false;
  await page.route('**/repairItem/', async (route) => {
    // From the second request on, this handler steps aside. The flag is set before the refusal is
    // sent, so exactly one request is turned down.
    if (isRefused) return route.fallback();
    isRefused = true;
    const refusal = { status: 'ERROR', type: 'ORDER.ERROR', code: 'NOT_ENOUGH', message: '' };
    return route.fulfill({ status: 409, json: refusal });
  });
  await row.getByRole('button', { name: 'Select' }).click();
  const ok = page.getByRole('dialog').getByRole('button', { name: 'OK' });
  // The double clicks must not take the parts twice: of 6 pieces, 5 go onto the repair and 1 has
  // to be left at the end.
  await ok.dblclick();
  await expect(page.getByText(/enough/)).toBeVisible();
  await ok.dblclick();

  // With the tax on parts.
  await expect(page.locator('kvx-item-total strong')).toHaveText('$64.84');
  const { items, priceParts } = await shop.ask<Required<Repair>>(page, 'GET', `/repair/${id}`);
  // Two pieces from the older delivery and three from the newer: 2 × 11.35 + 3 × 12.40 = 22.70 +
  // 37.20 = 59.90.
  expect(priceParts).toBe(59.9);
  // The sort compares the pairs as text, which is enough here to make the check independent of the
  // order of the lines.
  expect(items.map(({ qty, workPrice }) => [qty, workPrice]).sort()).toEqual([
    [2, 11.35],
    [3, 12.4],
  ]);
  const [left] = await shop.ask<InventoryItem[]>(page, 'POST', '/parts/inventory/inventoryList', {
    partNumber: 'FOG-1',
  });
  expect(left.qtyCurrent).toBe(1);
});

// The page has the line with quantity 1 and is about to send 2 when a colleague stores 4.
test("a colleague's quantity stays when the part is chosen that was searched for before", async ({ page, shop }) => {
  await shop.signIn(page);
  const { vehicles } = await shop.findCustomer(page);
  const { id: repairId } = await shop.ask<Repair>(page, 'POST', '/repair', { vehicleId: vehicles[0].id });
  const bulb = { partNumber: 'FOG-2', manufacturer: 'Lumora', description: 'Fog lamp bulb', status: 'received' };
  await shop.ask(page, 'POST', '/parts/order', { ...bulb, qty: 9, priceList: 12, transactionDate: 1000 });
  const wanted = { repairId, type: 'P', workDescription: 'Fog lamp bulb', qty: 1, workTax: 0 };
  const { id } = await shop.ask<RepairItem>(page, 'POST', '/repairItem', wanted);

  await shop.open(page, `main/repair/${repairId}`);
  await page.getByRole('row', { name: 'Fog lamp bulb' }).locator('kvx-type-button button').click();
  await page.getByRole('button', { name: 'Pick Up Auto Part from Inventory' }).click();
  const found = result(page, 'FOG-2');
  await found.getByRole('textbox').fill('2');
  // Has to come after the results are open. If the page loaded the line later, it would know of
  // the 4 and there would be no difference to settle.
  await shop.ask(page, 'PUT', '/repairItem', { id, qty: 4 });
  await found.getByRole('button', { name: 'Select' }).click();
  await expect(page.locator('kvx-toasts')).toContainText('4');
  await expect(page).toHaveURL(/main\/repair\//);
  const { items } = await shop.ask<Required<Repair>>(page, 'GET', `/repair/${repairId}`);
  // One line, still with 4 pieces. The choice has added the price of 12 and put neither its own 2
  // nor a second line onto the repair.
  expect(items.map(({ qty, workPrice }) => [qty, workPrice])).toEqual([[4, 12]]);
});

test('a quote gets a price while other suppliers are slow or fail', async ({ page, shop }) => {
  await shop.signIn(page);
  const { repairId } = await shop.findQuote(page);
  // The quote may already contain parts, so the sum from before is kept and just the increase is
  // checked at the end.
  const former = await shop.ask<Repair>(page, 'GET', `/repair/${repairId}`);

  // One answers long after the next search has begun, one never.
  let answer = () => {};
  const isNext = new Promise<void>((resolve) => (answer = resolve));
  await page.route('**/searchByParametrs?provider=ADVN_DIR', async (route) => {
    // Holds back the search for the wiper blade alone. The later one for brake pads goes to the
    // same address but passes at once, so the older answer arrives last.
    if (route.request().postData()?.includes('wiper')) await isNext;
    await route.continue();
  });
  // The handler neither answers nor passes the request on, so it stays open and the channel is
  // still expected to show its progress in percent.
  await page.route('**/ebay/**', () => {});
  const refusal = { status: 'ERROR', type: 'SUPPLIER.ERROR', code: 'SIGN_IN_REFUSED', message: '' };
  await page.route('**/*provider=PARTSTECH', (route) => route.fulfill({ status: 502, json: refusal }));

  const search = await typePart(page, shop, repairId, 'wiper blade');
  await search();
  await expect(seeParts(page, 'NAPA')).toBeEnabled();
  await expect(seeParts(page, 'Advance')).toBeDisabled();
  const words = page.getByRole('textbox', { name: 'Part name or keywords' });
  await words.fill('front brake pads');
  await page.getByRole('button', { name: 'Search', exact: true }).click();
  await expect(seeParts(page, 'Advance')).toBeEnabled();
  // Noted from the second search before the held answer is let go. If the late answer for the
  // wiper blade replaced it, the comparison below would fail.
  const found = await channel(page, 'Advance').locator('strong').last().textContent();
  answer();
  await expect(channel(page, 'AutoZone')).toContainText('Sign-in refused');
  await expect(channel(page, 'eBay')).toContainText('%');
  await expect(channel(page, 'Advance').locator('strong').last()).toHaveText(found!);

  await seeParts(page, 'NAPA').press('Enter');
  // What is out of stock today has no price.
  const row = result(page, /\d\.\d\d/).first();
  const price = Number(await row.locator('.list').textContent());
  await row.getByRole('textbox').fill('2');
  await row.getByRole('button', { name: 'Quote' }).press('Enter');
  await expect(page.locator('kvx-item-total')).toBeVisible();
  const { priceParts } = await shop.ask<Repair>(page, 'GET', `/repair/${repairId}`);
  // Two pieces at the price shown. The difference of two sums can be off by a tiny binary
  // fraction, so it is compared to five decimals.
  expect(priceParts - former.priceParts).toBeCloseTo(2 * price, 5);
});

test("an offer gets onto the repair at the price of its supplier's own rule, or at one typed since", async ({
  page,
  shop,
}) => {
  await shop.signIn(page);
  const { vehicles } = await shop.findCustomer(page);
  const { id } = await shop.ask<Repair>(page, 'POST', '/repair', { vehicleId: vehicles[0].id });
  const search = await typePart(page, shop, id, 'oil filter');
  await search();
  await seeParts(page, 'NAPA').click();
  // A locator is looked up anew at every use. The same row can therefore be used again after the
  // page has been left and returned to.
  const row = result(page, /\d\.\d\d/).first();
  const [cost, price] = await Promise.all(
    ['.amount', '.list'].map((one) => row.locator(one).textContent().then(Number)),
  );
  // 90 percent for what costs less than $20, where others add 100.
  expect(price).toBeCloseTo(cost * 1.9, 1);
  // It takes the place of another one that was chosen first.
  await result(page, /\d\.\d\d/)
    .nth(1)
    .getByRole('button', { name: 'Select' })
    .click();
  await page.getByRole('button', { name: 'Save to the repair' }).click();
  await expect(page.locator('kvx-item-total')).toBeVisible();
  // The save has led back to the repair; search and results lie ahead.
  await page.goForward();
  // The first step forward must have arrived at the search before the next one is made, which
  // leads on to the results.
  await seeParts(page, 'NAPA').waitFor();
  await page.goForward();
  await row.getByRole('button', { name: 'Select' }).click();
  await page.getByRole('button', { name: /electronically/ }).click();
  await page.getByRole('dialog').getByRole('button', { name: 'Close' }).first().click();
  const read = async () => (await shop.ask<Required<Repair>>(page, 'GET', `/repair/${id}`)).items;
  // Polled, as the line is stored without a save in the form. There must be one line, so the offer
  // has replaced the former one, and it must be linked to an order.
  await expect.poll(read).toMatchObject([{ workPrice: price, qty: 1, orderId: expect.any(Number) }]);
  await page.getByLabel('Selling price').fill('30');
  await page.getByRole('button', { name: 'Back to the repair' }).click();
  await expect(page.locator('kvx-item-total')).toBeVisible();
  // The price typed last wins over the calculated one, although the form was left by the way back
  // and not by a save.
  expect(await read()).toMatchObject([{ workPrice: 30 }]);
});

// Leaves two inventory searches in the browser's history, one for each repair, and chooses a part
// in the older.
test('a part that is found on the way back gets onto the car that it was looked for', async ({ page, shop }) => {
  await shop.signIn(page);
  const { vehicles } = await shop.findCustomer(page);
  const repairs: number[] = [];
  for (const workDescription of ['- Brake pads, front', 'Oil filter']) {
    const { id: repairId } = await shop.ask<Repair>(page, 'POST', '/repair', { vehicleId: vehicles[0].id });
    repairs.push(repairId);
    await shop.ask(page, 'POST', '/repairItem', { repairId, type: 'P', status: 'SG', workDescription });
    await shop.open(page, `main/repair/${repairId}`);
    await page.getByRole('row', { name: workDescription }).locator('kvx-type-button button').click();
    await page.getByRole('button', { name: 'Pick Up Auto Part from Inventory' }).click();
    // The heading comes without the leading dash of the line. Waiting for it also makes sure that
    // this page is in the history before the next repair is opened.
    await expect(page.getByRole('heading', { name: workDescription.replace('- ', '') })).toBeVisible();
  }
  // One step back leads from the second search to the second repair, the next one to the search
  // for the first repair.
  await page.goBack();
  await expect(page.locator('kvx-item-total')).toBeVisible();
  await page.goBack();
  await page.getByRole('button', { name: 'Select' }).first().click();
  await expect(page.locator('kvx-item-total')).toBeVisible();
  const partsOf = async (id: number) => (await shop.ask<Required<Repair>>(page, 'GET', `/repair/${id}`)).items;
  // The part belongs to the repair whose search is on the page, though another was opened since.
  // The second line must still be without an order.
  await expect.poll(() => partsOf(repairs[0])).toMatchObject([{ orderId: expect.any(Number) }]);
  expect(await partsOf(repairs[1])).toMatchObject([{ workDescription: 'Oil filter', orderId: null }]);
});
