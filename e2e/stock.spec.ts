/*
 * Drives the inventory pages in a browser and checks that the quantity in stock agrees with what
 * was bought, taken out, sold on a repair or ordered again. A test mostly prepares its orders and
 * repairs by direct requests through `shop.ask`, then works the page and compares the field "Total
 * in stock" or the server's own records. Expected quantities build on one another within a test,
 * so the steps can't be reordered without working the sums out again. Several tests disturb the
 * requests or the connection on purpose, to see that a movement counts once.
 */
import type { Page } from '@playwright/test';
import type { InventoryItem, InventoryTransaction } from '#model/inventory';
import type { PartOrder } from '#model/part-order';
import type { Repair } from '#model/repair';
import { STOCK_VEHICLE_ID, TEMPLATE_VEHICLE_ID } from '#model/vehicle';
import { answer, statusButton } from './counter.ts';
import { look, Person } from './person.ts';
import { expect, test, type TestShop, WAITING } from './shop.ts';

/**
 * The name must match in full, since a role query otherwise accepts any button whose name contains
 * the word.
 */
const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true });
const dialog = (page: Page) => page.getByRole('dialog');
const inStock = (page: Page) => page.getByLabel('Total in stock');
/**
 * Asks the server, not the page, and takes the first match. With no match the result is undefined,
 * and callers that read its `id` at once would throw.
 */
const findItem = async (page: Page, shop: TestShop, partNumber: string) =>
  (await shop.ask<InventoryItem[]>(page, 'POST', '/parts/inventory/inventoryList', { partNumber }))[0];

/** Begins one on the item's page, with its quantity typed. */
async function correct(page: Page, kind: string, qty: string): Promise<void> {
  // Stops with the dialog still open and unsaved. That lets a caller cut the connection, or let
  // somebody else save first, before pressing Save itself.
  await page.getByLabel('Movement').selectOption(kind);
  await button(page, 'Add it').click();
  await new Person(page, 2).fill(dialog(page).getByLabel('Quantity'), qty);
}

