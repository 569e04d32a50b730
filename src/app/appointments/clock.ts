import { computed, type Signal } from '@angular/core';
import { format } from 'date-fns/format';
import { weekdayName } from '#core/day-names';
import { injectNewDay } from '#core/new-day';
import { isDayFirst } from '#model/days';

/**
 * Appointments are kept by what the shop's clock shows, as if that were UTC. So the calendar reckons in days of 24
 * hours, whatever the time zone of the browser, and no change to summer time moves a booking.
 */
export const MINUTE = 60_000;
const DAY = 24 * 60 * MINUTE;

/** yyyy-MM-dd */
export type Day = string;

export const startOf = (day: Day): number => Date.parse(day);
export const dayOf = (time: number): Day => new Date(time).toISOString().slice(0, 10);
export const addDays = (day: Day, days: number): Day => dayOf(startOf(day) + days * DAY);

/** As it stands in an address, where anything may stand. */
export function readDay(text = ''): Day | undefined {
  const time = /^\d{4}-\d\d-\d\d$/.test(text) ? startOf(text) : NaN;
  return time ? dayOf(time) : undefined;
}

export function injectToday(): Signal<Day> {
  const day = injectNewDay();
  return computed(() => format(day(), 'yyyy-MM-dd'));
}

/** From the Sunday on or before the day. */
export function weekOf(day: Day): Day[] {
  const sunday = addDays(day, -new Date(startOf(day)).getUTCDay());
  return Array.from({ length: 7 }, (_, place) => addDays(sunday, place));
}

const weekdays = ['Sun', 'Mon', 'Tue', 'Wed', 'Thu', 'Fri', 'Sat'] as const;
export type Weekday = (typeof weekdays)[number];
export const weekdayOf = (time: number): Weekday => weekdays[new Date(time).getUTCDay()];

/** Minutes since midnight. */
export const minutesOf = (time: number): number => Math.floor((time % DAY) / MINUTE);

/** 9:30 AM */
export function clockText(minutes: number): string {
  const hour = Math.floor(minutes / 60) % 24;
  return `${hour % 12 || 12}:${String(minutes % 60).padStart(2, '0')} ${hour < 12 ? 'AM' : 'PM'}`;
}

/** Thu, 01 14; month and day stay on one line, in the order of the country. */
export function shortDayText(day: Day, country: string | null): string {
  const [month, date] = [day.slice(5, 7), +day.slice(8)];
  const parts = isDayFirst(country) ? [date, month] : [month, date];
  return `${weekdayName(startOf(day), 'short')}, ${parts.join('\u00a0')}`;
}
