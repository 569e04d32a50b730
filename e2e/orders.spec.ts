/*
 * Runs part orders through the browser, from the offer to purchase, receipt, cancellation and
 * deletion. A test signs in, lays out its repairs and orders directly on the server through
 * shop.ask, and then does the steps in question by clicks and keys. What counts at the end is
 * mostly read back from the server, because a page can show a state that was never stored. Those
 * reads are polled where a click has merely started a request, and done once where the page has
 * already shown the outcome. The helpers at the top keep no state of their own.
 */
import type { Page } from '@playwright/test';
import type { PartOrder } from '#model/part-order';
import type { PriceCalc } from '#model/price-calc';
import type { Repair, RepairItem } from '#model/repair';
import { answer, statusButton } from './counter.ts';
import { look, Person } from './person.ts';
import { roughLine } from './rough-line.ts';
import { expect, test, type TestShop } from './shop.ts';

/**
 * Without exact, "Save" would also match "Save to the repair". For a regular expression Playwright
 * ignores that option, so a pattern may still match part of a name.
 */
const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true });
/**
 * Found by a part of its name, since the button also carries the sum to be paid, such as $30.00.
 */
const purchase = (page: Page) => page.locator('kvx-order-head').getByRole('button', { name: /electronically/ });
/**
 * A label matches by substring, so several fields can answer to one name. The first is taken, as
 * Playwright refuses to act on an ambiguous locator.
 */
const field = (page: Page, name: string) => page.locator('kvx-order').getByLabel(name).first();

const pads = { partNumber: 'HV2973-E0', manufacturer: 'Halvermark', description: 'Brake pads, rear' };
/**
 * Stores an order without the page. The second spread wins over the first: { priceUnit: 50 } gives
 * brake pads at 50 with quantity 1 and status suggested, while {} gives them at 30.
 */
const add = (page: Page, shop: TestShop, order: Partial<PartOrder>) =>
  shop.ask<PartOrder>(page, 'POST', '/parts/order', {
    ...{ ...pads, transactionDate: Date.now(), status: 'suggested', priceUnit: 30, qty: 1, qtyUom: 'EA' },
    ...order,
  });
/**
 * Gives the order as the server has it now. For a deleted order the answer is null, which the
 * deletion further down waits for.
 */
const read = (page: Page, shop: TestShop, id: number | null) => shop.ask<PartOrder>(page, 'GET', `/parts/order/${id}`);

