import type { Appointment } from '#model/appointment';
import type { DayCode } from '#model/shop';
import { addDays, clockText, type Day, weekOf } from './clock';
import { calendarRows, slotsOf } from './slots';
import { defaultEnd, isOpen, movedEnd, outsideHours, rowsOf, workHoursOf } from './work-hours';

/** A Thursday; the clocks change on the Sunday before. */
const DAY: Day = '2027-03-18';
const at = (text: string) => Date.parse(`${text.includes('T') ? text : `${DAY}T${text}`}Z`);

const hoursOf = (days: Partial<Record<DayCode, string>>) =>
  workHoursOf({
    workHours: Object.entries(days).map(([dayCode, hours]) => {
      const [openTime = null, closeTime = null] = hours ? hours.split('-') : [];
      return { dayCode: dayCode as DayCode, openTime, closeTime };
    }),
  });

describe('opening hours', () => {
  it.each<[hours: string, other: string, rows: string, open: string]>([
    ['9:00-18:00', '', '9:00 AM–5:30 PM', '9:00 AM–5:30 PM'],
    ['8:30-17:45', '', '8:00 AM–5:30 PM', '8:30 AM–5:30 PM'],
    ['9:00-15:00', '7:00-20:00', '7:00 AM–7:30 PM', '9:00 AM–2:30 PM'],
    ['9:00-18:30', '', '9:00 AM–5:30 PM', '9:00 AM–5:30 PM'],
    ['', '7:00-19:00', '7:00 AM–6:30 PM', 'closed'],
    ['6:00-18:00', '', '6:00 AM–5:30 PM', '6:00 AM–5:30 PM'],
    ['0:00-0:00', '', '12:00 AM–11:30 PM', '12:00 AM–11:30 PM'],
    ['16:00-00:00', '', '9:00 AM–11:30 PM', '4:00 PM–11:30 PM'],
  ])('%s, and %j on another day', (hours, other, expectedRows, expectedOpen) => {
    const workHours = hoursOf({ TH: hours, FR: other });
    const rows = rowsOf(workHours);
    const ends = (list: number[]) => (list.length ? `${clockText(list[0])}–${clockText(list.at(-1)!)}` : 'closed');
    expect(ends(rows)).toBe(expectedRows);
    expect(ends(rows.filter((row) => isOpen(workHours, DAY, row)))).toBe(expectedOpen);
  });

  it('goes on after midnight', () => {
    const workHours = hoursOf({ TH: '18:00-02:00', FR: '' });
    const open = (day: Day) =>
      rowsOf(workHours)
        .filter((row) => isOpen(workHours, day, row))
        .map(clockText);
    expect([open(DAY)[0], open(DAY).at(-1)]).toEqual(['6:00 PM', '11:30 PM']);
    const next = addDays(DAY, 1);
    expect(open(next)).toEqual(['12:00 AM', '12:30 AM', '1:00 AM', '1:30 AM']);
    const told = (start: string, end: string) => outsideHours(workHours, at(start), at(end))?.limitLabel;
    expect([told('17:00', '19:00'), told('19:00', '23:00'), told('23:00', `${next}T01:30`)]).toEqual([
      'LBL.APPOINTMENT.LESS_THEN_OPEN',
      undefined,
      undefined,
    ]);
    expect([told('23:00', `${next}T05:00`), told(`${next}T01:00`, `${next}T02:00`)]).toEqual([
      'LBL.APPOINTMENT.MORE_THEN_CLOSE',
      undefined,
    ]);
    expect(told(`${next}T19:00`, `${next}T20:00`)).toBe('LBL.APPOINTMENT.CLOSED_DAY');
  });

  it('leaves a day without an entry open', () => {
    const workHours = hoursOf({ FR: '' });
    expect(rowsOf(workHours).every((row) => isOpen(workHours, DAY, row))).toBe(true);
    expect(outsideHours(workHours, at('03:00'), at('23:00'))).toBeUndefined();
  });

  it.each([
    ['8:00-18:00', '07:30', '09:00', 'LBL.APPOINTMENT.LESS_THEN_OPEN 8:00 AM'],
    ['8:00-18:00', '08:00', '18:45', ''],
    ['8:00-18:00', '08:00', '19:00', 'LBL.APPOINTMENT.MORE_THEN_CLOSE 6:00 PM'],
    ['8:30-18:00', '08:00', '09:00', ''],
    ['', '09:00', '10:00', 'LBL.APPOINTMENT.CLOSED_DAY '],
    ['12:00-00:00', '22:00', '23:45', ''],
    ['12:00-00:00', '22:00', `${addDays(DAY, 1)}T00:00`, ''],
  ])('%s: from %s to %s', (hours, start, end, told) => {
    const conflict = outsideHours(hoursOf({ TH: hours }), at(start), at(end));
    expect(conflict ? `${conflict.limitLabel} ${conflict.limit}` : '').toBe(told);
  });

  it.each([
    ['16:00', 30, '18:00'],
    ['16:30', 30, '18:00'],
    ['17:00', 15, '18:00'],
    ['17:30', 15, '18:00'],
    ['23:30', 30, '02:00'],
  ])('a booking at %s takes %d minutes at first, closing at %s', (start, minutes, close) => {
    expect(defaultEnd(hoursOf({ TH: `8:00-${close}` }), at(start)) - at(start)).toBe(minutes * 60_000);
  });
});

