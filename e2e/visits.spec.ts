import type { Concern } from '#model/concern';
import type { Owner } from '#model/owner';
import type { Repair } from '#model/repair';
import type { Vehicle } from '#model/vehicle';
import sharp from 'sharp';
import { look } from './person.ts';
import { expect, test } from './shop.ts';

test('what is open on a car goes on at its next visit, and its finished order stays as it was', async ({
  page,
  shop,
}) => {
  await shop.signIn(page);
  const { id: ownerId } = await shop.ask<Owner>(page, 'POST', '/owner', { nameLast: 'Quill', phone: '14155550777' });
  const { id: vehicleId } = await shop.ask<Vehicle>(page, 'POST', '/vehicle', { ownerId, modelMake: 'Honda' });
  const visit = async () => {
    const { id } = await shop.ask<Repair>(page, 'POST', '/repair', { vehicleId });
    await shop.open(page, `main/repair/${id}`);
    return id;
  };
  const finish = (id: number) => shop.ask(page, 'PUT', '/repair', { id, status: 'F' });
  const photosOf = async (id: number) => {
    const { token } = await shop.ask<{ token: string }>(page, 'GET', `/auth/owner/${id}/login`);
    const shown = await (await page.request.get(`${shop.address}/public/${id}/${token}`)).text();
    return shown.split('<figure>').length - 1;
  };
  const edit = page.getByRole('button', { name: 'Edit this concern' });
  const words = page.locator('kvx-concern textarea');
  const save = page.locator('kvx-concern').getByRole('button', { name: 'Save' });

  const first = await visit();
  await page.getByRole('button', { name: 'Add a concern' }).click();
  await expect(words).toBeFocused();
  await page.keyboard.type('Hums at 50 mph');
  await save.click();
  await expect(words).toBeHidden();
  await finish(first);

  const second = await visit();
  await edit.click();
  await page.getByRole('button', { name: 'Add files' }).click();
  const buffer = await sharp({ create: { width: 40, height: 30, channels: 3, background: '#a33' } })
    .jpeg()
    .toBuffer();
  await page.locator('#addPDF').setInputFiles({ name: 'hub.jpg', mimeType: 'image/jpeg', buffer });
  const photo = page.getByRole('button', { name: 'image #1' });
  await expect(photo.first()).toBeVisible();
  expect([await photosOf(first), await photosOf(second)]).toEqual([0, 1]);
  const [{ id: concernId }] = await shop.ask<{ id: number }[]>(page, 'GET', `/vehicle/${vehicleId}/incompleteConcerns`);
  for (const [workDescription, status] of Object.entries({ 'Find the noise': 'AP', 'Replace the bearing': 'RJ' })) {
    await shop.ask(page, 'POST', '/repairItem', { repairId: second, type: 'L', workDescription, status, concernId });
  }
  await finish(second);

  // The repair was refused: it still hums. Somebody tidies up.
  await visit();
  await edit.click();
  await expect(words).toHaveValue('Hums at 50 mph');
  await look(page);
  await page.getByRole('button', { name: 'Delete this concern' }).click();
  await expect(words).toBeHidden();
  await shop.open(page, `main/repair/${second}`);
  await edit.click();
  await expect(photo).toBeVisible();
  expect(await photosOf(second)).toBe(1);

  await words.fill('Hums');
  await save.click();
  await page.getByRole('button', { name: 'Leave it finished' }).click();
  await expect(words).toHaveValue('Hums at 50 mph');
  await look(page);
  await page.getByRole('button', { name: 'Delete this concern' }).click();
  await look(page);
  await page.getByRole('button', { name: 'Take it up' }).click();
  await expect(page.locator('kvx-concern')).toHaveCount(0);
  await expect(page.locator('[aria-current]')).toHaveText('Waiting for approval');
});

test('what is typed over a complaint that a colleague deletes stands on its own order, not on a finished one', async ({
  page,
  shop,
}) => {
  await shop.signIn(page);
  const { vehicles } = await shop.findCustomer(page);
  const vehicleId = vehicles[0].id;
  const add = () => shop.ask<Repair>(page, 'POST', '/repair', { vehicleId });
  const { id: first } = await add();
  const raised = { vehicleId, repairId: first, issueDescription: 'Hums' };
  const { id: concernId } = await shop.ask<Concern>(page, 'POST', '/schedule', raised);
  await shop.ask(page, 'PUT', '/repair', { id: first, status: 'F' });
  const { id: second } = await add();
  await shop.open(page, `main/repair/${second}`);
  const card = page.locator('kvx-concern', { hasText: 'Hums' });
  await card.getByRole('button', { name: 'Edit this concern' }).click();
  await shop.ask(page, 'DELETE', `/schedule/${concernId}`);
  const words = page.locator('kvx-concern textarea');
  await words.fill('Hums at 50 mph');
  await page.locator('kvx-concern').getByRole('button', { name: 'Save' }).click();
  await expect(words).toBeHidden();
  const toldOn = async (id: number) => {
    const told = await shop.ask<Concern[]>(page, 'GET', `/vehicle/${vehicleId}/doneConcerns?repairId=${id}`);
    return told.map(({ issueDescription }) => issueDescription);
  };
  expect([await toldOn(first), await toldOn(second)]).toEqual([['Hums'], ['Hums at 50 mph']]);
});
