import type { WorkflowStepState } from '#model/workflow';
import { elapsedText, latenessOf, trackOf } from './steps';

const at = (text: string) => new Date(text).getTime();
const step = (state: Partial<WorkflowStepState>) => ({ step: 'LABOR' as const, inactive: false, ...state });

// The 8th of January 2027 is a Friday.
const late = {
  timeStart: at('2027-01-08T16:30'),
  timeExpected: at('2027-01-08T18:30'),
  timeWarning: at('2027-01-08T23:30'),
  timeAlert: at('2027-01-09T04:30'),
};

it.each([
  ['in time', '2027-01-08T18:29', late, null, '1h 59m'],
  ['expected earlier, but not late yet', '2027-01-08T23:30', late, null, '7h'],
  ['a warning before midnight', '2027-01-08T23:31', late, 'warning', '7h 1m'],
  ['still only a warning after midnight', '2027-01-09T04:30', late, 'warning', '12h'],
  ['an alert on the Monday after', '2027-01-11T08:15', late, 'alert', '63h 45m'],
  ['done, however late', '2027-01-11T08:15', { ...late, timeDone: at('2027-01-11T08:00') }, null, ''],
  ['without an expected time', '2027-01-11T08:15', { ...late, timeExpected: null }, null, '63h 45m'],
  ['begun within the minute', '2027-01-08T16:30:59', late, null, ''],
  ['begun on a device whose clock is ahead', '2027-01-08T16:29', late, null, ''],
] as const)('%s', (_, now, state, lateness, elapsed) => {
  expect([latenessOf(step(state), at(now)), elapsedText(step(state), at(now))]).toEqual([lateness, elapsed]);
});

it('shows seven steps whatever the server sends, and no car where none stands, or none is known to', () => {
  const known = { id: 7, step: 'LABOR', inactive: false, timeStart: 1 } as WorkflowStepState;
  const { steps, place, current } = trackOf(
    { repairId: 1, status: 'P', workflowList: [known, { ...known, id: 8 }] },
    2,
  );
  expect(steps.map(({ inactive }) => inactive)).toEqual([false, true, false, true, true, false, false]);
  expect([place, current]).toEqual([5, known]);
  for (const status of ['Q', 'NEWER' as 'Q'] as const)
    expect(trackOf({ repairId: 1, status }, 2)).toMatchObject({ place: -1, lateness: null, elapsed: '' });
});
