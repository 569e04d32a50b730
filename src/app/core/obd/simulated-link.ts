import { pause } from '../pause';
import type { AdapterLink, FoundAdapter } from './adapter-link';

/**
 * How the simulated car behaves, as it stands in the local storage under `obdSimulator`: it may be changed at any
 * moment. Without a value there is no simulation.
 */
type Behavior = 'car' | 'ignition-off' | 'silent' | 'gone';
export const behavior = () => localStorage.getItem('obdSimulator') as Behavior | null;

const SEARCH = 3000;
const LATENCY = 30;

const hex = (byte: number) => byte.toString(16).toUpperCase().padStart(2, '0');
const two = (number: number) => [number >> 8, number & 255];

/** What the engine does, as the bytes it would send; it speeds up and slows down every half minute. */
const values: Record<string, (pull: number) => number[]> = {
  '04': (pull) => [60 + 120 * pull],
  '05': () => [130],
  '06': (pull) => [132 - 6 * pull],
  '07': () => [147],
  '0B': (pull) => [34 + 50 * pull],
  '0C': (pull) => two(2848 + 8000 * pull),
  '0D': (pull) => [90 * pull],
  '0E': (pull) => [147 + 30 * pull],
  '0F': () => [64],
  '10': (pull) => two(261 + 3000 * pull),
  '11': (pull) => [36 + 90 * pull],
  '1F': () => two(Math.round(performance.now() / 1000) % 65_536),
  '21': () => two(341),
  '2F': () => [156],
  '31': () => two(12_448),
  '33': () => [101],
  '42': () => two(14_200),
  '46': () => [54],
};
const frozen = ['04', '05', '06', '07', '0B', '0C', '0D', '0E', '11'];

/** P0301, P0420 and P0171; the second one comes back after it was cleared. */
const codes = [0x0301, 0x0420, 0x0171];

/** A cheap adapter writes without blanks, and names the control unit in every line. */
function write(bytes: number[], isCheap: boolean): string {
  const digits = bytes.map((byte) => hex(Math.round(byte)));
  const lines: string[][] = [];
  if (isCheap) {
    const frames =
      bytes.length < 8 ? [[hex(bytes.length), ...digits]] : [[hex(16), hex(bytes.length), ...digits.slice(0, 6)]];
    for (let place = 6; bytes.length >= 8 && place < digits.length; place += 7) {
      frames.push([hex(32 + frames.length), ...digits.slice(place, place + 7)]);
    }
    lines.push(...frames.map((frame) => ['7E8', ...frame]));
  } else if (bytes.length < 8) lines.push(digits);
  else {
    lines.push([`0${hex(bytes.length)}`], ['0:', ...digits.slice(0, 6)]);
    for (let place = 6; place < digits.length; place += 7) {
      lines.push([`${lines.length - 1}:`, ...digits.slice(place, place + 7)]);
    }
  }
  return lines.map((line) => line.join(isCheap ? '' : ' ')).join('\r');
}

/** For development: two adapters in a car with a misfire, which answer as real ones do. */
export class SimulatedLink implements AdapterLink {
  private hear: (piece: string) => void = () => {};
  private opened = '';
  private isSearching = true;
  private codes = codes;

  async enable(): Promise<void> {}

  async find(): Promise<FoundAdapter[]> {
    await pause(SEARCH);
    return [
      { id: '00:1D:A5:68:98:8B', name: 'Carista' },
      { id: '123', name: 'Carista' },
    ];
  }

  async open(id: string): Promise<void> {
    await pause(10 * LATENCY);
    if (behavior() === 'gone') throw new Error('Unable to connect');
    this.opened = id;
  }

  async checkOpen(): Promise<void> {
    if (!this.opened || behavior() === 'gone') throw new Error('Not connected');
  }

  async close(): Promise<void> {
    this.opened = '';
  }

  async listen(hear: (piece: string) => void): Promise<void> {
    this.hear = hear;
  }

  async stopListening(): Promise<void> {
    this.hear = () => {};
  }

  async send(text: string): Promise<void> {
    await this.checkOpen();
    const command = text.trim();
    const answer = `${command}\r${this.answer(command)}\r\r>`;
    void this.tell(answer, command);
  }

  /** In two pieces, as the radio happens to cut it. */
  private async tell(answer: string, command: string): Promise<void> {
    if (behavior() === 'silent') return;
    await pause(LATENCY * (answer.includes('SEARCHING') ? 30 : 1));
    const middle = command.length + Math.floor((answer.length - command.length) / 2);
    this.hear(answer.slice(0, middle));
    await pause(LATENCY);
    this.hear(answer.slice(middle));
  }

  private answer(command: string): string {
    if (command === 'ATZ') return '\r\rELM327 v1.5';
    if (command.startsWith('AT')) {
      this.isSearching = true;
      return 'OK';
    }
    const search = this.isSearching ? 'SEARCHING...\r' : '';
    if (behavior() === 'ignition-off') return `${search}UNABLE TO CONNECT`;
    this.isSearching = false;
    const bytes = this.bytesFor(command);
    return search + (bytes ? write(bytes, this.opened === '123') : 'NO DATA');
  }

  private bytesFor(command: string): number[] | undefined {
    const [mode, pid] = [command.slice(0, 2), command.slice(2, 4)];
    const pull = (1 - Math.cos(performance.now() / 5000)) / 2;
    switch (mode) {
      case '01':
        if (pid === '01') return [0x41, 1, this.codes.length ? 0x80 + this.codes.length : 0, 7, 0xe5, 5];
        return values[pid] && [0x41, parseInt(pid, 16), ...values[pid](pull)];
      case '02':
        return this.codes.length && frozen.includes(pid)
          ? [0x42, parseInt(pid, 16), 0, ...values[pid](0.4)]
          : undefined;
      case '03':
        return [0x43, this.codes.length, ...this.codes.flatMap(two)];
      case '04':
        this.codes = codes.slice(1, 2);
        return [0x44];
      case '07':
        return [0x47, 1, ...two(0x0442)];
    }
    return undefined;
  }
}
