import { addLine, answer, status, statusButton, typeThrough } from './counter.ts';
import { look } from './person.ts';
import { expect, test } from './shop.ts';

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
