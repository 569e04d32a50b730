import { once } from 'node:events';
import { connectAsync } from 'mqtt';
import { afterAll, expect, it, vi } from 'vitest';
import { WebSocket } from 'ws';
import { Broker } from './broker.ts';

const broker = new Broker(() => undefined);
const port = await broker.start('127.0.0.1', 0);
afterAll(() => broker.stop());

const open = (origin?: string) => new WebSocket(`ws://127.0.0.1:${port}/mqtt`, 'mqtt', { origin });

it.each([
  [undefined, true],
  ['http://127.0.0.1:8080', true],
  ['capacitor://localhost', true],
  ['https://127.0.0.1.example', false],
  ['null', false],
])('lets a page of %s listen: %s', async (origin, isWelcome) => {
  const socket = open(origin);
  const opened = once(socket, 'open').then(
    () => true,
    () => false,
  );
  expect(await opened).toBe(isWelcome);
  socket.terminate();
});

it('takes no long greeting, and closes the oldest of many that never end', async () => {
  const sockets = Array.from({ length: 101 }, () => open());
  const [first, ...others] = sockets;
  const closed = once(first, 'close');
  await Promise.all(others.map((socket) => once(socket, 'open')));
  await closed;
  const [long] = others;
  // A greeting that says that 200 MB follow.
  long.send(Buffer.from([0x10, 0xff, 0xff, 0xff, 0x5f]));
  for (let sent = 0; sent < 10; sent++) long.send(Buffer.alloc(50_000));
  await once(long, 'close');
  for (const socket of others) socket.terminate();
});

it('tells a page that opens its channel what it has just missed, of its own shop', async () => {
  const shops = new Broker((token) => Number(token) || undefined);
  const address = `ws://127.0.0.1:${await shops.start('127.0.0.1', 0)}/mqtt`;
  const notice = (repairId: number) => ({ type: 'CHAT', payload: { repairId } }) as const;
  shops.notifyShop(4, notice(1));
  shops.notifyShop(5, notice(2));
  const client = await connectAsync(address, { username: 'pubtoken', password: '4' });
  const heard: unknown[] = [];
  client.on('message', (_topic, payload) => heard.push(JSON.parse(String(payload))));
  await client.subscribeAsync('notifications.shop.4', { qos: 1 });
  shops.notifyShop(4, notice(3));
  await vi.waitFor(() => expect(heard).toEqual([notice(1), notice(3)]));
  await client.endAsync(true);
  await shops.stop();
});
