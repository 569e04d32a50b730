/*
 * Types a note on a repair, opens the invoice at once while saves are slowed down, and checks that
 * the note and the total are on it.
 */
import type { Repair } from '#model/repair';
import { expect, test } from './shop.ts';

test('the invoice tells what was typed a moment before', async ({ page, shop }) => {
  await shop.signIn(page);
  const { vehicles } = await shop.findCustomer(page);
  const { id } = await shop.ask<Repair>(page, 'POST', '/repair', { vehicleId: vehicles[0].id });
  const line = { type: 'L', workDescription: 'Diagnose misfire', workPrice: 100, workHours: 1, workTax: 0 };
  await shop.ask(page, 'POST', '/repairItem', { ...line, status: 'AP', repairId: id });
  // The route is set after the repair has been made, so the delay of 1.5 seconds hits what the
  // page itself sends.
  await page.route('**/repair', async (route) => {
    await new Promise((resolve) => setTimeout(resolve, 1500));
    await route.continue();
  });

  await shop.open(page, `main/repair/${id}`);
  await page.getByPlaceholder('Write a note').pressSequentially('Wheel key is in the trunk', { delay: 60 });
  await page.getByRole('button', { name: 'Invoice' }).click();
  const opened = page.waitForEvent('popup');
  await page.getByRole('menuitem', { name: 'Open Invoice' }).click();
  const invoice = await opened;
  await expect(invoice.getByText('Wheel key is in the trunk')).toBeVisible();
  // One hour at 100 with a tax of 0 gives $100.00.
  await expect(invoice.getByRole('row', { name: 'Total' }).last()).toContainText('$100.00');
});
