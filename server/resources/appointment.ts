/*
 * Keeps a shop's bookings: it answers with week grids by worker or by bay, and takes new, changed
 * and removed appointments. Both week routes go through week(), which reads and sorts the
 * bookings, and they differ only in the columns they build and in the test that puts a booking
 * under a column. Posting and putting share read(), which builds a whole valid record for the shop
 * of the call. Putting and removing first fetch the stored record with call.own, and checkVisit
 * runs before an appointment is newly called off or removed.
 */
import {
  type Appointment,
  type AppointmentWeek,
  type AppointmentWeekColumn,
  type AppointmentWeekDay,
  isCalledOff,
  type WorkerCalendar,
} from '#model/appointment';
import type { Worker } from '#model/worker';
import { workerTable } from '../frame/access.ts';
import { invalid } from '../frame/failure.ts';
import { readRecord } from '../frame/fields.ts';
import type { Call, OfShop, Resource } from '../frame/resource.ts';
import { DELETE_APPOINTMENTS, READ_APPOINTMENTS, UPDATE_APPOINTMENTS } from '../frame/rights.ts';
import type { HasId } from '../frame/store.ts';
import { remove as removeRecord } from '../rules/removal.ts';
import { appointmentFields, appointmentTable } from '../tables/appointment.ts';
import { formerBayTable, workerNamed } from '../tables/former.ts';
import { ownerTable } from '../tables/owner.ts';
import { shopBayTable } from '../tables/shop-bay.ts';

/**
 * What columnsOf has to deliver: the worker or the bay. week() adds the bookings and the position
 * itself.
 */
type Column = Omit<AppointmentWeekColumn, 'appointments' | 'sortIndex'>;

/**
 * Milliseconds. Days are cut at midnight UTC, because Date.parse reads a bare date such as
 * 2026-03-01 as UTC.
 */
const DAY = 86_400_000;
const weekdays = ['sun', 'mon', 'tue', 'wed', 'thu', 'fri', 'sat'];

