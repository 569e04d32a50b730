import type { Page } from '@playwright/test';
import type { Repair } from '#model/repair';
import type { Vehicle } from '#model/vehicle';
import type { startTestServer } from '../server/testing.ts';

type Worker = Awaited<ReturnType<Awaited<ReturnType<typeof startTestServer>>['signIn']>>;

const ROUNDS = 10;

async function makeRepair(worker: Worker, lines: number): Promise<number> {
  const [{ id: vehicleId }] = (await worker.get<Vehicle[]>('/owner/100/vehicles')).body;
  const { id: repairId } = (await worker.send<Repair>('POST', '/repair', { vehicleId })).body;
  const line = { repairId, type: 'L', workPrice: 95, workHours: 1 };
  const items = Array.from({ length: lines }, (_, place) => ({ ...line, workDescription: `Work ${place + 1}` }));
  await worker.send('POST', '/repairItem/items', items);
  return repairId;
}

/** Milliseconds from leaving the menu until the screen is full of lines, or has all of them. */
async function open(page: Page, repairId: number, lines: number): Promise<number> {
  await page.evaluate(`location.hash = '#/main/menu'`);
  await page.locator('#main-menu-tour-customers').waitFor();
  await page.waitForLoadState('networkidle');
  return page.evaluate<number>(`new Promise((resolve) => {
    const start = performance.now();
    const look = () => {
      const rows = document.querySelectorAll('tr[kvx-item]');
      const isFull = rows.length === ${lines} || [...rows].at(-1)?.getBoundingClientRect().bottom > innerHeight;
      if (isFull) setTimeout(() => resolve(performance.now() - start));
      else requestAnimationFrame(look);
    };
    location.hash = '#/main/repair/${repairId}';
    look();
  })`);
}

/** How many lines are drawn anew when the status of one changes, its totals included. */
async function drawnByOneChange(page: Page): Promise<number> {
  // A long list comes piece by piece.
  await page.locator('tr[kvx-item]').nth(99).waitFor();
  await page.evaluate(`
    window.drawn = new Set();
    new MutationObserver((changes) => {
      for (const { target } of changes) {
        const row = (target.closest ? target : target.parentElement)?.closest('tr[kvx-item]');
        if (row) drawn.add(row);
      }
    }).observe(document.querySelector('table.lines'), { subtree: true, childList: true, attributes: true, characterData: true });
  `);
  const status = page.locator('tr[kvx-item]').nth(50).getByText('Suggested');
  await status.scrollIntoViewIfNeeded();
  // A press counts on what its user has gone to.
  await page.waitForTimeout(200);
  await status.click();
  await status.waitFor({ state: 'detached' });
  await page.waitForLoadState('networkidle');
  return page.evaluate<number>('drawn.size');
}

/** What is wrong with it, if anything. */
export async function benchRepairs(page: Page, worker: Worker): Promise<string[]> {
  const sizes = [5, 100];
  const ids = [await makeRepair(worker, sizes[0]), await makeRepair(worker, sizes[1])];
  const times: number[][] = [[], []];
  for (let round = -1; round < ROUNDS; round++) {
    for (const [place, id] of ids.entries()) {
      const time = await open(page, id, sizes[place]);
      // The first visits fetch the screen itself.
      if (round >= 0) times[place].push(time);
    }
  }
  // Whatever else the machine does only ever adds to a time.
  const [few, many] = times.map((list) => Math.min(...list));
  const drawn = await drawnByOneChange(page);
  console.log(
    `Screen, a repair: ${few.toFixed(0)} ms with 5 lines, ${many.toFixed(0)} ms with 100; one change draws ${drawn}`,
  );
  return [
    ...(many < few * 1.5 ? [] : ['100 lines take more than 1.5 times as long as 5']),
    ...(drawn === 1 ? [] : [`a change of one line draws ${drawn}`]),
  ];
}
