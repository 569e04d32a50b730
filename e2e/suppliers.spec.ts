/*
 * Walks through the supplier settings and through a purchase in a supplier's catalogue, and
 * compares the pages with the accounts, repairs and orders that the server holds. The first two
 * tests register, link and switch accounts; the third follows a basket from a repair to orders and
 * on to payment. Requests are delayed or lose their answer on purpose, and one window is kept from
 * opening, because the results have to come out the same. The helpers expect a page that is
 * already signed in.
 */
import type { Page } from '@playwright/test';
import type { PartOrder } from '#model/part-order';
import type { Repair, RepairItem } from '#model/repair';
import type { ShopSupplier } from '#model/supplier';
import { settings } from '../server/settings.ts';
import { expect, test, type TestShop } from './shop.ts';

const main = (page: Page) => page.locator('kvx-config');
/**
 * Looks inside the settings only and takes the last match, as a click on a locator that finds
 * several buttons would throw.
 */
const press = (page: Page, name: string) => main(page).getByRole('button', { name, exact: true }).last().click();
const row = (page: Page, name: string) => page.locator('kvx-supplier-row', { hasText: name });
const channel = (page: Page, name: string) => page.locator('kvx-channel-list', { hasText: name });
const closeMessage = (page: Page) => page.getByRole('dialog').getByRole('button', { name: 'Close' }).first().click();

async function accountsOf(page: Page, shop: TestShop): Promise<ShopSupplier[]> {
  // The shop's number is read from the browser's storage, so this works only on a page of the
  // application after signing in.
  const shopId = await page.evaluate(() => localStorage.getItem('shopId'));
  return shop.ask(page, 'GET', `/shopSupplier/${shopId}/findByShop`);
}

async function search(page: Page, shop: TestShop, words: string): Promise<void> {
  await shop.open(page, 'main/partSelection');
  const lookup = page.locator('kvx-lookup');
  await lookup.getByRole('textbox').fill(words);
  await lookup.getByRole('button', { name: 'Search', exact: true }).click();
  // Waits until another supplier has answered. A caller that expects a channel to be hidden would
  // otherwise pass before any result had come.
  await expect(channel(page, 'NAPA').getByText(/Found/)).toBeVisible();
}

test('a supplier is registered, linked and switched on, and then answers the search', async ({ page, shop }) => {
  await shop.signIn(page);
  const accounts = await accountsOf(page, shop);
  const { id } = accounts.find(({ supplierId }) => supplierId === 'ADVN_DIR')!;
  // The test needs a supplier without an account, so the existing one is removed first. If it
  // weren't in the list, taking the `id` apart above would throw.
  await shop.ask(page, 'DELETE', `/shopSupplier/${id}`);

  // Somebody else may have deleted the account that one comes back to.
  await shop.open(page, 'main/configs/shop-supplier/ADVN_DIR');
  // The settings of a supplier must open by their address even when there is no account to show.
  await expect(page.getByRole('heading', { name: 'Advance Auto Parts' })).toBeVisible();
  await press(page, 'All suppliers');
  await row(page, 'Advance Auto Parts').getByRole('button', { name: 'Activate' }).dblclick();
  await page.getByLabel('Contact person').fill('Grace');
  await press(page, 'Register');
  // One message and no more: of the fields left empty, the tax number alone is required.
  await expect(page.getByText('Fill this in')).toHaveCount(1);
  await page.getByLabel('Tax number').fill('12-3456789');
  await press(page, 'Register');
  await closeMessage(page);
  await page.getByLabel('User name').fill('northside');
  // The passcode comes from the server's own settings, so the test keeps no copy that could
  // differ.
  await page.getByLabel('Password').fill(settings.demoPasscode);
  await press(page, 'Link account');
  await page.getByRole('switch', { name: 'In use' }).click();
  await expect(page.getByRole('switch', { name: 'In use' })).toBeChecked();
  await press(page, 'All suppliers');
  await row(page, 'Advance').getByRole('button', { name: 'Choose another store' }).click();
  // A button that isn't pressed stands for a store that isn't the current one, so the choice
  // really changes something.
  const store = page.getByRole('dialog').locator('button[aria-pressed=false]').first();
  // The second line of the button's text, up to its first comma: "A\nB, C" gives "B". It has to be
  // read before the click, because the chosen store no longer matches the locator.
  const address = (await store.innerText()).split('\n')[1].split(',')[0];
  await store.click();
  await expect(row(page, 'Advance')).toContainText(address);
  await search(page, shop, 'brake pads');
  await expect(channel(page, 'Advance')).toContainText(address);
  await expect(channel(page, 'Advance').getByText(/Found/)).toBeVisible();

  await shop.open(page, 'main/configs/shop-suppliers');
  await row(page, 'Advance').getByRole('button', { name: 'Edit' }).click();
  await page.getByRole('switch', { name: 'In use' }).click();
  // The switch must have settled before the page is left for the search, which then has to come
  // without this supplier.
  await expect(page.getByRole('switch', { name: 'In use' })).not.toBeChecked();
  await search(page, shop, 'brake pads');
  await expect(channel(page, 'Advance')).toBeHidden();
});

