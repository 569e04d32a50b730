import { inject, Injectable } from '@angular/core';
import type { MqttClient } from 'mqtt';
import type { NotificationMessage } from '#model/notification';
import { Subject, type Subscription } from 'rxjs';
import { AppConstants } from '../settings/app-constants';
import { LocalStorageService } from '../storage/local-storage.service';

/** Milliseconds between attempts to get a lost channel back: doubled after each failure. */
const FIRST_DELAY = 1000;
const LONGEST_DELAY = 60_000;

const CLIENT_ID_CHARACTERS = 'ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789';

function randomClientId(): string {
  const character = () => CLIENT_ID_CHARACTERS[Math.floor(Math.random() * CLIENT_ID_CHARACTERS.length)];
  return Array.from({ length: 23 }, character).join('');
}

/** What the server tells of its own accord. */
@Injectable({ providedIn: 'root' })
export class WsService {
  private readonly storage = inject(LocalStorageService);
  private readonly messages = new Subject<NotificationMessage>();
  private readonly openings = new Subject<void>();
  private client?: Promise<MqttClient>;
  private topic = '';

  constructor() {
    // Another tab has signed in anew: the former sign-in hears nothing more.
    addEventListener('storage', ({ key, newValue }) => {
      if (key === 'pubtoken' && newValue && this.client) void this.connect();
    });
  }

  /** Opens the channel of a user, such as 'shop' and the shop's id. It comes back by itself after a loss. */
  async createSocket(userType: string, userId: number | string): Promise<void> {
    this.topic = `notifications.${userType}.${userId}`;
    await this.connect();
  }

  private async connect(): Promise<void> {
    this.disconnect();
    this.client = this.open(this.topic);
    await this.client;
  }

  subscribe(callback: (message: NotificationMessage) => void): Subscription {
    return this.messages.subscribe(callback);
  }

  /** The channel is open, or open again: what was told before has to be asked for. */
  subscribeOpening(callback: () => void): Subscription {
    return this.openings.subscribe(callback);
  }

  disconnect(): void {
    // Forced: a lost channel has nobody left to say goodbye to.
    this.client?.then(
      (client) => client.end(true),
      () => undefined,
    );
    this.client = undefined;
  }

  private async open(topic: string): Promise<MqttClient> {
    const { connect } = await import('mqtt');
    const { host, port } = AppConstants.urlNotification;
    const protocol = AppConstants.REST_URL.startsWith('http:') ? 'ws' : 'wss';
    const client = connect(`${protocol}://${host}:${port}/mqtt`, {
      clientId: randomClientId(),
      // The broker lets a signed-in worker hear their own shop only.
      username: 'pubtoken',
      password: this.storage.getToken() ?? '',
      reconnectPeriod: FIRST_DELAY,
      resubscribe: false,
      // The other timers need a worker made from text, which a strict page policy forbids.
      timerVariant: 'native',
    });
    client.on('connect', () => {
      client.options.reconnectPeriod = FIRST_DELAY;
      client.subscribe(topic, { qos: 1 }, (error) => {
        if (!error) this.openings.next();
      });
    });
    client.on('reconnect', () => {
      client.options.reconnectPeriod = Math.min((client.options.reconnectPeriod ?? FIRST_DELAY) * 2, LONGEST_DELAY);
    });
    client.on('error', (error) => console.warn('Live notifications:', error));
    client.on('message', (_topic, payload) => this.announce(payload));
    return client;
  }

  private announce(payload: Uint8Array): void {
    let message: NotificationMessage;
    try {
      message = JSON.parse(new TextDecoder().decode(payload)) as NotificationMessage;
    } catch (error) {
      console.warn('Live notifications:', error);
      return;
    }
    this.messages.next(message);
  }
}
