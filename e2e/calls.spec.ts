/*
 * Plays calls and visits of people whom the shop already has on record, and checks that no second
 * record or repair order comes of it. Records are made by direct requests, then the screens are
 * used as at the counter, and the result is read from the screen or the server. The first test
 * runs twice, the second time with the searches by phone and email cut off; both ways have to lead
 * to the same records. The last one moves a canceled visit to another day after its slot was given
 * away.
 */
import type { Appointment } from '#model/appointment';
import type { Owner } from '#model/owner';
import type { Repair } from '#model/repair';
import type { Vehicle } from '#model/vehicle';
import { look } from './person.ts';
import { expect, test } from './shop.ts';

/**
 * Handed to the calendar in its address, so the browser's clock needn't be fixed.
 */
const DAY = '2032-03-17';

for (const isDropping of [false, true]) {
  test(`knows who calls again over ${isDropping ? 'a line that drops every search' : 'a quick line'}`, async ({
    browser,
    page,
    shop,
  }) => {
    await shop.signIn(page);
    const add = <T>(path: string, fields: object) => shop.ask<T>(page, 'POST', path, fields);
    const firm = { nameFirst: 'Marta', nameLast: 'Ruiz', companyName: 'Tenvan', phone: '19165557001' };
    // The second number stands in free text with a word behind it, and still has to be found when
    // 9165557002 is entered.
    const tenvan = await add<Owner>('/owner', { ...firm, otherPhone: '(916) 555-7002 driver' });
    const van = await add<Vehicle>('/vehicle', { ownerId: tenvan.id, modelMake: 'Ford', modelName: 'Transit' });
    await add('/owner', { nameFirst: 'Ann', nameLast: 'Lee', phone: '19165557003', otherPhone: '9165557004' });
    const juan = await add<Owner>('/owner', { nameFirst: 'Juan', nameLast: 'Pérez', phone: '19165557005' });
    // Set up after the records are made. Only searches in the address are dropped; saving still
    // reaches the server, which can then tell whose number it is.
    if (isDropping) await page.route(/\/owner\?(phone|email)=/, (route) => route.abort());

    // The firm's driver is taken for somebody new, until the shop is asked.
    await shop.open(page, 'main/addOwnerVehicle/0');
    // Exact, because a label such as one for another phone would match as well.
    await page.getByLabel('Phone', { exact: true }).fill('9165557002');
    await page.getByLabel('First name').fill('Pedro');
    await page.getByRole('button', { name: 'Save' }).click();
    // Saving makes no new customer but offers the one who has this number, and choosing it opens
    // the firm's record.
    await page.getByRole('button', { name: 'Tenvan' }).click();
    await expect(page.getByLabel('Company')).toHaveValue('Tenvan');

    // Meanwhile somebody has taken his car in at the other counter.
    const other = await (await browser.newContext()).newPage();
    await shop.signIn(other, 'Marcus');
    // Made past the first page, which therefore learns of the open order only when it asks for a
    // new one.
    const order = await shop.ask<Repair>(other, 'POST', '/repair', { vehicleId: van.id });
    await other.context().close();
    await page.getByRole('button', { name: 'New repair order' }).click();
    await expect(page.getByText(`Repair order ${order.invoice} for this car is still open`)).toBeVisible();
    await look(page);
    await page.getByRole('button', { name: 'Open it' }).click();
    // The id in the address shows that the existing order was opened and not a second one.
    await expect(page).toHaveURL(new RegExp(`/main/repair/${order.id}`));

    const cell = (name: string) => page.getByRole('button', { name: new RegExp(`^${name}`) });
    const phone = page.getByRole('textbox', { name: 'Phone' });
    const save = () => page.getByRole('button', { name: 'Save' }).click();
    await shop.open(page, `main/appointments?day=${DAY}`);
    await cell('10:00 AM, Sam Okoye').click();
    // This is her second number, which counts like the first.
    await phone.fill('9165557004');
    // Without the search nothing fills in the name, so another is typed. Only saving brings up the
    // owner of the number, and the name on record then replaces it. On a quick line the form has
    // found her already.
    if (isDropping) {
      await page.getByLabel('First name').fill('Bill');
      await save();
      await page.getByRole('button', { name: 'Book for this customer' }).click();
    }
    await expect(page.getByLabel('First name')).toHaveValue('Ann');
    await save();
    await expect(cell('10:00 AM, Ann Lee')).toBeVisible();

    // From a new phone, which his record gets.
    await cell('11:00 AM, Sam Okoye').click();
    // Small letters and a missing accent must not hide Juan Pérez; the number can't help, as
    // nobody has it yet.
    await page.getByLabel('First name').fill('juan');
    await page.getByLabel('Last name').fill('perez');
    await phone.fill('9165557006');
    await save();
    await expect(page.getByText('You already have a customer with this name')).toBeVisible();
    await page.getByRole('button', { name: 'Book for this customer' }).click();
    await save();
    await expect(cell('11:00 AM, Juan Pérez')).toBeVisible();
    // The known number stays the first one, and the new one is stored beside it with its leading
    // 1.
    await expect
      .poll(() => shop.ask<Owner>(page, 'GET', `/owner/${juan.id}`))
      .toMatchObject({ phone: juan.phone, otherPhone: '19165557006' });
    // The fragment is part of every number used above. Three records mean that neither Pedro nor
    // Bill became a customer, nor juan a second time.
    const people = await shop.ask<Owner[]>(page, 'POST', '/owner/ownerVehicles?page=0', { ownerPhone: '555700' });
    expect(people).toHaveLength(3);
  });
}

