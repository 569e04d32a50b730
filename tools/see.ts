import { mkdirSync, writeFileSync } from 'node:fs';
import { chromium as playwright, devices } from '@playwright/test';
import { settings } from '../server/settings.ts';
import { workers } from '../server/seed/workers.ts';
import { chromium } from './chromium.ts';

// npm run see -- main/menu [worker's first name]: signs in to the running app, opens the address and
// saves pictures of it in three sizes, with the console's errors beside them.

const [address = 'main/menu', nameFirst = workers[0].nameFirst] = process.argv.slice(2);
const base = process.env.KORVEX_URL ?? `http://${settings.host}:${settings.port}`;
const folder = '.korvex/see';
const sizes = {
  desktop: { viewport: { width: 1280, height: 860 } },
  tablet: { ...devices['iPad Mini'], defaultBrowserType: undefined },
  phone: { ...devices['iPhone 13'], defaultBrowserType: undefined },
};

const worker = workers.find((candidate) => candidate.nameFirst === nameFirst);
if (!worker) throw new Error(`No worker is called ${nameFirst}`);
mkdirSync(folder, { recursive: true });
const browser = await playwright.launch({ executablePath: chromium() });
const errors: string[] = [];

for (const [size, device] of Object.entries(sizes)) {
  const context = await browser.newContext(device);
  const page = await context.newPage();
  page.on('console', (message) => message.type() === 'error' && errors.push(`${size}: ${message.text()}`));
  page.on('pageerror', (error) => errors.push(`${size}: ${error.stack ?? error.message}`));
  await page.goto(`${base}/#/auth/sign-in`);
  if (!address.startsWith('auth')) {
    await page.locator('input[type=tel]').fill(worker.phone.slice(1));
    await page.locator('input[type=password]').fill(settings.demoPasscode);
    await page.locator('button[type=submit]').click();
    await page.waitForURL(/main\/menu/);
    await page.locator('#main-menu-tour-customers').waitFor();
    await page.waitForLoadState('networkidle');
    await page.goto(`${base}/#/${address}`);
  }
  await page.waitForLoadState('networkidle');
  await page.waitForTimeout(300);
  const file = `${folder}/${address.replaceAll(/[^\w-]+/g, '_')}-${size}.png`;
  await page.screenshot({ path: file });
  console.log(file);
  await context.close();
}
await browser.close();

writeFileSync(`${folder}/errors.txt`, errors.join('\n'));
console.log(errors.length ? `Errors in the console:\n${errors.join('\n')}` : 'No errors in the console.');
