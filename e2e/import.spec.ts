/*
 * Tests two report pages through their visible buttons and messages. The first test imports a
 * customer file with one bad address, then the corrected file, and reads the customers back from
 * the server by phone. The second connects the accounting through a popup and runs a
 * synchronization until no repair is waiting.
 */
import type { Owner } from '#model/owner';
import { expect, test } from './shop.ts';

const file = (rows: string[]) => ({
  name: 'customers.csv',
  mimeType: 'text/csv',
  buffer: Buffer.from(['First name,Last name,Phone,Email', ...rows].join('\n')),
});

test('imports customers, names what it left out, and takes it from the corrected file', async ({ page, shop }) => {
  await shop.signIn(page);
  await shop.open(page, 'main/reports/import');
  await page.getByRole('button', { name: 'Customers, vehicles & repairs' }).click();
  // The wait for the file chooser starts together with the click, because an event fired before
  // anyone waits for it is lost.
  const choose = async (rows: string[]) => {
    const [chooser] = await Promise.all([
      page.waitForEvent('filechooser'),
      page.getByRole('button', { name: 'Customers', exact: true }).click(),
    ]);
    await chooser.setFiles(file(rows));
  };
  // Both rows count as parsed: a bad address is reported under the errors and not as a parsing
  // failure.
  await choose(['Zoë,Grün,(209) 555-7001,', 'Bo,Wrong,(209) 555-7002,bo at home']);
  await expect(page.getByText('Total lines: 2, failed parsing lines: 0, parsed lines: 2.')).toBeVisible();
  await page.getByRole('button', { name: 'Show errors' }).click();
  const error = page.getByRole('row', { name: 'Not an email address' });
  await expect(error.getByRole('cell').first()).toHaveText('3, Email');

  await choose(['Zoë,Grün,(209) 555-7001,zoe@example.com', 'Bo,Wrong,(209) 555-7002,bo@example.com']);
  await expect(error).toBeHidden();
  await expect(page.getByText('Completed or corrected: 2.')).toBeVisible();
  // The number written as (209) 555-7001 is looked up as 12095557001, digits only with a leading
  // 1.
  for (const [phone, email] of [
    ['12095557001', 'zoe@example.com'],
    ['12095557002', 'bo@example.com'],
  ])
    expect(await shop.ask<Owner>(page, 'GET', `/owner?phone=${phone}`)).toMatchObject({ email });
});

test('connects the accounting and sends it all invoices', async ({ page, shop }) => {
  await shop.signIn(page);
  await shop.open(page, 'main/reports/qbo');
  const [service] = await Promise.all([
    page.waitForEvent('popup'),
    page.getByRole('button', { name: 'Connect QuickBooks' }).click(),
  ]);
  await service.getByRole('button', { name: 'Connect' }).click();
  await expect(service.getByText('You can close this page')).toBeVisible();
  await service.close();
  // Without the exact match, a text such as "disconnected" would pass as well.
  await expect(page.getByText('connected', { exact: true })).toBeVisible();
  await page.getByRole('button', { name: 'Synchronize', exact: true }).click();
  await page.getByRole('dialog').locator('footer').getByRole('button', { name: 'Close' }).click();
  await expect(page.getByText('No repairs are waiting for QuickBooks')).toBeVisible();
  await expect(page.getByText('Last Sync attempt on')).toBeVisible();
});
