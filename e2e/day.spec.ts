import type { FinancialTableRow, FinancialTableTotals, ReportTableResult } from '#model/report';
import type { Repair } from '#model/repair';
import { answer, status, statusButton, typeThrough } from './counter.ts';
import { Person } from './person.ts';
import { expect, test } from './shop.ts';

test('a day of the shop, from the call to the report in the evening', async ({ page, browser, shop }) => {
  await shop.signIn(page);
  const person = new Person(page, 1);
  const button = (name: string | RegExp) => page.getByRole('button', { name, exact: true });
  const row = (name: string) => page.getByRole('row', { name: new RegExp(name) });
  const total = page.locator('kvx-item-total strong');

  // Dora calls.
  await page.getByRole('link', { name: 'Appointments' }).click();
  const free = button(/^\d+:\d\d [AP]M, (Priya|Sam|Ana)/).first();
  const isFree = () =>
    free.waitFor({ timeout: 3000 }).then(
      () => true,
      () => false,
    );
  while (!(await isFree())) await button('Next day').click();
  await free.click();
  await expect(page.getByRole('textbox', { name: 'Phone' })).toBeFocused();
  await person.type('9165550188');
  await page.getByLabel('First name').click();
  await person.type('Dora');
  await page.keyboard.press('Enter');
  await expect(button(/[AP]M, Dora/)).toBeVisible();

  // She comes with her car, and wants to know what the brakes cost.
  await button('Menu').click();
  await page.getByRole('link', { name: 'Customers & vehicles' }).click();
  await row('Dora').click();
  await page.getByLabel('Year', { exact: true }).click();
  await typeThrough(page, '2017', 'Chevrolet', 'Malibu', 'LT', '59200');
  await answer(page, 'Select Transmission Configuration', 'Skip');
  await button('New quote').click();
  await page.getByPlaceholder('Describe the work').click();
  await person.type('front brakes');
  await button('Estimate').click();
  await button(/Front brakes \(/).click();
  await page.locator('.row', { hasText: 'Pads and rotors' }).getByRole('button', { name: 'Add and go back' }).click();
  await button('Repair order').click();
  await expect(status(page)).toHaveText('Waiting to start');

  // The pads come from a supplier.
  const pads = row('Brake pads, front');
  await pads.locator('kvx-type-button button').click();
  await button('Search Auto Part from Vendors').click();
  await page.locator('kvx-channel-list', { hasText: 'NAPA' }).getByRole('button', { name: 'See parts' }).click();
  await page.getByRole('button', { name: 'Select' }).first().click();
  const price = Number(await page.getByLabel('Selling price').inputValue());
  await button(/electronically/).click();
  await answer(page, 'The order has been placed', 'Close');
  await button('Back to the repair').click();

  // The technician looks the car over.
  await page.locator('#item-component-icon-id button').click();
  await page.getByRole('menuitemradio').first().click();
  await button('Select').click();
  await button(/^Multi-point inspection/).click();
  await row('Multi-point inspection').locator('kvx-type-button button').click();
  await page.getByText('Do the inspection').click();
  const lights = page.locator('.inspection-line', { hasText: 'Lights' }).first();
  await lights.getByRole('button', { name: 'Fine' }).click();
  await button('Save and Return').click();
  await statusButton(page, 'Waiting for approval').click();
  await expect(status(page)).toHaveText('Waiting for approval');

  // Dora reads the sum on her phone, and agrees.
  const id = Number(page.url().split('/').at(-1));
  const [labor, inspection] = (await shop.ask<Required<Repair>>(page, 'GET', `/repair/${id}`)).items.filter(
    ({ type }) => type !== 'P',
  );
  const sum = 2.1 * labor.workPrice! + 0.5 * inspection.workPrice! + price + Math.round(price * 8.25) / 100;
  const due = `$${sum.toFixed(2)}`;
  await expect(total).toHaveText(due);
  const { token } = await shop.ask<{ token: string }>(page, 'GET', `/auth/owner/${id}/login`);
  const customer = await (await browser.newContext({ viewport: { width: 390, height: 800 } })).newPage();
  await customer.goto(`${shop.address}/#/publicPage/${id}/${token}`);
  await expect(customer.getByText(due).first()).toBeVisible();
  await customer.getByPlaceholder('Write to the shop').fill('Go ahead, please.');
  await customer.getByRole('button', { name: 'Send' }).click();
  await expect(page.getByText('Go ahead, please.')).toBeVisible();
  await statusButton(page, 'Waiting for parts').click();
  await answer(page, 'Approve all these lines now?', 'Approve all');
  await expect(status(page)).toHaveText('Waiting for parts');

  // The part is there, and on the car.
  await pads.locator('kvx-type-button button').click();
  await page.getByText('Complete Purchase Order').click();
  await page.getByRole('combobox', { name: 'Status' }).selectOption('received');
  await button('Save').click();
  await expect(page.getByText('The order has been saved')).toBeVisible();
  await page.goBack();
  await statusButton(page, 'Finished').click();
  await answer(page, 'Some parts have no price', 'OK');
  await answer(page, 'Your vehicle is ready', 'Close');
  await expect(status(page)).toHaveText('Finished');

  // She pays, and the owner counts.
  await page.getByLabel('Paid').fill(sum.toFixed(2));
  await page.keyboard.press('Enter');
  await expect(page.locator('kvx-payment')).toHaveClass('greenDiv');
  const opened = page.waitForEvent('popup');
  await page.getByRole('button', { name: 'Invoice' }).click();
  await page.getByRole('menuitem', { name: 'Open Invoice' }).click();
  const invoice = await opened;
  await expect(invoice.getByRole('row', { name: /^Total/ }).last()).toContainText(due);
  await invoice.close();

  await button('Menu').click();
  await page.getByRole('link', { name: 'Reports' }).click();
  await page.getByRole('link', { name: 'Tables' }).click();
  await page.getByLabel('Choose a type').selectOption('Financial report');
  const [report] = await Promise.all([
    page.waitForResponse('**/report/financialTable**'),
    page.getByLabel('Period').selectOption('Today'),
  ]);
  const { data, summary } = (await report.json()) as ReportTableResult<FinancialTableRow, FinancialTableTotals>;
  const own = data.find(({ owner }) => owner.includes('Dora'))!;
  expect(own.totalAmount).toBe(Number(sum.toFixed(2)));
  expect(summary.totalAmount).toBeCloseTo(
    data.reduce((amount, { totalAmount }) => amount + totalAmount, 0),
    5,
  );
  await expect(row('Totals')).toContainText(summary.totalAmount.toFixed(2));
});
