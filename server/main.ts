import { mkdirSync } from 'node:fs';
import { dirname } from 'node:path';
import { Access } from './frame/access.ts';
import { createApp } from './frame/app.ts';
import { inBackground } from './frame/background.ts';
import { Broker } from './frame/broker.ts';
import { Files } from './frame/files.ts';
import { isOwnName, networkAddress } from './frame/network.ts';
import { lock } from './frame/lock.ts';
import { Store } from './frame/store.ts';
import { seed } from './seed/seed.ts';
import { workers } from './seed/workers.ts';
import { type Settings, settings } from './settings.ts';

export interface RunningServer {
  address: string;
  broker: Broker;
  stop: () => Promise<void>;
}

export async function startServer(settings: Settings): Promise<RunningServer> {
  if (settings.data !== ':memory:') mkdirSync(dirname(settings.data), { recursive: true });
  const unlock = lock(settings.data);
  const store = new Store(settings.data);
  await seed(store, settings.demoPasscode);
  const access = new Access(store);
  const broker = new Broker((token) => {
    const worker = access.workerOf(token);
    return worker?.tmp ? undefined : worker?.shopId;
  });
  inBackground(() => new Files(store).divideLongOnes());
  const app = await createApp(store, settings, broker);
  const address = await app.listen({ host: settings.host, port: settings.port });
  await broker.start(settings.host, settings.brokerPort);
  const stop = async () => {
    await Promise.all([app.close(), broker.stop()]);
    store.close();
    unlock();
  };
  return { address, broker, stop };
}

if (import.meta.main) {
  // The log may stand on a full disk: the shop goes on without it.
  for (const log of [process.stdout, process.stderr]) log.on('error', () => undefined);
  const server = await startServer(settings).catch((error: Error & { code?: string }) => {
    const file = error.code === 'ERR_SQLITE_ERROR' ? `${settings.data}: ` : '';
    console.error(`Korvex can't start. ${file}${error.message}`);
    process.exit(1);
  });
  const [worker] = workers;
  const address = server.address.replace(/(?<=\/\/)(127\.0\.0\.1|0\.0\.0\.0|\[::\])(?=:|$)/, 'localhost');
  const network = address.replace('localhost', networkAddress() ?? settings.host);
  const others = isOwnName(settings.host)
    ? 'reach it once it is started by: KORVEX_HOST=0.0.0.0 npm start'
    : `reach it at ${network}`;
  console.log(`Korvex is ready: ${address}
Sign in with the phone ${worker.phone.slice(1)} and the password ${settings.demoPasscode}
Its SMS, e-mails and push messages: ${address}/outbox?key=${settings.outboxKey}
Tablets and phones in the same network ${others}
Then everybody there reaches the sign-in, too, and this password is known.`);
  for (const signal of ['SIGINT', 'SIGTERM'] as const) process.once(signal, () => void server.stop());
}