// Follows one part from the offer to the receipt, with a lost answer and double clicks in between.
// Whatever is sent twice on the way must leave one order and one line.
test("a part is bought once for its line at its customer's price, and the car that waited for it goes on", async ({
  page,
  shop,
}) => {
  await shop.signIn(page);
  const { id: ownerId, vehicles } = await shop.findCustomer(page);
  const shopId = await page.evaluate(() => localStorage.getItem('shopId')!);
  const calculations = await shop.ask<PriceCalc[]>(page, 'GET', `/shop/${shopId}/pricecalcs`);
  const pricecalcId = calculations.find(({ relatedTo }) => relatedTo === 'C')!.id;
  // The customer gets a price calculation of their own. Without it the check that the selling
  // price changes when the box is unticked would have nothing to tell apart.
  await shop.ask(page, 'PUT', '/connection', { ownerId, pricecalcId });
  const { id } = await shop.ask<Repair>(page, 'POST', '/repair', { vehicleId: vehicles[0].id });
  // The starting point for the end of the test, where the receipt of the part has to move the
  // repair from O to T.
  await shop.ask(page, 'PUT', '/repair', { id, status: 'O' });
  const line = { repairId: id, type: 'P', status: 'AP', workDescription: 'Front brake pads', qty: 1 };
  await shop.ask<RepairItem>(page, 'POST', '/repairItem', line);

  // Opens the repair anew each time, so it works from wherever the page is. The name picks the
  // line, which lets the second line be searched for in the same way later.
  const search = async (name: RegExp) => {
    await shop.open(page, `main/repair/${id}`);
    await page.getByRole('row', { name }).locator('kvx-type-button button').click();
    await page.getByRole('button', { name: 'Search Auto Part from Vendors' }).click();
  };
  await search(/Front brake pads/);
  // Takes the first offer in the list of one supplier. It has to start on the search page, which
  // is why the steps before each call lead there.
  const choose = async () => {
    await page.locator('kvx-channel-list', { hasText: 'NAPA' }).getByRole('button', { name: 'See parts' }).click();
    await page.getByRole('button', { name: 'Select' }).first().click();
  };
  await choose();
  // From the parts the way back leads to their search, not to the order again.
  await button(page, 'Back without saving').click();
  await expect(page.getByRole('button', { name: 'Select' }).first()).toBeVisible();
  // Kept as text from the list of offers, to be compared with the order form: the price offered
  // and the price ordered must agree.
  const shown = await page.locator('td.list').first().innerText();
  await page.goBack();
  await choose();
  // A colleague has ordered something in the meantime.
  await expect(field(page, 'Order number')).toHaveValue(/\d/);
  await expect(field(page, 'Selling price')).toHaveValue(shown.trim());
  // Unticking has to change the selling price and ticking has to bring the customer's price back.
  // The order is then bought at that price.
  const isCustomerPriced = page.getByRole('checkbox', { name: /another price/ });
  await isCustomerPriced.uncheck();
  await expect(field(page, 'Selling price')).not.toHaveValue(shown.trim());
  await isCustomerPriced.check();
  await expect(field(page, 'Selling price')).toHaveValue(shown.trim());
  // Comes after the form has shown a number, which is thereby out of date. The order bought must
  // carry 5001, the one after 5000, and not the number that was on display.
  await shop.ask(page, 'PUT', '/shop/config', { appArea: 'LAST_ORDER_NUMBER', paramName: '', paramValue: '5000' });

  // The supplier has taken the order, but nobody hears of it, and the page is loaded anew.
  let sent = 0;
  await page.route('**/placeNapaOrders', async (route) => {
    sent++;
    // The first request does reach the server through route.fetch, and then its answer is thrown
    // away, so the page sees a broken connection although the order was placed. Further requests
    // pass untouched, so a second purchase would really happen and be found below.
    if (sent > 1) return route.continue();
    await route.fetch();
    return route.abort();
  });
  await purchase(page).dblclick();
  // The reload has to wait until the request is under way. Otherwise it could come before the
  // purchase, and the status would have no reason to be paid.
  await expect.poll(() => sent).toBeGreaterThan(0);
  await page.reload();
  await expect(field(page, 'Status')).toHaveValue('paid');
  const price = await field(page, 'Selling price').inputValue();
  // A double click again: the repair must still end up with one line, and its parts must cost the
  // selling price once, as the quantity is 1.
  await button(page, 'Save to the repair').dblclick();

  await expect(page.getByRole('row', { name: /brake pads/i })).toHaveCount(1);
  const { items, priceParts } = await shop.ask<Required<Repair>>(page, 'GET', `/repair/${id}`);
  expect([items.length, priceParts]).toEqual([1, Number(price)]);
  const { partNumber, orderId } = items[0];
  const bought = await shop.ask<PartOrder[]>(page, 'POST', '/parts/order/ordersList', { partNumber, status: 'paid' });
  // An array in toMatchObject must have the same length, so a second paid order for this part
  // fails here. The price counts as not typed, although the box for it was unticked and ticked
  // again.
  expect(bought).toMatchObject([{ id: orderId, poNumber: '5001', isPriceTyped: false }]);

  await shop.open(page, `main/order/${orderId}`);
  await field(page, 'Status').selectOption('received');
  await button(page, 'Save').click();
  await expect.poll(async () => (await shop.ask<Repair>(page, 'GET', `/repair/${id}`)).status).toBe('T');

  // The same part for another line is another order.
  await shop.ask<RepairItem>(page, 'POST', '/repairItem', { ...line, workDescription: 'Trailer brake pads' });
  await search(/Trailer brake pads/);
  await choose();
  // The part and the supplier are those of the paid order, yet the form must open with a fresh
  // one. If the paid order were found again, the second line would go without its part.
  await expect(field(page, 'Status')).toHaveValue('suggested');
});

