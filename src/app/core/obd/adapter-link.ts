import { pause } from '../pause';

export interface FoundAdapter {
  id: string;
  name: string;
}

/** A way to the adapter in the car's socket. It carries texts, and knows nothing of cars. */
export interface AdapterLink {
  /** Asks the user to turn Bluetooth on where it is off. */
  enable(): Promise<unknown>;
  find(): Promise<FoundAdapter[]>;
  open(id: string): Promise<unknown>;
  /** Fails when it isn't. */
  checkOpen(): Promise<unknown>;
  close(): Promise<unknown>;
  /** Gives each piece of text as it comes, from the moment on in which the promise is kept. */
  listen(hear: (piece: string) => void): Promise<unknown>;
  stopListening(): Promise<unknown>;
  send(text: string): Promise<unknown>;
}

/** Plugins answer through two callbacks behind their other arguments. */
type Answer<T> = (answer: T) => void;

/** The part of cordova-plugin-bluetooth-classic-serial-port that is used. */
interface SerialPlugin {
  enable(done: Answer<unknown>, failed: Answer<unknown>): void;
  list(done: Answer<FoundAdapter[]>, failed: Answer<unknown>): void;
  connect(id: string, service: string, done: Answer<unknown>, failed: Answer<unknown>): void;
  disconnectAll(done: Answer<unknown>, failed: Answer<unknown>): void;
  isConnected(id: string, service: string, done: Answer<unknown>, failed: Answer<unknown>): void;
  write(id: string, service: string, text: string, done: Answer<unknown>, failed: Answer<unknown>): void;
  subscribe(id: string, service: string, end: string, hear: Answer<string>, failed: Answer<unknown>): void;
  unsubscribe(id: string, service: string, done: Answer<unknown>, failed: Answer<unknown>): void;
  showBluetoothSettings(done: Answer<unknown>, failed: Answer<unknown>): void;
}

/** The app's shell puts the plugins into the page. */
const plugins = globalThis as unknown as { bluetoothClassicSerial: SerialPlugin; bluetoothle: LowEnergyPlugin };

/** What ends each answer. */
export const PROMPT = '>';

/** What all such adapters offer. */
const SERIAL_PORT = '00001101-0000-1000-8000-00805F9B34FB';

/** Android: an adapter that was paired in the system's settings. */
export class SerialLink implements AdapterLink {
  private readonly plugin = plugins.bluetoothClassicSerial;
  private id = '';

  /** Newer systems want to be asked first, which only the other plugin does. */
  async enable(): Promise<void> {
    await new Promise<unknown>((done) => plugins.bluetoothle.requestPermissionBtConnect(done, done));
    await new Promise((done, failed) => this.plugin.enable(done, failed));
  }

  find = () => new Promise<FoundAdapter[]>((done, failed) => this.plugin.list(done, failed));
  open(id: string): Promise<unknown> {
    this.id = id;
    return new Promise((done, failed) => this.plugin.connect(id, SERIAL_PORT, done, failed));
  }
  checkOpen = () => new Promise((done, failed) => this.plugin.isConnected(this.id, SERIAL_PORT, done, failed));
  close = () => new Promise((done, failed) => this.plugin.disconnectAll(done, failed));
  send = (text: string) => new Promise((done, failed) => this.plugin.write(this.id, SERIAL_PORT, text, done, failed));
  stopListening = () => new Promise((done, failed) => this.plugin.unsubscribe(this.id, SERIAL_PORT, done, failed));

  async listen(hear: (piece: string) => void): Promise<void> {
    this.plugin.subscribe(this.id, SERIAL_PORT, PROMPT, hear, (error) => console.error(error));
  }

  showSettings(): void {
    this.plugin.showBluetoothSettings(
      () => {},
      (error) => console.error(error),
    );
  }
}

interface Report {
  status: string;
  name?: string;
  address?: string;
  /** As Base64. */
  value?: string;
  isConnected?: boolean;
  isDiscovered?: boolean;
}
type Command = (report: Answer<Report>, failed: Answer<unknown>, params: object) => void;

