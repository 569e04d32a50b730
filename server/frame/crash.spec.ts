import { type ChildProcess, spawn } from 'node:child_process';
import { once } from 'node:events';
import { existsSync, mkdtempSync, openSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setTimeout as pause } from 'node:timers/promises';
import { afterAll, expect, it } from 'vitest';
import type { PartialPayment } from '#model/payment';
import type { Repair } from '#model/repair';
import type { Vehicle } from '#model/vehicle';
import type { Worker } from '#model/worker';
import { ownHost } from '../../tools/host.ts';
import { workers } from '../seed/workers.ts';
import { settings } from '../settings.ts';

const CLIENTS = 30;
const CRASHES = 4;
const address = `http://${ownHost()}:8080/deze-ravo`;
const folder = mkdtempSync(join(tmpdir(), 'korvex-crash-'));

let server: ChildProcess;
async function start(log: number | 'inherit' = 'inherit'): Promise<void> {
  const data = join(folder, 'shop.db');
  const env = { ...process.env, KORVEX_HOST: ownHost(), KORVEX_DATA: data, KORVEX_CLIENT: 'none' };
  server = spawn(process.execPath, ['server/main.ts'], { env, stdio: ['ignore', 'pipe', log] });
  await once(server.stdout!, 'data');
}
async function crash(): Promise<void> {
  const ended = once(server, 'exit');
  server.kill('SIGKILL');
  await ended;
}

/** Nobody goes on asking after the test. */
const end = new AbortController();
afterAll(async () => {
  end.abort();
  await crash();
  rmSync(folder, { recursive: true });
});

let token = '';
/** Sends the same request until it is answered, as the client does. */
async function deliver<T>(method: string, path: string, body?: object): Promise<T> {
  const id = crypto.randomUUID();
  while (!end.signal.aborted) {
    const headers = { 'content-type': 'application/json', 'x-request-id': id, pubtoken: token };
    const answer = await fetch(address + path, {
      method,
      headers: { ...headers, cookie: 'XSRF-TOKEN=x', 'x-xsrf-token': 'x' },
      body: body && JSON.stringify(body),
    })
      .then(async (response) => ({ status: response.status, text: await response.text() }))
      .catch(() => pause(20));
    if (answer?.status === 200) return JSON.parse(answer.text) as T;
    if (answer) throw new Error(answer.text);
  }
  throw new Error('The test is over.');
}

/** Each time with another token. */
async function signIn(): Promise<void> {
  const credentials = { phoneNumber: workers[0].phone, password: settings.demoPasscode };
  ({ token } = await deliver<Worker & { token: string }>('POST', '/auth/worker/login', credentials));
}

it(
  'does everything once that thirty clients ask for while it is killed again and again',
  { timeout: 120_000 },
  async () => {
    await start();
    await signIn();
    const [{ id: vehicleId }] = await deliver<Vehicle[]>('GET', '/owner/1/vehicles');
    let isOver = false;
    const work = Array.from({ length: CLIENTS }, async () => {
      const { id } = await deliver<Repair>('POST', '/repair', { vehicleId, paymentMethod: 'SPLITP' });
      const amounts: number[] = [];
      for (let amount = 1; !isOver; amount++) {
        await deliver('POST', '/partialPayment', { repairId: id, amount });
        amounts.push(amount);
      }
      return { id, amounts };
    });
    for (let crashes = 0; crashes < CRASHES; crashes++) {
      await pause(100);
      await crash();
      await start();
      await signIn();
    }
    isOver = true;

    for (const { id, amounts } of await Promise.all(work)) {
      const parts = await deliver<PartialPayment[]>('GET', `/partialPayment/repair/${id}`);
      expect(parts.map(({ amount }) => amount)).toEqual(amounts);
      const { amountPaid } = await deliver<Repair>('GET', `/repair/${id}`);
      expect(Number(amountPaid)).toBe(amounts.reduce((sum, amount) => sum + amount, 0));
    }
  },
);

const FULL_DISK = '/dev/full';
it.runIf(existsSync(FULL_DISK))('goes on when there is no more room for its log', async () => {
  await crash();
  await start(openSync(FULL_DISK, 'w'));
  for (let line = 0; line < 3; line++) {
    await deliver('POST', '/log', { stringValue: 'Something went wrong' });
    await pause(50);
  }
  expect(server.exitCode).toBeNull();
});
