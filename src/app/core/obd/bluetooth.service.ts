import { inject, Injectable, signal } from '@angular/core';
import { PlatformService } from '../device/platform.service';
import { pause } from '../pause';
import { LocalStorageService } from '../storage/local-storage.service';
import { type AdapterLink, type FoundAdapter, LowEnergyLink, NoLink, PROMPT, SerialLink } from './adapter-link';
import { behavior, SimulatedLink } from './simulated-link';

const PATIENCE = 10_000;

/** The only way to the adapter in a car. It carries texts and knows nothing of what they mean. */
@Injectable({ providedIn: 'root' })
export class BluetoothService {
  private readonly platform = inject(PlatformService);
  private readonly storage = inject(LocalStorageService);
  private known?: AdapterLink;
  /** The adapter that was connected last. */
  readonly currentDevice = signal<FoundAdapter | undefined>(undefined);

  /** Made when first needed: the app's plugins come after the page. */
  private get link(): AdapterLink {
    return (this.known ??= this.platform.isAndroid()
      ? new SerialLink()
      : this.platform.isIos()
        ? new LowEnergyLink()
        : this.isOffered()
          ? new SimulatedLink()
          : new NoLink());
  }

  /** Browsers have none. */
  isOffered(): boolean {
    return this.platform.isDevice() || !!behavior();
  }

  /** Fails when the user leaves Bluetooth off. */
  async initialize(): Promise<void> {
    await this.link.enable();
  }

  getDevices(): Promise<FoundAdapter[]> {
    return this.link.find();
  }

  async connect(name: string, id: string): Promise<void> {
    await within(PATIENCE, this.link.open(id), 'Unable to connect');
    this.currentDevice.set({ id, name });
  }

  async disconnect(): Promise<void> {
    this.currentDevice.set(undefined);
    await this.link.close();
  }

  /** Fails when no adapter is. The link to the known one is made again where it broke, or the app was closed since. */
  async isConnected(): Promise<void> {
    await this.initialize();
    const known = this.currentDevice() ?? this.storage.get('deviceList')?.find(({ isDefault }) => isDefault);
    try {
      await this.link.checkOpen();
    } catch (error) {
      if (!known) throw error;
      await this.link.close();
      await this.connect(known.name, known.id);
    }
  }

  /** Gives whole answers, up to the adapter's prompt, however many pieces they come in. */
  async subscribe(hear: (answer: string) => void): Promise<void> {
    let heard = '';
    await this.link.listen((piece) => {
      heard += piece;
      if (!heard.trimEnd().endsWith(PROMPT)) return;
      const answer = heard;
      heard = '';
      hear(answer);
    });
  }

  async unsubscribe(): Promise<void> {
    await this.link.stopListening();
  }

  async write(command: string): Promise<void> {
    await this.link.send(`${command}\r`);
  }

  /** Only an adapter that is paired there can be found. */
  showSettings(): void {
    if (this.link instanceof SerialLink) this.link.showSettings();
  }
}

/** Nothing that a radio promises comes for certain. */
export async function within<T>(time: number, work: Promise<T>, failure: unknown): Promise<T> {
  // In two halves: on a device that slept meanwhile the answer may only come after the first.
  const late = pause(time / 2)
    .then(() => pause(time / 2))
    .then(() => Promise.reject(failure));
  return Promise.race([work, late]);
}

export const succeeds = (work: Promise<unknown>): Promise<boolean> =>
  work.then(
    () => true,
    () => false,
  );
