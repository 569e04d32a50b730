import { lineAmount } from '#model/amounts';
import { rateInstead, ratesOf } from '#model/labor-rates';
import { insideGroups } from '#model/line-kinds';
import type { OrderStatus } from '#model/part-order';
import type { RepairItemStatus, RepairItemType } from '#model/repair';
import { isUnapproved } from '#model/status-moves';
import { endOfGroup, titleOf } from './line-groups';
import { discountSign, formatNumber, getDefaultValue } from './line-numbers';
import { nextStatus, orderStatusWith, statusLabel } from './line-status';

describe('the status of a line', () => {
  it.each([
    ['L', 'C', 'SG AP RJ SG'],
    ['P', 'I', 'SG AP RJ SG'],
    ['L', 'O', 'AP PR CM PR'],
    ['L', 'Q', 'SG PR CM PR'],
    ['LD', 'D', 'SG PR CM SG'],
    ['OD', 'T', 'SG PR CM PR'],
    ['OT', 'P', 'SG AP PR CM RJ SG'],
  ] as const)('of type %s in a repair in %s goes %s', (type, repairStatus, way) => {
    const [first, ...others] = way.split(' ');
    let status = first as 'SG';
    for (const expected of others) {
      status = nextStatus({ type, status }, repairStatus) as 'SG';
      expect(status).toBe(expected);
    }
  });

  it('reads differently on a part once it is on its way', () => {
    expect(['AP', 'PR'].map((status) => statusLabel('P', status as 'AP'))).toEqual([
      'REPAIR_ITEM.STATUS.AP',
      'LBL.AUTOPART.ORDER_STATUS.SHIPPED',
    ]);
    expect(statusLabel('L', 'PR')).toBe('REPAIR_ITEM.STATUS.PR');
    const refused = (['suggested', 'paid'] as const).map((status) => statusLabel('P', 'RJ', { status }));
    expect(refused).toEqual(['LBL.AUTOPART.ORDER_STATUS.CANCELED', 'LBL.LINES.REFUSED_BOUGHT']);
  });

  it.each<[RepairItemStatus, OrderStatus, OrderStatus | undefined]>([
    ['PR', 'suggested', 'shipped'],
    ['PR', 'paid', 'shipped'],
    ['AP', 'paid', undefined],
    // What is given up or planned again follows in the server.
    ['RJ', 'suggested', undefined],
    ['SG', 'canceled', undefined],
    // A colleague has canceled it since.
    ['PR', 'canceled', undefined],
    ['CM', 'canceled', undefined],
    ['CM', 'shipped', 'received'],
    // It lies there, whatever its line goes through.
    ['PR', 'received', undefined],
    ['CM', 'noord_income', undefined],
  ])('of a part in %s makes of its order, %s: %s', (status, orderStatus, expected) => {
    expect(orderStatusWith({ status }, { status: orderStatus })).toBe(expected);
  });

  it('holds the repair back while it is only suggested, on discounts and texts excepted', () => {
    const types: RepairItemType[] = ['L', 'GH', 'GH_START', 'DISCOUNT_P', 'OT'];
    expect(types.filter((type) => isUnapproved({ type, status: 'SG' }))).toEqual(['L', 'GH_START', 'OT']);
    expect(isUnapproved({ type: 'L', status: 'RJ' })).toBe(false);
  });
});

describe('numbers of a line', () => {
  it.each<[RepairItemType, former: number | null, price: number | null]>([
    ['L', 100, 80],
    ['L', 150, 120],
    ['L', 99, 99],
    ['L', null, null],
    ['LD', 110, 90],
    ['P', 100, 100],
  ])(
    'takes a line of type %s from %j to %j with other rates, unless somebody has typed it',
    (type, workPrice, price) => {
      const shop = { rateStandard: 100, rateDiagnostic: 110, rateOvertime: 150 };
      const customer = { rateStandard: 80, rateDiagnostic: 90, rateOvertime: 120 };
      expect(rateInstead({ type, workPrice }, shop, customer)).toBe(price);
    },
  );

  it.each([
    [1234.5, '1,234.50'],
    [12.125, '12.125'],
    [0.1 * 3, '0.30'],
    [1.0005, '1.001'],
    [null, '0.00'],
  ])('shows %s as %s', (number, text) => expect(formatNumber(number)).toBe(text));

  it.each([
    ['L', 95, 1.5, 7, 142.5, ''],
    ['P', 12.125, 9, 3, 36.375, ''],
    ['OT', 10, 9, 2, 20, ''],
    ['DISCOUNT_L', 20, 9, 7, 20, '- '],
    ['DISCOUNT_P', 0, 9, 7, 0, ''],
  ] as const)('adds up a line of type %s', (type, workPrice, workHours, qty, total, sign) => {
    const line = { type, workPrice, workHours, qty };
    expect([lineAmount(line, 3), discountSign(line)]).toEqual([total, sign]);
  });

  it('starts a new line from the rate of its kind, and at the weekend from that for overtime', () => {
    const rates = { rateStandard: 100, rateDiagnostic: 80, rateOvertime: 150 };
    const monday = new Date(2027, 0, 4);
    const sunday = new Date(2027, 0, 3);
    const types = ['L', 'LD', 'P'] as const;
    expect(types.map((type) => getDefaultValue(type, rates, monday))).toEqual([100, 80, 0]);
    expect(types.map((type) => getDefaultValue(type, rates, sunday))).toEqual([150, 150, 150]);
    expect(getDefaultValue('L', null, sunday)).toBe(0);
    // A group of customers without a rate for that pays what everybody does.
    const fleet = ratesOf({ rateStandard: 85, rateDiagnostic: 0, rateOvertime: null }, rates);
    expect(types.map((type) => getDefaultValue(type, fleet, monday))).toEqual([85, 0, 0]);
    expect(getDefaultValue('L', fleet, sunday)).toBe(150);
  });
});

it('knows which lines a group holds, also when it was never ended', () => {
  const types: RepairItemType[] = ['L', 'GH_START', 'P', 'GH', 'GH_END', 'L', 'GH_START_S', 'GH_START', 'GH_END'];
  const lines = types.map((type, id) => ({ type, id }));
  expect(insideGroups(lines).map(Number).join('')).toBe('001100000');
  expect([1, 6, 7].map((start) => endOfGroup(lines, start)?.id)).toEqual([4, undefined, 8]);
  const dragged = (['GH_START', 'GH_END', 'GH_END', 'L', 'GH_START'] as const).map((type, id) => ({ type, id }));
  expect([0, 4].map((start) => endOfGroup(dragged, start)?.id)).toEqual([1, 2]);
  expect(['Group: Brakes ', 'Brakes'].map(titleOf)).toEqual(['Brakes', 'Brakes']);
});
