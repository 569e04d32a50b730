import { TestBed } from '@angular/core/testing';
import { edited } from '#core/edited';
import { SplitPaymentItemComponent } from './split-payment-item.component';
import { blankPart, SplitPayments } from './split-payments';

it('dates money when its amount is typed, unless its user names another time', () => {
  const [evening, morning, earlier] = ['2026-12-31T19:00', '2027-01-01T08:00', '2026-12-30T12:00'];
  vi.useFakeTimers({ now: new Date(evening), toFake: ['Date'] });
  TestBed.configureTestingModule({ providers: [{ provide: SplitPayments, useValue: {} }] });
  TestBed.overrideComponent(SplitPaymentItemComponent, { set: { template: '', imports: [] } });
  const times = [undefined, earlier].map((named) => {
    const row = TestBed.createComponent(SplitPaymentItemComponent);
    const form = edited(blankPart());
    row.componentRef.setInput('draft', { form });
    if (named) row.componentInstance['changeTime'](named);
    vi.setSystemTime(new Date(morning));
    row.componentInstance['setAmount']('50');
    vi.setSystemTime(new Date(evening));
    return form.value();
  });
  expect(times).toMatchObject([
    { amount: '50', paymentTime: new Date(morning).getTime() },
    { amount: '50', paymentTime: new Date(earlier).getTime() },
  ]);
  vi.useRealTimers();
});