// Fills in the form by keyboard over a disturbed connection, leaves it unsaved, returns and saves.
// The first six fields are typed once, so their values in the stored order must have survived the
// visit to the menu.
test('an order typed over a bad line is saved as typed, and kept until then', async ({ page, shop }) => {
  await shop.signIn(page);
  await shop.open(page, 'main/order');
  await expect(field(page, 'Part number')).toBeFocused();
  const heal = await roughLine(page, 5);
  const person = new Person(page, 3);
  const typed = {
    'Part number': 'OIL-5W30',
    Manufacturer: 'Joe & Sons',
    'Part description': 'Oil, by the quart',
    'Unit price': '6,25',
    'Total quantity': '5',
    Shipping: '2.5',
  };
  // Tab goes forward through the form, so the entries above are in the order in which the fields
  // are reached. A field that Tab never reaches would keep the inner loop going until the test
  // times out.
  for (const [name, text] of Object.entries(typed)) {
    const isThere = () => field(page, name).evaluate((input) => input === document.activeElement);
    while (!(await isThere())) await page.keyboard.press('Tab');
    await person.type(text);
  }
  await shop.open(page, 'main/menu');
  // Waits until the menu is really there. Without that the form might be opened again before it
  // was ever left.
  await expect(page.getByRole('heading', { name: 'Northside Auto Care' })).toBeVisible();
  await shop.open(page, 'main/order');
  await expect(page.getByText(/Not saved yet/)).toBeVisible();
  await field(page, 'Supplier').click();
  await person.type("Joe's oil");
  await button(page, 'Save').click();
  await expect(page).toHaveURL(/order\/\d+/);
  heal();
  // Handlers may still be busy with a request when the routes are removed. With ignoreErrors their
  // late failures don't fail the test.
  await page.unrouteAll({ behavior: 'ignoreErrors' });
  // The new order's id is known from the address alone, which the check above has already waited
  // for.
  const id = Number(page.url().split('/').at(-1));
  // The comma in 6,25 is read as a decimal point. The shipping is spread over the pieces: 2.5 / 5
  // = 0.5, and 6.25 + 0.5 gives a cost of 6.75 each.
  expect(await read(page, shop, id)).toMatchObject({
    ...{ partNumber: 'OIL-5W30', manufacturer: 'Joe & Sons', description: 'Oil, by the quart', supplier: "Joe's oil" },
    ...{ priceUnit: 6.25, qty: 5, priceShipping: 2.5, priceCost: 6.75, status: 'suggested' },
  });
});

// Gets as far as the purchase dialog, cancels there and leaves with the browser's Back. The order
// that was begun must not stay behind as one still to be bought.
test("nobody buys by mistake what was left by the browser's Back", async ({ page, shop }) => {
  await shop.signIn(page);
  const { vehicles } = await shop.findCustomer(page);
  const { id: repairId } = await shop.ask<Repair>(page, 'POST', '/repair', { vehicleId: vehicles[0].id });
  // The unusual quantity also serves as a mark, by which the order is told from others for the
  // same part in the list below.
  const line = { repairId, type: 'P', status: 'SG', workDescription: 'Alternator', qty: 500 };
  await shop.ask<RepairItem>(page, 'POST', '/repairItem', line);
  await shop.open(page, `main/repair/${repairId}`);
  await page.locator('kvx-type-button button').first().click();
  await page.getByRole('button', { name: 'Search Auto Part from Vendors' }).click();
  await page.locator('kvx-channel-list', { hasText: 'NAPA' }).getByRole('button', { name: 'See parts' }).click();
  await page.getByRole('button', { name: 'Select' }).first().click();
  await purchase(page).click();
  await expect(page.getByRole('dialog')).toContainText('Still to be ordered');
  await page.getByRole('dialog').getByRole('button', { name: 'Cancel' }).click();
  // Read before going back, since the form is gone afterwards and the list is asked for by this
  // number.
  const partNumber = await field(page, 'Part number').inputValue();
  await page.goBack();
  const statuses = async () => {
    const found = await shop.ask<PartOrder[]>(page, 'POST', '/parts/order/ordersList', { partNumber, status: 'any' });
    return found.filter(({ qty }) => qty === line.qty).map(({ status }) => status);
  };
  // One entry is expected: an order left as suggested fails here, and so does a second one, even
  // if it was canceled too.
  await expect.poll(statuses).toEqual(['canceled']);
});

