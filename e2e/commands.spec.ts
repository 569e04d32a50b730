/*
 * Checks that finishing an order or opening a paper includes entries that are still unsaved on the
 * page. The cases table describes what is typed, which command follows and what the paper must
 * show; the loop below it prepares the same order for each case and runs these in turn. Without a
 * paper from the command, the loop opens the invoice. Two separate tests do the same for vehicle
 * damage and for the note on a diagnostic reading, which also have to end up on the server.
 */
import type { Locator, Page } from '@playwright/test';
import type { DiagnosticRecord } from '#model/diagnostic';
import type { BodyDamage } from '#model/inspection';
import type { Repair, RepairItem } from '#model/repair';
import { answer, status, statusButton } from './counter.ts';
import { look } from './person.ts';
import { drop, expect, test } from './shop.ts';

// A command takes along what stands on the page, though nobody has pressed its own "Save".

interface Case {
  /**
   * Written to the order after the common preparation and before the page opens, so it overrides
   * the status P that is set there.
   */
  fields?: Partial<Repair>;
  type: (page: Page) => Promise<void>;
  /** Gives the paper that it opens. */
  command: (page: Page) => Promise<Page | void>;
  /** On that paper, or else on the invoice that is opened then. */
  paper: string[];
}

/**
 * Selects what is in the field first, so the text replaces it, and then types key by key as a
 * person would.
 */
const write = async (page: Page, field: Locator, text: string) => {
  await field.click();
  await page.keyboard.press('ControlOrMeta+a');
  await page.keyboard.type(text, { delay: 30 });
};
/**
 * Stops without Enter, so the 150 exists only in the open editor. With 8 percent tax it makes 150
 * x 1.08 = 162.00 on the invoice.
 */
const editLine = async (page: Page) => {
  await page.getByRole('button', { name: 'Edit this line' }).click();
  await write(page, page.locator('.is-edit').getByLabel('Price'), '150');
};
/**
 * Fills in the row for a new line but doesn't add it, which is why the commands have to ask what
 * should become of it.
 */
const addLine = async (page: Page) => {
  await write(page, page.locator('#owners-tour-repair-input-text'), 'Brake fluid');
  await write(page, page.locator('.is-new').getByLabel('Price'), '40');
};
/**
 * Types the 0 and stays in the field, so the new tax isn't confirmed when the command comes. The
 * focus is checked first because the keys go wherever it is.
 */
const exempt = async (page: Page) => {
  await page.locator('kvx-item-total .total').click();
  await page.locator('kvx-tax-percent').first().getByRole('button').click();
  await expect(page.locator('kvx-tax-percent input')).toBeFocused();
  await page.keyboard.type('0');
};
const finish = async (page: Page) => {
  await answer(page, 'Your vehicle is ready', 'Close');
  await expect(status(page)).toHaveText('Finished');
};
/**
 * Starts waiting for the popup before the menu item is pressed, but awaits it only after ask has
 * run. Where a question comes first, the paper opens only once it is answered, so awaiting it
 * earlier would block the test.
 */
const open = async (page: Page, name: string, ask?: () => Promise<void>) => {
  await page.locator('#invoice').press('Enter');
  const opened = page.waitForEvent('popup');
  await page.getByRole('menuitem', { name }).press('Enter');
  await ask?.();
  return opened;
};

