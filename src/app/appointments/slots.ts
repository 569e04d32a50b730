import { type Appointment, isCalledOff } from '#model/appointment';
import { isForCustomer } from './appointment-texts';
import { type Day, MINUTE, minutesOf, startOf } from './clock';
import { HALF_HOUR, isOpen, rowsOf, type WorkHoursMap } from './work-hours';

/** A free half hour of a column, or an appointment with all the half hours that it takes. */
export interface AppointmentSlot {
  appointment?: Appointment;
  /** Its first row, and how many it has. */
  row: number;
  span: number;
  /** Appointments at the same time stand side by side. */
  lane: number;
  lanes: number;
}

/**
 * The rows that show these days: the hours of the shop, and any half hour beyond them in which an appointment begins,
 * so that none is out of reach.
 */
export function calendarRows(workHours: WorkHoursMap, appointments: Appointment[]): number[] {
  const hours = appointments.map(({ timeStart }) => Math.floor(minutesOf(timeStart) / 60));
  return rowsOf({
    openTimeMin: Math.min(workHours.openTimeMin, ...hours),
    closeTimeMax: Math.max(workHours.closeTimeMax, ...hours.map((hour) => hour + 1)),
  });
}

/** The half hours that an appointment takes are those that begin while it lasts. One without any has its first. */
function place(appointment: Appointment, day: Day, rows: number[]): AppointmentSlot | undefined {
  const { timeStart, timeEnd } = appointment;
  const first = startOf(day) + rows[0] * MINUTE;
  const rowAt = (time: number) => (time - first) / (HALF_HOUR * MINUTE);
  let row = Math.max(0, Math.ceil(rowAt(timeStart)));
  let last = Math.min(rows.length - 1, Math.floor(rowAt(timeEnd - MINUTE)));
  if (last < row) {
    // One from the day before has nothing left of today's hours.
    if (timeStart < startOf(day)) return undefined;
    row = last = Math.floor(rowAt(timeStart));
  }
  return { appointment, row, span: last - row + 1, lane: 0, lanes: 1 };
}

/** Gives those that overlap a lane each; they come by their first row. */
function layLanes(slots: AppointmentSlot[]): void {
  let group: AppointmentSlot[] = [];
  let end = 0;
  for (const slot of slots) {
    if (slot.row >= end) group = [];
    const isTaken = (lane: number) => group.some((other) => other.lane === lane && other.row + other.span > slot.row);
    while (isTaken(slot.lane)) slot.lane++;
    group.push(slot);
    end = Math.max(...group.map(({ row, span }) => row + span));
    const lanes = Math.max(...group.map(({ lane }) => lane)) + 1;
    for (const other of group) other.lanes = lanes;
  }
}

/** What stands in one column on one day, from top to bottom. */
export function slotsOf(
  day: Day,
  rows: number[],
  workHours: WorkHoursMap,
  appointments: Appointment[],
): AppointmentSlot[] {
  const booked = appointments
    .map((appointment) => place(appointment, day, rows))
    .filter((slot) => !!slot)
    .sort((one, other) => one.row - other.row);
  // Nobody comes: beside it the same time can be booked anew.
  const isFree = ({ appointment }: AppointmentSlot) =>
    isForCustomer(appointment!.workType) && isCalledOff(appointment!);
  const taken = booked.filter((slot) => !isFree(slot));
  const isTaken = (row: number) => taken.some((slot) => row >= slot.row && row < slot.row + slot.span);
  const free = rows.flatMap((minutes, row) =>
    isOpen(workHours, day, minutes) && !isTaken(row) ? [{ row, span: 1, lane: 0, lanes: 1 }] : [],
  );
  const slots = [...booked, ...free].sort((one, other) => one.row - other.row);
  layLanes(slots);
  return slots.sort((one, other) => one.row - other.row || one.lane - other.lane);
}
