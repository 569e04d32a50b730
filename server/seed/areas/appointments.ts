import type { Appointment } from '#model/appointment';
import type { Owner } from '#model/owner';
import { workerTable } from '../../frame/access.ts';
import { appointmentTable } from '../../tables/appointment.ts';
import { ownerTable } from '../../tables/owner.ts';
import { shopBayTable } from '../../tables/shop-bay.ts';
import { todayAt } from '../../rules/shop-day.ts';
import { startOfDay } from '../../rules/time-zones.ts';
import { Dice } from '../dice.ts';
import { jobs } from '../people.ts';
import type { Seed } from '../seed.ts';
import { timezone } from '../shop.ts';

const HOUR = 3_600_000;
const DAY = 24 * HOUR;

const bays: [title: string, type: string, desc: string][] = [
  ['Lift 1', 'L', 'Two-post lift, 10,000 lb'],
  ['Lift 2', 'L', 'Two-post lift, 10,000 lb'],
  ['Lift 3', 'L', 'Two-post lift, 12,000 lb, for trucks'],
  ['Lift 4', 'L', 'Scissor lift'],
  ['Alignment', 'A', 'Alignment rack'],
  ['Diagnostics', 'D', 'Flat bay with scan tools'],
];

type Booking = Omit<Appointment, 'id'>;

const inside = { ownerId: null, ownerEmail: '', ownerNameFirst: '', ownerNameLast: '', bayId: null, status: 'AG' };

/** What is over went well or not; the rest is still to come. */
function statusOf(dice: Dice, { timeStart, timeEnd }: Pick<Booking, 'timeStart' | 'timeEnd'>, now: number): string {
  const chance = dice.between(1, 100);
  if (timeEnd <= now) return chance > 8 ? 'FI' : chance > 4 ? 'CA' : 'NE';
  if (timeStart <= now) return 'IP';
  return chance > 60 ? 'AG' : chance > 15 ? 'CO' : chance > 5 ? 'SU' : 'CA';
}

/** A technician's day: one job after the other, lunch, and here and there a free hour. */
function dayOf(workerId: number, day: number, now: number, owners: Owner[], freeBay: FreeBay): Booking[] {
  const dice = new Dice('appointments', workerId, new Date(day).toISOString());
  const isSaturday = new Date(day).getUTCDay() === 6;
  const [open, lunch, close] = isSaturday ? [9, 13, 13] : [8, 12 + dice.between(0, 1) / 2, 17.5];
  const person = { workerId, calendarId: workerId, workDesc: '', confirmShop: 'CO', confirmOwner: 'CO' };
  const isBusy = day <= now;
  const list: Booking[] = [];
  for (let hour = open; hour < close;) {
    const timeStart = day + hour * HOUR;
    if (hour === lunch) {
      list.push({ ...inside, ...person, workType: 'LB', timeStart, timeEnd: timeStart + HOUR });
      hour++;
      continue;
    }
    const hours = Math.min(dice.between(1, 5) / 2, (hour < lunch ? lunch : close) - hour);
    const timeEnd = timeStart + hours * HOUR;
    hour += hours;
    if (dice.chance(isBusy ? 20 : 45)) continue;
    if (hour === close && dice.chance(10)) {
      list.push({ ...inside, ...person, workType: 'TO', workDesc: 'Dentist', timeStart, timeEnd });
      continue;
    }
    const { id: ownerId, email: ownerEmail, nameFirst: ownerNameFirst, nameLast: ownerNameLast } = dice.pick(owners);
    const status = statusOf(dice, { timeStart, timeEnd }, now);
    const isOpen = status === 'AG' || status === 'SU';
    const workType = dice.chance(30) ? 'DC' : 'GR';
    list.push({
      ...person,
      ...{ ownerId, ownerEmail, ownerNameFirst, ownerNameLast, workType, status, timeStart, timeEnd },
      workDesc: dice.pick(jobs).request,
      bayId: freeBay(workType === 'DC' ? 'D' : 'L', timeStart, timeEnd),
      confirmOwner: isOpen ? 'WA' : 'CO',
    });
  }
  return list;
}

type FreeBay = (type: string, from: number, to: number) => number | null;

/** Two weeks around today. */
const seed: Seed = (store, shopId) => {
  const places = bays.map(([title, type, desc]) => ({
    ...store.open(shopBayTable).insert({ shopId, title, type, desc }),
    taken: [] as [from: number, to: number][],
  }));
  const freeBay: FreeBay = (type, from, to) => {
    const free = places.find(
      (bay) => bay.type === type && bay.taken.every(([start, end]) => end <= from || start >= to),
    );
    free?.taken.push([from, to]);
    return free?.id ?? null;
  };
  const owners = store.open(ownerTable).find({ shopId });
  const technicians = store.open(workerTable).find({ shopId, role: 'TECHNICIAN' });
  // Bookings are kept as the shop's clock shows them.
  const date = todayAt(store, shopId);
  const today = Date.parse(date);
  const now = today + Date.now() - startOfDay(timezone, date);
  for (let day = today - 7 * DAY; day <= today + 7 * DAY; day += DAY) {
    if (new Date(day).getUTCDay() === 0) continue;
    for (const { id } of technicians) {
      for (const booking of dayOf(id, day, now, owners, freeBay)) {
        store.open(appointmentTable).insert({ ...booking, shopId });
      }
    }
  }
};
export default seed;
