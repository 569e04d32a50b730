import type { Browser, Page } from '@playwright/test';
import type { LoyaltyPoints } from '#model/loyalty';
import type { Owner } from '#model/owner';
import { look, Person } from './person.ts';
import { roughLine } from './rough-line.ts';
import { expect, test, type TestShop } from './shop.ts';

const customer = { nameFirst: 'Ida', nameLast: 'Berg', phone: '19165550777', email: 'ida@mail.example' };
const tab = (page: Page, name: string) => page.getByRole('radiogroup').getByText(name);

/** A customer who has just joined the program. */
async function addCustomer(page: Page, shop: TestShop): Promise<number> {
  const { id } = await shop.ask<Owner>(page, 'POST', '/owner', customer);
  const joined = { customerId: id, points: 50, reason: null, recordTime: Date.now() };
  await shop.ask<LoyaltyPoints>(page, 'POST', '/loyalty/points', joined);
  return id;
}

const pointsOf = async (page: Page, shop: TestShop, id: number) => {
  const records = await shop.ask<LoyaltyPoints[]>(page, 'GET', `/loyalty/points/byCustomer?customerId=${id}`);
  return records.map(({ reason, points }) => [reason, points]).reverse();
};

/** Opens the link in the latest message on the customer's own phone. */
async function openLink(page: Page, browser: Browser, shop: TestShop): Promise<Page> {
  const outbox = await (await page.request.get(`${shop.address}/outbox`)).text();
  const [link] = /http[^<\s]*\/p\/\d[^<\s]*/.exec(outbox)!;
  const context = await browser.newContext({ viewport: { width: 390, height: 760 }, hasTouch: true });
  const phone = await context.newPage();
  await phone.goto(link.replaceAll('&amp;', '&'));
  return phone;
}

test('a customer opens the link on a phone, and earns points for a review and a like once', async ({
  page,
  shop,
  browser,
}) => {
  await shop.signIn(page);
  const id = await addCustomer(page, shop);
  const phone = await openLink(page, browser, shop);
  await expect(phone.getByRole('heading', { name: 'Hello, Ida Berg' })).toBeVisible();
  await expect(phone.getByText('50 points', { exact: true })).toBeVisible();
  const other = await phone.context().newPage();
  await other.goto(phone.url());
  await expect(other.getByRole('button', { name: 'Like' })).toBeVisible();

  const heal = await roughLine(phone, 4);
  const person = new Person(phone, 4);
  await phone.getByRole('link', { name: 'Write a review' }).click();
  await phone.getByRole('slider', { name: 'Stars' }).locator('span').nth(2).click();
  await person.fill(phone.getByLabel('Name'), 'Ida');
  await person.fill(phone.getByLabel('Subject'), 'Brakes');
  await person.fill(phone.getByLabel('Review text'), 'Quick & fair');
  await phone.getByRole('button', { name: 'Send review' }).dblclick();
  await expect(phone.getByText('150 points', { exact: true })).toBeVisible();
  await expect(phone.getByRole('link', { name: 'Write a review' })).toBeHidden();
  await phone.getByRole('button', { name: 'Like' }).dblclick();
  await expect(phone.getByText('You got 50 points')).toBeVisible();
  await expect(phone.getByText('200 points', { exact: true })).toBeVisible();
  heal();

  // The other window still shows what has been done meanwhile.
  await other.getByRole('button', { name: 'Like' }).click();
  await expect(other.getByText('200 points', { exact: true })).toBeVisible();
  expect(await pointsOf(page, shop, id)).toEqual([
    [null, 50],
    ['REVIEW', 100],
    ['FACEBOOK_LIKE', 50],
  ]);

  // Without its key the link is nobody's.
  await other.goto('about:blank');
  await other.goto(phone.url().replace(/&key=[^&]*/, ''));
  await expect(other.getByText('To see your own points')).toBeVisible();
  await expect(other.getByText('Ida')).toBeHidden();
  await phone.context().close();
});

test('the shop corrects and deletes points, and the total always agrees', async ({ page, shop }) => {
  await shop.signIn(page);
  const id = await addCustomer(page, shop);
  const person = new Person(page, 2);
  await shop.open(page, 'main/marketing');
  await page.getByRole('link', { name: 'Loyalty program' }).click();
  await tab(page, "Customers' points").click();
  await person.fill(page.getByLabel('Customer', { exact: true }), 'ida b');
  const row = page.getByRole('row', { name: /Ida Berg/ });
  await row.click();
  const joined = page.getByRole('row', { name: /Joined the program/ });

  await joined.getByRole('button', { name: 'Edit' }).click();
  await person.fill(joined.getByRole('textbox'), '20');
  await joined.getByRole('button', { name: 'Save' }).click();
  await expect(page.getByText("These points can't be lowered")).toBeVisible();
  await person.fill(joined.getByRole('textbox'), '70');
  // Somebody else gives points meanwhile.
  const gift = { customerId: id, points: 30, reason: 'REVIEW', recordTime: Date.now() };
  await shop.ask(page, 'POST', '/loyalty/points', gift);
  await joined.getByRole('button', { name: 'Save' }).dblclick();
  await expect(row).toContainText('100');
  await expect(page.getByRole('row', { name: /Wrote a review/ })).toContainText('30');
  // Another search takes the row away.
  await person.fill(page.getByLabel('Customer', { exact: true }), 'nobody');
  await expect(row).toBeHidden();
  await person.fill(page.getByLabel('Customer', { exact: true }), 'ida b');
  await expect(row).toContainText('100');
  await row.click();
  await joined.getByRole('button', { name: 'Delete' }).click();
  await expect(joined).toBeHidden();
  await expect(row.getByRole('cell').nth(3)).toHaveText('30');
  // The next row has moved up.
  await look(page);
  await page
    .getByRole('row', { name: /Wrote a review/ })
    .getByRole('button', { name: 'Delete' })
    .click();
  await expect(row.getByRole('cell').nth(3)).toHaveText('0');
  expect(await pointsOf(page, shop, id)).toEqual([]);
});

test('rules are turned on together, but no like of a page that is not named', async ({ page, shop }) => {
  await shop.signIn(page);
  const person = new Person(page, 3);
  await shop.open(page, 'main/marketing');
  await page.getByRole('link', { name: 'Loyalty program' }).click();
  const all = page.getByRole('switch', { name: 'All rules on' });
  await expect(all).toBeChecked();
  const like = page.locator('marketing-loyalty-rules-row', { hasText: 'Liking your Facebook page' });
  await like.getByRole('button', { name: 'Edit' }).click();
  await person.fill(like.getByRole('textbox', { name: 'Your Facebook page' }), 'our page');
  await person.fill(like.getByRole('textbox', { name: 'Points' }), '60');
  await like.getByRole('button', { name: 'Save' }).click();
  await expect(like.getByRole('switch')).toBeHidden();
  await expect(all).toBeChecked();
  await all.click();
  const review = page.getByRole('switch', { name: 'Writing a review' });
  await expect(review).not.toBeChecked();
  await all.click();
  await expect(review).toBeChecked();
  // Somebody else gives more for it meanwhile.
  await shop.ask(page, 'PUT', '/loyalty/rules', { reason: 'REVIEW', qtyPoints: 120 });
  await review.click();
  await expect(review).not.toBeChecked();
  await expect(review).toBeEnabled();
  const rules = await shop.ask<object[]>(page, 'GET', '/loyalty/rules?shopId=100');
  expect(rules).toMatchObject([
    { active: 'A' },
    { active: null, qtyPoints: 60, fieldArray: 'our page' },
    { active: null, qtyPoints: 120 },
  ]);
});
