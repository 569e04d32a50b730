import { inspectionCheckFields, inspectionOtherFields, type VehicleInspection } from '#model/inspection';
import { fieldOf, findingOf, INSPECTION_GROUPS, storedFinding } from '#model/inspection-list';
import { copyOfTemplate, formOf, isBlank, shownGroups, shownOf, storedOf } from './inspection-rules';

const record = (fields: object) => fields as VehicleInspection;

it('asks for every check of the record once', () => {
  const fields = INSPECTION_GROUPS.flatMap(({ types }) => types.flatMap((item) => fieldOf(item) ?? []));
  expect(fields.toSorted()).toEqual([...inspectionCheckFields, ...inspectionOtherFields].toSorted());
});

it.each([
  ['inLights', 'G', { mark: 'G', text: '' }],
  ['inLights', null, { mark: '', text: '' }],
  ['inOther', '-', { mark: '', text: '' }],
  ['inOther', 'Y-left-front', { mark: 'Y', text: 'left-front' }],
  ['inOther', 'null-worn', { mark: '', text: 'worn' }],
  ['inOther', 'N', { mark: 'N', text: '' }],
] as const)('reads %s %j as %j', (field, stored, finding) => {
  expect(findingOf(field, { [field]: stored })).toEqual(finding);
});

it('keeps the text of another finding without its mark', () => {
  expect(storedFinding('uhOther', { mark: '', text: 'worn' })).toBe('null-worn');
  expect(storedFinding('uhBelts', { mark: '', text: '' })).toBe('');
});

it('keeps the words of another finding when only its mark is changed', () => {
  const form = formOf(record({ inOther: 'null-worn', uhOther: 'G-' }));
  expect(storedOf(form, { inOther: 'Y' })).toEqual({ inOther: 'Y-worn' });
  expect(storedOf(form, { uhOtherText: 'new' })).toEqual({ uhOther: 'G-new' });
});

it('begins with what the template asks for, not yet looked at', () => {
  const copy = copyOfTemplate(record({ inLights: 'Y', inAc: 'N', inOther: 'Y', uhOther: 'N', title: 'Short' }));
  expect(copy).toMatchObject({ inLights: null, inAc: 'N', inOther: '-', uhOther: 'N', title: 'Short' });

  const unused = Object.fromEntries([...inspectionCheckFields, ...inspectionOtherFields].map((field) => [field, 'N']));
  const groups = shownGroups(formOf(record({ ...unused, lfTireTread: null })));
  expect(groups.map(({ value }) => value)).toEqual(['BT']);
  expect(groups[0].items.flatMap(({ of }) => of ?? [])).toEqual(['lfTireTread']);
});

it('shows the first of several inspections', () => {
  const made = (id: number, dateCheck: number) => record({ id, dateCheck });
  expect(shownOf([made(1, 20), made(2, 10), made(3, 10), made(4, 30)])?.id).toBe(3);
  expect(shownOf([])).toBeUndefined();
});

it.each([
  [{ inLights: null, inAc: 'N', inOther: '-', uhOther: 'null-' }, true],
  [{ inLights: 'G' }, false],
  [{ inOther: 'null-worn' }, false],
  [{ comments: 'Squeals' }, false],
])('knows whether anything was noted in %j', (fields, isNothing) => {
  expect(isBlank(record(fields))).toBe(isNothing);
});