type Reporting =
  | 'startScan'
  | 'connect'
  | 'disconnect'
  | 'close'
  | 'isConnected'
  | 'isDiscovered'
  | 'discover'
  | 'subscribe'
  | 'unsubscribe'
  | 'write';

/** The part of cordova-plugin-bluetoothle that is used. */
interface LowEnergyPlugin extends Record<Reporting, Command> {
  initialize(report: Answer<Report>, params: object): void;
  stopScan(done: Answer<unknown>, failed: Answer<unknown>): void;
  requestPermissionBtConnect(done: Answer<unknown>, failed: Answer<unknown>): void;
}

/** The service and the two ends of the line that these adapters have. */
const SERVICE = 'fff0';
const FROM_ADAPTER = 'fff1';
const TO_ADAPTER = 'fff2';
const SCAN_TIME = 10_000;

/** iOS: an adapter that is found by searching. */
export class LowEnergyLink implements AdapterLink {
  private readonly plugin = plugins.bluetoothle;
  private address = '';

  /** Waits for a report of that status; without one, for the first. */
  private run(command: Reporting, params = {}, status?: string) {
    return new Promise<Report>((done, failed) =>
      this.plugin[command](
        (report) => {
          if (!status || report.status === status) done(report);
        },
        failed,
        { address: this.address, ...params },
      ),
    );
  }

  enable(): Promise<void> {
    return new Promise((done, failed) =>
      this.plugin.initialize((report) => (report.status === 'enabled' ? done() : failed(report)), { request: true }),
    );
  }

  async find(): Promise<FoundAdapter[]> {
    const found = new Map<string, FoundAdapter>();
    const broken = new Promise<never>((_, failed) =>
      this.plugin.startScan(
        ({ status, address, name }) => {
          if (status === 'scanResult' && address) found.set(address, { id: address, name: name ?? '' });
        },
        failed,
        { services: [], allowDuplicates: false },
      ),
    );
    await Promise.race([pause(SCAN_TIME), broken]);
    await new Promise((done, failed) => this.plugin.stopScan(done, failed));
    return [...found.values()];
  }

  async open(address: string): Promise<void> {
    this.address = address;
    // A former page may have left it open, and what is open can't be opened again.
    await this.close();
    await this.run('connect', {}, 'connected');
  }

  async checkOpen(): Promise<void> {
    const { isConnected } = await this.run('isConnected');
    if (!isConnected) throw new Error('Not connected');
  }

  /** Both steps fail for a link that isn't open; one that broke needs the second before it can be opened again. */
  async close(): Promise<void> {
    if (!this.address) return;
    await this.run('disconnect').catch(() => undefined);
    await this.run('close').catch(() => undefined);
  }

  private async discover(): Promise<void> {
    const { isDiscovered } = await this.run('isDiscovered');
    if (!isDiscovered) await this.run('discover');
  }

  async listen(hear: (piece: string) => void): Promise<void> {
    await this.discover();
    const params = { address: this.address, service: SERVICE, characteristic: FROM_ADAPTER };
    await new Promise<void>((done, failed) =>
      this.plugin.subscribe(
        ({ status, value }) => {
          if (status === 'subscribed') done();
          else if (value) hear(atob(value));
        },
        failed,
        params,
      ),
    );
  }

  stopListening = () => this.run('unsubscribe', { service: SERVICE, characteristic: FROM_ADAPTER });

  async send(text: string): Promise<void> {
    await this.discover();
    await this.run('write', { service: SERVICE, characteristic: TO_ADAPTER, value: btoa(text) });
  }
}

/** A browser reaches no adapter. */
export class NoLink implements AdapterLink {
  enable = async () => {};
  find = async () => [];
  open = () => Promise.reject(new Error('There is no Bluetooth in a browser'));
  checkOpen = this.open;
  close = async () => {};
  listen = this.open;
  stopListening = async () => {};
  send = this.open;
}
