import { TestBed } from '@angular/core/testing';
import { HttpService } from '../http/http.service';
import { BluetoothService } from './bluetooth.service';
import { DiagnosticService } from './diagnostic.service';

describe('what is read from a car', () => {
  const posted: { list?: string[]; hex?: string }[] = [];
  let service: DiagnosticService;

  const behave = (as: string) => localStorage.setItem('obdSimulator', as);
  /** The outcome once so many milliseconds have passed. */
  const after = async <T>(time: number, work: Promise<T>) => {
    const outcome = work.catch((error: { code: string }) => error.code);
    await vi.advanceTimersByTimeAsync(time);
    return Promise.race([outcome, 'still running']);
  };

  /** An adapter that says all of this to each question. */
  const answerWith = (answersTo: (command: string) => string[]) => {
    const bluetooth = TestBed.inject(BluetoothService);
    let hear: (answer: string) => void;
    bluetooth.subscribe = async (callback) => void (hear = callback);
    bluetooth.write = async (command) => answersTo(command).forEach((answer) => hear(answer));
  };

  beforeEach(async () => {
    vi.useFakeTimers();
    behave('car');
    posted.length = 0;
    const http = {
      get: async () => ['04', '0C', '5C'].map((pid) => ({ pid })),
      post: async (_path: string, body: object) => posted.push(body),
    };
    TestBed.configureTestingModule({ providers: [{ provide: HttpService, useValue: http }] });
    service = TestBed.inject(DiagnosticService);
    await after(1000, TestBed.inject(BluetoothService).connect('Carista', '1'));
  });
  afterEach(() => {
    vi.useRealTimers();
    localStorage.clear();
  });

  it('goes to the server as the adapter wrote it, in the order of the questions', async () => {
    await after(5000, service.snapshot());
    const [{ list }] = posted;
    expect(list).toEqual([
      expect.stringMatching(/^0104\rSEARCHING\.\.\.\r41 04 .. ?\r\r>$/),
      expect.stringMatching(/^010C\r41 0C .. ..\r\r>$/),
      '015C\rNO DATA\r\r>',
    ]);
    expect(service.progress()).toBe(100);
  });

  it('ends when the adapter falls silent, and no other reading gets in between', async () => {
    behave('silent');
    const silent = service.snapshot();
    expect(await after(5000, silent)).toBe('still running');
    expect(await after(0, service.clearDTC())).toBe('BUSY');
    expect(await after(6000, silent)).toBe('NO_ANSWER');
    expect(service.isReading()).toBe(false);
  });

  it('leaves out what was meant for a reading that was given up', async () => {
    answerWith((command) => ['010C\r41 0C 0B 20 \r\r>', `${command}\rNO DATA\r\r>`]);
    await after(5000, service.getDTC(1));
    expect(posted[0].list).toEqual(['03\rNO DATA\r\r>', '07\rNO DATA\r\r>', '0A\rNO DATA\r\r>']);
  });

  it.each([
    ['ignition-off', 'NO_VEHICLE'],
    ['gone', 'NO_ANSWER'],
  ])('is given up when the car is %s', async (state, code) => {
    behave(state);
    expect(await after(5000, service.getDTC(1))).toBe(code);
    expect(await after(5000, service.clearDTC())).toBe(code);
    expect(posted).toEqual([]);
    behave('car');
    expect(await after(5000, service.clearDTC())).toBeUndefined();
  });

  it.each(['04\r?\r\r>', '04\rNO DATA\r\r>', '04\r7F 04 22\r\r>', '04\r7E8037F0422\r\r>'])(
    'does not pass for cleared after %j',
    async (answer) => {
      answerWith(() => [answer]);
      expect(await after(0, service.clearDTC())).toBe('NOT_CLEARED');
    },
  );
});