test('an order that a colleague has bought takes no other offer', async ({ page, shop }) => {
  await shop.signIn(page);
  const { id } = await add(page, shop, { poNumber: '9' });
  await shop.open(page, `main/order/${id}`);
  await button(page, /Find a supplier/).click();
  const select = page.getByRole('button', { name: 'Select' }).first();
  await page.locator('kvx-channel-list', { hasText: 'NAPA' }).getByRole('button', { name: 'See parts' }).click();
  // The offers must be on the page before the colleague's change. The choice is then made from a
  // page that still takes the order for a suggested one.
  await select.waitFor();
  const bought = { status: 'paid', supplier: 'Joe', priceUnit: 9 };
  await shop.ask(page, 'PUT', `/parts/order/${id}`, bought);
  await select.click();
  await expect(page.locator('kvx-toasts')).toContainText('changed meanwhile');
  // The message has already appeared, so one read will do. Supplier and price must be the
  // colleague's, Joe and 9, with nothing taken from the offer.
  expect(await read(page, shop, id)).toMatchObject(bought);
});

test('more of an order that a colleague has bought is wanted only by somebody who has seen that', async ({
  page,
  shop,
}) => {
  await shop.signIn(page);
  const { id } = await add(page, shop, { poNumber: '9', supplier: 'Joe' });
  await shop.open(page, `main/order/${id}`);
  // Makes sure that the form has loaded the order before it is paid for elsewhere. Loaded later,
  // it would show the new status from the start and nothing would clash.
  await expect(field(page, 'Total quantity')).toHaveValue('1');
  await shop.ask(page, 'PUT', `/parts/order/${id}`, { status: 'paid' });
  await new Person(page, 1).fill(field(page, 'Total quantity'), '3');
  await button(page, 'Save').click();
  await expect(page.locator('kvx-toasts')).toContainText('changed meanwhile');
  await expect(field(page, 'Status')).toHaveValue('paid');
  // The first save changes nothing on the server, but the form now shows the order as paid. The
  // same button then saves the 3 that was typed before, since the new status has been seen.
  expect((await read(page, shop, id)).qty).toBe(1);
  await button(page, 'Save').click();
  await expect.poll(() => read(page, shop, id)).toMatchObject({ qty: 3, status: 'paid' });
});

