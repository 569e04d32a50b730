import { nextNumber } from '#model/next-number';

it.each([
  ['007', '008'],
  ['PO-0099', 'PO-00100'],
  ['A12B', 'A13B'],
  ['X10-5', 'X10-6'],
  ['0000', '0001'],
  ['20260101000000000009', '20260101000000000010'],
  ['PO', '1'],
  ['', '1'],
  [null, '1'],
])('%s is followed by %s', (last, next) => expect(nextNumber(last)).toBe(next));