test('two accounts that the shop has named itself are set up apart, and a wrong login stays to be mended', async ({
  page,
  shop,
}) => {
  // Serves twice: as the login that is refused, and at the end as the text that must not be found
  // in the browser's storage.
  const wrong = 'not-this-one';
  await shop.signIn(page);
  await shop.open(page, 'main/configs/shop-suppliers');
  // On a slow line the switch shows, and is pressed, before the linked account is saved.
  await page.route('**/shopSupplier', async (route) => {
    // Half a second for requests whose address ends in `shopSupplier`. Longer addresses, such as
    // the one `accountsOf` reads, don't match the pattern and aren't held up.
    await new Promise((resolve) => setTimeout(resolve, 500));
    await route.continue();
  });
  for (const name of ['Kessler', 'Ridge']) {
    await page.getByPlaceholder('Title of supplier').fill(name);
    await press(page, 'Add new');
    await press(page, "I'm already registered");
    await page.getByLabel('User name').fill(`${name} user`);
    await page.getByLabel('Password').fill(wrong);
    await page.getByLabel('Password').press('Enter');
    await expect(page.getByRole('alert')).toContainText("doesn't accept");
    // After a refusal the password stays in its field with the focus on it, so it can be mended
    // without starting over.
    await expect(page.getByLabel('Password')).toHaveValue(wrong);
    await expect(page.getByLabel('Password')).toBeFocused();
    await page.getByLabel('Password').fill(settings.demoPasscode);
    await press(page, 'Link account');
    await page.getByRole('switch', { name: 'In use' }).click();
    await expect(page.getByRole('switch', { name: 'In use' })).toBeChecked();
    await press(page, 'All suppliers');
    await expect(row(page, name).first()).toBeVisible();
  }
  await row(page, 'Ridge').first().getByRole('button', { name: 'Edit' }).last().click();
  await expect(page.getByRole('heading', { name: 'Ridge' })).toBeVisible();
  await press(page, 'All suppliers');
  await expect(row(page, 'Ridge').first()).toBeVisible();
  // The browser's own way back must lead from the list to the same supplier, not just out of the
  // settings.
  await page.goBack();
  await expect(page.getByRole('heading', { name: 'Ridge' })).toBeVisible();
  await press(page, 'Back');
  await press(page, "I'm already registered");
  // Stepping back to the login keeps the user name, so the account isn't typed in a second time.
  await expect(page.getByLabel('User name')).toHaveValue('Ridge user');
  // Both accounts have the same supplier id and differ only by the name the shop gave them, found
  // in `preference`. Ridge was switched on in the loop, but stepping back to its login leaves it
  // at "link", while Kessler stays "on".
  const own = async () =>
    (await accountsOf(page, shop))
      .filter(({ supplierId }) => supplierId === 'MORE_NEXP')
      .map(({ preference, status }) => [preference, status]);
  await expect.poll(own).toEqual([
    ['Kessler', 'on'],
    ['Ridge', 'link'],
  ]);
  expect(await page.evaluate(() => JSON.stringify(localStorage))).not.toContain(wrong);
});