test('the stock of a part follows all that happens to it', async ({ page, shop }) => {
  await shop.signIn(page);
  const person = new Person(page, 1);
  await shop.open(page, 'main/inventoryHistory');
  await button(page, 'New item').click();
  // The list has a way back, too.
  await expect(page.getByLabel('Part number')).toBeFocused();
  // Leaving the form and opening it again must put the focus back into the part number, because
  // the typing below goes to whatever has the focus.
  await button(page, 'Back').click();
  await button(page, 'New item').click();
  await expect(page.getByLabel('Part number')).toBeFocused();
  // The slash, the blank and the percent sign all have a meaning in a web address, so this number
  // shows whether it is encoded wherever it travels.
  await person.type('BU/7 50%');
  await person.fill(page.getByLabel('Manufacturer'), 'Lumora');
  await person.fill(page.getByLabel('Part description'), 'Fog lamp bulb');
  // A second press while the first is still being answered must not get in the way of reaching the
  // new item, which starts at 0.00.
  await button(page, 'Find it, or add it').dblclick();
  await expect(inStock(page)).toHaveValue('0.00');

  // The server has it, but nobody hears of it.
  let sent = 0;
  // `sent++` gives 0 the first time, so the first order reaches the server through `route.fetch`
  // and then fails for the page. Later orders pass untouched. The route has to stand before the
  // movement is saved.
  await page.route('**/parts/order', async (route) => {
    if (sent++) return route.fallback();
    await route.fetch();
    return route.abort();
  });
  await correct(page, 'No Order Income', '4');
  await button(page, 'Save').last().click();
  // Four, though the page was told that its request failed. Had the order been booked twice, the
  // stock would be 8.00.
  await expect(inStock(page)).toHaveValue('4.00');
  // Its numbers are corrected where they stand.
  for (const price of ['120', '12']) {
    // The price goes to 120 and then to 12, and the row must follow both times. "12.00" isn't
    // contained in "120.00", so the old figure can't pass for the new one.
    await button(page, 'Initial inventory').click();
    await person.fill(dialog(page).getByLabel('Suggested price'), price);
    await button(page, 'Save').last().click();
    await expect(page.getByRole('row', { name: /Initial inventory/ })).toContainText(`${price}.00`);
  }
  // Kept as the browser shows it, because the test returns to this item twice after visiting the
  // repair.
  const itemPage = page.url();

  const { vehicles } = await shop.findCustomer(page);
  const { id } = await shop.ask<Repair>(page, 'POST', '/repair', { vehicleId: vehicles[0].id });
  await shop.open(page, `main/repair/${id}`);
  await page.locator('#item-component-icon-id button').click();
  await page.getByRole('menuitemradio', { name: 'Part', exact: true }).click();
  // Typed in small letters although the item was described as "Fog lamp bulb": the search has to
  // find it regardless of case.
  await person.fill(page.locator('#owners-tour-repair-input-text'), 'fog lamp bulb');
  await button(page, 'Search').click();
  await button(page, 'Browse').click();
  const found = page.locator('tbody[kvx-result-line]', { hasText: 'BU/7 50%' });
  // Three of the four pieces go to the repair, which leaves the 1.00 checked below.
  await found.getByRole('textbox').fill('3');
  await found.getByRole('button', { name: 'Select' }).click();
  await page.waitForURL(`**/main/repair/${id}`);
  // A locator is looked up anew at each use, so this one still serves after the repair has been
  // left and opened again.
  const line = page.getByRole('row', { name: /fog lamp bulb/i });
  await expect(line).toBeVisible();

  await page.goto(itemPage);
  await expect(inStock(page)).toHaveValue('1.00');
  // Two are asked for where one is left. The refusal keeps the dialog open, so the quantity is
  // simply typed over with 1, and 1 - 1 gives 0.00.
  await correct(page, 'No Repair Outgo', '2');
  await button(page, 'Save').last().click();
  await expect(dialog(page).getByRole('alert')).toContainText('enough');
  await person.fill(dialog(page).getByLabel('Quantity'), '1');
  await button(page, 'Save').last().click();
  await expect(inStock(page)).toHaveValue('0.00');

  await shop.open(page, `main/repair/${id}`);
  await line.getByRole('button', { name: 'Edit this line' }).click();
  await look(page);
  await button(page, 'Delete this line').click();
  await expect(line).toBeHidden();
  await page.goto(itemPage);
  // Deleting the line gives its three pieces back: 0 + 3 = 3. The one taken out without a repair
  // stays gone.
  await expect(inStock(page)).toHaveValue('3.00');
  const item = await findItem(page, shop, 'BU/7 50%');
  const movements = await shop.ask<InventoryTransaction[]>(page, 'GET', `/parts/inventory/${item.id}/transactions`);
  // The whole list is compared, so it also proves what isn't there: no second income from the lost
  // answer, and no trace of the refused 2. The two entries explain the stock, 4 - 1 = 3.
  expect(movements.map(({ transactionSource, qty }) => [transactionSource, qty])).toEqual([
    ['ORDER_NO', 4],
    ['REPAIR_NO', 1],
  ]);

  // A corrected number is saved before anything is ordered under it.
  await person.fill(page.getByLabel('Part number'), 'BU/8');
  await page.getByLabel('Movement').selectOption('New order');
  await button(page, 'Add it').click();
  await page.waitForURL('**/main/order');
  // The new number was typed but not saved by a press of its own. The order form would show "BU/7
  // 50%" if it had been opened with the number from before.
  await expect(page.getByLabel('Part number')).toHaveValue('BU/8');
});

test('what was taken out without a line leaves the stock, though the page was closed', async ({ page, shop }) => {
  await shop.signIn(page);
  // A received order counts as stock at once, which spares the test the way through the form. The
  // date is in milliseconds, so 1 lies far in the past.
  const order = { partNumber: 'AB-3', manufacturer: 'Lumora', qty: 3, transactionDate: 1, status: 'received' };
  await shop.ask<PartOrder>(page, 'POST', '/parts/order', order);
  const itemPage = `main/inventory/${(await findItem(page, shop, 'AB-3')).id}`;
  await shop.open(page, itemPage);
  await expect(inStock(page)).toHaveValue('3.00');
  await correct(page, 'No Repair Outgo', '2');
  // The connection is cut after the dialog is filled and before Save, so this movement can't reach
  // the server from the page that made it.
  await page.context().setOffline(true);
  await button(page, 'Save').last().click();
  // The page must have said that the change is waiting before it is closed, or the test might
  // close it before the press was handled.
  await expect(page.getByText(WAITING)).toBeVisible();

  // The new page belongs to the same browser context and so shares its storage with the old one.
  // It is opened first, so the context is never without a page.
  const next = await page.context().newPage();
  await page.close();
  // Back online only after the old page is gone, which leaves the sending to the new one: 3 - 2 =
  // 1.
  await next.context().setOffline(false);
  await shop.open(next, itemPage);
  await expect(inStock(next)).toHaveValue('1.00');
  // After a reload the stock must still be 1.00. A movement that was sent again would lower it
  // once more.
  await next.reload();
  await expect(inStock(next)).toHaveValue('1.00');
});

