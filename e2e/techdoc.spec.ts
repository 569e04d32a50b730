/*
 * Uses the technical documents by touch, on a screen of a tablet's size, for a car that is made
 * anew in each test. The tests follow a trouble code to its repair and back, settle a car's
 * transmission, search before the car is known, and show results with scripts in them. The last
 * two step in between page and server, one to hold an answer back and one to replace it.
 */
import type { Owner } from '#model/owner';
import type { Repair } from '#model/repair';
import type { Vehicle } from '#model/vehicle';
import type { Page } from '@playwright/test';
import { expect, test, type TestShop } from './shop.ts';

// Holds for all tests in the file. `tap` throws in a browser context that wasn't made with touch.
test.use({ viewport: { width: 820, height: 1180 }, hasTouch: true });

/** A customer's car of which nothing but the model is known yet, and a quote for it. */
async function bringMalibu(page: Page, shop: TestShop) {
  // Signs in first, because the requests that follow build on one another: the owner's id goes
  // into the vehicle, and the vehicle's id into the quote. A test that calls this doesn't sign in
  // itself.
  await shop.signIn(page);
  const { id: ownerId } = await shop.ask<Owner>(page, 'POST', '/owner', { nameLast: 'Quill', phone: '14155550777' });
  const car = { modelYear: 2017, modelMake: 'Chevrolet', modelName: 'Malibu', modelTrim: 'LT' };
  const { id: vehicleId } = await shop.ask<Vehicle>(page, 'POST', '/vehicle', { ownerId, ...car });
  const { id: repairId } = await shop.ask<Repair>(page, 'POST', '/repair/quota', { vehicleId });
  return { vehicleId, repairId };
}

test('a thumb leads from a code on the repair to its meaning, the procedure, place and torque, and back', async ({
  page,
  shop,
}) => {
  const { repairId } = await bringMalibu(page, shop);
  const line = { type: 'OD', workDescription: 'P0301 Cylinder 1 misfire', status: 'SG', repairId };
  await shop.ask(page, 'POST', '/repairItem', line);
  await shop.open(page, `main/repair/${repairId}`);
  // Without `exact`, part of a name is enough, in capitals or not.
  const button = (name: string) => page.getByRole('button', { name });

  await page.locator('kvx-type-button button').tap();
  await button('Open Tech Doc for OBD').tap();
  await button('P0301 - Cylinder 1 misfire detected').tap();
  await page.getByText('Description', { exact: true }).tap();
  await expect(page.getByText('Cylinder 1 often fails to burn its charge.')).toBeVisible();
  await page.getByText('Repair', { exact: true }).tap();
  await button('Replace spark plugs').tap();

  // The search marks the matching word in its first entry. Waiting for that makes sure the results
  // are there, since the button pressed next has the same name as the one pressed before.
  await expect(page.locator('kvx-document-entry b').first()).toHaveText('plugs');
  await button('Replace spark plugs').tap();
  await expect(page.getByText('In the cylinder head')).toBeVisible();
  await expect(page.getByText('Torque, dry thread: 18 N·m')).toBeVisible();
  await expect(page.getByText('Fig. 1.')).toBeVisible();
  await button('Enlarge').first().tap();
  // Found inside the dialog, so the small figure on the page can't be taken for the enlarged one.
  // It must have at least 1.9 times as many pixels as it is wide on the page: 800 pixels drawn 400
  // wide give 2.
  const place = page.getByRole('dialog').getByRole('img');
  await expect(place).toBeVisible();
  // A tablet has two pixels for each of the page.
  expect(await place.evaluate((image: HTMLImageElement) => image.naturalWidth / image.width)).toBeGreaterThan(1.9);
  // Going back closes the picture and stays on the document, so the button to the search is still
  // there to press.
  await page.goBack();
  await expect(place).toBeHidden();

  await button('Back to the search').tap();
  // The words that led here are kept, so the search can be continued where it was left.
  await expect(page.getByLabel('Search', { exact: true })).toHaveValue('Replace spark plugs');
  await button('Back to the repair').tap();
  await expect(page.getByText('P0301 Cylinder 1 misfire')).toBeVisible();
});