test('a basket from a supplier comes back to the repair, once, and not at all from a window that never opened', async ({
  page,
  shop,
}) => {
  await shop.signIn(page);
  // Stored before the repair is opened, so that page already finds the setting when it loads.
  await page.evaluate(() => localStorage.setItem('dontShowDialog', '{"NexpartHelper":true}'));
  const { vehicles } = await shop.findCustomer(page);
  const { id } = await shop.ask<Repair>(page, 'POST', '/repair', { vehicleId: vehicles[0].id });
  const line = { repairId: id, type: 'P', status: 'AP', workDescription: 'Front brake pads', qty: 1 };
  const asking = await shop.ask<RepairItem>(page, 'POST', '/repairItem', line);
  await shop.open(page, `main/repair/${id}`);
  await page
    .getByRole('row', { name: /Front brake pads/ })
    .locator('kvx-type-button button')
    .click();
  await page.getByRole('button', { name: 'Search Auto Part from Vendors' }).click();
  const open = channel(page, 'Valley').getByRole('button', { name: 'See parts' });
  await expect(open).toBeEnabled();

  let fetched = 0;
  await page.route('**/basket/synchronization', async (route) => {
    // The first answer is lost on its way.
    if (fetched++) return route.continue();
    // The server carries the first request out, but the page never learns of it. Asking again must
    // not add the parts a second time.
    await route.fetch();
    return route.abort();
  });
  await page.evaluate(() => {
    // Gives null once, as a browser does for a window it blocks, and puts the real function back
    // in the same call. The next press therefore opens the catalogue.
    const original = window.open;
    window.open = () => ((window.open = original), null);
  });
  await open.click();
  await page.getByRole('dialog').getByRole('button', { name: 'Cancel' }).or(closeIn(page)).first().click();
  await expect(page.getByRole('dialog')).toBeHidden();

  // Waiting for the window begins before the click. Started afterwards, it could miss a window
  // that had already opened.
  const [catalog] = await Promise.all([page.waitForEvent('popup'), open.click()]);
  const remove = catalog.getByRole('button', { name: 'Remove' });
  for (const count of [1, 2]) {
    // `nth` counts from zero, so 1 is the second button of that moment. The number of Remove
    // buttons shows that one part has arrived before the next is added.
    await catalog.getByRole('button', { name: /^Add / }).nth(count).click();
    await expect(remove).toHaveCount(count);
  }
  // Neither the blocked window nor the filling of the basket has fetched anything. Closing the
  // catalogue is what brings the parts over.
  expect(fetched).toBe(0);
  await catalog.close();
  await expect(page).toHaveURL(/main\/order\/\d+/);
  const { items } = await shop.ask<Required<Repair>>(page, 'GET', `/repair/${id}`);
  // The first part fills the line that asked for it, which keeps its id, and the second gets a new
  // line. A third line would mean the basket was taken over twice.
  expect(items).toMatchObject([{ id: asking.id, qty: 1 }, { qty: 1 }]);
  // `Promise.all` keeps the order of the lines, so `orders[1]` belongs to the second of them.
  const orders = await Promise.all(
    items.map(({ orderId }) => shop.ask<PartOrder>(page, 'GET', `/parts/order/${orderId}`)),
  );
  expect(orders.map(({ status }) => status)).toEqual(['suggested', 'suggested']);

  // Bought later, both at once.
  const buy = page.locator('kvx-order-head').getByRole('button', { name: /catalog/ });
  const [checkout] = await Promise.all([page.waitForEvent('popup'), buy.click()]);
  await checkout.getByRole('button', { name: 'Place the order' }).click();
  await expect(checkout.getByText('has been placed')).toBeVisible();
  await checkout.close();
  await expect(page.getByLabel('Status').first()).toHaveValue('paid');
  // Asked again from the server, because `orders` still holds the state before the purchase. It
  // shows that the second line's order was paid along with the rest.
  expect((await shop.ask<PartOrder>(page, 'GET', `/parts/order/${orders[1].id}`)).status).toBe('paid');
});

/**
 * May stand below the test that uses it: the test's body runs after the whole module has been
 * loaded.
 */
const closeIn = (page: Page) => page.getByRole('dialog').getByRole('button', { name: 'Close' });
