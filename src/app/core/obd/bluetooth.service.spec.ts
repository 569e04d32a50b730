import { TestBed } from '@angular/core/testing';
import { BluetoothService } from './bluetooth.service';

type Callback = (answer?: unknown) => void;

describe('the adapter of an installed app', () => {
  /** What the plugins were asked, and with what. */
  let calls: string[];
  let tell: (piece: string) => void;
  const note = (name: string, ...values: unknown[]) => calls.push([name, ...values].join(' '));

  const serial = {
    enable: (done: Callback) => done(),
    list: (done: Callback) => done([{ id: 'AA:BB', name: 'OBDII', address: 'AA:BB' }]),
    connect: (id: string, _service: string, done: Callback) => (note('connect', id), done('OK')),
    isConnected: (_id: string, _service: string, done: Callback) => done(),
    disconnectAll: (done: Callback) => done(),
    write: (id: string, _service: string, text: string, done: Callback, failed: Callback) =>
      id === 'AA:BB' ? (note('write', JSON.stringify(text)), done()) : failed(),
    subscribe: (_id: string, _service: string, _end: string, hear: (piece: string) => void) => (tell = hear),
    unsubscribe: (_id: string, _service: string, done: Callback) => done(),
  };

  let isDiscovered = false;
  let isOpen = false;
  type Params = { address: string; value?: string; characteristic?: string };
  const lowEnergy = {
    requestPermissionBtConnect: (done: Callback) => done(),
    initialize: (done: Callback) => done({ status: 'enabled' }),
    startScan: (report: Callback) => {
      report({ status: 'scanStarted' });
      report({ status: 'scanResult', address: 'AA:BB', name: 'OBDII' });
    },
    stopScan: (done: Callback) => done(),
    connect: (report: Callback, failed: Callback, { address }: Params) => {
      if (isOpen) return failed({ error: 'connect' });
      isOpen = true;
      note('connect', address);
      report({ status: 'connected' });
    },
    disconnect: (done: Callback, failed: Callback) => (isOpen ? done({ status: 'disconnected' }) : failed()),
    close: (done: Callback, failed: Callback) => {
      if (!isOpen) return failed({ error: 'neverConnected' });
      isOpen = isDiscovered = false;
      done({ status: 'closed' });
    },
    isConnected: (done: Callback) => done({ isConnected: true }),
    isDiscovered: (done: Callback) => done({ isDiscovered }),
    discover: (done: Callback) => done({ status: 'discovered', isDiscovered: (isDiscovered = true) }),
    subscribe: (report: Callback, failed: Callback, { characteristic }: Params) => {
      if (!isDiscovered || characteristic !== 'fff1') return failed({ error: 'subscribe' });
      report({ status: 'subscribed' });
      tell = (piece) => report({ status: 'subscribedResult', value: btoa(piece) });
    },
    write: (done: Callback, _failed: Callback, { value }: Params) => {
      note('write', JSON.stringify(atob(value!)));
      done({ status: 'written' });
    },
    unsubscribe: (done: Callback) => done(),
  };

  afterEach(() => {
    vi.useRealTimers();
    vi.unstubAllGlobals();
  });

  it.each(['android', 'ios'])('is found, connected and asked on %s', async (system) => {
    vi.useFakeTimers();
    calls = [];
    vi.stubGlobal('Capacitor', { isNativePlatform: () => true, getPlatform: () => system });
    vi.stubGlobal('bluetoothClassicSerial', serial);
    vi.stubGlobal('bluetoothle', lowEnergy);
    const bluetooth = TestBed.inject(BluetoothService);
    await bluetooth.initialize();
    const search = bluetooth.getDevices();
    await vi.advanceTimersByTimeAsync(10_000);
    const [{ id, name }] = await search;
    // Switched on, off and on again.
    for (const _time of [1, 2]) {
      await bluetooth.disconnect();
      await bluetooth.connect(name, id);
      await bluetooth.disconnect();
    }
    await bluetooth.connect(name, id);
    await bluetooth.isConnected();

    const heard: string[] = [];
    await bluetooth.subscribe((answer) => heard.push(answer));
    await bluetooth.write('010C');
    for (const piece of ['010C\r41 0C', ' 0B 20 \r', '\r>', '010D\r41 0D 00 \r\r>']) tell(piece);
    expect(calls).toEqual([...Array(3).fill('connect AA:BB'), 'write "010C\\r"']);
    expect(heard).toEqual(['010C\r41 0C 0B 20 \r\r>', '010D\r41 0D 00 \r\r>']);
  });
});
