import type { CatalogNode, EstimateLabor, EstimatePart } from '#model/labor';
import type { MaintenanceItem } from '#model/maintenance';
import type { RepairItem } from '#model/repair';
import { categoriesOf, type EstimateOperation } from './catalog';
import { foldedLength, toRequest } from './filter';
import { linesOf, positionsBelow } from './lines';
import { groupMaintenance } from './maintenance-groups';
import { type EstimateRow, hoursOf, hoursText, isPreparedBy, laborRows, maintenanceRows } from './rows';

const node = (id: string, name: string, children: CatalogNode[] = []): CatalogNode => ({ id, name, children });

describe('the catalog', () => {
  it('names a job by its title, action and extension, as far as there are any', () => {
    const title = node('T', 'Brake pads', [
      node('A', 'replacement', [node('F', 'Front'), node('<EMPTY>', '')]),
      node('<EMPTY>', '', [node('R', 'Rear')]),
    ]);
    const [top, sub] = categoriesOf(node('ROOT', '', [node('B', 'Brakes', [node('D', 'Disc brakes', [title])])]));
    expect(sub).toMatchObject({ parentId: top.id, name: 'Disc brakes' });
    expect(sub.children[0].children.map(({ name }) => name)).toEqual([
      'Brake pads replacement - Front',
      'Brake pads replacement',
      'Brake pads - Rear',
    ]);
  });

  it('groups maintenance by when it is due', () => {
    const dues: Partial<MaintenanceItem>[] = [
      { intervalMileage: 30000 },
      { intervalMileage: 30000, intervalMonth: 24 },
      {},
      { intervalMonth: 6 },
      { intervalMileage: 7500, intervalMonth: 6 },
      { intervalMonth: 6 },
      { dueDate: 5 },
      { intervalMileage: 30000, frequency: 1 },
    ];
    const items = dues.map((due, id) => ({ frequency: 4, id, ...due }) as MaintenanceItem);
    const groups = groupMaintenance(items).map(({ items: group }) => group.map(({ id }) => id));
    expect(groups).toEqual([[7], [0, 1], [3, 5], [4], [6], [2]]);
  });

  it.each([
    [{}, null],
    [{ driveType: [] }, {}],
    [{ driveType: ['FWD'], engineSize: [] }, { driveType: ['FWD'] }],
  ])('asks by the filter %o', (form, expected) => expect(toRequest(form)).toEqual(expected));

  it.each([
    ['abcd', '', 4],
    ['abcdefgh', '', 5],
    ['abcdefgh', 'bg', 7],
    ['abcdefgh', 'h', 8],
  ])('folds the values %s, of which %s are ticked', (values, ticked, length) =>
    expect(foldedLength([...values], [...ticked])).toBe(length),
  );
});

const job = { name: 'Brake pads replacement', isOptional: false, texts: {} };
const operation: EstimateOperation = { id: 'pads', path: [], name: 'Brake pads', texts: {}, children: [job] };

describe('times and parts', () => {
  const times = [
    { id: 1, hours: 3, hoursOem: 2.5, estimateCatalog: 'B-D-T-A-F', vehicleEngine: 'LFV' },
    { id: 2, hours: 4, hoursOem: 0, estimateCatalog: 'B-D-T-A-F', vehicleEngine: 'LTG' },
  ] as EstimateLabor[];
  const parts = [
    { partName: 'Pads', qty: 1 },
    { partName: 'Small rotor', qty: 2, vehicleEngine: 'LFV' },
    { partName: 'Large rotor', qty: 2, vehicleEngine: 'LTG', vehicleDoors: null },
  ] as EstimatePart[];

  it.each([
    [false, ['3 Pads,Small rotor', '4 Pads,Large rotor']],
    [true, ['2.5 Pads,Small rotor', '4* Pads,Large rotor']],
  ])('stand in a row for each configuration (times of the maker: %s)', (isOEM, expected) => {
    const rows = laborRows(operation, job, times, parts, { isOEM, refVehicleId: null });
    const texts = rows.map((row) => {
      const names = row.parts.map(({ partName }) => partName);
      return `${row.hours}${row.noOemTime ? '*' : ''} ${names.join()}`;
    });
    expect(texts).toEqual(expected);
  });

  it.each([
    ['that has none yet', '', false, '2.1 1.1 3'],
    ['that gets one now', 'b', false, '2 1.1 3'],
    ["that gets one after another by its maker's time", 'ca', false, '2.1 1 3'],
    ['that has one', '', true, '2 1 3'],
  ])('have the time to prepare on the first job of an order %s', (_, ids, isPrepared, expected) => {
    const times = { a: { hours: 2, hoursFirst: 2.1 }, b: { hours: 1, hoursFirst: 1.1 }, c: { hours: 3 } };
    const rows = Object.entries(times).map(([id, row]) => ({ id, ...row }) as EstimateRow);
    const chosen = Array.from(ids, (wanted) => rows.find(({ id }) => id === wanted)!);
    expect(rows.map((row) => hoursOf(row, chosen, isPrepared)).join(' ')).toBe(expected);
  });

  it.each([
    ['a line that stood there before the first job', 1, true],
    ['the first job itself', 2, false],
    ['a later job', 3, true],
    ['a new one', undefined, true],
  ])('leave the time to prepare to the first job: %s', (_, lineId, expected) => {
    const lines = [
      { id: 1, laborId: null },
      { id: 3, laborId: 'B-D' },
      { id: 2, laborId: 'A-C' },
    ];
    const items = lines.map((line) => ({ type: 'L', status: 'SG', ...line }) as RepairItem);
    expect(isPreparedBy(items, lineId)).toBe(expected);
  });

  it.each([
    [2, '2.0'],
    [1.25, '1.25'],
    ['1.5', ''],
    [null, ''],
  ])('show %s hours', (hours, text) => expect(hoursText(hours)).toBe(text));
});

