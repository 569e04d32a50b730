/*
 * Drives the maintenance page of a repair in a browser and compares what it shows with what the
 * server has stored. The vehicle is made through shop.ask before the repair, which needs its id,
 * and the page is opened with both ids in its address. Routes laid over the requests refuse, delay
 * or interleave them. The stages of the first test build on one another, so they can't be
 * reordered.
 */
import type { Route } from '@playwright/test';
import type { Owner } from '#model/owner';
import type { Repair } from '#model/repair';
import type { Vehicle } from '#model/vehicle';
import { expect, refused, test } from './shop.ts';

test('served mileages survive a refused request and a second person', async ({ page, shop }) => {
  await shop.signIn(page);
  const { id: ownerId } = await shop.ask<Owner>(page, 'POST', '/owner', { nameLast: 'Quill', phone: '14155550777' });
  const car = { ownerId, modelYear: 2017, modelMake: 'Chevrolet', modelName: 'Malibu', odometer: 145_940 };
  const { id: vehicleId } = await shop.ask<Vehicle>(page, 'POST', '/vehicle', car);
  const { id } = await shop.ask<Repair>(page, 'POST', '/repair', { vehicleId });
  const read = () => shop.ask<Required<Repair>>(page, 'GET', `/repair/${id}`);
  // Holds these requests back for 1.5 s. The six digits typed below take about 2.4 s at 400 ms
  // each, so a late answer can land while the field is in use and must not overwrite it.
  await page.route('**/refVehicle/vehicles?*', (route) => setTimeout(() => void route.continue(), 1500));
  await shop.open(page, `main/maintenance?vehicleId=${vehicleId}&repairId=${id}&repairStatus=I`);
  await page.locator('kvx-vehicle-band button').first().click();
  await page.locator('#band-odometer').click();
  await page.keyboard.type('145940', { delay: 400 });
  await expect(page.locator('#band-odometer')).toHaveValue('145940');

  // It was sold with two engines.
  await page.getByRole('row', { name: 'I4 2.0L' }).click();
  await page.getByRole('button', { name: 'Select' }).click();
  // The mark may lie below the reading, as 145,000 does for 145,940, or above it, as 60,000 does
  // for 59,900 in the next test.
  const add = page.getByRole('button', { name: 'Add what is due at 145,000 mi' });
  await page.route('**/deze-ravo/repair', (route) => route.fulfill({ status: 400, json: refused }));
  await add.click();
  await expect(page.getByText("Some of the data isn't valid")).toBeVisible();
  await page.unroute('**/deze-ravo/repair');
  // Somebody else writes over it at once
  const writeOver = async (route: Route) => {
    // The fetch lets the server finish the page's own write first; the second write then lands
    // before the page has its answer.
    const response = await route.fetch();
    await shop.ask(page, 'PUT', '/repair', { id, maintenanceMileage: '140000' });
    await route.fulfill({ response });
  };
  await page.route('**/deze-ravo/repair', writeOver, { times: 1 });
  await add.click();
  await expect(page.getByRole('link', { name: 'In progress' })).toHaveCount(2);
  const { maintenanceMileage, items } = await read();
  // Both mileages have to be there: neither write may replace the other.
  expect(maintenanceMileage).toBe('140000, 145000');
  // Counted after a refused press and a successful one, so lines added twice would show here.
  expect(items.filter(({ type }) => type === 'L')).toHaveLength(2);
  expect(await shop.ask(page, 'GET', `/vehicle/${vehicleId}`)).toMatchObject({ engineSize: '2.0', engineCode: 'LTG' });

  // Done elsewhere
  await page.getByRole('button', { name: 'No data' }).first().click();
  await page.getByLabel('Finished Date').fill('07-22-2026');
  await page.getByRole('button', { name: 'Save' }).click();
  const record = page.getByRole('button', { name: '07-22-2026' });
  await record.click();
  await page.getByLabel('Finished Date').fill('07-20-2026');
  await page.getByRole('button', { name: 'Save' }).click();
  await page.getByRole('button', { name: '07-20-2026' }).click();
  await page.getByRole('button', { name: 'Delete' }).click();
  await expect(page.getByRole('button', { name: 'No data' })).toBeVisible();
  // Work recorded as done elsewhere leaves the lines of this repair as they were.
  expect((await read()).items).toHaveLength(items.length);

  // By the calendar alone
  await page.getByRole('button', { name: 'Add', exact: true }).last().click();
  await expect(page.getByText('Added')).toHaveCount(2);
  expect((await read()).maintenanceMileage).toBe('140000, 145000,M36');
});

test('a line that stands still keeps nobody on the page while work is being added', async ({ page, shop }) => {
  await shop.signIn(page);
  const car = { modelYear: 2017, modelMake: 'Chevrolet', modelName: 'Malibu', modelTrim: 'LT', odometer: 59_900 };
  const { id: vehicleId } = await shop.ask<Vehicle>(page, 'POST', '/vehicle', { ...car, transmissionType: 'A' });
  const { id } = await shop.ask<Repair>(page, 'POST', '/repair', { vehicleId });
  await shop.open(page, `main/maintenance?vehicleId=${vehicleId}&repairId=${id}&repairStatus=I`);
  const add = page.getByRole('button', { name: 'Add what is due at 60,000 mi' });
  await expect(add).toBeEnabled();
  // These requests never get an answer, so the click on the link below has to work while the
  // adding is still pending.
  await page.route('**/deze-ravo/**', () => new Promise(() => undefined));
  await add.click();
  await page.getByRole('link', { name: 'Back to the repair' }).click();
  await expect(add).toBeHidden();
});
