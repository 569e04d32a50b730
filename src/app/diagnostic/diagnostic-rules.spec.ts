import type { DiagnosticHistoryEntry, DtcCode } from '#model/diagnostic';
import { mergeCodes } from './dtc/merge-codes';
import { resultOf } from './history-list/result';

const codes = (text: string) =>
  text
    .split(' ')
    .filter(Boolean)
    .map((word) => {
      const [code, cleanedFlag] = word.split(':');
      return { code, cleanedFlag } as DtcCode;
    });
const textOf = (list: DtcCode[]) => list.map(({ code, cleanedFlag }) => [code, cleanedFlag].filter(Boolean).join(':'));

it.each([
  ['P0301 P0420', 'P0420', 'P0420:R P0301:C'],
  ['P0301', 'P0171', 'P0171 P0301:C'],
  ['P0301:R', '', 'P0301:C'],
  ['', 'P0301', 'P0301'],
])('marks codes after a clear: %s, then %s', (cleared, read, marked) => {
  expect(textOf(mergeCodes(codes(cleared), codes(read))).join(' ')).toBe(marked);
});

const values = (...passed: boolean[]) => passed.map((status, place) => ({ status, description: `Value ${place}` }));
const smog = (mil: boolean, ...monitors: [available: boolean, complete: boolean][]) => ({
  mil,
  passed: monitors.filter(([, complete]) => complete).length,
  availableMonitors: monitors.map(([available, complete], place) => ({ name: `Test ${place}`, available, complete })),
});

it.each<[object, string]>([
  [{ type: 'SNAPSHOT', diagnosticPids: values(true, true) }, 'PASSED 2, NO_PROBLEMS'],
  [{ type: 'FREEZE', diagnosticPids: values(true, false, false) }, 'PASSED 1, NOT_PASSED Value 1, Value 2'],
  [
    { type: 'DTC', current: codes('P0301:C P0420'), pending: codes('P0442') },
    'CURRENT P0301: cleared, P0420, PENDING P0442',
  ],
  [{ type: 'DTC', current: [], pending: codes('P0442') }, 'PENDING P0442, NO_PROBLEMS'],
  [{ type: 'SMOG_CHECK', smog: smog(false, [true, true]) }, 'PASSED 1, NO_PROBLEMS'],
  [{ type: 'SMOG_CHECK', smog: smog(true, [true, true]) }, 'PASSED 1, MIL'],
  [
    { type: 'SMOG_CHECK', smog: smog(false, [true, true], [true, false], [false, false]) },
    'PASSED 1, NOT_PASSED Test 1, NOT_AVAILABLE Test 2',
  ],
  [{ type: 'GRAPH', paramCount: 5, status: 'R' }, 'PARAMETERS 5, CRITICAL_VALUE'],
])('sums up %j', (entry, text) => {
  const parts = resultOf(entry as DiagnosticHistoryEntry, 'cleared');
  expect(
    parts
      .map(({ label, value }) => [label.split('.').at(-1), value].filter((part) => part !== undefined).join(' '))
      .join(', '),
  ).toBe(text);
});
