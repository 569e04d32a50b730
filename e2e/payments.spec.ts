/*
 * Checks in a browser how payments on an $800 repair are noted, corrected and printed. `openOrder`
 * sets a repair up by requests and opens its page; the tests then pay by mouse or keyboard, answer
 * the questions this raises, and mostly finish with `expectPaper`, which reads the invoice in a
 * second tab. Amounts run on from step to step, so the figure in a question or on a button follows
 * from what was paid before it.
 */
import type { Repair } from '#model/repair';
import type { Page } from '@playwright/test';
import { answer, statusButton } from './counter.ts';
import { look } from './person.ts';
import { expect, test, type TestShop } from './shop.ts';

/** Finished, and $800 in all. */
async function openOrder(page: Page, shop: TestShop, deposit: Partial<Repair> = {}): Promise<number> {
  const { vehicles } = await shop.findCustomer(page);
  const { id } = await shop.ask<Repair>(page, 'POST', '/repair', { vehicleId: vehicles[0].id });
  const line = { type: 'L', workDescription: 'Replace timing belt', workPrice: 800, workHours: 1, workTax: 0 };
  await shop.ask(page, 'POST', '/repairItem', { ...line, status: 'AP', repairId: id });
  // The line is stored first, so status and deposit come to an order that already has its total.
  // `deposit` is spread last: a status in it, such as `P`, replaces the `F`.
  await shop.ask(page, 'PUT', '/repair', { id, status: 'F', ...deposit });
  await shop.open(page, `main/repair/${id}`);
  return id;
}
const cash = { amountPaid: 300, paymentMethod: 'CASH' } as const;

async function chooseWay(page: Page, name: string): Promise<void> {
  await page.getByRole('button', { name: 'Method' }).click();
  await page.getByRole('menuitemradio', { name }).click();
}

/** Into "Paid", as people do it: a click, the amount, Enter. */
async function write(page: Page, amount: string): Promise<void> {
  // Nothing here clears the field, so the click itself must ready the old amount to be
  // overwritten: `50` written over 483.25 has to count as 50.00.
  await page.getByLabel('Paid', { exact: true }).click();
  await page.keyboard.type(amount, { delay: 60 });
  await page.keyboard.press('Enter');
}

/** What was paid, as its customer reads it. */
async function expectPaper(page: Page, shop: TestShop, id: number, rows: string[]): Promise<void> {
  const { pubtoken } = await page.evaluate(() => ({ pubtoken: localStorage.getItem('pubtoken')! }));
  const paper = await page.context().newPage();
  const address = `${shop.address}/deze-ravo/worker/invoice/view?repairId=${id}&language=EN&pubtoken=${pubtoken}`;
  // A payment may still be under way when the invoice is first opened, so each try loads it anew
  // until the rows agree.
  await expect(async () => {
    await paper.goto(address);
    // The cells after the first in each payment row, then the whole "Paid" row of the sums. As the
    // full list is compared, a payment printed twice fails too.
    const paid = paper.locator('.payments td:not(:first-child), .sums tr:has-text("Paid") > *');
    expect((await paid.allInnerTexts()).map((text) => text.replace(/\s+/g, ' '))).toEqual(rows);
  }).toPass({ timeout: 15_000 });
  await paper.close();
}