const cases: Record<string, Case> = {
  'an edited line': {
    type: editLine,
    command: async (page) => {
      await statusButton(page, 'Finished').focus();
      await look(page);
      await page.keyboard.press('Enter');
      await finish(page);
    },
    paper: ['$162.00'],
  },
  'an edited line and a new one without a line to the server': {
    type: async (page) => {
      await editLine(page);
      await addLine(page);
      // The connection is cut last, when both lines are typed, so neither has a way to the server
      // when the command is given.
      await page.context().setOffline(true);
    },
    command: async (page) => {
      await statusButton(page, 'Finished').click();
      await answer(page, 'Add the line Brake fluid, $40.00?', 'Add');
      await expect(status(page)).toHaveText('Finished');
      // Nobody takes less than the line will make of it.
      await page.getByRole('button', { name: /^Take/ }).click();
      await expect(page.getByText("The new total isn't known")).toBeVisible();
      // Only now can the lines be stored and the sum be known: (150 + 40) x 1.08 = 205.20.
      await page.context().setOffline(false);
      await finish(page);
    },
    paper: ['Brake fluid', '$205.20'],
  },
  'no line that is left out': {
    type: addLine,
    command: async (page) => {
      await statusButton(page, 'Finished').click();
      // Staying calls off the whole command: the order isn't finished, and the new line is still
      // there for the next question.
      await answer(page, 'Add the line', 'Stay');
      await expect(status(page)).toHaveText('Work in progress');
      const invoice = await open(page, 'Open Invoice', () => answer(page, 'Add the line', 'Leave out'));
      await invoice.close();
      // Passes no answer on purpose. The line was left out a moment ago and hasn't changed, so the
      // paper must open without asking again.
      const again = await open(page, 'Open Invoice');
      await again.close();
      // Another price makes it a different line, so the question returns with $45.00. Left out
      // again, it leaves only the stored line on the invoice: 100 x 1.08 = 108.00.
      await write(page, page.locator('.is-new').getByLabel('Price'), '45');
      return open(page, 'Open Invoice', () => answer(page, 'Add the line Brake fluid, $45.00?', 'Leave out'));
    },
    paper: ['$108.00'],
  },
  'an edited line, and takes nothing from the one that is typed meanwhile': {
    type: async (page) => {
      await editLine(page);
      // Holds the saving of the line for 1.5 seconds, which gives the test time to type the next
      // one in between.
      await page.route('**/deze-ravo/repairItem*', async (route) => {
        await new Promise((resolve) => setTimeout(resolve, 1500));
        await route.continue();
      });
    },
    command: async (page) => {
      await statusButton(page, 'Finished').click();
      const next = page.locator('#owners-tour-repair-input-text');
      await next.click();
      // Twelve characters at 150 ms take about 1.8 seconds, longer than the save is held up. Its
      // answer therefore arrives in the middle of the typing and must not clear or shorten the
      // text.
      await page.keyboard.type('Wiper blades', { delay: 150 });
      await finish(page);
      await expect(next).toHaveValue('Wiper blades');
      return open(page, 'Open Invoice', () => answer(page, 'Add the line Wiper blades', 'Leave out'));
    },
    paper: ['$162.00'],
  },
  'the tax of a finished order, whose new sum is shown before it is taken': {
    fields: { status: 'F' },
    type: exempt,
    command: async (page) => {
      // The button still offers the old sum, 100 x 1.08. Once the order is taken up the tax is
      // gone and the total is 100, so nothing may be booked as paid until that has been shown.
      await page.getByRole('button', { name: 'Take $108.00' }).click();
      await answer(page, 'its customer knows the total', 'Take it up');
      await expect(page.getByText('The total is now $100.00')).toBeVisible();
      await expect(page.getByLabel('Paid', { exact: true })).toHaveValue('0.00');
    },
    paper: ['$100.00'],
  },
  'a number, as soon as somebody can be asked about it': {
    type: async (page) => {
      await page.getByRole('button', { name: 'Edit' }).first().click();
      await expect(page.locator('header input')).toBeFocused();
      await page.keyboard.type('98000', { delay: 30 });
      // Without a connection nobody can be asked about the number yet, and the order is finished
      // all the same. The question has to follow when the line is back.
      await page.context().setOffline(true);
    },
    command: async (page) => {
      await statusButton(page, 'Finished').click();
      await expect(status(page)).toHaveText('Finished');
      // One question comes after the other.
      await page.route('**/aboutNumber/**', async (route) => {
        // Holds the request about the number until the other dialog is open, so that both
        // questions are due at the same time.
        await page.getByRole('dialog').getByText('Your vehicle is ready').waitFor();
        await route.continue();
      });
      await page.context().setOffline(false);
      await answer(page, 'will be numbered from #98000', 'OK');
      await finish(page);
    },
    paper: ['98000'],
  },
  'a number, and a tag over a slow line': {
    type: async (page) => {
      await page.getByRole('button', { name: 'Edit' }).first().click();
      await expect(page.locator('header input')).toBeFocused();
      await page.keyboard.type('98000', { delay: 30 });
      // Slows down the recalculation, so that the job card is requested while the page is still
      // busy with it.
      await page.route('**/recalculateRepair/**', async (route) => {
        await new Promise((resolve) => setTimeout(resolve, 1500));
        await route.continue();
      });
      await page.getByLabel('Describe the job').pressSequentially('Squeaks', { delay: 30 });
    },
    // Gives back the job card itself, so the loop looks for the texts there and opens no invoice.
    command: (page) => open(page, 'Open job card', () => answer(page, 'will be numbered from #98000', 'OK')),
    paper: ['98000', 'Squeaks'],
  },
};

for (const [name, { fields, type, command, paper }] of Object.entries(cases)) {
  test(`a command takes along ${name}`, async ({ page, shop }) => {
    await shop.signIn(page);
    const { vehicles } = await shop.findCustomer(page);
    const { id } = await shop.ask<Repair>(page, 'POST', '/repair', { vehicleId: vehicles[0].id });
    // An approved line of 100 which, with the 8 percent set below, gives every case the same start
    // of $108.00.
    const line = { type: 'L', workDescription: 'Front brakes', workPrice: 100, workHours: 1, status: 'AP' };
    await shop.ask<RepairItem>(page, 'POST', '/repairItem', { ...line, repairId: id });
    await shop.ask(page, 'PUT', '/repair', { id, status: 'P', taxPrcLabor: 8 });
    if (fields) await shop.ask(page, 'PUT', '/repair', { id, ...fields });
    await shop.open(page, `main/repair/${id}`);
    await type(page);
    // A command that returns nothing leaves the choice to the loop, which then opens the invoice.
    const opened = (await command(page)) ?? (await open(page, 'Open Invoice'));
    for (const text of paper) await expect(opened.getByText(text).first()).toBeVisible();
  });
}

