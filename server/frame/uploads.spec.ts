import { once } from 'node:events';
import { connect } from 'node:net';
import Fastify from 'fastify';
import { afterAll, expect, it, vi } from 'vitest';
import { startTestServer } from '../testing.ts';
import { watchUploads } from './uploads.ts';

vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval', 'performance'] });
const server = await startTestServer();
afterAll(async () => {
  vi.useRealTimers();
  await server.stop();
});

const BODY = JSON.stringify({ phoneNumber: '1', password: 'x'.repeat(100) });

async function begin(address = server.address) {
  const { hostname, port } = new URL(address);
  const socket = connect(Number(port), hostname);
  const heard = once(socket, 'data').then(([data]) => String(data).split('\r\n')[0]);
  const closed = once(socket, 'close').then(() => 'closed');
  const lines = ['POST /deze-ravo/auth/worker/login HTTP/1.1', 'host: shop', 'content-type: application/json'];
  const proof = ['cookie: XSRF-TOKEN=x', 'x-xsrf-token: x', `content-length: ${BODY.length}`];
  socket.write([...lines, ...proof, '', BODY.slice(0, 10)].join('\r\n'));
  return { socket, end: Promise.race([heard.catch(() => 'closed'), closed]) };
}

it('closes an upload that stands still, and none that goes on slowly', async () => {
  const [still, slow] = [await begin(), await begin()];
  for (const sign of BODY.slice(10, 14)) {
    // Real time, in which the pieces arrive.
    await new Promise((resolve) => setTimeout(resolve, 50));
    slow.socket.write(sign);
    await new Promise((resolve) => setTimeout(resolve, 50));
    vi.advanceTimersByTime(30_000);
  }
  expect(await still.end).toBe('closed');
  slow.socket.write(BODY.slice(14));
  expect(await slow.end).toBe('HTTP/1.1 401 Unauthorized');
});

it('holds no more than it has room for: the slowest gives way', async () => {
  const app = Fastify();
  watchUploads(app, 30);
  app.post('/deze-ravo/auth/worker/login', () => 'whole');
  const address = await app.listen();
  const [slow, fast] = [await begin(address), await begin(address)];
  const pieces = [
    ['', ''],
    [BODY.slice(10, 11), BODY.slice(10, 40)],
  ];
  for (const [ofSlow, ofFast] of pieces) {
    slow.socket.write(ofSlow);
    fast.socket.write(ofFast);
    await new Promise((resolve) => setTimeout(resolve, 50));
    vi.advanceTimersByTime(5000);
  }
  expect(await slow.end).toBe('closed');
  fast.socket.write(BODY.slice(40));
  expect(await fast.end).toBe('HTTP/1.1 200 OK');
  await app.close();
});
