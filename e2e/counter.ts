import type { Page } from '@playwright/test';
import { expect } from './shop.ts';

// What a service writer does at the counter, at a person's pace.

/** One text a field; an empty one only passes by. */
export async function typeThrough(page: Page, ...texts: string[]): Promise<void> {
  for (const text of texts) {
    await page.keyboard.type(text, { delay: 60 });
    await page.keyboard.press('Tab');
  }
}

/** From the description over the price to the hours of a repair's new line. */
export async function addLine(page: Page, ...texts: string[]): Promise<void> {
  await page.locator('#owners-tour-repair-input-text').click();
  for (const [place, text] of texts.entries()) {
    if (place) await page.keyboard.press('Tab');
    await page.keyboard.type(text, { delay: 60 });
  }
  await page.keyboard.press('Enter');
  await expect(page.locator('tr[kvx-item]', { hasText: texts[0] })).toBeVisible();
}

/** A dialog's question. */
export async function answer(page: Page, text: string, button: string): Promise<void> {
  const dialog = page.locator('cdk-dialog-container').filter({ hasText: text });
  await dialog.locator('footer button', { hasText: button }).click();
  await expect(dialog).toHaveCount(0);
}

/** A step of the bar below the repair's lines. */
export const statusButton = (page: Page, name: string) =>
  page.locator('kvx-status-bar .steps button', { hasText: name });
export const status = (page: Page) => page.locator('kvx-status-bar .step.active');