for (const [line, delay] of Object.entries({ quick: 0, slow: 1200 })) {
  test(`what was paid stays as it was paid when more comes, over a ${line} line`, async ({ page, shop }) => {
    await shop.signIn(page);
    // The star stops at a slash: this slows `/repair` and `/repairItem`, but not `/repair/5`.
    await page.route('**/deze-ravo/repair*', async (route) => {
      await new Promise((resolve) => setTimeout(resolve, delay));
      await route.continue().catch(() => undefined);
    });

    const deposit = await openOrder(page, shop, cash);
    await chooseWay(page, 'Credit card');
    await answer(page, 'Was the $300.00 paid this way', 'Next payment');
    // The card is already chosen for what follows, so one click takes 800 − 300 = 500. Further
    // down no next way is chosen, and the same kind of button opens a menu.
    await page.getByRole('button', { name: 'Take $500.00' }).click();
    await expectPaper(page, shop, deposit, ['Cash', '300.00', 'Credit card', '500.00', 'Paid', '−800.00']);

    // By keyboard, and the rest in a third way.
    const inParts = await openOrder(page, shop, cash);
    await write(page, '200');
    await expect(page.getByRole('button', { name: 'Another $200.00' })).toBeFocused();
    await look(page);
    await page.keyboard.press('Enter');
    // What was noted shows at once.
    await expect(page.locator('[kvx-split-payment-item]', { hasText: '200.00' })).toContainText('Cash');
    // This field adds to what is paid: 300 + 200 + 3000 gives the 3,500.00 of the question. "No"
    // leaves the 500 as it was, so 300 is still open below.
    await page.getByLabel('Amount').fill('3000');
    await page.keyboard.press('Enter');
    await answer(page, '$3,500.00 is more than the total of $800.00', 'No');
    await page.getByLabel('Amount').fill('');
    await page.keyboard.press('Escape');
    await page.getByRole('button', { name: 'Take $300.00' }).focus();
    await look(page);
    await page.keyboard.press('Enter');
    await page.keyboard.press('ArrowDown');
    await expect(page.getByRole('menuitem', { name: 'Check' })).toBeFocused();
    await page.keyboard.press('Enter');
    await expectPaper(page, shop, inParts, ['Cash', '300.00', 'Cash', '200.00', 'Check', '300.00', 'Paid', '−800.00']);

    const corrected = await openOrder(page, shop, cash);
    await chooseWay(page, 'Debit card');
    await answer(page, 'Was the $300.00 paid this way', 'Paid this way');
    // "In all" makes 350 the sum, where adding would give 650. One payment is left, so the invoice
    // shows only the sum with its way.
    await write(page, '350');
    await answer(page, '$300.00 is paid already', 'In all');
    await expectPaper(page, shop, corrected, ['Paid Debit card', '−350.00']);

    // The repair's next step goes on without them.
    await openOrder(page, shop, { ...cash, status: 'P' });
    await page.getByLabel('Paid', { exact: true }).click();
    await page.keyboard.type('200', { delay: 60 });
    // The amount was typed without Enter, so the press on "Finished" has to take it along: its
    // question comes before the notice that the vehicle is ready.
    await statusButton(page, 'Finished').click();
    await answer(page, '$300.00 is paid already', 'Another $200.00');
    await answer(page, 'Your vehicle is ready', 'Close');
    await expect(page.locator('.split-payment-popover')).toHaveCount(0);

    // What was typed just now takes its way without a question, and one click is enough to write it anew.
    const typed = await openOrder(page, shop);
    await write(page, '483.255');
    await expect(page.getByText('Enter an amount such as 120.50')).toBeVisible();
    await write(page, '483.25');
    await write(page, '50');
    await answer(page, '$483.25 is paid already', 'In all');
    await write(page, '5000');
    await answer(page, '$5,000.00 is more than the total of $800.00', 'No');
    await expect(page.getByLabel('Paid', { exact: true })).toHaveValue('50.00');
    await write(page, '60');
    await answer(page, '$50.00 is paid already', 'In all');
    await chooseWay(page, 'Credit card');
    await expectPaper(page, shop, typed, ['Paid Credit card', '−60.00']);
  });
}

test('each payment of a dead spot counts, in its own way', async ({ page, shop }) => {
  await shop.signIn(page);
  const id = await openOrder(page, shop, { ...cash, status: 'P' });
  await chooseWay(page, 'Credit card');
  await answer(page, 'Was the $300.00 paid this way', 'Next payment');
  await page.context().setOffline(true);
  await write(page, '200');
  await answer(page, '$300.00 is paid already', 'Another $200.00');
  await expect(page.getByLabel('Paid', { exact: true })).toHaveValue('500.00');
  await write(page, '100');
  await answer(page, '$500.00 is paid already', 'Another $100.00');
  // Offline holds for the whole context, the invoice's tab included, so it must end before
  // `expectPaper`. 300 + 200 + 100 make 600, and the two card payments stay apart.
  await page.context().setOffline(false);
  await expectPaper(page, shop, id, [
    'Cash',
    '300.00',
    'Credit card',
    '200.00',
    'Credit card',
    '100.00',
    'Paid',
    '−600.00',
  ]);
});
