/*
 * Checks how groupLines() sorts names, counts the parts not to be said again, and marks what to
 * fold or hide.
 */
import { groupLines } from './group-lines';

// In the second case three parts are shared each time, yet the count grows by steps: 1 after a
// full name, then 3 - 1 = 2. The third sorts 'Z' before 'a', by character code.
it.each([
  [
    ['A > B > C', 'A > B > D', 'A > E', 'F'],
    [0, 1, 0, 0],
  ],
  [
    ['A > B > C > D', 'A > B > C > E', 'A > B > C > F'],
    [0, 1, 2],
  ],
  [
    ['B > a', 'B > Z', 'A'],
    [0, 0, 1],
  ],
])('says the common beginning of %o once', (names, expected) => {
  const { groups } = groupLines(names.map((name) => ({ nameParts: name.split(' > ') })));
  expect(groups.map(({ key }) => key)).toEqual([...names].sort());
  expect(groups.map(({ hideTitleNumber }) => hideTitleNumber)).toEqual(expected);
});

// Nut folds although its engines differ, Rotor doesn't because of minValue, and Bolt has one line
// only.
it('folds lines of one name only when they say the same, and leaves out what is the same in all', () => {
  const line = { subModel: 'LT', engine: 'I4' };
  const { groups, ...hidden } = groupLines([
    { ...line, nameParts: ['Nut'], value: 140 },
    { ...line, nameParts: ['Nut'], value: 140, engine: 'V6' },
    { ...line, nameParts: ['Rotor'], value: 26, minValue: 24 },
    { ...line, nameParts: ['Rotor'], value: 26, minValue: 25 },
    { ...line, nameParts: ['Bolt'], value: 9 },
  ]);
  expect(groups.map(({ key, isHideLines }) => [key, isHideLines])).toEqual([
    ['Bolt', false],
    ['Nut', true],
    ['Rotor', false],
  ]);
  expect(hidden).toEqual({ hideSubmodel: true, hideEngine: false });
});