test('a refused order is bought elsewhere together with others, and each is received by itself', async ({
  page,
  shop,
}) => {
  await shop.signIn(page);
  const napa = { supplier: 'NAPA Auto Parts', supplierCode: 'NAPA' };
  // Clears away the suggested orders that are already in the shop. They could join the purchase
  // and upset the count of 2 orders and the sum of $80.00.
  for (const order of await shop.ask<PartOrder[]>(page, 'POST', '/parts/order/ordersList', { status: 'suggested' })) {
    await shop.ask(page, 'PUT', `/parts/order/${order.id}`, { status: 'canceled' });
  }
  const own = await add(page, shop, { poNumber: '1', supplier: "O'Reilly Auto Parts", supplierCode: 'ORLY' });
  // The first of these is to be bought along at 50. The second, at 30, is to be left out, and is
  // told by its part number.
  const [other, left] = [
    await add(page, shop, { ...napa, poNumber: '2', priceUnit: 50 }),
    await add(page, shop, { ...napa, poNumber: '3', partNumber: 'LATER' }),
  ];
  const close = () => page.getByRole('dialog').getByRole('button', { name: 'Close' }).first().click();

  await shop.open(page, `main/order/${own.id}`);
  await expect(purchase(page)).toContainText('$30.00');
  await purchase(page).click();
  await page.getByLabel('VIN').fill('X');
  await page.getByRole('dialog').getByRole('button', { name: 'Purchase' }).click();
  await expect(page.getByRole('dialog')).toContainText('no longer available');
  await close();
  await field(page, 'Supplier').fill('NAPA Auto Parts');
  await button(page, 'Save').click();
  // Without this line the purchase would hold three orders. What remains is 30 + 50, the $80.00
  // asked about next.
  await page.getByRole('row', { name: 'LATER' }).getByRole('checkbox').uncheck();
  await purchase(page).click();
  await answer(page, '2 orders are bought together, for $80.00 in all', 'Purchase');
  await expect(page.getByRole('dialog')).toContainText('instead of $30.00');
  await look(page);
  await page.getByRole('dialog').getByRole('button', { name: 'Purchase' }).click();
  await expect(page.getByRole('dialog')).toContainText('has been placed');
  await close();
  await expect(page.getByRole('row', { name: pads.partNumber })).toBeVisible();
  await expect(page.getByRole('row', { name: 'LATER' })).toBeHidden();

  await field(page, 'Status').selectOption('received');
  await button(page, 'Save').click();
  const statuses = () => Promise.all([own, other, left].map(async ({ id }) => (await read(page, shop, id)).status));
  // Bought together, yet received singly: the form changes its own order, the other stays paid,
  // and the one that was unticked is still suggested.
  await expect.poll(statuses).toEqual(['received', 'paid', 'suggested']);

  // The group is looked at once: on the next visit all orders are listed.
  await button(page, 'Purchase group').click();
  await expect(page.getByRole('row', { name: /Purchase group/ })).toBeVisible();
  await expect(page.getByRole('row', { name: pads.partNumber })).toHaveCount(2);
  await shop.open(page, 'main/menu');
  await expect(page.getByRole('heading', { name: 'Northside Auto Care' })).toBeVisible();
  await shop.open(page, 'main/orderHistory');
  await expect(page.getByRole('row', { name: 'LATER' })).toBeVisible();
  await shop.open(page, `main/order/${own.id}`);

  // It is in use, or still counts, as long as it isn't canceled.
  await button(page, 'Delete').click();
  await expect(page.getByRole('dialog')).toContainText('Only a canceled order');
  await close();
  await field(page, 'Status').selectOption('canceled');
  await button(page, 'Save').click();
  // Save goes grey once the change is stored. Delete must not be clicked sooner, as the order
  // might not count as canceled yet.
  await expect(button(page, 'Save')).toBeDisabled();
  await button(page, 'Delete').click();
  await page.getByRole('dialog').getByRole('button', { name: 'Delete' }).click();
  await expect.poll(() => read(page, shop, own.id)).toBeNull();
});