describe('lines of the repair', () => {
  const labor = (id: string, refVehicleId: number | null = null): EstimateRow => ({
    id,
    operation,
    child: { ...job, name: id },
    hours: 2.5,
    noOemTime: false,
    vehicle: {},
    parts: [{ partName: 'Pads', qty: 1, qtyUom: 'ST' }],
    laborId: `catalog-${id}`,
    maintenanceId: null,
    refVehicleId,
  });
  const item = (id: number, partUnits: number | null) =>
    ({ id, action: 'Replace', item: `part ${id}`, laborUnits: id === 1 ? '0,5' : null, partUnits }) as MaintenanceItem;
  const [oil, plugs] = maintenanceRows({
    ...operation,
    id: 'maintenance',
    children: [item(1, 5), item(2, null)].map((item) => ({ ...job, name: `Replace ${item.item}`, item })),
    maintenance: { headerTitle: 'Maintenance every 5,000 mi', popupInfo: '' },
  });
  const shown = (lines: Partial<RepairItem>[]) =>
    lines.map(({ lineNo, type, workDescription, workHours, workPrice, qty, maintenanceId, manufacturer }) =>
      [lineNo, type, workDescription, workHours, workPrice, qty, maintenanceId, manufacturer].join('|'),
    );

  it.each<[string, EstimateRow[], string[]]>([
    ['a job', [labor('pads')], ['1|L|pads|2.5|95|||', '2|P|Pads (ST)||0|1||']],
    ['a job of a similar car', [labor('pads', 7)], ['1|L|pads|2.5|95|||7', '2|P|Pads (ST)||0|1||']],
    ['one operation of maintenance', [plugs], ['1|L|Replace part 2|1|95||2|']],
    [
      'maintenance and a job',
      [oil, labor('pads'), plugs],
      [
        '1|GH|Maintenance every 5,000 mi|0|0|||',
        '2|L|- Replace part 1|0.5|95||1|',
        '3|P|- part 1||0|5||',
        '4|L|pads|2.5|95|||',
        '5|P|Pads (ST)||0|1||',
        '6|L|- Replace part 2|1|95||2|',
      ],
    ],
  ])('come from %s', (_, rows, expected) => {
    expect(shown(linesOf(rows, { repairId: 3, price: 95 }).added)).toEqual(expected);
  });

  it('put the first job into the line that asked for it', () => {
    const calling = { id: 12, lineNo: 4, type: 'L' } as RepairItem;
    const { added, changed } = linesOf([labor('pads'), labor('rotors')], { repairId: 3, price: 95, calling });
    expect(changed).toMatchObject({ id: 12, workDescription: '- pads', workHours: 2.5, laborId: 'catalog-pads' });
    expect(changed).not.toHaveProperty('lineNo');
    expect(added.map(({ workDescription }) => workDescription)).toEqual(['- Pads (ST)', 'rotors', 'Pads (ST)']);
  });

  it.each([
    ['suggested, at any price', 'SG', 60, 1, '95 undefined'],
    ['approved', 'AP', 60, 1, '60 SG'],
    ['under way', 'PR', 60, 1, '60 SG'],
    ['approved for as many hours', 'AP', 60, 2.5, '60 undefined'],
    ['approved without a price', 'AP', 0, 2.5, '95 SG'],
  ] as const)('keep to what was agreed on a line that is %s', (_, status, workPrice, workHours, expected) => {
    const calling = { id: 12, type: 'L', status, workPrice, workHours } as RepairItem;
    const { changed } = linesOf([labor('pads')], { repairId: 3, price: 95, calling });
    expect(`${changed?.workPrice} ${changed?.status}`).toBe(expected);
  });

  it.each([
    ['between others', 1, [1, 2, 3, 8, 9], '8:2 9:3 2:4 3:5'],
    ['at the end, where they stand', 3, [1, 2, 3, 8, 9], ''],
    ['of a line that is gone', 4, [1, 2, 3, 8, 9], ''],
    ['that came before it', 3, [1, 2, 8, 9, 3], '3:3 8:4 9:5'],
  ])('put parts below their labor: %s', (_, id, ids, expected) => {
    const lines = ids.map((id, place) => ({ id, lineNo: place + 1 }));
    const parts = lines.filter(({ id }) => id > 7);
    const positions = positionsBelow(id, parts, lines);
    expect(positions.map(({ id, lineNo }) => `${id}:${lineNo}`).join(' ')).toBe(expected);
  });
});