test('books anew who canceled yesterday, and the time that got free', async ({ page, shop }) => {
  await shop.signIn(page);
  const cell = (name: string) => page.getByRole('button', { name: new RegExp(`^${name}`) });
  await shop.open(page, `main/appointments?day=${DAY}`);
  await cell('10:00 AM, Sam Okoye').click();
  await page.getByLabel('First name').fill('Erin');
  await page.getByLabel('Status').selectOption('Canceled');
  await page.getByRole('button', { name: 'Save' }).click();
  await expect(cell('10:00 AM, Erin, No bay, Canceled')).toBeVisible();

  // The canceled visit still stands at 10:00 AM, yet the slot is offered as free.
  await cell('10:00 AM, Sam Okoye').click();
  await page.getByLabel('First name').fill('Nora');
  await page.getByRole('button', { name: 'Save' }).click();
  await expect(cell('10:00 AM, Nora, No bay, Booked')).toBeVisible();

  await cell('10:00 AM, Erin').click();
  const start = page.getByLabel('Start');
  // Another day, and back.
  for (const [day, status] of [
    ['3/18', 'Booked'],
    ['3/17', 'Canceled'],
  ]) {
    // A day without a time. On a new day the canceled visit becomes Booked, and back on its own
    // day it is Canceled again.
    await start.fill(day);
    // Leaving the field is what makes the form read the text.
    await page.keyboard.press('Tab');
    await expect(page.getByLabel('Status').locator('option:checked')).toHaveText(status);
  }
  await start.click();
  // In place of what stands there, and in its year.
  await page.keyboard.type('3/15 10am', { delay: 40 });
  await page.keyboard.press('Tab');
  await expect(start).toHaveValue('03-15-2032 10:00 AM');
  await expect(page.getByText('Mon, March 15, 2032').first()).toBeVisible();
  await page.getByRole('button', { name: 'Save' }).click();
  // Behind a dialog no cell is found.
  await expect(page.getByRole('dialog')).toBeHidden();
  await expect(cell('10:00 AM, Erin')).toBeHidden();
  const { workerWeek } = await shop.ask<{ workerWeek: { data: { appointments: Appointment[] }[] }[] }>(
    page,
    'GET',
    `/appointment/week/workers?${['sun', 'mon', 'tue', 'wed', 'thu', 'fri', 'sat'].map((day, place) => `${day}=2032-03-${14 + place}`).join('&')}`,
  );
  const booked = workerWeek.flatMap(({ data }) => data.flatMap(({ appointments }) => appointments));
  // Erin is there once, as AG: the visit was moved and not copied, so no canceled one is left
  // behind.
  expect(booked.map(({ ownerNameFirst, status }) => `${ownerNameFirst} ${status}`)).toEqual(['Erin AG', 'Nora AG']);
});