// Declares two tests. The value is part of the title because Playwright demands that titles within
// a file differ.
for (const isSlow of [false, true])
  test(`somebody says whether the parts of a finished car were bought, also where the server is slow: ${isSlow}`, async ({
    page,
    shop,
  }) => {
    await shop.signIn(page);
    const { vehicles } = await shop.findCustomer(page);
    const { id } = await shop.ask<Repair>(page, 'POST', '/repair', { vehicleId: vehicles[0].id });
    const orders: PartOrder[] = [];
    for (const workDescription of ['Fetched over the counter', 'Brought along by the customer']) {
      const order = await add(page, shop, { priceList: 60 });
      const line = { repairId: id, type: 'P', status: 'AP', workDescription, workPrice: 60, orderId: order.id };
      await shop.ask(page, 'POST', '/repairItem', line);
      orders.push(order);
    }
    await shop.open(page, `main/repair/${id}`);
    let answers = () => {};
    // The promise runs its function at once, so answers already opens the gate when the route is
    // set up. Until it is called, the slow run holds back the request for the unbought parts.
    const isAnswering = new Promise<void>((resolve) => (answers = resolve));
    if (isSlow) await page.route('**/unbought', (route) => isAnswering.then(() => route.continue()));
    const ready = () => expect(page.getByRole('dialog')).toContainText('Your vehicle is ready');
    await statusButton(page, 'Finished').click();
    // The car doesn't wait for that.
    if (isSlow) {
      // In the slow run the message that the car is ready comes first and has to be closed before
      // the question can be answered. In the other run it follows the question.
      await ready();
      await page.keyboard.press('Escape');
      answers();
    }
    const question = page.getByRole('dialog', { name: 'Was it bought?' });
    // Within this test the name hides the imported answer. This one clicks a choice beside one
    // line of the question.
    const answer = (line: string, text: string) =>
      question.getByRole('listitem').filter({ hasText: line }).getByText(text, { exact: true }).click();
    await answer('Fetched', 'Yes');
    await answer('Brought', 'No');
    await question.getByRole('button', { name: 'OK' }).click();
    if (!isSlow) await ready();
    const statuses = () => Promise.all(orders.map(async (order) => (await read(page, shop, order.id)).status));
    // In the order of creation: the part that was fetched is received, and the one that the
    // customer brought is canceled.
    await expect.poll(statuses).toEqual(['received', 'canceled']);
  });

test('a click on a line ships nothing that nobody has bought, and takes back no receipt', async ({ page, shop }) => {
  await shop.signIn(page);
  const { vehicles } = await shop.findCustomer(page);
  const { id } = await shop.ask<Repair>(page, 'POST', '/repair', { vehicleId: vehicles[0].id });
  const [planned, received] = [await add(page, shop, {}), await add(page, shop, { status: 'received' })];
  // With as const each pair stays a tuple. Otherwise the name and the order would both have the
  // type string or PartOrder, and order.id wouldn't compile.
  for (const [workDescription, order] of [['Planned', planned] as const, ['There', received] as const]) {
    const line = { repairId: id, type: 'P', status: 'AP', workDescription, workPrice: 60, orderId: order.id };
    await shop.ask(page, 'POST', '/repairItem', line);
  }
  await shop.ask(page, 'PUT', '/repair', { id, status: 'P' });
  await shop.open(page, `main/repair/${id}`);
  const row = (name: string) => page.getByRole('row', { name });
  const question = page.getByRole('dialog', { name: 'Was it bought?' });
  const statuses = () =>
    Promise.all([planned, received].map(async (order) => (await read(page, shop, order.id)).status));
  // A row holds the answer, the words then shown on the line, and the status of its order. No has
  // to come first, as Yes leaves the order shipped and there would be nothing to ask.
  for (const [answer, line, order] of [
    ['No', 'Approved', 'suggested'],
    ['Yes', 'Shipped', 'shipped'],
  ]) {
    await row('Planned').locator('.status').click();
    await question.getByRole('button', { name: answer }).click();
    await expect(row('Planned')).toContainText(line);
    await expect.poll(statuses).toEqual([order, 'received']);
  }
  await row('There').locator('.status').click();
  await expect(row('There')).toContainText('Shipped');
  // For a part already received nobody is asked. The line goes to Shipped by the click alone,
  // while its order keeps the status received.
  await expect(page.getByRole('dialog')).toHaveCount(0);
  expect(await statuses()).toEqual(['shipped', 'received']);
});