test('the last piece goes to one of two, and the other one is told', async ({ page, shop, browser }) => {
  await shop.signIn(page);
  const order = { partNumber: 'AB-2', manufacturer: 'Lumora', qty: 1, transactionDate: 1, status: 'received' };
  await shop.ask<PartOrder>(page, 'POST', '/parts/order', order);
  const itemPage = `main/inventory/${(await findItem(page, shop, 'AB-2')).id}`;
  // A context of its own gives the second worker a separate session and storage, as on another
  // computer. The test made it, so the test closes it as well.
  const other = await (await browser.newContext()).newPage();
  await shop.signInAtDoor(other, 'Marcus');
  for (const worker of [page, other]) {
    // Both see 1.00 and have their dialog filled before either saves, so the page of the second
    // one to save is out of date.
    await shop.open(worker, itemPage);
    await expect(inStock(worker)).toHaveValue('1.00');
    await correct(worker, 'No Repair Outgo', '1');
  }
  await button(other, 'Save').last().click();
  await expect(inStock(other)).toHaveValue('0.00');
  await other.context().close();
  await button(page, 'Save').last().click();
  await expect(dialog(page)).toContainText('enough');
  // With the dialog gone, the page must show the 0.00 that the colleague left, not the 1.00 it was
  // opened with.
  await dialog(page).getByRole('button').first().click();
  await expect(inStock(page)).toHaveValue('0.00');
});

test('what runs short is seen first, and ordered again in two presses', async ({ page, shop }) => {
  await shop.signIn(page);
  const part = { partNumber: 'AB-1', manufacturer: 'Lumora', description: 'A bulb' };
  const bought = { ...part, supplier: 'RockAuto', qty: 6, priceUnit: 2.5, transactionDate: 1, status: 'received' };
  const { id: orderId } = await shop.ask<PartOrder>(page, 'POST', '/parts/order', bought);
  const { id: repairId } = await shop.ask<Repair>(page, 'POST', '/repair', { vehicleId: STOCK_VEHICLE_ID });
  // The line refers to the order and uses all six of its pieces, so the part has run out.
  await shop.ask(page, 'POST', '/repairItem/items', [{ ...part, repairId, type: 'P', orderId, qty: 6 }]);

  await shop.open(page, 'main/autoParts');
  await page.getByRole('row', { name: 'A bulb' }).click();
  await button(page, 'Add it').click();
  // Nobody typed this 6. The form proposes it, and the two presses before it are all that the new
  // order takes.
  await expect(page.getByLabel('Total quantity')).toHaveValue('6');
  const again = { partNumber: 'AB-1', status: 'suggested' };
  // Asking for suggested orders leaves out the received one. An array in `toMatchObject` must also
  // agree in length, so a second suggestion would fail the poll.
  const orders = () => shop.ask<PartOrder[]>(page, 'POST', '/parts/order/ordersList', again);
  await expect.poll(orders).toMatchObject([{ ...again, supplier: 'RockAuto', qty: 6, priceUnit: 2.5 }]);
});

test('what a colleague has ordered since the page was opened is named before more is ordered', async ({
  page,
  shop,
}) => {
  await shop.signIn(page);
  // The date is now unless a caller gives one. The first order gets 1, which puts it long before
  // the page is opened.
  const order = (qty: number, status: string, transactionDate = Date.now()) =>
    shop.ask(page, 'POST', '/parts/order', {
      partNumber: 'AB-4',
      manufacturer: 'Lumora',
      qty,
      transactionDate,
      status,
    });
  await order(1, 'received', 1);
  await shop.open(page, `main/inventory/${(await findItem(page, shop, 'AB-4')).id}`);
  await expect(inStock(page)).toHaveValue('1.00');
  // Both orders go straight to the server while the page is open, so it can't know them from its
  // own loading.
  await order(4, 'suggested');
  await order(2, 'received');
  await page.getByLabel('Movement').selectOption('New order');
  await button(page, 'Add it').click();
  // Two entries exactly, the later order first. The old receipt of one piece isn't named, since it
  // was there before.
  await expect(dialog(page).getByRole('listitem')).toHaveText([/^2, Received$/, /^4, Suggested$/]);
  await answer(page, 'Order more?', 'Close');
  // Closing orders nothing, but the stock is now up to date: 1 + 2 received = 3. The suggested 4
  // don't count yet.
  await expect(inStock(page)).toHaveValue('3.00');
});

