/*
 * Checks the payment rules by calling them directly with plain values, so no Angular injector or
 * mock is involved. Tables cover the colour mark, typed amounts, doubts and Square reasons; single
 * tests cover the sum of parts and the requests built for the card companies.
 */
import type { PartialPayment } from '#model/payment';
import type { Repair } from '#model/repair';
import {
  cloverRequest,
  doubtAbout,
  paidInParts,
  paidState,
  payerEmail,
  readerRequest,
  squareReason,
  typedAmount,
} from './payment-rules';

// Nothing paid is red even for a total of 0; only a negative total leaves the mark empty.
it.each([
  [0, 100, 'redDiv'],
  [40, 100, 'orangeDiv'],
  [100, 100, 'greenDiv'],
  [120, 100, 'greenDiv'],
  [0, 0, 'redDiv'],
  [0, -5, ''],
])('marks %d paid of %d', (paid, total, mark) => expect(paidState(paid, total)).toBe(mark));

it('counts the completed parts alone, to the cent', () => {
  const parts = [
    ['COMPLETED', 0.1],
    ['COMPLETED', 0.2],
    ['HOLD', 30],
    ['IN_PROCESS', 20],
    ['FAILED', 10],
    ['COMPLETED', null],
  ].map(([status, amount]) => ({ status, amount }) as PartialPayment);
  // Adding 0.1 and 0.2 directly gives 0.30000000000000004; summing 10 and 20 cents, then dividing,
  // gives exactly 0.3.
  expect(paidInParts(parts)).toBe(0.3);
});

// An amount that rounding would alter is refused: 33.3333 would become 33.33, and 12.5 yen would
// become 13.
it.each([
  ['12.5', 12.5],
  ['12,5', 12.5],
  ['1,234.50', 1234.5],
  ['1,250', 1250],
  ['33.3333', null],
  ['', 0],
  ['forty', null],
  ['12.5.1', null],
  ['5x', null],
  ['1250', 1250, 'JPY'],
  ['12.5', null, 'JPY'],
] as const)('reads the amount %j', (text, amount, metricCurrency?: string) =>
  expect(typedAmount(text, { metricCurrency })).toBe(amount),
);

// With 300 paid of 800, 500 is open: 500 may still be another payment, 550 no longer fits.
it.each([
  [200, 300, 800, 'ANOTHER'],
  [500, 300, 800, 'ANOTHER'],
  [800, 300, 800, undefined],
  [550, 300, 800, undefined],
  [0, 300, 800, undefined],
  [200, 0, 800, undefined],
  [50_483.25, 483.25, 483.25, 'TOO_MUCH'],
  [900, 0, 800, 'TOO_MUCH'],
  // A deposit, before any work is listed.
  [900, 0, 0, undefined],
  [200, 300, 0, 'ANOTHER'],
])('%d typed over %d paid of %d may mean %s', (amount, paid, total, doubt) =>
  expect(doubtAbout(amount, { paid, total })).toBe(doubt),
);

it('tells each card company what it asks for', () => {
  const email = payerEmail({ email: '', phone: 'T-7' });
  expect(email).toMatch(/^T-7@/);
  const payment = { total: 19.99, currency: 'CAD', email, car: '' };
  expect(readerRequest('SQUARE', payment).data).toMatchObject({ amount: 1999, currency: 'CAD', userInfo: email });
  expect(readerRequest('SQUARE', { ...payment, total: 1500, currency: 'JPY' }).data).toMatchObject({ amount: 1500 });
  const item = [expect.objectContaining({ name: 'repair', unitPrice: 19.99, quantity: '1.0' })];
  expect(readerRequest('PAYPAL', payment).data).toMatchObject({
    ...{ payerEmail: email, currencyCode: 'CAD', itemList: { item } },
  });

  // Tax is 5.1 + 3.2 = 8.3; taxesOther stays out.
  const repair = { id: 7, totalAmount: 100, taxesLabor: 5.1, taxesParts: 3.2, taxesOther: 2 } as Repair;
  const request = cloverRequest(repair, { nameLast: 'O"Neil\\' }, { host: 'h', apiKey: 'k' }, {});
  expect(request).toMatchObject({ repairId: '7', total: 100, taxAmount: 8.3 });
  expect(JSON.parse(request.note)).toMatchObject({ customer: { name: 'O"Neil\\', email: '' } });
});

// Android is read from errorCode and iOS from code, so a cancel under code falls back to
// INSTALL_NOTE on Android.
it.each([
  [{ errorCode: 'not_logged_in' }, 'ANDROID', 'SQUARE'],
  [{ code: 'payment_canceled' }, 'IOS', 'CANCELED'],
  [{ code: 'payment_canceled' }, 'ANDROID', 'INSTALL_NOTE'],
  [undefined, null, 'INSTALL_NOTE'],
] as const)('explains %j', (failure, system, reason) =>
  expect(squareReason(failure, system)).toBe(`LBL.REPAIR.CARD_READER_${reason}`),
);
