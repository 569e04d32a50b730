import { Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { DateTimeComponent } from './date-time.component';
import { ShopTimePipe } from './shop-time.pipe';

@Component({
  imports: [DateTimeComponent, ShopTimePipe],
  template: `<kvx-date-time isShopTime [(value)]="time" /><b>{{ time() | shopTime }}</b>`,
})
class HostComponent {
  readonly time = signal<number | null>(null);
}

async function render(time: number | null, zone = 'America/Santiago') {
  localStorage.setItem('timezone', zone);
  const fixture = TestBed.createComponent(HostComponent);
  fixture.componentInstance.time.set(time);
  await fixture.whenStable();
  const [field, calendar]: HTMLInputElement[] = [...fixture.nativeElement.querySelectorAll('input')];
  return { fixture, field, calendar, time: fixture.componentInstance.time };
}
afterEach(() => {
  localStorage.clear();
  document.documentElement.lang = '';
  vi.unstubAllGlobals();
});

it("shows and reads the shop's time", async () => {
  const { fixture, field, time } = await render(Date.UTC(2027, 0, 2, 1));
  expect([field.value, fixture.nativeElement.querySelector('b').textContent]).toEqual([
    '01-01-2027 10:00 PM',
    '01-01-2027 10:00\u00a0PM',
  ]);
  field.value = '07-01-2027 08:30 AM';
  field.dispatchEvent(new Event('change'));
  expect(time()).toBe(Date.UTC(2027, 6, 1, 12, 30));
});

it('goes by the device where the shop has told no time zone yet', async () => {
  const { field, time } = await render(Date.UTC(2027, 0, 2, 1), '');
  field.value = '07-01-2027 08:30 AM';
  field.dispatchEvent(new Event('change'));
  expect(time()).toBe(new Date(2027, 6, 1, 8, 30).getTime());
});

it('takes a day that was picked without a time, as Firefox has it', async () => {
  vi.stubGlobal('CSS', { supports: () => true });
  const { fixture, field, calendar, time } = await render(null);
  expect(calendar.type).toBe('date');
  const pick = async (value: string) => {
    calendar.value = value;
    calendar.dispatchEvent(new Event('change'));
    await fixture.whenStable();
  };
  await pick('2027-03-04');
  expect(field.value).toMatch(/^03-04-2027 \d\d:\d\d [AP]M$/);
  const picked = time();
  await pick('');
  expect([calendar.type, calendar.value.slice(0, 10), time()]).toEqual(['datetime-local', '2027-03-04', picked]);

  time.set(Date.UTC(2027, 0, 2, 13, 15));
  await fixture.whenStable();
  field.value = '';
  field.dispatchEvent(new Event('change'));
  await fixture.whenStable();
  await pick('2027-03-04');
  expect(field.value).toBe('03-04-2027 10:15 AM');
});

it.each([
  ['next', '2027-03-09T13:00', '3/9 3pm', '03-09-2027 03:00 PM'],
  ['next', '2027-12-30T13:00', '1/4', '01-04-2028 01:00 PM'],
  ['next', '2027-03-09T13:00', '9/15', '09-15-2027 01:00 PM'],
  ['next', '2026-03-10T13:00', '1/8', '01-08-2027 01:00 PM'],
  ['last', '2027-01-04T13:00', '12/30', '12-30-2026 01:00 PM'],
  ['last', '2027-01-04T13:00', '1/6', '01-06-2027 01:00 PM'],
] as const)('reads near the %s day, where %s stood, %s as %s', async (nearest, stood, typed, text) => {
  const fixture = TestBed.createComponent(DateTimeComponent);
  fixture.componentRef.setInput('nearest', nearest);
  fixture.componentRef.setInput('value', new Date(stood).getTime());
  await fixture.whenStable();
  const field: HTMLInputElement = fixture.nativeElement.querySelector('input');
  field.value = typed;
  field.dispatchEvent(new Event('change'));
  await fixture.whenStable();
  expect(field.value).toBe(text);
});
