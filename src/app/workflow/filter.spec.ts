import { emptyRepairFilter, isStuck, type RepairListFilter } from '#model/shop';
import { restoreFilter, toRequest } from './filter';

describe('the filter of the shop floor', () => {
  it.each<[string, Partial<RepairListFilter>, object]>([
    ['sends a phone as its digits', { ownerPhone: ' (916) 555-0142 ' }, { ownerPhone: '9165550142' }],
    ['leaves a blank phone out', { ownerPhone: '  ' }, { ownerPhone: undefined }],
    ['asks for what is older than a week', { startedTimeTo: -7 }, { startedTimeFrom: 7, startedTimeTo: 0 }],
    ['sends other ages as they are', { startedTimeTo: 30 }, { startedTimeFrom: 0, startedTimeTo: 30 }],
  ])('%s', (_, typed, sent) => {
    const filter = { ...emptyRepairFilter(), ...typed };
    const before = structuredClone(filter);
    expect(toRequest(filter, 5)).toMatchObject({ ...sent, workerId: 5 });
    expect(filter).toEqual(before);
  });

  it.each([
    ['repair orders never start with quotes', 'Q', false, '!F'],
    ['another status stays', 'O', false, 'O'],
    ['the quotes show quotes', 'O', true, 'Q'],
    ['a status that there is no more', 'X', false, '!F'],
  ])('restores: %s', (_, stored, isQuotes, repairStatus) => {
    const dataFilter = { ownerNameLast: 'Ruiz', vehicleModelYear: 2015, repairStatus: stored };
    const restored = restoreFilter(
      { dataFilter: dataFilter as unknown as RepairListFilter, hideFilters: true },
      isQuotes,
    );
    const expected = { ...emptyRepairFilter(), ownerNameLast: 'Ruiz', vehicleModelYear: '2015', repairStatus };
    expect(restored).toEqual({ dataFilter: expected, hideFilters: true });
  });
});

it.each([
  [604_800_001, 'P', true],
  [604_800_000, 'P', false],
  [604_800_001, 'Q', true],
  [604_800_001, 'F', false],
] as const)('a repair begun %i ms ago with status %s is stuck: %s', (age, status, expected) => {
  const now = Date.now();
  expect(isStuck({ timeStarted: now - age, status }, now)).toBe(expected);
});
