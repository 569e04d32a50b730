import { getDescription } from './described-fields';

it.each([
  ['{"nameFirst":"<b>Ana</b>","odometer":0}', 'NAME_FIRST <b>Ana</b>, ODOMETER 0'],
  [
    JSON.stringify({ timeStarted: new Date(2026, 11, 29).getTime(), timeDone: 'soon' }),
    'TIME_STARTED 12-29-26, TIME_DONE soon',
  ],
  ['{}', ''],
  ['[1]', ''],
  ['not JSON', ''],
  [null, ''],
])('describes %s', (description, expected) => {
  const fields = getDescription(description).map(({ key, value }) => `${key} ${value}`);
  expect(fields.join(', ')).toBe(expected);
});
