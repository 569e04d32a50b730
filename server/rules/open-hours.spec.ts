/*
 * Checks the counting of working time against dates worked out by hand, across nights, closed
 * days, a clock change and closing times after midnight. Most cases go forward with after and back
 * with between or before, so the methods also check each other.
 */
import { expect, it } from 'vitest';
import { dayCodes } from '#model/shop';
import { Store } from '../frame/store.ts';
import { newShop, shopTable } from '../tables/shop.ts';
import { OpenHours } from './open-hours.ts';

const workHours = dayCodes.map((dayCode, day) => {
  // Index 0 is Sunday, as in getUTCDay. Five days of 9.5 hours and four hours on Saturday make the
  // 51.5 hours a week used below.
  const [openTime, closeTime] = day === 0 ? [null, null] : day === 6 ? ['09:00', '13:00'] : ['08:00', '17:30'];
  return { dayCode, openTime, closeTime };
});
const hours = new OpenHours(workHours, 'America/Los_Angeles');

// Clocks there go forward on Sunday, the 14th of March 2027.
it.each([
  ['within a day', '2027-03-12T09:00-08:00', 120, '2027-03-12T11:00-08:00'],
  ['over the night', '2027-03-12T16:30-08:00', 120, '2027-03-13T10:00-08:00'],
  ['over a closed day', '2027-03-13T12:30-08:00', 60, '2027-03-15T08:30-07:00'],
  ['from a closed day on', '2027-03-14T10:00-07:00', 0, '2027-03-15T08:00-07:00'],
  ['a whole week', '2027-03-15T08:00-07:00', 51.5 * 60, '2027-03-20T13:00-07:00'],
  ['three weeks and an hour', '2027-03-15T09:00-07:00', 3 * 51.5 * 60 + 60, '2027-04-05T10:00-07:00'],
])('counts the hours in which the shop is open: %s', (_, from, minutes, until) => {
  expect(hours.after(Date.parse(from), minutes)).toBe(Date.parse(until));
  // Closed time in between must count for nothing, also where the start itself lies on a closed
  // day.
  expect(hours.between(Date.parse(from), Date.parse(until))).toBe(minutes);
});

it('counts weekdays from 8 to 6 for a shop that has told no hours, and ends with any figure', () => {
  const shopId = 7;
  const store = new Store(':memory:');
  store.open(shopTable).insert({ ...newShop, id: shopId, timezone: 'America/Chicago' });
  const friday = Date.parse('2027-03-12T17:00-06:00');
  // One hour is left on Friday until 18:00, and the other 30 minutes run from 8:00 on Monday.
  expect(OpenHours.of(store, shopId).after(friday, 90)).toBe(Date.parse('2027-03-15T08:30-05:00'));
  // The number of weeks is capped, so the search for the day ends even with an absurd figure.
  expect(hours.after(0, 1e12)).toBeGreaterThan(0);
});

it('counts a night until the shop closes, also after midnight', () => {
  const nights = dayCodes.map((dayCode) => ({ dayCode, openTime: '18:00', closeTime: '02:00' }));
  const hours = new OpenHours(nights, 'America/Los_Angeles');
  const [evening, night] = ['2027-03-10T23:00-08:00', '2027-03-11T01:00-08:00'].map(Date.parse);
  expect([hours.after(evening, 120), hours.before(night, 120), hours.between(evening, night)]).toEqual([
    night,
    evening,
    120,
  ]);
  // At 1:00 the evening before still has an hour to go; the remaining 30 minutes begin at 18:00.
  expect(hours.after(night, 90)).toBe(Date.parse('2027-03-11T18:30-08:00'));
});
