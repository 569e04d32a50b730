import { TestBed } from '@angular/core/testing';
import { Aedes } from 'aedes';
import { createWebSocketStream, WebSocket, WebSocketServer } from 'ws';
import { AppConstants } from '../settings/app-constants';
import { WsService } from './ws.service';

async function startBroker(port = 0, token = 'the-token') {
  const broker = await Aedes.createBroker({
    authenticate: (_client, _name, password, done) => done(null, String(password) === token),
  });
  const server = new WebSocketServer({ port });
  server.on('connection', (socket) => broker.handle(createWebSocketStream(socket)));
  await new Promise((listening) => server.once('listening', listening));
  return {
    port: (server.address() as { port: number }).port,
    subscribed: new Promise((done) => broker.once('subscribe', done)),
    tell: (topic: string, payload: string) =>
      broker.publish({ cmd: 'publish', topic, payload, qos: 1, dup: false, retain: false }, () => undefined),
    async stop() {
      for (const socket of server.clients) socket.terminate();
      await new Promise<void>((closed) => broker.close(() => server.close(() => closed())));
    },
  };
}

describe('live notifications', () => {
  // The test environment's own sockets cannot open.
  beforeEach(() => vi.stubGlobal('WebSocket', WebSocket));
  afterEach(() => vi.unstubAllGlobals());

  it('reach the subscriber, also after the broker was away or another tab has signed in anew', async () => {
    localStorage.setItem('pubtoken', 'the-token');
    const heard: unknown[] = [];
    const service = TestBed.inject(WsService);
    service.subscribe((message) => heard.push(message));
    service.subscribeOpening(() => heard.push('open'));
    const chat = (repairId: number) => ({ type: 'CHAT', payload: { repairId } });

    let broker = await startBroker();
    AppConstants.urlNotification.port = broker.port;
    await service.createSocket('shop', 4);
    await broker.subscribed;
    broker.tell('notifications.shop.5', JSON.stringify(chat(1)));
    broker.tell('notifications.shop.4', 'no JSON');
    broker.tell('notifications.shop.4', JSON.stringify(chat(2)));
    await vi.waitFor(() => expect(heard).toEqual(['open', chat(2)]));

    await broker.stop();
    broker = await startBroker(broker.port);
    await broker.subscribed;
    broker.tell('notifications.shop.4', JSON.stringify(chat(3)));
    await vi.waitFor(() => expect(heard).toEqual(['open', chat(2), 'open', chat(3)]));

    await broker.stop();
    broker = await startBroker(broker.port, 'a-new-token');
    localStorage.setItem('pubtoken', 'a-new-token');
    dispatchEvent(new StorageEvent('storage', { key: 'pubtoken', newValue: 'a-new-token' }));
    await broker.subscribed;

    service.disconnect();
    await broker.stop();
  });
});
