import { DialogRef } from '@angular/cdk/dialog';
import { TestBed } from '@angular/core/testing';
import { ToastService } from '#core/toast/toast.service';
import { PaypalModalComponent } from './paypal-modal.component';

type Approve = (data: object, actions: object) => Promise<void>;

it.each([
  ['tells who has paid once the money is there', () => Promise.resolve(), 'ANN'],
  ['tells of no payment that was not captured', () => Promise.reject(new Error('declined')), null],
])('%s', async (_, capture, payer) => {
  let approve!: Approve;
  const render = vi.fn();
  const paypal = {
    Buttons: (handlers: { createOrder: () => unknown; onApprove: Approve }) => {
      expect(handlers.createOrder()).toBe('payment 7');
      approve = handlers.onApprove;
      return { render };
    },
  };
  vi.stubGlobal('paypal', paypal);
  const dialog = { id: 'dialog', close: vi.fn() };
  const toast = { errorPopupApi: vi.fn() };
  TestBed.configureTestingModule({
    providers: [
      { provide: DialogRef, useValue: dialog },
      { provide: ToastService, useValue: toast },
    ],
  });
  const fixture = TestBed.createComponent(PaypalModalComponent);
  const paid = vi.fn();
  fixture.componentInstance.onPaid.subscribe(paid);
  await fixture.componentInstance.showPaypalModal('payment 7');
  expect(render.mock.calls[0][0]).toHaveProperty('id', 'paypal-button-container');

  const isOver = approve({ payerID: 'ANN' }, { order: { capture } });
  expect(paid).not.toHaveBeenCalled();
  await isOver;
  expect(paid).toHaveBeenCalledExactlyOnceWith(payer);
  expect(toast.errorPopupApi).toHaveBeenCalledTimes(payer ? 0 : 1);
});
