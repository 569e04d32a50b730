/*
 * Checks the customer list as a place to search, to open a customer from and to come back to. One
 * test goes through search, result and form with the keyboard, then returns twice to see the
 * filter, the number of rows and the scroll position restored. The other repeats the long list by
 * touch on a narrow screen and measures that nothing sticks out to the right.
 */
import { expect, test } from './shop.ts';

test('a customer is found and opened with the keyboard alone, and the list comes back as it was left', async ({
  page,
  shop,
}) => {
  await shop.signIn(page);
  await page.locator('#main-menu-tour-customers').click();
  const names = page.locator('tbody tr:not(.further) td.name');
  const name = (await names.nth(3).textContent())!.trim();
  // The cell shows the last name first, so Quinn, Nora gives Quinn.
  const lastName = name.split(',')[0];

  await expect(page.getByLabel('Last name')).toBeFocused();
  // Typed in lower case on purpose for the check below: qui has to find names that begin with Qui.
  await page.keyboard.type(lastName.slice(0, 3).toLowerCase());
  await expect(page.getByRole('option', { name: lastName, exact: true })).toBeVisible();
  // Escape closes the suggestions, so that Enter searches for the three letters and doesn't take
  // an option.
  await page.keyboard.press('Escape');
  await page.keyboard.press('Enter');
  await expect(names.filter({ hasNotText: new RegExp(`^\\s*${lastName.slice(0, 3)}`) })).toHaveCount(0);

  const opener = page.getByRole('link', { name });
  // Tab is pressed until the link itself has the focus, which shows that it can be reached without
  // a mouse.
  while (!(await opener.evaluate((element) => element === element.ownerDocument.activeElement))) {
    await page.keyboard.press('Tab');
  }
  await page.keyboard.press('Enter');
  await expect(page).toHaveURL(/main\/addOwnerVehicle\/\d+\/0\?/);
  await expect(page.locator('#lastName')).toHaveValue(lastName);

  await page.goBack();
  await expect(page.getByLabel('Last name')).toHaveValue(lastName.slice(0, 3).toLowerCase());
  await expect(opener).toBeVisible();

  await page.getByRole('button', { name: 'Clear' }).click();
  await page.getByRole('button', { name: 'Show more' }).click();
  const rows = page.locator('tbody tr');
  await expect(rows).toHaveCount(40);
  // Row 31 lies beyond the first 20, so coming back has to restore the additional rows before it
  // can restore the position.
  await rows.nth(30).getByRole('link').click();
  await expect(page).toHaveURL(/main\/addOwnerVehicle/);
  await page.goBack();
  await expect(rows.nth(30)).toBeInViewport();
  await expect(rows).toHaveCount(40);
});

test.describe('on a phone', () => {
  test.use({ viewport: { width: 360, height: 640 }, hasTouch: true, isMobile: true });

  test('the whole list can be seen, with its repairs and suggestions, and nothing is wider than the screen', async ({
    page,
    shop,
  }) => {
    await shop.signIn(page);
    await shop.open(page, 'main/ownerVehicles');
    const rows = page.locator('tbody tr');
    await expect(rows).toHaveCount(20);
    await page.getByRole('button', { name: 'Show more' }).tap();
    await expect(rows).toHaveCount(40);

    await rows.first().getByRole('button', { name: 'Repairs' }).tap();
    await expect(page.locator('tr.repair').first()).toBeVisible();
    await page.getByRole('button', { name: 'Filters' }).tap();
    // Typed key by key, because the suggestions are to appear as they do for a person.
    await page.getByLabel('VIN').pressSequentially('003');
    await expect(page.getByRole('option').first()).toBeVisible();
    // Both strings form one expression that runs in the browser. At a width of 360, an element
    // whose right edge lies at 361 counts as too wide.
    const isWider = '(element) => element.getBoundingClientRect().right > innerWidth';
    const elements = "[...document.querySelectorAll('main *, [role=listbox] *')]";
    expect(await page.evaluate(`${elements}.filter(${isWider}).length`)).toBe(0);
    await page.getByRole('option').first().tap();
    await expect(page.locator('tbody tr:not(.further)')).toHaveCount(1);
  });
});
