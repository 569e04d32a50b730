import type { Page } from '@playwright/test';
import type { Repair, RepairItem } from '#model/repair';
import type { WorkflowStepState } from '#model/workflow';
import { expect, test, unsent, WAITING } from './shop.ts';

const PAUSE = { delay: 60 };

const waysOut: Record<string, (page: Page) => Promise<unknown>> = {
  Menu: (page) => page.getByRole('button', { name: 'Menu' }).click(),
  Back: (page) => page.goBack(),
  'another order': (page) => page.evaluate(() => (location.hash = '/main/workflowTimeline/101')),
  'a closed tab': async () => undefined,
};

test('what is saved on the timeline without a line arrives once, with its time and its name', async ({
  page: first,
  shop,
}) => {
  await shop.signIn(first);
  const { vehicles } = await shop.findCustomer(first);
  const staff = await shop.ask<{ id: number; nameFirst: string }[]>(first, 'GET', '/shop/100/workers');
  const called = (id: number | null) => staff.find((worker) => worker.id === id)?.nameFirst;
  let page = first;
  for (const [name, leave] of Object.entries(waysOut)) {
    await test.step(name, async () => {
      const { id: repairId } = await shop.ask<Repair>(page, 'POST', '/repair', { vehicleId: vehicles[0].id });
      for (const workDescription of ['Brakes', 'Tires', 'Lights']) {
        await shop.ask(page, 'POST', '/repairItem', { repairId, type: 'L', workDescription, workHours: 1 });
      }
      await shop.ask(page, 'PUT', '/repair', { id: repairId, status: 'P' });
      await shop.open(page, 'main/menu');
      await shop.open(page, `main/workflowTimeline/${repairId}`);
      const row = (text: string) => page.getByRole('row').filter({ hasText: text });
      const edit = (text: string) => row(text).getByRole('button', { name: 'Edit' }).click();
      const typeHours = async (text: string, hours: string) => {
        await edit(text);
        await row(text).getByRole('textbox', { name: 'Actual' }).fill('');
        await page.keyboard.type(hours, PAUSE);
        await row(text).getByRole('button', { name: 'Save' }).click();
      };
      const dan = row('Lights').getByRole('combobox').getByRole('option', { name: 'Dan Wu' });
      await expect(dan).toBeAttached();
      const context = page.context();
      await context.setOffline(true);

      await typeHours('Brakes', '1.5');
      await typeHours('Tires', '0.7');
      await typeHours('Brakes', '2.5');
      await row('Lights').getByRole('combobox').selectOption({ label: 'Dan Wu' });
      await typeHours('Lights', '2');
      for (const [field, time] of [
        ['Start', '01-02-2027 08:00 AM'],
        ['End', '01-02-2027 09:30 AM'],
      ]) {
        await edit('Waiting to start');
        await row('Waiting to start').getByRole('textbox', { name: field }).fill(time);
        await row('Waiting to start').getByRole('button', { name: 'Save' }).click();
      }
      // A colleague has the order by the time at which it arrives.
      const sam = staff.find(({ nameFirst }) => nameFirst === 'Sam')!;
      await shop.ask(page, 'PUT', '/repair', { id: repairId, workerId: sam.id });
      await edit('Tires');
      await row('Tires').getByRole('textbox', { name: 'Actual' }).fill('0.9');
      // Only a screen that is left saves what nobody has confirmed.
      if (name === 'a closed tab') await page.keyboard.press('Enter');
      await leave(page);
      await expect(page.getByText(WAITING)).toBeVisible();
      if (name === 'a closed tab') {
        const next = await context.newPage();
        await page.close();
        page = next;
        await context.setOffline(false);
        await shop.open(page, 'main/menu');
      } else {
        await expect(page).not.toHaveURL(new RegExp(`${repairId}$`));
        await context.setOffline(false);
      }

      await expect.poll(() => unsent(page)).toBe(0);
      const lines = await shop.ask<RepairItem[]>(page, 'GET', `/repair/itemsStatus/${repairId}`);
      expect(lines.map(({ worked }) => worked!.shares.map(({ workerId, hours }) => [called(workerId), hours]))).toEqual(
        [[['Grace', 2.5]], [['Grace', 0.9]], [['Dan', 2]]],
      );
      const [step] = await shop.ask<WorkflowStepState[]>(page, 'GET', `/repair/${repairId}/workflow`);
      expect([step.timeStart, step.timeDone]).toEqual([
        Date.parse('2027-01-02T16:00Z'),
        Date.parse('2027-01-02T17:30Z'),
      ]);
    });
  }
});