test('the damage that was put away beside its dialog is on the paper, and saved on the way back', async ({
  page,
  shop,
}) => {
  await shop.signIn(page);
  const { vehicles } = await shop.findCustomer(page);
  const vehicleId = vehicles[0].id;
  const { id: repairId } = await shop.ask<Repair>(page, 'POST', '/repair', { vehicleId });
  const line = { repairId, type: 'LD', workDescription: 'Inspection', inspectionId: 1 };
  const { id } = await shop.ask<RepairItem>(page, 'POST', '/repairItem', line);
  await shop.open(page, `main/repair/${repairId}`);
  // The repair order is opened first so that it lies behind this page in the history; going back
  // at the end of the test must lead there.
  await shop.open(page, `main/vehicleScheme/${vehicleId}/${id}`);
  const description = page.getByLabel('Description');
  await page.locator('#vehicle_top').click();
  await write(page, description, 'Hail');
  // Closes the dialog without any button for saving, so the damage is only put away.
  await page.keyboard.press('Escape');
  await expect(description).toBeHidden();
  // The tablet has closed the page meanwhile.
  await drop(page);
  // Has to be registered before the reload. Playwright dismisses a browser dialog that has no
  // listener, and this one is to be accepted.
  page.once('dialog', (dialog) => dialog.accept());
  await page.reload();
  await expect(page.locator('.inspection-line').first()).toBeVisible();
  // The description was typed before the page was closed, and the button counting one damage shows
  // that it has been restored.
  await expect(page.getByRole('button', { name: 'From above 1' })).toBeVisible();
  const opened = page.waitForEvent('popup');
  await page.getByRole('button', { name: 'Print' }).press('Enter');
  await expect((await opened).getByText('Hail')).toBeVisible();

  // The paper has opened in a window of its own, so the page is brought back before work on it
  // continues.
  await page.bringToFront();
  await page.getByRole('button', { name: 'From above 1' }).click();
  await write(page, description, 'Hail on the roof');
  // A click near the left edge, outside the dialog, puts it away in another way than Escape did
  // above.
  await page.mouse.click(5, 300);
  await expect(description).toBeHidden();
  await page.goBack();
  await expect(page.getByRole('heading', { name: 'Repair order' })).toBeVisible();
  const damages = () => shop.ask<BodyDamage[]>(page, 'GET', `/vehicle/bodydamage/${vehicleId}/findByVehicle`);
  // Going back is the only step after the new text that can save it, and it does so in the
  // background. Hence the polling, and the comparison of the description alone.
  await expect.poll(damages).toContainEqual(expect.objectContaining({ description: 'Hail on the roof' }));
});

test('the note on a reading that was put away beside its dialog is on the paper', async ({ page, shop }) => {
  await shop.signIn(page);
  const { vehicles } = await shop.findCustomer(page);
  const vehicleId = vehicles[0].id;
  const { id: repairId } = await shop.ask<Repair>(page, 'POST', '/repair', { vehicleId });
  const repairItem = { repairId, workDescription: 'Snapshot', type: 'OD', status: 'SG' };
  const reading = { type: 'SNAPSHOT', vehicleId, timeStart: Date.now(), description: 'Diagnostic', repairItem };
  // Creates the reading together with its line on the order. The id of that line is needed for the
  // address of the page and to read the record again.
  const { repairItemId } = await shop.ask<DiagnosticRecord>(page, 'POST', '/diagnostic/saveDiagnostic', reading);
  await shop.open(page, `main/diagnostic/snapshot/${repairId}/${vehicleId}/${repairItemId}`);
  await page.getByRole('button', { name: 'Notes' }).click();
  await write(page, page.getByRole('dialog').getByRole('textbox'), 'Coil 1 is cracked');
  await page.keyboard.press('Escape');
  await expect(page.getByRole('dialog')).toBeHidden();
  const opened = page.waitForEvent('popup');
  await page.getByRole('button', { name: 'PDF' }).press('Enter');
  await opened;
  const stored = () => shop.ask<DiagnosticRecord>(page, 'GET', `/diagnostic/repairItemId/${repairItemId}`);
  // The reading was created with the description "Diagnostic", so finding the note here shows that
  // the text from the closed dialog has replaced it on the server.
  await expect.poll(stored).toMatchObject({ description: 'Coil 1 is cracked' });
});
