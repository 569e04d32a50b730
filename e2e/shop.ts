import { type ChildProcess, spawn } from 'node:child_process';
import { once } from 'node:events';
import { test as base, expect, type Page } from '@playwright/test';
import { workers } from '../server/seed/workers.ts';
import { settings } from '../server/settings.ts';

export { expect };

/** A shop of its own for each test, and the way into it. */
export class TestShop {
  private readonly data: string;
  private readonly host: string;
  private server: ChildProcess | undefined;
  readonly address: string;

  constructor(index: number, data: string) {
    this.data = data;
    // The client finds the broker by the page's host, on a fixed port: every run has addresses of its own.
    this.host = `127.0.${1 + (process.ppid % 250)}.${1 + index}`;
    this.address = `http://${this.host}:8080`;
  }

  /** A process of its own: a worker would compile the whole server before its first test. */
  async start(): Promise<void> {
    const env = { ...process.env, KORVEX_HOST: this.host, KORVEX_DATA: this.data, KORVEX_TEST_MODE: 'true' };
    const server = spawn(process.execPath, ['server/main.ts'], { env, stdio: ['ignore', 'pipe', 'inherit'] });
    this.server = server;
    const isReady = await Promise.race([
      once(server.stdout, 'data').then(() => true),
      once(server, 'exit').then(() => false),
    ]);
    if (!isReady) throw new Error(`The shop's server at ${this.address} did not start.`);
  }

  async stop(): Promise<void> {
    if (this.server?.exitCode !== null) return;
    const ended = once(this.server, 'exit');
    this.server.kill();
    await ended;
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
