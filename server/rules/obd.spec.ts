/*
 * Feeds adapter texts through the parser and its three users: trouble codes, measured values and
 * emission tests. The first group checks the bytes that answerOf finds in each way of writing, and
 * that broken answers make codesOf throw. The later tests check the meaning given to those bytes,
 * with numbers that can be worked out by hand.
 */
import { describe, expect, it } from 'vitest';
import { translator } from '../frame/labels.ts';
import { answerOf } from './obd-answers.ts';
import { codesOf } from './obd-codes.ts';
import { readinessOf } from './obd-readiness.ts';
import { valuesOf } from './obd-values.ts';

const text = translator('EN');

describe("an adapter's text", () => {
  // Expected data comes without the mode's own byte. A plain number instead of lists stands for
  // how many control units answered.
  it.each([
    ['with its request and blanks', '010C\r41 0C 0B 20 \r\r>', 1, [[0x0c, 0x0b, 0x20]]],
    ['without either', '410C0B20\r\r>', 1, [[0x0c, 0x0b, 0x20]]],
    ['after a search for the protocol', '010C\rSEARCHING...\r41 0C 0B 20\r\r>', 1, [[0x0c, 0x0b, 0x20]]],
    ['in the same line as the search', '010C\rSEARCHING...41 0C 0B 20\r\r>', 1, [[0x0c, 0x0b, 0x20]]],
    ['with its control unit and filled up', '010D\r7E8 03 41 0D 32 AA AA AA AA\r\r>', 1, [[0x0d, 0x32]]],
    ['with a long name of the control unit', '18 DA F1 10 03 41 0D 32 00 00 00 00\r>', 1, [[0x0d, 0x32]]],
    ['of an older car, with a checksum', '48 6B 10 41 0D 32 4B\r>', 1, [[0x0d, 0x32]]],
    ['from two control units', '0100\r7E8 06 41 00 BE 3F A8 13\r7E9 06 41 00 98 18 80 11\r>', 1, 2],
    [
      'in several frames',
      '03\r00A\r0: 43 04 01 33 03 01\r1: 04 20 01 71 00 00 00\r>',
      3,
      [[4, 1, 0x33, 3, 1, 4, 0x20, 1, 0x71]],
    ],
    [
      'in frames that name their unit',
      '7E8 10 0A 43 04 01 33 03 01\r7E8 21 04 20 01 71\r>',
      3,
      [[4, 1, 0x33, 3, 1, 4, 0x20, 1, 0x71]],
    ],
    [
      'of two units, frame by frame',
      '008\r008\r0:430301330301\r0:430304200171\r1:0420\r1:0700\r>',
      3,
      [
        [3, 1, 0x33, 3, 1, 4, 0x20],
        [3, 4, 0x20, 1, 0x71, 7, 0],
      ],
    ],
    ['that says nothing', '0A\rNO DATA\r\r>', 10, []],
  ])('is read %s', (_name, answer, mode, data) => {
    const read = answerOf(answer, mode);
    expect(typeof data === 'number' ? read.data.length : read.data).toEqual(data);
    // None of these may count as cut, not even one whose last frame is filled up beyond the
    // announced length.
    expect(read.isCut).toBe(false);
  });

  // An empty list of codes would read as a car without trouble, so each of these has to throw. The
  // first announces 00A, ten bytes, and brings six; the second ends in half a byte; the last asks
  // to wait.
  it.each([
    '03\r00A\r0: 43 04 01 33 03 01\r>',
    '03\r43 01 33 0\r>',
    '43 01 33 <DATA ERROR\r>',
    '03\rSTOPPED\r>',
    '03\r\r>',
    '03\r7F 03 78\r\r>',
  ])('never passes for a sound car when it is broken: %j', (answer) =>
    expect(() => codesOf(answer, 3)).toThrow(/could not be read/),
  );
});