test('what a car gets from the shelf leaves it with the car, quoted there or named by a template', async ({
  page,
  shop,
}) => {
  await shop.signIn(page);
  const person = new Person(page, 4);
  const oil = {
    partNumber: 'OW-20',
    manufacturer: 'Lumora',
    description: 'Winter oil 0W-20',
    priceUnit: 4,
    qtyUom: 'QT',
  };
  await shop.ask(page, 'POST', '/parts/order', {
    ...oil,
    qty: 20,
    priceList: 9,
    transactionDate: 1,
    status: 'received',
  });
  const { vehicles } = await shop.findCustomer(page);
  // Reads the stock from the server at every call, so `expect.poll` can repeat it until the
  // booking has arrived.
  const left = async () => (await findItem(page, shop, oil.partNumber)).qtyCurrent;
  const line = page.getByRole('row', { name: /Winter oil/ });

  const quote = await shop.ask<Repair>(page, 'POST', '/repair/quota', { vehicleId: vehicles[0].id });
  await shop.open(page, `main/repair/${quote.id}`);
  await page.locator('#item-component-icon-id button').click();
  await page.getByRole('menuitemradio', { name: 'Part', exact: true }).click();
  await person.fill(page.locator('#owners-tour-repair-input-text'), 'winter oil');
  await button(page, 'Search').click();
  await button(page, 'Browse').click();
  const found = page.locator('tbody[kvx-result-line]', { hasText: oil.partNumber });
  await found.getByRole('textbox').fill('5');
  await found.getByRole('button', { name: 'Quote' }).click();
  await expect(line).toContainText('from stock');
  // A quote becomes an order first. Starting the work then asks for approval of its lines, and
  // finishing it is followed by the stock of 20 - 5 = 15.
  await button(page, 'Repair order').click();
  await statusButton(page, 'Work in progress').click();
  await answer(page, 'Approve all these lines now?', 'Approve all');
  await statusButton(page, 'Finished').click();
  await expect(page.getByRole('dialog')).toContainText('Your vehicle is ready');
  await expect.poll(left).toBe(15);

  const template = { vehicleId: TEMPLATE_VEHICLE_ID, description: 'Winter oil change' };
  const { id: templateId } = await shop.ask<Repair>(page, 'POST', '/repair', template);
  // The template's line has no order to point to. Part number and manufacturer are all that tie it
  // to the shelf.
  const part = { partNumber: oil.partNumber, manufacturer: oil.manufacturer, workDescription: oil.description };
  const inTemplate = { ...part, repairId: templateId, type: 'P', qty: 5, qtyUom: 'QT', workPrice: 9 };
  await shop.ask(page, 'POST', '/repairItem', inTemplate);
  // The first round takes five, 15 - 5 = 10. The second marks its line as not coming from stock,
  // so finishing that repair must leave the 10 alone.
  for (const [command, expected] of [
    [undefined, 10],
    ["It doesn't come from stock", 10],
  ] as const) {
    const { id } = await shop.ask<Repair>(page, 'POST', '/repair', { vehicleId: vehicles[0].id });
    await shop.ask(page, 'GET', `/repair/${id}/addRepairTemplate?templateId=${templateId}`);
    await shop.open(page, `main/repair/${id}`);
    await expect(line).toContainText('from stock');
    if (command) {
      await line.getByRole('button', { name: 'Part', exact: true }).click();
      await button(page, command).click();
      await expect(line).not.toContainText('from stock');
    }
    await look(page);
    await statusButton(page, 'Finished').click();
    // These repairs go straight to finished, so the question about approval comes here and not at
    // the start of the work.
    await answer(page, 'Approve all these lines now?', 'Approve all');
    await expect(page.getByRole('dialog')).toContainText('Your vehicle is ready');
    await expect.poll(left).toBe(expected);
  }
});