const resource: Resource = ({ get, post, put, delete: remove, store }) => {
  const appointments = store.open(appointmentTable);
  const workers = store.open(workerTable);
  const bays = store.open(shopBayTable);

  /** With the customer's present name. */
  function named(appointment: OfShop<Appointment>): OfShop<Appointment> {
    const owner = appointment.ownerId ? store.open(ownerTable).get(appointment.ownerId) : undefined;
    if (!owner) return appointment;
    const { nameFirst, nameLast, companyName } = owner;
    // The company's name stands in for the last name only if both names are empty. The result is a
    // copy, so the names aren't written back here.
    return { ...appointment, ownerNameFirst: nameFirst, ownerNameLast: nameFirst ? nameLast : nameLast || companyName };
  }

  const staffOf = (shopId: number) => workers.find({ shopId }).filter(({ type }) => type !== 'OP');

  /** One column for each technician or bay on every day, also where nothing is booked. */
  function week(
    { query, shopId }: Call,
    columnsOf: (booked: Appointment[]) => Column[],
    isIn: (appointment: Appointment, column: Column) => boolean,
  ): AppointmentWeekDay[] {
    const dates = weekdays.map((name) => query[name] ?? '');
    // A missing or misshapen date becomes NaN, and so does one like 2026-13-45, which fits the
    // pattern but is no day.
    const starts = dates.map((date) => (/^\d{4}-\d\d-\d\d$/.test(date) ? Date.parse(date) : NaN));
    // One NaN makes both bounds NaN, and the negated comparison below then refuses the request. 1
    // to 7 March gives 8 March 0:00 as the end, exactly seven days, which still passes.
    const [from, to] = [Math.min(...starts), Math.max(...starts) + DAY];
    // Dates far apart would ask for everything ever booked.
    if (!(to - from <= 7 * DAY)) throw invalid('A week has seven dates.');
    // Asks for what overlaps the week, so a booking that began before it and ends in it is found
    // too. The order by start and then id survives the filters below.
    const booked = appointments
      .query("shopId = ? AND timeEnd >= ? AND data ->> '$.timeStart' < ? ORDER BY data ->> '$.timeStart', id", [
        ...[shopId, from, to],
      ])
      .map(named);
    // Built once from the bookings of the whole week, so the days share the same columns in the
    // same order and sortIndex means the same on each.
    const columns = columnsOf(booked);
    return dates.map((date, place) => {
      const start = starts[place];
      // A booking from Monday 22:00 to Tuesday 2:00 is on both days. One that ends at midnight
      // sharp isn't on the next day, but one that starts at that moment is, even if it has no
      // length.
      const ofDay = booked.filter(
        ({ timeStart, timeEnd }) => timeStart < start + DAY && (timeStart >= start || timeEnd > start),
      );
      // A booking that matches no column, such as one without a bay in the week of bays, appears
      // nowhere in the grid.
      const data = columns.map((column, sortIndex) => ({
        ...column,
        appointments: ofDay.filter((appointment) => isIn(appointment, column)),
        sortIndex,
      }));
      return { date, data };
    });
  }

  /** Who or what was booked and is gone since: it keeps its column. */
  const goneOf = (booked: Appointment[], field: 'workerId' | 'bayId', present: HasId[]): number[] =>
    [...new Set(booked.map((appointment) => appointment[field] ?? 0))].filter(
      (id) => id && !present.some((other) => other.id === id),
    );

  get('/appointment/week/workers', READ_APPOINTMENTS, (call): AppointmentWeek => {
    const staff = staffOf(call.shopId);
    // Of some not even the names are known.
    const former = (id: number) =>
      ({ id, nameFirst: '', nameLast: '', isGone: true, ...workerNamed(store, id) }) as Worker;
    // Present staff come first, then those found only in the week's bookings. What workerNamed
    // knows replaces the blank names.
    const columnsOf = (booked: Appointment[]) =>
      [...staff, ...goneOf(booked, 'workerId', staff).map(former)].map((worker) => ({ worker }));
    return { workerWeek: week(call, columnsOf, ({ workerId }, { worker }) => workerId === worker!.id) };
  });

  get('/appointment/week/bays', READ_APPOINTMENTS, (call): AppointmentWeek => {
    const present = bays.find({ shopId: call.shopId });
    const former = store.open(formerBayTable);
    // Unlike a worker, a former bay without a record in its table gets no column: the empty list
    // makes flatMap drop it.
    const columnsOf = (booked: Appointment[]) =>
      [...present, ...goneOf(booked, 'bayId', present).flatMap((id) => former.get(id) ?? [])].map((shopBay) => ({
        shopBay,
      }));
    return { shopBayWeek: week(call, columnsOf, ({ bayId }, { shopBay }) => bayId === shopBay!.id) };
  });

  get('/calendar/findByDate', READ_APPOINTMENTS, (call): WorkerCalendar[] =>
    staffOf(call.shopId).map((worker) => ({ worker })),
  );

  /**
   * Always the whole record: a customer that was taken off it is left out. It stays with a technician who has left the
   * shop until somebody gives it to another.
   */
  function read(call: Call, former: Partial<Appointment> = {}): Omit<OfShop<Appointment>, 'id'> {
    const changes = call.changes(appointmentFields, former);
    // Starts from what readRecord makes of an empty record and lays the changes over it, so the
    // result doesn't depend on which fields were sent.
    const { workerId, ...fields } = { ...readRecord(appointmentFields, {}), ...changes };
    if (!workerId) throw invalid('An appointment needs a technician.');
    // A start of 0 counts as missing. An end equal to the start is accepted.
    if (!fields.timeStart || fields.timeEnd < fields.timeStart) throw invalid('An appointment ends after it begins.');
    // The shop comes last and from the call, so no field can put the record into another shop.
    return { ...fields, workerId, shopId: call.shopId };
  }

  // The status stands after the spread, so a new appointment begins as AG whatever was sent.
  post('/appointment', UPDATE_APPOINTMENTS, (call) => appointments.insert({ ...read(call), status: 'AG' }));

  /** It may have another day or customer by now than on the calendar where somebody calls it off. */
  function checkVisit(call: Call, appointment: OfShop<Appointment>): void {
    const { timeStart, ownerId, ownerNameFirst, ownerNameLast } = appointmentFields;
    // With a linked customer the id is enough. Names identify the visit only where no customer is
    // linked.
    const names = appointment.ownerId ? {} : { ownerNameFirst, ownerNameLast };
    call.checkSeen({ timeStart, ownerId, ...names }, appointment);
  }

  // From 9:00 to 15:00 on one day is the same visit. From 23:00 to 1:00 is another, because the
  // number of the UTC day changes. A customer that is null and one that is missing count as equal.
  const isOtherVisit = (one: Omit<Appointment, 'id'>, other: Appointment) =>
    Math.floor(one.timeStart / DAY) !== Math.floor(other.timeStart / DAY) ||
    (one.ownerId ?? null) !== (other.ownerId ?? null);

  put('/appointment', UPDATE_APPOINTMENTS, (call) => {
    const sent = call.body<Partial<Appointment>>();
    const status = String(sent.status ?? '');
    // With present names, since checkVisit may compare them with what the caller saw.
    const former = named(call.own(appointmentTable, sent.id));
    const changed = read(call, former);
    // Whoever gave it another day or customer didn't know yet that the former visit was called off.
    if (status && !isCalledOff({ status }) && isCalledOff(changed) && isOtherVisit(changed, former))
      changed.status = status;
    // Only the step into being called off is checked, not later edits of an appointment that
    // already has that status. It must follow the correction of the status above, which can undo
    // that step.
    if (changed.status !== former.status && isCalledOff(changed)) checkVisit(call, former);
    return appointments.merge({ ...changed, id: former.id });
  });

  remove('/appointment/:id', DELETE_APPOINTMENTS, (call) => {
    const appointment = call.own(appointmentTable, call.id());
    // Comes before the removal, so that a failed check leaves the record in place.
    checkVisit(call, named(appointment));
    removeRecord(store, appointmentTable, appointment.id);
    return true;
  });
};
export default resource;
