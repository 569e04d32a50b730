import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { chromium as playwright, type Page } from '@playwright/test';
import { Store } from '../server/frame/store.ts';
import { seedManyCustomers } from '../server/seed/customers.ts';
import type { RepairListFilter } from '#model/shop';
import { seedManyRepairs } from '../server/seed/many-repairs.ts';
import { seed } from '../server/seed/seed.ts';
import { workers } from '../server/seed/workers.ts';
import { shopTable } from '../server/tables/shop.ts';
import { settings } from '../server/settings.ts';
import { startTestServer } from '../server/testing.ts';
import { benchRepairs } from './bench-repair.ts';
import { benchWaits } from './bench-waits.ts';
import { chromium } from './chromium.ts';
import { ownHost } from './host.ts';

// npm run bench, after a build: how fast a shop works with 100,000 customers, 150,000 vehicles and 200,000 repairs.

const ROUNDS = 15;
const searches: Record<string, object> = {
  'no condition': {},
  'last name': { ownerNameLast: 'Mor' },
  phone: { ownerPhone: '5550123' },
  'year, make and model': { vehicleModelYear: '2015', vehicleModelMake: 'Honda', vehicleModelName: 'Civ' },
  VIN: { vehicleVin: '0037' },
  'license plate': { vehicleLicensePlate: '7AB' },
  'make and license plate': { vehicleModelMake: 'Honda', vehicleLicensePlate: '7ABC' },
  'last name and VIN, a character each': { ownerNameLast: 'M', vehicleVin: '1' },
  'nobody at all': { ownerNameLast: 'Xyz', vehicleVin: 'XYZ' },
};
const repairSearches: Record<string, Partial<RepairListFilter>> = {
  'not finished': {},
  everything: { repairStatus: 'A' },
  'not paid': { repairStatus: 'FNP' },
  'not paid, by last name': { repairStatus: 'FNP', ownerNameLast: 'Mor' },
  'open for a week': { startedTimeFrom: 7 },
  technician: { repairStatus: 'A', repairWorker: 'A' },
  'last name': { repairStatus: 'A', ownerNameLast: 'Mor' },
  phone: { repairStatus: 'A', ownerPhone: '5550123' },
  'year, make and model': {
    repairStatus: 'A',
    vehicleModelYear: '2015',
    vehicleModelMake: 'Honda',
    vehicleModelName: 'Civ',
  },
  'license plate': { repairStatus: 'A', vehicleLicensePlate: '7AB' },
  number: { repairStatus: 'A', invoice: '1234' },
  'everything at once': { ownerNameLast: 'M', ownerPhone: '555', vehicleModelMake: 'T', startedTimeTo: 30 },
};

let isMissed = false;
function report(name: string, times: number[], limit: number): void {
  const sorted = times.toSorted((one, other) => one - other);
  const median = sorted[Math.floor(sorted.length / 2)];
  isMissed ||= !(median < limit);
  const figures = `median ${median?.toFixed(1)} ms, slowest ${sorted.at(-1)?.toFixed(1)} ms`;
  console.log(`${median < limit ? 'ok    ' : 'MISSED'} ${name}: ${figures} (under ${limit} ms)`);
}

/** In the page: when rows came onto the screen, and how many were made and taken away. */
const PROBE = `
  window.rows = { added: 0, removed: 0, shownAt: 0 };
  const count = (nodes) => new Set([...nodes].flatMap((node) =>
    node.matches?.('tr') ? [node] : [...(node.querySelectorAll?.('tr') ?? [])])).size;
  new MutationObserver((changes) => {
    const added = count(changes.flatMap(({ addedNodes }) => [...addedNodes]));
    rows.added += added;
    rows.removed += count(changes.flatMap(({ removedNodes }) => [...removedNodes]));
    if (added) requestAnimationFrame(() => setTimeout(() => (rows.shownAt = performance.now())));
  }).observe(document.querySelector('table.list'), { childList: true, subtree: true });
`;
const START = `rows.added = rows.removed = rows.shownAt = 0; performance.clearResourceTimings()`;
const AFTER_ANSWER = `rows.shownAt && rows.shownAt -
  performance.getEntriesByType('resource').findLast(({ name }) => name.includes('/ownerVehicles')).responseEnd`;

