/*
 * Follows e-mail marketing from linking the mail account to the figures on the results tab. The
 * account must be linked and the letter switched on before finishRepair runs, because the finished
 * repair is what should bring the letter. A second tab plays the customer, who opens the letter
 * and follows its link, and the first tab then has to show both.
 */
import type { Page } from '@playwright/test';
import type { Owner } from '#model/owner';
import type { Repair } from '#model/repair';
import type { Vehicle } from '#model/vehicle';
import { expect, test, type TestShop } from './shop.ts';

const account = (page: Page) => page.locator('marketing-direct-email-integration');

async function openMailService(page: Page): Promise<Page> {
  const connect = account(page).getByRole('button', { name: 'Connect Mailchimp' });
  // The wait for the popup starts before the click; started afterwards, it could miss a window
  // that opens at once.
  const [service] = await Promise.all([page.waitForEvent('popup'), connect.click()]);
  await expect(service.getByText('May Korvex send e-mails')).toBeVisible();
  return service;
}

async function finishRepair(shop: TestShop, page: Page, email: string): Promise<void> {
  const owner = { nameFirst: 'Ida', nameLast: 'Berg', email };
  const { id: ownerId } = await shop.ask<Owner>(page, 'POST', '/owner', owner);
  const car = { ownerId, modelYear: 2015, modelMake: 'Honda', modelName: 'Civic' };
  const { id: vehicleId } = await shop.ask<Vehicle>(page, 'POST', '/vehicle', car);
  const { id } = await shop.ask<Repair>(page, 'POST', '/repair', { vehicleId });
  // The repair is made first and finished by a separate change, so that the server sees it pass to
  // the new status.
  await shop.ask(page, 'PUT', '/repair', { id, status: 'F' });
}

test('links the e-mail account, thanks for a repair, and counts what the customer did with the letter', async ({
  page,
  shop,
}) => {
  await shop.signIn(page);
  await page.getByRole('link', { name: 'CRM & marketing' }).click();
  await page.getByRole('link', { name: 'Email marketing' }).click();
  await page.getByText('Account', { exact: true }).click();

  // The first window is closed without an answer, which has to be reported and must leave a second
  // attempt possible.
  await (await openMailService(page)).close();
  await expect(account(page).getByText('closed before Mailchimp was connected')).toBeVisible();
  const service = await openMailService(page);
  await service.getByLabel('Your user name').fill('northside-auto');
  await service.getByRole('button', { name: 'Allow' }).click();
  await expect(service.getByText('Mailchimp is connected')).toBeVisible();
  await service.close();
  await expect(account(page).getByText('northside-auto')).toBeVisible();
  await expect(account(page).getByText('preparing your account')).toBeHidden();

  await page.getByText('Emails', { exact: true }).click();
  const thanks = page.getByRole('switch', { name: 'After a repair' });
  await thanks.click();
  await expect(thanks).toBeChecked();
  await expect(thanks).toBeEnabled();
  await finishRepair(shop, page, 'ida@mail.example');

  const outbox = await page.context().newPage();
  const letter = outbox.getByRole('link', { name: '/letter/' });
  // The car is ready, which is told first.
  await expect(async () => {
    // Each pass loads the outbox anew, since the letter may not be there yet. The short timeout of
    // 500 ms ends a vain look quickly, so that the next pass can reload.
    await outbox.goto(`${shop.address}/outbox`);
    await expect(letter).toBeVisible({ timeout: 500 });
  }).toPass();
  await letter.click();
  await expect(outbox.getByRole('heading', { name: 'Thank you for your visit' })).toBeVisible();
  await outbox.getByRole('link', { name: 'Write a review' }).click();
  await outbox.waitForURL(/review-page/);

  await page.getByText('Results', { exact: true }).click();
  await page.getByRole('combobox', { name: 'Emails' }).selectOption('After a repair');
  // One letter went to one customer, who did everything once, so each share is 1 of 1, or 100%.
  await expect(page.getByRole('row', { name: '1 100% 1 100% 1 100% 1' })).toBeVisible();
});
