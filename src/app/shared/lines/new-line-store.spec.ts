import { provideHttpClient } from '@angular/common/http';
import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideRouter } from '@angular/router';
import { LocalStorageService } from '#core/storage/local-storage.service';
import type { RepairItem } from '#model/repair';
import type { Worker } from '#model/worker';
import { RepairStore } from '#shared/repair/repair-store';
import { ConfirmService } from '../message/confirm.service';
import { InspectionChoice } from './inspection-choice';
import { NewLineStore } from './new-line-store';
import { injectTypedLine } from './typed-line';

const [saturday, monday] = [new Date(2027, 0, 2, 15), new Date(2027, 0, 4, 9)];
afterEach(() => vi.useRealTimers());

function openOn(day: Date, items: Partial<RepairItem>[] = []): NewLineStore {
  vi.setSystemTime(day);
  const repair = {
    repair: signal({ id: 1 }),
    items: signal(items),
    rates: signal({ rateStandard: 95, rateOvertime: 140 }),
    isTemplate: () => false,
    readRates: async () => undefined,
    mayCreate: () => true,
    currency: signal('$'),
    isFinished: () => false,
    target: signal('F'),
  };
  TestBed.resetTestingModule().configureTestingModule({
    providers: [
      NewLineStore,
      provideHttpClient(),
      provideRouter([]),
      { provide: RepairStore, useValue: repair },
      { provide: InspectionChoice, useValue: {} },
    ],
  });
  const line = TestBed.inject(NewLineStore);
  TestBed.tick();
  return line;
}

it.each([
  ['', '95.00'],
  ['120.00', '120.00'],
])('charges the rate of the day on which a half-typed line is gone on with, or what was typed: %s', (typed, price) => {
  vi.useFakeTimers({ toFake: ['Date'] });
  const line = openOn(saturday);
  expect(line.form().workPrice).toBe('140.00');
  line.change({ workDescription: 'Brakes', ...(typed && { workPrice: typed }) });
  const left = JSON.parse(JSON.stringify(line.draft())) as ReturnType<typeof line.draft>;
  const later = openOn(monday);
  later.resume(left);
  TestBed.tick();
  expect(later.form()).toMatchObject({ workDescription: 'Brakes', workPrice: price });
});

it('charges by the day of the shop, wherever the device is', () => {
  vi.useFakeTimers({ toFake: ['Date'] });
  localStorage.setItem('timezone', 'Pacific/Kiritimati');
  expect(openOn(new Date('2027-01-03T12:00Z')).form().workPrice).toBe('95.00');
  localStorage.clear();
});

it.each([
  ['gone once an estimate has made a line of it', 7, ''],
  ['there when only a colleague has added work meanwhile', 8, 'Brakes'],
])('is %s', (_, addedBy, expected) => {
  vi.useFakeTimers({ toFake: ['Date'] });
  const line = openOn(monday);
  TestBed.inject(LocalStorageService).setWorker({ id: 7 } as Worker);
  line.change({ workDescription: 'Brakes' });
  void line.handOver(() => new Promise(() => undefined));
  expect(openOn(monday, [{ id: 1, type: 'L', laborId: 'B-D', addedBy }]).form().workDescription).toBe(expected);
});

it('approves no line that could not be added when the repair was to be finished', async () => {
  vi.useFakeTimers({ toFake: ['Date'] });
  const line = openOn(monday);
  line.change({ workDescription: 'Air filter', workPrice: '2o' });
  vi.spyOn(TestBed.inject(ConfirmService), 'choose').mockResolvedValue(true);
  const settle = TestBed.runInInjectionContext(injectTypedLine);
  expect(await settle(0)).toBe(false);
  expect(line.form()).toMatchObject({ workPrice: '2o', status: 'SG' });
});
