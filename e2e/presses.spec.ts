/*
 * Checks that a press on a button counts only if it was meant for that button and not for the one
 * that stood there a moment before. The first test swaps two bare buttons inside the running
 * client and plays a table of timed deeds by mouse, finger and keyboard, counting the presses that
 * get through. The second presses twice on the same spot of a real repair and then asks the server
 * whether the second press changed anything.
 */
import type { Locator, Page } from '@playwright/test';
import type { Repair } from '#model/repair';
import { statusButton } from './counter.ts';
import { expect, test } from './shop.ts';

/** What somebody does, and how long they wait before it, in milliseconds. */
type Deed = [wait: number, deed: (page: Page) => Promise<void>];

// `touchscreen.tap` throws in a context without touch.
test.use({ hasTouch: true });

const key = (name: string) => (page: Page) => page.keyboard.press(name);
/**
 * These take a place and return the deed, which gets the page later. The button reaches from x 40
 * to 200, so 60 to 130 hit it and 300 is beside it.
 */
const click = (x: number) => (page: Page) => page.mouse.click(x, 100);
const tap = (x: number) => (page: Page) => page.touchscreen.tap(x, 100);
const move = (x: number) => (page: Page) => page.mouse.move(x, 100);
const wheel = (page: Page) => page.mouse.wheel(0, 1);
const enter = key('Enter');
/** Down again without having been up: so a keyboard repeats it. */
const hold = async (page: Page) => {
  // The first is a fresh press and the next two are marked as repeats. The click comes when the
  // key is let go, so all of it may count once at most.
  for (let times = 0; times < 3; times++) await page.keyboard.down('Space');
  await page.keyboard.up('Space');
};
/** Past a corner of the button. */
const pass = (page: Page) => page.mouse.move(36, 76);
/** Without a pointer or key. */
const read = (page: Page) => page.locator('#take').evaluate((button: HTMLElement) => button.click());

/** "Take" comes to stand where "Finished" was pressed, and gets the focus. */
const cases: [who: string, taken: number, ...Deed[]][] = [
  ['a mouse that rests', 0, [0, click(100)], [300, click(100)]],
  ['a mouse that trembles', 0, [0, click(100)], [1200, click(108)]],
  ['a mouse that waits', 1, [0, click(100)], [1700, click(100)]],
  ['a mouse that moves', 1, [0, click(100)], [100, click(120)]],
  ['a mouse that was elsewhere', 1, [0, click(100)], [100, move(300)], [50, click(100)]],
  ['a mouse that comes in over a corner', 1, [0, click(100)], [100, pass], [100, click(60)]],
  ['a wheel', 1, [0, click(100)], [100, wheel], [100, click(100)]],
  ['a press that follows a refused one', 1, [0, click(100)], [300, click(100)], [600, click(100)]],
  ['impatience', 0, [0, click(100)], [300, click(100)], [300, click(100)], [300, click(100)]],
  ['the same button again', 3, [0, click(100)], [1700, click(100)], [100, click(100)], [100, click(100)]],
  ['a finger that comes back', 0, [0, tap(100)], [1200, tap(118)]],
  ['a finger that lands elsewhere', 1, [0, tap(100)], [300, tap(130)]],
  ['one Enter too many', 0, [0, key('Tab')], [0, enter], [500, enter]],
  ['one space too many', 0, [0, key('Tab')], [0, enter], [300, key('Space')]],
  ['an Enter after a look', 1, [0, key('Tab')], [0, enter], [800, enter]],
  ['a space bar that is held', 1, [0, key('Tab')], [0, enter], [800, hold]],
  ['an Enter that follows a refused one', 1, [0, key('Tab')], [0, enter], [100, enter], [550, enter]],
  ['keys that go there', 1, [0, key('Tab')], [0, enter], [100, key('Tab')], [0, key('Shift+Tab')], [0, enter]],
  ['a screen reader', 1, [0, key('Tab')], [0, enter], [100, read]],
];

