import { test as base, expect, type Page } from '@playwright/test';
import { type RunningServer, startServer } from '../server/main.ts';
import { workers } from '../server/seed/shop.ts';
import { settings } from '../server/settings.ts';

export { expect };

/** A shop of its own for each test, and the way into it. */
export class TestShop {
  private readonly data: string;
  private readonly host: string;
  private server: RunningServer | undefined;
  readonly address: string;

  constructor(index: number, data: string) {
    this.data = data;
    // The client finds the broker by the page's host, on a fixed port: every run has addresses of its own.
    this.host = `127.0.${1 + (process.ppid % 250)}.${1 + index}`;
    this.address = `http://${this.host}:8080`;
  }

  async start(): Promise<void> {
    this.server = await startServer({ ...settings, host: this.host, data: this.data, testMode: true });
  }

  async stop(): Promise<void> {
    await this.server?.stop();
    this.server = undefined;
  }

  async fillSignIn(page: Page, nameFirst = workers[0].nameFirst, password = settings.demoPasscode): Promise<void> {
    const worker = workers.find((candidate) => candidate.nameFirst === nameFirst)!;
    await page.goto(this.address);
    await page.getByLabel('Phone number').fill(worker.phone.slice(1));
    await page.getByLabel('Password').fill(password);
  }

  /** Ends on the main menu, after the reload that follows a sign-in. */
  async signIn(page: Page, nameFirst?: string): Promise<void> {
    await this.fillSignIn(page, nameFirst);
    await page.getByRole('button', { name: 'Sign in' }).click();
    await expect(page.getByRole('heading', { name: 'Northside Auto Care' })).toBeVisible();
  }

  async open(page: Page, address: string): Promise<void> {
    await page.goto(`${this.address}/#/${address}`);
  }
}

export const test = base.extend<{ shop: TestShop }>({
  shop: async ({}, use, testInfo) => {
    const shop = new TestShop(testInfo.parallelIndex, testInfo.outputPath('shop.db'));
    await shop.start();
    await use(shop);
    await shop.stop();
  },
});