test('the transmission of a car is chosen once, and holds for its fluids', async ({ page, shop }) => {
  const { vehicleId } = await bringMalibu(page, shop);
  const fluids = page.getByText('Transmission fluid type');
  await shop.open(page, `main/fluids?vehicleId=${vehicleId}`);
  // Two entries while the transmission is open, and one after it has been chosen. The same locator
  // is counted again below.
  await expect(fluids).toHaveCount(2);

  await page.getByRole('link', { name: 'Specifications' }).tap();
  const panel = page.locator('kvx-spec-panel', { hasText: 'Transmission' });
  await expect(panel).toContainText('Choose the right configuration');
  await panel.getByRole('button', { name: 'Select' }).first().tap();
  await expect(panel).not.toContainText('Choose the right configuration');
  // The panel may change before the choice is stored, so the server is asked repeatedly. Type and
  // speeds both have to arrive, the speeds as text.
  await expect
    .poll(() => shop.ask<Vehicle>(page, 'GET', `/vehicle/${vehicleId}`))
    .toMatchObject({ transmissionType: 'A', transmissionSpeeds: '6' });

  await page.getByRole('link', { name: 'Fluids' }).tap();
  await expect(fluids).toHaveCount(1);
  await expect(page.getByText('DEXRON-VI')).toBeVisible();
});

test('a search that is typed faster than the line brings the car waits for it', async ({ page, shop }) => {
  const { vehicleId } = await bringMalibu(page, shop);
  let answer = () => {};
  // The promise's function runs at once, so `answer` is already the real one when it is called.
  // The empty function above merely gives the variable a value to start with.
  const isTyped = new Promise<void>((resolve) => (answer = resolve));
  await page.route(`**/vehicle/${vehicleId}`, async (route) => {
    // The car's data waits here until the search has been typed and sent, which makes the order
    // certain instead of a matter of speed.
    await isTyped;
    await route.continue();
  });
  await shop.open(page, `main/repairdoc?vehicleId=${vehicleId}&keyword=`);
  await page.getByLabel('Search', { exact: true }).fill('brake pads');
  await page.keyboard.press('Enter');
  answer();
  // The search was sent while the car was unknown, and still has to find the procedure without
  // another press.
  await expect(page.getByRole('button', { name: 'Replace front brakes, pads only' })).toBeVisible();
});

test('what comes from outside runs nothing here, and opens nothing but web pages', async ({ page, shop }) => {
  const { vehicleId } = await bringMalibu(page, shop);
  // Leaves a mark on the window if it ever runs. It is put into an image's error handler, a link
  // and a preview's address; the last names `parent`, as it would run inside the frame.
  const evil = "window.ran = 'yes'";
  const found = { source: 'HN', title: 'Manual', snippet: `<img src="x" onerror="${evil}">` };
  const result = [
    { ...found, sourceLink: `javascript:${evil}` },
    { ...found, source: 'CD', title: 'Book', category: ['Brakes'], previewPath: `javascript:parent.${evil}` },
  ];
  // Answers in the server's place, so the page gets exactly these two results.
  await page.route('**/techdoc/search', (route) => route.fulfill({ json: { numFound: 2, result } }));
  await shop.open(page, `main/repairdoc?vehicleId=${vehicleId}&keyword=pads`);
  await page.getByRole('button', { name: 'Preview' }).tap();
  // The preview must really have opened. Otherwise a missing mark would prove nothing.
  await expect(page.locator('iframe')).toBeVisible();
  await page.getByRole('button', { name: 'Manual' }).tap();
  await expect(page.getByText("This isn't the address of a web page")).toBeVisible();
  expect(await page.evaluate('window.ran')).toBeUndefined();
  // Still a single page: the link was answered with a message, not with a new tab.
  expect(page.context().pages()).toHaveLength(1);
});
