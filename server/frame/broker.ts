import { createServer, type IncomingMessage, type Server } from 'node:http';
import { Aedes } from 'aedes';
import { createWebSocketStream, type WebSocket, WebSocketServer } from 'ws';
import type { NotificationMessage } from '#model/notification';

/** Who a token belongs to. */
export type ShopOfToken = (token: string) => number | undefined;

export interface Notifier {
  notifyShop(shopId: number, message: NotificationMessage): void;
}

/** In all that a client sends, in bytes: it greets, subscribes, and confirms the notices of many a day. */
const MOST_SENT = 256 * 1024;
/** In milliseconds: a page reads what it shows before its channel is open, and hears of what came between. */
const RECENT = 60_000;
/** Connections that have not signed in yet. */
const MOST_GREETING = 100;

/** The channel of live notices: a client hears its own shop's topic and may publish nothing. */
export class Broker implements Notifier {
  private readonly shopOfToken: ShopOfToken;
  private mqtt: Aedes | undefined;
  private server: Server | undefined;
  private recent: { shopId: number; message: NotificationMessage; time: number }[] = [];

  constructor(shopOfToken: ShopOfToken) {
    this.shopOfToken = shopOfToken;
  }

  async start(host: string, port: number): Promise<number> {
    const tokens = new WeakMap<object, string>();
    const shopOf = (client: object) => this.shopOfToken(tokens.get(client) ?? '');
    const greeting = new Map<IncomingMessage | undefined, WebSocket>();
    const mqtt = await Aedes.createBroker({
      authenticate: (client, _user, password, done) => {
        tokens.set(client, password?.toString() ?? '');
        const isSignedIn = shopOf(client) !== undefined;
        if (isSignedIn) greeting.delete(client.req);
        done(null, isSignedIn);
      },
      authorizeSubscribe: (client, subscription, done) => {
        const allowed = !!client && subscription.topic === topicOf(shopOf(client));
        done(null, allowed ? subscription : null);
      },
      // A sign-in may have ended since.
      authorizeForward: (client, packet) => (packet.topic === topicOf(shopOf(client)) ? packet : null),
      authorizePublish: (_client, _packet, done) => done(new Error('Clients only listen')),
    });
    mqtt.on('subscribe', (_subscriptions, client) => {
      const shopId = shopOf(client);
      this.forgetOld();
      for (const { message } of this.recent.filter((notice) => notice.shopId === shopId)) {
        client.publish(packetFor(shopId, message), (error) => error && console.error(error));
      }
    });
    const server = createServer();
    const sockets = new WebSocketServer({
      server,
      maxPayload: MOST_SENT,
      verifyClient: ({ req }: { req: IncomingMessage }) => isOwnPage(req),
      handleProtocols: (protocols) => [...protocols][0] ?? false,
    });
    sockets.on('connection', (socket, request) => {
      greeting.set(request, socket);
      socket.on('close', () => greeting.delete(request));
      // The oldest one gives way: whoever greets at once is never kept out.
      if (greeting.size > MOST_GREETING) [...greeting.values()][0].terminate();
      let sent = 0;
      socket.on('message', (data: Buffer) => {
        sent += data.length;
        if (sent > MOST_SENT) socket.terminate();
      });
      const stream = createWebSocketStream(socket);
      stream.on('error', () => socket.terminate());
      mqtt.handle(stream, request);
    });
    this.mqtt = mqtt;
    this.server = server;
    await new Promise<void>((resolve, reject) => server.once('error', reject).listen(port, host, resolve));
    return (server.address() as { port: number }).port;
  }

  notifyShop(shopId: number, message: NotificationMessage): void {
    this.forgetOld();
    this.recent.push({ shopId, message, time: performance.now() });
    this.mqtt?.publish(packetFor(shopId, message), (error) => error && console.error(error));
  }

  private forgetOld(): void {
    this.recent = this.recent.filter(({ time }) => performance.now() - time < RECENT);
  }

  async stop(): Promise<void> {
    const { mqtt, server } = this;
    this.mqtt = this.server = undefined;
    if (mqtt) await new Promise<void>((resolve) => mqtt.close(resolve));
    if (server) {
      server.closeAllConnections();
      await new Promise((resolve) => server.close(resolve));
    }
  }
}

/** A page of another site could connect as well; the device apps' pages come from the device itself. */
function isOwnPage({ headers: { origin, host } }: IncomingMessage): boolean {
  const name = origin && URL.parse(origin)?.hostname;
  return !origin || name === 'localhost' || name === URL.parse(`http://${host}`)?.hostname;
}

const packetFor = (shopId: number | undefined, message: NotificationMessage) => ({
  cmd: 'publish' as const,
  topic: topicOf(shopId),
  payload: JSON.stringify(message),
  qos: 1 as const,
  retain: false,
  dup: false,
});

function topicOf(shopId: number | undefined): string {
  return `notifications.shop.${shopId}`;
}
