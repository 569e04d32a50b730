import type { WorkflowStepState } from '#model/workflow';
import { changesOf } from './step-draft';
import { durationText, hoursText, marksOf, overtimeText, spanText } from './times';

const at = (text: string) => new Date(text).getTime();

it.each([
  [durationText(0), '0m'],
  [durationText(45), '45m'],
  [durationText(60), '1h'],
  [durationText(135), '2h 15m'],
  [durationText(null), ''],
  [hoursText(1.5), '1h 30m'],
  [hoursText(0.25), '15m'],
  [hoursText(1.999), '2h'],
  [hoursText(undefined), ''],
  [spanText(at('2027-01-08T16:30'), at('2027-01-11T08:00')), '63h 30m'],
  [spanText(at('2027-01-08T16:30'), at('2027-01-08T17:15')), ''],
  [spanText(at('2027-01-08T16:30'), at('2027-01-08T16:00')), '0m'],
  [spanText(null, at('2027-01-08T16:00')), ''],
  [overtimeText({ durationSpend: 150, durationExpected: 90 } as WorkflowStepState), '1h'],
  [overtimeText({ durationSpend: 80, durationExpected: 100 } as WorkflowStepState), '0m'],
])('%s', (text, expected) => expect(text).toBe(expected));

// Begun on a Friday afternoon: a warning from 20:30 on, an alert from half past midnight.
const step = { timeWarning: at('2027-01-08T20:30'), timeAlert: at('2027-01-09T00:30') };
it.each([
  ['running in time', 'PROCESS', null, '2027-01-08T20:30', [null, null, null]],
  ['running late into the night', 'PROCESS', null, '2027-01-08T23:59', ['warning', 'warning', null]],
  ['running over the weekend', 'PROCESS', null, '2027-01-11T08:00', ['alert', 'alert', null]],
  ['done late', 'DONE_OVERDUE', '2027-01-08T21:00', '2027-01-08T21:00', ['warning', 'warning', 'warning']],
  [
    'done late, seen on Monday',
    'DONE_OVERDUE',
    '2027-01-08T21:00',
    '2027-01-11T08:00',
    ['warning', 'alert', 'warning'],
  ],
  ['done in time', 'DONE_IN_TIME', '2027-01-08T17:00', '2027-01-11T08:00', [null, null, null]],
  ['not begun', 'NOT_YET', null, '2027-01-11T08:00', [null, null, null]],
] as const)('marks a step %s', (_, status, done, now, expected) => {
  const {
    fact,
    expected: planned,
    status: name,
  } = marksOf({ ...step, status, timeDone: done && at(done) } as WorkflowStepState, at(now));
  expect([fact, planned, name]).toEqual(expected);
});

it('lets a step end in the minute in which it began, which shows no seconds', () => {
  const timeStart = Date.UTC(2027, 0, 4, 9, 30, 45);
  const typed = Date.UTC(2027, 0, 4, 9, 30);
  const step = { timeStart, timeDone: timeStart + 60_000 } as WorkflowStepState;
  expect(changesOf(step, { timeDone: typed })).toEqual({ timeDone: timeStart });
  expect(changesOf(step, { timeStart: typed, timeDone: typed })).toEqual({ timeStart: typed, timeDone: typed });
});