// The last column is the verdict, true unless given: 93 is 147, so (147 - 128) * 100 / 128 = 14.8,
// beyond the limit of 10.
it.each([
  ['04', '3C', 23.5, '%'],
  ['05', '82', 194, '°F'],
  ['06', '84', 3.1, '%'],
  ['07', '93', 14.8, '%', false],
  ['0B', '22', 34, 'kPa'],
  ['0C', '0B 20', 712, 'rpm'],
  ['0D', '50', 50, 'mph'],
  ['0E', '93', 9.5, '°'],
  ['0F', '40', 75, '°F'],
  ['10', '01 05', 2.61, 'g/s'],
  ['11', '24', 14.1, '%'],
  ['1F', '01 A2', 418, 's'],
  ['21', '01 55', 212, 'mi'],
  ['2F', '9C', 61.2, '%'],
  ['33', '65', 101, 'kPa'],
  ['42', '37 78', 14.2, 'V'],
  ['5C', '86', 201, '°F'],
])('reads the value %s out of %s as %s %s', (pid, bytes, value, units, status = true) => {
  const reader = { text, isAmerican: true };
  const expected = { pid, value, units, status, description: text(`LBL.DIAGNOSTIC_PID.${pid}`) };
  expect(valuesOf([`01${pid}\r41 ${pid} ${bytes} \r\r>`], 'present', reader)).toMatchObject([expected]);
  // The same bytes must give the same value when a frame number, here 00, stands before them.
  expect(valuesOf([`02${pid} 0001\r42 ${pid} 00 ${bytes} \r\r>`], 'frozen', reader)).toMatchObject([expected]);
});

// Five answers give three values. The first three tell what was asked for and stay with null; the
// fourth repeats no request, and the table has no FF, so both are left out.
it('gives no value for an answer without one', () => {
  const answers = [
    '0105\rNO DATA\r\r>',
    '010C\r41 0C 0B\r\r>',
    '010D\r41 05 82\r\r>',
    'NO DATA\r>',
    '01FF\r41 FF 01\r>',
  ];
  const values = valuesOf(answers, 'present', { text, isAmerican: false });
  expect(values.map(({ pid, value, status }) => [pid, value, status])).toEqual([
    ['05', null, false],
    ['0C', null, false],
    ['0D', null, false],
  ]);
});

// An even number of bytes after the mode is plain pairs, where 00 00 is filling; an odd number
// begins with a count. In C1 00 the two top bits are 3, the letter U, and the rest is 0100. A
// refusal such as 7F 0A 11 means no codes, not an error.
it.each([
  ['03\r43 01 33 00 00 00 00\r>', 3, ['P0133']],
  ['03\r43 02 01 33 C1 00\r>', 3, ['P0133', 'U0100']],
  ['07\r47 01 33 40 35 92 34\r47 01 33 00 00 00 00\r>', 7, ['P0133', 'C0035', 'B1234']],
  ['03\r43 00\r>', 3, []],
  ['0A\r7F 0A 11\r>', 10, []],
  ['0A\rNO DATA\r>', 10, []],
])('finds the trouble codes in %j', (answer, mode, codes) => {
  expect(codesOf(answer, mode)).toEqual(codes);
});

it('reads the check engine light and the emission tests', () => {
  // The unit that answers first tests nothing, so the second one must be chosen. Its E5 has five
  // bits set, which with the three constant monitors makes 8 available; 05 marks two of them as
  // not complete, which leaves 6 passed.
  const smog = readinessOf('0101\r7E9 06 41 01 00 00 00 00\r7E8 06 41 01 83 07 E5 05\r>', text);
  expect(smog).toMatchObject({ mil: true, engine: 'Gasoline', available: 8, passed: 6, notPassed: 2, notAvailable: 2 });
  expect(
    smog.availableMonitors.filter(({ complete }) => !complete).map(({ name, available }) => [name, available]),
  ).toEqual([
    ['Catalyst', true],
    ['Heated catalyst', false],
    ['EVAP system', true],
    ['Secondary air system', false],
  ]);
  // The bit 08 in 0F makes it a diesel: three constant monitors and the six named bits of EB, with
  // none waiting, give 9.
  expect(readinessOf('0101\r41 01 00 0F EB 00\r>', text)).toMatchObject({ mil: false, engine: 'Diesel', passed: 9 });
  // Without any unit the result is all zeros and no light, rather than an error.
  expect(readinessOf('0101\rNO DATA\r>', text)).toMatchObject({ mil: false, available: 0 });
});