async function measure(page: Page, act: () => Promise<void>): Promise<number> {
  await page.evaluate(START);
  await act();
  return (await page.waitForFunction(AFTER_ANSWER)).jsonValue() as Promise<number>;
}

async function openList(page: Page, address: string): Promise<void> {
  await page.goto(address);
  await page.locator('input[type=tel]').fill(workers[0].phone.slice(1));
  await page.locator('input[type=password]').fill(settings.demoPasscode);
  await page.locator('button[type=submit]').click();
  await page.locator('#main-menu-tour-customers').waitFor();
  await page.waitForLoadState('networkidle');
  await page.goto(`${address}/#/main/ownerVehicles`);
  await page.locator('tbody tr').first().waitFor();
  await page.waitForLoadState('networkidle');
  await page.evaluate(PROBE);
}

const folder = mkdtempSync(join(tmpdir(), 'korvex-bench-'));
const data = join(folder, 'shop.db');
const store = new Store(data);
await seed(store, settings.demoPasscode);
const shopId = store.open(shopTable).find({})[0].id;
seedManyCustomers(store, shopId);
seedManyRepairs(store, shopId);
store.close();

const { port, brokerPort } = settings;
const server = await startTestServer({ host: ownHost(), port, brokerPort, data });
const browser = await playwright.launch({ executablePath: chromium() });
try {
  const worker = await server.signIn();
  const search = async (name: string, path: string, filter: object, limit: number) => {
    const times: number[] = [];
    for (let round = 0; round < ROUNDS; round++) {
      const start = performance.now();
      const { status } = await worker.send('POST', path, filter);
      times.push(performance.now() - start);
      if (status !== 200) throw new Error(`The search for ${name} answered ${status}`);
    }
    report(`Server, ${name}`, times, limit);
  };
  for (const [name, filter] of Object.entries(searches)) {
    await search(`customers by ${name}`, '/owner/ownerVehicles?sortBy=LAST_NAME_ASC&page=0', filter, 50);
  }
  const process = `/shop/${shopId}/process/repairs`;
  for (const [name, filter] of Object.entries(repairSearches)) {
    await search(`repairs, ${name}`, `${process}?pageSize=20&page=0`, { repairStatus: '!F', ...filter }, 50);
  }
  const period = { startTimeEpoch: Date.now() - 3 * 365 * 86_400_000, endTimeEpoch: Date.now() };
  await search('report of three years', '/report/financialTable', period, 1000);
  await search('chart of three years', '/report/data', { ...period, type: 'totalRevenue' }, 300);
  await search('repairs on the board', `${process}/workflow?pageSize=10&page=0`, { repairStatus: '!F' }, 50);
  for await (const [name, times] of benchWaits(server.address, worker)) report(`Others, during ${name}`, times, 50);

  const page = await browser.newPage({ viewport: { width: 1280, height: 860 }, bypassCSP: true });
  await openList(page, server.address);
  const times: number[] = [];
  for (let round = 0; round < ROUNDS; round++) {
    await page
      .locator('.filters input')
      .first()
      .fill(round % 2 ? 'B' : 'M');
    times.push(await measure(page, () => page.keyboard.press('Enter')));
  }
  report('Screen, rows after the answer to a search', times, 100);

  const more = page.locator('kvx-show-more button');
  const further: number[] = [];
  for (let round = 0; round < ROUNDS; round++) {
    const before = await page.locator('tbody tr').count();
    further.push(await measure(page, () => more.click()));
    const fresh = (await page.locator('tbody tr').count()) - before;
    const { added, removed } = await page.evaluate<{ added: number; removed: number }>('rows');
    if (added !== fresh || removed || !fresh) {
      isMissed = true;
      console.log(`MISSED Show more: ${fresh} new rows, but ${added} drawn and ${removed} taken away`);
    }
  }
  report(`Screen, rows after the answer to "Show more", ${ROUNDS} times`, further, 100);
  console.log(`${await page.locator('tbody tr').count()} rows stand on the screen at the end.`);

  for (const fault of await benchRepairs(page, worker)) {
    isMissed = true;
    console.log(`MISSED ${fault}`);
  }
} finally {
  await browser.close();
  await server.stop();
  rmSync(folder, { recursive: true });
}
process.exitCode = isMissed ? 1 : 0;
