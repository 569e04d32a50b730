/*
 * Converts lines of a repair order between text and group through the browser and reads the order
 * back from the server after the changes. It checks that a group's start and end come and go
 * together, even when a line is clicked twice or the server refuses a change. The steps form one
 * chain: each begins with the lines the previous one left, and a route stays active once it is
 * set.
 */
import type { Repair, RepairItem, RepairItemType } from '#model/repair';
import { expect, refused, test } from './shop.ts';

test('no group keeps one of its ends alone', async ({ page, shop }) => {
  await shop.signIn(page);
  const { vehicles } = await shop.findCustomer(page);
  const { id: repairId } = await shop.ask<Repair>(page, 'POST', '/repair', { vehicleId: vehicles[0].id });
  // A heading that was dragged below its own end, and a text.
  const lines: [RepairItemType, string][] = [
    ['GH_END', 'End of Group'],
    ['GH_START', 'Group: Brakes'],
    ['GH', 'Tires'],
  ];
  for (const [type, workDescription] of lines) {
    await shop.ask(page, 'POST', '/repairItem', { repairId, type, workDescription, workPrice: 0 });
  }
  // Joins type and text in the order the server returns them, so one comparison also catches an
  // extra or misplaced line.
  const stored = async () => {
    const { items } = await shop.ask<{ items: RepairItem[] }>(page, 'GET', `/repair/${repairId}`);
    return items.map(({ type, workDescription }) => `${type} ${workDescription}`);
  };
  await shop.open(page, `main/repair/${repairId}`);
  const change = async (text: string, command: RegExp) => {
    await page.getByRole('row', { name: text }).locator('.item-component-cell-edit-description-button').click();
    await page.getByRole('button', { name: command }).click();
  };

  await change('Group: Brakes', /to Text Mode/i);
  await expect.poll(stored).toEqual(['GH Brakes', 'GH Tires']);

  // Over a slow line it looks like a text for a while, and is clicked again.
  await page.route('**/repairItem/', (route) => setTimeout(() => void route.continue(), 1500));
  // Two clicks must still give one pair: the expected list has a single GH_START and a single
  // GH_END.
  for (let clicks = 0; clicks < 2; clicks++) await change('Tires', /to Group Mode/i);
  await expect.poll(stored).toEqual(['GH Brakes', 'GH_START Group: Tires', 'GH_END End of Group']);
  await change('Group: Tires', /to Text Mode/i);
  await expect.poll(stored).toEqual(['GH Brakes', 'GH Tires']);

  await page.route('**/repairItem', (route) =>
    route.request().method() === 'PUT' ? route.fulfill({ status: 400, json: refused }) : route.fallback(),
  );
  const removal = page.waitForResponse((response) => response.request().method() === 'DELETE');
  await change('Tires', /to Group Mode/i);
  // The expected list equals the one before the click, so reading before the DELETE is answered
  // could pass without proving anything.
  await removal;
  expect(await stored()).toEqual(['GH Brakes', 'GH Tires']);
});