test('a press counts if it was aimed', async ({ page, shop }) => {
  await page.goto(shop.address);
  // The body is replaced below but the document stays, so the client has to be running by then for
  // its handling of presses to apply to the new buttons.
  await page.getByRole('button', { name: 'Sign in' }).waitFor();
  // The number is how many presses "Take" must have counted. After 1200 ms, 8 pixels further is
  // still the old place for a mouse (0), while 20 pixels count after only 100 ms (1). A finger
  // gets more room: 18 pixels are refused, 30 are taken.
  for (const [who, expected, ...deeds] of cases) {
    await page.mouse.move(500, 500);
    await page.evaluate(() => {
      document.body.innerHTML = `
        <button id="finished" data-aimed style="position: fixed; inset: 80px auto auto 40px; width: 160px">Finished</button>
        <button style="position: fixed; inset: 300px auto auto 40px">Other</button>`;
      const finished = document.getElementById('finished')!;
      finished.onclick = () => {
        // A shallow clone keeps the attributes, so "Take" has the same place, size and
        // `data-aimed`, but it takes over neither the text nor the click handler.
        const take = finished.cloneNode() as HTMLElement;
        take.id = 'take';
        take.textContent = '0';
        take.onclick = () => (take.textContent = `${Number(take.textContent) + 1}`);
        // Before the focus, since an element outside the document can't receive it.
        finished.replaceWith(take);
        take.focus();
      };
    });
    for (const [wait, deed] of deeds) {
      await page.waitForTimeout(wait);
      await deed(page);
    }
    // Soft, so that one failing row doesn't hide the rows after it.
    await expect.soft(page.locator('#take'), who).toHaveText(`${expected}`, { timeout: 1000 });
  }
});

for (const hand of ['mouse', 'finger']) {
  test(`a second press of a ${hand} takes no money, and neither deletes nor refuses a line`, async ({ page, shop }) => {
    await shop.signIn(page);
    const { vehicles } = await shop.findCustomer(page);
    const { id } = await shop.ask<Repair>(page, 'POST', '/repair', { vehicleId: vehicles[0].id });
    const line = { repairId: id, type: 'L', workDescription: 'Front brakes', workPrice: 100, workHours: 1, workTax: 0 };
    // So many that the bar sticks to the bottom.
    for (let count = 0; count < 16; count++) await shop.ask(page, 'POST', '/repairItem', { ...line, status: 'AP' });
    await shop.ask(page, 'PUT', '/repair', { id, status: 'P' });
    // Notices would lie over it.
    await page.evaluate(() => localStorage.setItem('dontShowDialog', '{ "repairItemsCompleted": true }'));
    await shop.open(page, `main/repair/${id}`);
    const press = async (control: Locator, next: Locator) => {
      // Measured before the first press, because the control may be gone after it. Both presses go
      // to this point, whatever stands there by then.
      const { x, y, width, height } = (await control.boundingBox())!;
      const place = [x + width / 2, y + height / 2] as const;
      const once = () => (hand === 'mouse' ? page.mouse.click(...place) : page.touchscreen.tap(...place));
      await once();
      await next.waitFor();
      // Else the browser would know it for a double click.
      await page.waitForTimeout(600);
      // Proves that the next button really lies at that point, an icon inside it included.
      // Otherwise the second press would miss it and the test would pass without having tried
      // anything.
      const below = await next.evaluate((button, [left, top]) => {
        return button.contains(document.elementFromPoint(left, top));
      }, place);
      expect(below, 'it stands under the hand').toBe(true);
      await once();
    };
    const rows = page.locator('tr[kvx-item]');
    // Each pair puts a control with consequences under the hand: deleting after "Edit", a line's
    // status after saving, and paying everything after "Finished".
    await press(rows.first().getByRole('button', { name: 'Edit this line' }), page.locator('.is-edit .delete'));
    await press(page.locator('.is-edit .save'), rows.first().locator('.status'));
    await press(statusButton(page, 'Finished'), page.locator('#pay-all'));
    const { items, status, amountPaid } = await shop.ask<Required<Repair>>(page, 'GET', `/repair/${id}`);
    // Sixteen lines mean that none was deleted, `F` that the first press on "Finished" did count,
    // and 0 that the second took no money.
    expect([items.length, status, Number(amountPaid)]).toEqual([16, 'F', 0]);
    expect(items.some((item) => item.status === 'RJ')).toBe(false);
  });
}