it.each([
  ['10:00', '2027-03-20T09:00', '2027-03-20T10:00'],
  ['2027-03-19T01:00', '2027-03-17T22:00', '2027-03-18T01:00'],
  ['2027-03-19T01:00', '2027-03-19T00:30', '2027-03-19T01:00'],
])('a booking until %s that is moved to %s ends at %s', (end, start, movedTo) => {
  expect(movedEnd(at(end), DAY, at(start))).toBe(at(movedTo));
});

describe('a column', () => {
  const show = (day: Day, hours: string, ...times: string[]) => {
    const workHours = hoursOf({ TH: hours, FR: hours, SU: hours });
    const appointments = times.map((time, id) => {
      const [timeStart, timeEnd] = time.split(' ').map(at);
      return { id, timeStart, timeEnd, workType: 'GR' } as Appointment;
    });
    const rows = calendarRows(workHours, appointments);
    return slotsOf(day, rows, workHours, appointments)
      .filter(({ appointment }) => appointment)
      .map(({ appointment, row, span, lane, lanes }) => {
        const beside = lanes > 1 ? ` ${lane + 1}/${lanes}` : '';
        return `${appointment!.id}: ${clockText(rows[row])} ×${span}${beside}`;
      });
  };
  const next = addDays(DAY, 1);

  it.each([
    ['full half hours', ['10:00 10:30', '11:00 12:30'], ['0: 10:00 AM ×1', '1: 11:00 AM ×3']],
    ['quarters', ['10:15 10:45', '13:00 13:15'], ['0: 10:30 AM ×1', '1: 1:00 PM ×1']],
    ['one too short for a row', ['10:15 10:30', '13:00 13:00'], ['0: 10:00 AM ×1', '1: 1:00 PM ×1']],
    ['the first and the last half hour', ['09:00 09:30', '17:30 18:00'], ['0: 9:00 AM ×1', '1: 5:30 PM ×1']],
    ['hours beyond the opening', ['07:30 08:00', '18:15 18:45'], ['0: 7:30 AM ×1', '1: 6:30 PM ×1']],
    ['one up to midnight', [`22:00 ${next}T00:00`], ['0: 10:00 PM ×2']],
    ['one over night', [`17:00 ${next}T10:00`], ['0: 5:00 PM ×2']],
    [
      'overlaps',
      ['09:00 11:00', '10:00 12:00', '11:00 12:00', '12:00 13:00'],
      ['0: 9:00 AM ×4 1/2', '1: 10:00 AM ×4 2/2', '2: 11:00 AM ×2 1/2', '3: 12:00 PM ×2'],
    ],
  ])('shows %s', (_case, times, expected) => {
    expect(show(DAY, '9:00-18:00', ...times)).toEqual(expected);
  });

  it('goes on with what began the day before', () => {
    expect(show(next, '9:00-18:00', `${DAY}T17:00 ${next}T10:00`)).toEqual(['0: 9:00 AM ×2']);
    expect(show(next, '9:00-18:00', `${DAY}T17:00 ${next}T08:00`)).toEqual([]);
  });

  it('leaves the other half hours of the opening free', () => {
    const workHours = hoursOf({ TH: '10:00-12:00' });
    const booked = { id: 1, timeStart: at('10:30'), timeEnd: at('11:30'), workType: 'GR' } as Appointment;
    const show = (...appointments: Appointment[]) =>
      slotsOf(DAY, rowsOf(workHours), workHours, appointments).map(({ row, lane, lanes, appointment }) =>
        [row, appointment?.id ?? 'free', ...(lanes > 1 ? [`${lane + 1}/${lanes}`] : [])].join(' '),
      );
    expect(show(booked)).toEqual(['2 free', '3 1', '5 free']);
    // Whoever was booked there has canceled.
    const canceled = { ...booked, status: 'CA' };
    expect(show(canceled)).toEqual(['2 free', '3 1 1/2', '3 free 2/2', '4 free 2/2', '5 free']);
    const next = { ...booked, id: 2, timeEnd: at('11:00') };
    expect(show(canceled, next)).toEqual(['2 free', '3 1 1/2', '3 2 2/2', '4 free 2/2', '5 free']);
  });
});

it.each([
  ['2027-03-17', '2027-03-14', '2027-03-20'],
  ['2027-03-14', '2027-03-14', '2027-03-20'],
  ['2027-01-01', '2026-12-27', '2027-01-02'],
])('the week of %s', (day, first, last) => {
  const week = weekOf(day);
  expect([week.length, week[0], week[6]]).toEqual([7, first, last]);
});
