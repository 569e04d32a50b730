import { getDescription } from './described-fields';

it.each([
  ['{"nameFirst":"<b>Ana</b>","odometer":0}', 'NAME_FIRST <b>Ana</b>, ODOMETER 0'],
  [
    JSON.stringify({ timeStarted: new Date(2026, 11, 29).getTime(), timeDone: 'soon' }),
    'TIME_STARTED 12-29-2026, TIME_DONE soon',
  ],
  ['{}', ''],
  ['[1]', ''],
  ['not JSON', ''],
  [null, ''],
  [`{"timeStart":${Date.UTC(2027, 0, 14, 16)}}`, 'TIME_START 01-14-2027 04:00\u00a0PM', 'appointment'],
])('describes %s', (description, expected, kind = '') => {
  const fields = getDescription(description, kind).map(({ key, value }) => `${key} ${value}`);
  expect(fields.join(', ')).toBe(expected);
});
