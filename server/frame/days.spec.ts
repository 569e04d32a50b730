import { expect, it } from 'vitest';
import { dayText, isDayFirst, readDay, readTime } from '#model/days';

const TODAY = '2027-01-05';

it.each([
  ['US', '01-06-2027', '2027-01-06'],
  ['CL', '06-01-2027', '2027-01-06'],
  ['BR', '06/01/27', '2027-01-06'],
  ['DE', '6.1.2027', '2027-01-06'],
  ['DE', '01.12.2026', '2026-12-01'],
  ['AU', '2027-01-06', '2027-01-06'],
  ['US', '12/31/98', '1998-12-31'],
  // Only the other way round it would be a day.
  ['AU', '05/13', null],
  ['US', '13-05-2027', null],
  ['US', '02/30/2027', null],
  ['US', '1-6/2027', null],
  ['US', '01-06-2027 or so', null],
  ['US', 'tomorrow', null],
])('reads in %s the day %s as %s', (country, typed, day) => expect(readDay(typed, country, TODAY)).toBe(day));

it('takes a day without a year for the last one of records, and for the next one of bookings', () => {
  const read = (typed: string) => [readDay(typed, 'DE', TODAY), readDay(typed, 'DE', TODAY, 'next')];
  expect(read('6.1.')).toEqual(['2026-01-06', '2027-01-06']);
  expect(read('4.1')).toEqual(['2027-01-04', '2028-01-04']);
  expect(read('5.1')).toEqual([TODAY, TODAY]);
});

it.each([
  ['8', '08:00'],
  ['17.30', '17:30'],
  ['1730', '17:30'],
  ['7:30am', '07:30'],
  ['5pm', '17:00'],
  ['04:00 PM', '16:00'],
  ['12 a.m.', '00:00'],
  ['12:30 P.M.', '12:30'],
  ['8h30', '08:30'],
  ['15:30 hrs.', '15:30'],
  ['9:5', '09:05'],
  ['3:5 p', '15:05'],
  ['11:59 pm', '23:59'],
  // Nobody comes at night.
  ['3:30', '15:30'],
  ['24:00', '24:00'],
  ['24:30', null],
  ['13:00 pm', null],
  ['9:60', null],
  ['8 or 9', null],
  ['', null],
])('reads the time "%s" as %s', (typed, time) => {
  expect(readTime(typed, (time) => time >= '07:00' && time < '18:00')).toBe(time);
});

it('knows the order of countries that share a language with the USA', () => {
  expect(['AU', 'GB', 'NZ', 'IE', 'ZA', 'US', 'PH', ''].map(isDayFirst)).toEqual([
    true,
    true,
    true,
    true,
    true,
    false,
    false,
    false,
  ]);
});

it.each([
  ['US', [0, 5], '01-14-2027 12:05 AM'],
  ['US', [12, 0], '01-14-2027 12:00 PM'],
  ['CL', [16, 30], '14-01-2027 04:30 PM'],
] as const)('writes days and times in the order of %s', (country, [hour, minute], text) => {
  const time = new Date(2027, 0, 14, hour, minute);
  expect(dayText(time, country, 'moment').replace('\u00a0', ' ')).toBe(text);
  expect(dayText(time, country)).toBe(text.split(' ')[0]);
});
