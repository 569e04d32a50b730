import { addLine, answer, status, statusButton, typeThrough } from './counter.ts';
import { look } from './person.ts';
import { expect, test } from './shop.ts';

test('by keyboard alone the cursor stands where the next step is', async ({ page, shop }) => {
  await shop.signIn(page);
  const cursor = page.locator(':focus');
  const at = (name: string | RegExp) => expect(cursor).toHaveAccessibleName(name);
  const press = async (...keys: string[]) => {
    for (const key of keys) await page.keyboard.press(key);
  };

  await at('Appointments');
  await press('Tab', 'Enter');
  await at('Last name');
  await page.keyboard.type('Quillfeather');
  await press('Enter');
  await at('Add a new customer');
  await press('Enter');
  await at('Phone');
  await typeThrough(page, '9165550178', '');
  await page.keyboard.type('Nora');
  await press('Enter');
  await at('Year');
  await typeThrough(page, '2015', 'Honda', 'Civic', 'EX');
  await at('Skip');
  await press('Enter');
  await at(/^Odometer/);
  await press('Enter');
  await at('New repair order');
  await press('Enter');

  await at('Description');
  await typeThrough(page, 'Brakes', '95');
  await page.keyboard.type('1');
  await press('Enter');
  await at('Description');
  await press('Shift+Tab', 'Enter');
  await at('Labor');
  await press('ArrowDown', 'ArrowDown', 'Enter');
  await at('Description');
  await page.keyboard.type('brake pads');
  await press('Shift+Tab', 'Shift+Tab');
  await at('Search');
  await press('Enter');
  await at(/^See parts/);
  // Whoever wants other words types them at once.
  await page.keyboard.type('front brake pads');
  await at('Part name or keywords');
  await expect(cursor).toHaveValue('front brake pads');
  await press('Enter');
  await at(/^See parts/);
  await press('Enter');
  await at(/^Select/);
  await press('Enter');
  await at('Save to the repair');
  await press('Enter');

  await at('Description');
  await expect(page.locator('tr[kvx-item]')).toHaveCount(2);
  await press('Enter');
  await at('Waiting to start');
  await press('End', 'Enter');
  await at('Yes');
  await press('ArrowRight', 'Enter');
  await at('Close');
  await press('Enter');
  await at(/^Take /);
  await look(page);
  await press('Enter');
  await at('Invoice');
  await press('Enter');
  const opened = page.waitForEvent('popup');
  await at(/^Open invoice/i);
  await press('Enter');
  await expect((await opened).getByRole('row', { name: 'Amount due' })).toContainText('$0.00');
});

test('parts that are found late call nobody away from the words, or from further down', async ({ page, shop }) => {
  await shop.signIn(page);
  await page.setViewportSize({ width: 700, height: 420 });
  await shop.open(page, 'main/partSelection');
  const words = page.getByLabel('Part name or keywords');
  const found = page.getByText(/Total found/);
  const searchSlowly = async (text: string, meanwhile: () => Promise<void>) => {
    let answer!: () => void;
    const answered = new Promise<void>((resolve) => (answer = resolve));
    await page.route(/searchByParam/, (route) => answered.then(() => route.continue()));
    await words.fill(text);
    await words.press('Enter');
    await expect(found).toBeHidden();
    await expect(page.locator('kvx-channel-list').first()).toBeVisible();
    await meanwhile();
    answer();
    await expect(found).toBeVisible();
    await page.unrouteAll({ behavior: 'wait' });
  };

  await searchSlowly('brake pads', () => page.keyboard.press('Home'));
  await page.keyboard.type('front ');
  await expect(words).toHaveValue('front brake pads');

  const top = () => page.evaluate(() => scrollY);
  await searchSlowly('rotors', async () => {
    await page.mouse.move(300, 300);
    await page.mouse.wheel(0, 2000);
    await expect.poll(top).toBeGreaterThan(200);
  });
  expect(await top()).toBeGreaterThan(200);
});

test('a new customer comes, is quoted, has the car repaired, pays and gets the invoice', async ({ page, shop }) => {
  await shop.signIn(page);

  await page.getByRole('link', { name: 'Customers & vehicles' }).click();
  await page.getByRole('button', { name: 'Add a new customer' }).click();
  await expect(page.getByLabel('Phone', { exact: true })).toBeFocused();
  await typeThrough(page, '9165550177', '', 'Nora');
  await page.keyboard.type('Quinn', { delay: 60 });
  await page.keyboard.press('Enter');
  await expect(page.getByLabel('Year', { exact: true })).toBeFocused();
  await typeThrough(page, '2015', 'Honda', 'Civic', 'EX', '45210');
  await answer(page, 'Select Transmission Configuration', 'Skip');

  await page.getByRole('button', { name: 'New quote' }).click();
  await addLine(page, 'Replace front brake pads', '95', '1.5');
  await addLine(page, 'Turn the rotors', '95', '0.8');
  await addLine(page, 'Change the oil', '60', '1');
  await expect(page.locator('kvx-item-total strong')).toHaveText('$278.50');

  await page.getByRole('button', { name: 'Repair order', exact: true }).click();
  await expect(status(page)).toHaveText('Waiting to start');
  await statusButton(page, 'Waiting for approval').click();
  await expect(status(page)).toHaveText('Waiting for approval');
  await statusButton(page, 'Work in progress').click();
  await answer(page, 'Approve all these lines now?', 'Approve all');
  await expect(status(page)).toHaveText('Work in progress');
  // From here on the next command is always under the finger.
  const next = async (name: string) => {
    await expect(page.getByRole('button', { name }).first()).toBeFocused();
    await page.keyboard.press('Enter');
  };
  // So soon after the last line it would count as the same press.
  await expect(async () => {
    await page.locator('#owners-tour-repair-input-text').press('Enter');
    await expect(status(page)).toBeFocused({ timeout: 200 });
  }).toPass();
  // One too many finishes nothing.
  await next('Work in progress');
  await page.keyboard.press('ArrowRight');
  await next('Finished');
  await next('Close');
  await expect(status(page)).toHaveText('Finished');
  // What takes money wants to be seen first.
  await look(page);
  await next('Take $278.50');
  await expect(page.locator('kvx-payment')).toHaveClass('greenDiv');
  await next('Invoice');
  const opened = page.waitForEvent('popup');
  await page.getByRole('menuitem', { name: 'Open Invoice' }).press('Enter');
  const invoice = await opened;
  await expect(invoice.getByText('Nora Quinn').first()).toBeVisible();
  await expect(invoice.getByRole('row', { name: 'Amount due' })).toContainText('$0.00');
  await invoice.close();

  await page.getByRole('button', { name: 'Menu' }).click();
  await page.getByRole('button', { name: 'Sign out' }).click();
  await expect(page.getByLabel('Phone number')).toBeFocused();
});
