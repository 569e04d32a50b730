import type { PartSupplier } from '#model/supplier';
import { type Account, controlOf, groupsOf } from './supplier-groups';

const supplier = (id: string, parentId: string, priority: number, more: Partial<PartSupplier> = {}) =>
  ({ id, parentId, priority, status: 'ON', nameFull: id, smsPartnercompany: null, ...more }) as PartSupplier;
const online = { smsPartnercompany: 'online' };
const suppliers = [
  supplier('NEXPART', 'ROOT', 2),
  supplier('TOP_DIR', 'ROOT', 1),
  supplier('ONLINE', 'ROOT', 4),
  supplier('EMPTY', 'ROOT', 9),
  supplier('NAPA', 'TOP', 1),
  supplier('ADVN_DIR', 'TOP', 2),
  supplier('OTHER_DIR', 'TOP', 0),
  supplier('MORE_NEXP', 'NEXPART', 2),
  supplier('ONE_NEXP', 'NEXPART', 3),
  supplier('GONE', 'ONLINE', 1, { status: 'OFF' }),
  supplier('EBAY', 'ONLINE', 5, online),
  supplier('ROCK', 'ONLINE', 4, online),
];
let ids = 0;
const account = (supplierId: string, status: Account['status'], more: Partial<Account> = {}): Account => ({
  ...{ id: ++ids, supplierId, status },
  ...more,
});
const accounts = [
  account('NAPA', 'on', { preference: 'First' }),
  account('NAPA', 'link', { preference: 'Second' }),
  account('EBAY', 'on'),
  account('MORE_NEXP', 'on', { preference: 'Kessler' }),
  account('MORE_NEXP', 'off', { preference: 'Ridge' }),
  account('GONE', 'on'),
];

it('lists every supplier in its group, and first what is in use', () => {
  const inUse = new Set(accounts.flatMap(({ id, status }) => (status === 'on' ? id! : [])));
  const shown = groupsOf(suppliers, accounts, inUse).map(({ id, suppliers: rows }) => [
    id,
    rows?.map(({ partSupplier, shopSupplier }) => [partSupplier.id, shopSupplier?.preference ?? shopSupplier?.status]),
  ]);
  expect(shown).toEqual([
    [
      'TOP',
      [
        ['ADVN_DIR', 'submit'],
        ['NAPA', 'First'],
        ['NAPA', 'Second'],
        ['NAPA', undefined],
        ['EBAY', 'on'],
        ['MORE_NEXP', 'Kessler'],
      ],
    ],
    [
      'NEXPART',
      [
        ['MORE_NEXP', 'Kessler'],
        ['MORE_NEXP', 'Ridge'],
        ['ONE_NEXP', 'submit'],
      ],
    ],
    [
      'ONLINE',
      [
        ['ROCK', 'submit'],
        ['EBAY', 'on'],
      ],
    ],
    ['EMPTY', undefined],
  ]);
});

it.each<[string, Account | null, string]>([
  ['EBAY', account('EBAY', 'submit'), 'switch'],
  ['ONE_NEXP', account('ONE_NEXP', 'on'), 'edit'],
  ['ONE_NEXP', account('ONE_NEXP', 'off'), 'switch'],
  ['ONE_NEXP', account('ONE_NEXP', 'submit'), 'activate'],
  ['NAPA', account('NAPA', 'link'), 'activate'],
  ['NAPA', null, 'add'],
  ['X_PRTC', account('X_PRTC', 'on', { preference: 'change location' }), 'inProcess'],
  ['X_PRTC', account('X_PRTC', 'on'), 'edit'],
])('offers for %s with %j: %s', (id, shopSupplier, control) => {
  const partSupplier = suppliers.find((one) => one.id === id) ?? supplier(id, 'PARTSTECH', 0);
  expect(controlOf({ partSupplier, shopSupplier, haveStores: false })).toBe(control);
});
