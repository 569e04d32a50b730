import type { Repair, RepairItem } from '#model/repair';
import type { AppSection, WorkerPermission } from '#model/worker';
import type { Page } from '@playwright/test';
import { expect, test, type TestShop } from './shop.ts';

const none = { myGet: 'n', myCreate: 'n', myUpdate: 'n', myDelete: 'n' } as const;

/** What Grace lets Dan do, besides what he may do already. */
async function give(page: Page, shop: TestShop, rights: Partial<Record<AppSection, Partial<WorkerPermission>>>) {
  const [dan] = (await shop.ask<{ id: number; nameFirst: string }[]>(page, 'GET', '/shop/100/workers')).filter(
    ({ nameFirst }) => nameFirst === 'Dan',
  );
  for (const [appSection, flags] of Object.entries(rights)) {
    await shop.ask(page, 'PUT', '/worker_permission/list', [{ workerId: dan.id, appSection, ...flags }]);
  }
  return dan.id;
}

test('what a technician typed stays on his screen when the job was given to somebody else', async ({
  browser,
  page,
  shop,
}) => {
  await shop.signIn(page);
  const workerId = await give(page, shop, { QUOTAS_AND_REPAIRS: { notmyUpdate: 'n' } });
  const { vehicles } = await shop.findCustomer(page);
  const { id } = await shop.ask<Repair>(page, 'POST', '/repair', { vehicleId: vehicles[0].id, workerId, status: 'I' });
  const line = { repairId: id, type: 'L', workDescription: 'Front brakes', workPrice: 100, workHours: 1 };
  await shop.ask<RepairItem>(page, 'POST', '/repairItem', line);

  const dan = await (await browser.newContext()).newPage();
  await shop.signIn(dan, 'Dan');
  await shop.open(dan, `main/repair/${id}`);
  const notes = dan.getByLabel('Notes', { exact: true }).first();
  await notes.click();
  await dan.keyboard.type('Pedal is soft', { delay: 30 });
  await shop.ask(page, 'PUT', '/repair', { id, workerId: 100 });
  await dan.keyboard.press('Tab');
  await expect(dan.getByText('“Pedal is soft”')).toBeVisible();
  await expect(notes).toHaveValue('Pedal is soft');
  await expect(dan.locator('kvx-repair select').first()).toHaveValue('100');

  await shop.ask(page, 'PUT', '/repair', { id, workerId });
  await dan.reload();
  await dan.getByRole('button', { name: 'More' }).first().click();
  const insurance = dan.getByPlaceholder('Insurance company');
  await insurance.click();
  await dan.keyboard.type('Pacific', { delay: 30 });
  await shop.ask(page, 'PUT', '/repair', { id, workerId: 100 });
  await dan.keyboard.press('Tab');
  await expect(dan.getByText('“Pacific”')).toBeVisible();
  await expect(insurance).toHaveValue('Pacific');

  await shop.ask(page, 'PUT', '/repair', { id, workerId });
  await dan.reload();
  await dan.getByRole('button', { name: 'Edit this line' }).click();
  const description = dan.locator('.is-edit input').first();
  await expect(description).toBeFocused();
  await dan.keyboard.press('End');
  await dan.keyboard.type(' and rear', { delay: 30 });
  await shop.ask(page, 'PUT', '/repair', { id, workerId: 100 });
  await dan.keyboard.press('Enter');
  await expect(dan.getByText('“Front brakes and rear”')).toBeVisible();
  await expect(description).toHaveValue('Front brakes and rear');

  // The adapter isn't even looked for: codes that it clears would be gone.
  await shop.open(dan, `main/diagnostic/dtc/${id}/${vehicles[0].id}/0`);
  await dan.getByRole('button', { name: 'Leave' }).click();
  await dan.getByRole('button', { name: 'Read the vehicle' }).click();
  await expect(dan.getByText('No access')).toBeVisible();
});

test('whoever has one section alone works in it, and in the next one as soon as it is given', async ({
  browser,
  page,
  shop,
}) => {
  await shop.signIn(page);
  const others = ['QUOTAS_AND_REPAIRS', 'CUSTOMERS_AND_VEHICLES', 'APPOINTMENTS', 'CONFIGURATIONS', 'REPORTS'];
  await give(page, shop, Object.fromEntries(others.map((section) => [section, none])));
  const all = { myGet: 'y', myCreate: 'y', myUpdate: 'y' } as const;
  await give(page, shop, { ORDER_AND_INVENTORY: all });
  const { phone } = await shop.findCustomer(page);

  const dan = await (await browser.newContext()).newPage();
  await shop.signIn(dan, 'Dan');
  await shop.open(dan, 'main/order');
  await dan.getByLabel('Part number').fill('Z-77');
  await dan.getByLabel('Manufacturer').fill('Lumora');
  await dan.getByRole('button', { name: 'Save' }).click();
  await expect(dan).toHaveURL(/order\/\d+$/);
  const first = dan.url();
  await dan.getByRole('button', { name: 'Reorder' }).click();
  await expect(dan).not.toHaveURL(first);
  await expect(dan.getByLabel('Part number')).toHaveValue('Z-77');

  await shop.open(dan, 'main/menu');
  await dan.getByRole('link', { name: 'Reports' }).click();
  await expect(dan.getByText("You don't have permission")).toBeVisible();
  await give(page, shop, { REPORTS: all });
  await dan.getByRole('link', { name: 'Reports' }).click();
  await dan.getByRole('link', { name: 'Tables' }).click();
  await dan.getByLabel('Choose a type').selectOption('Customer statement');
  await dan.getByLabel('Period').selectOption('Last year');
  await dan.getByLabel('Customer phone').fill(phone);
  await dan.getByRole('combobox', { name: 'Customer phone' }).press('Enter');
  await expect(dan.getByText(/^Statement:/)).toBeVisible();
});
