/*
 * Checks how the payment model is read from the shop's settings and how a card payment waits for
 * another app to answer. In the first suite a fake HttpService reads from and writes to one array,
 * `records`, so that what the service creates turns up in its next reading. The second suite plays
 * the card reader through globals of the page, which are deleted after each test so that none of
 * them reaches the next one.
 */
import { TestBed } from '@angular/core/testing';
import type { ShopConfig } from '#model/shop-config';
import { HttpService } from '../http/http.service';
import { CardPaymentService } from './card-payment.service';
import { PaymentService } from './payment.service';

describe('PaymentService', () => {
  let records: ShopConfig[];
  let payments: PaymentService;

  const entry = (paramName: string, paramValue: string) => ({ paramName, paramValue }) as ShopConfig;

  beforeEach(() => {
    records = [];
    const http = {
      // A copy, so that a later post doesn't change a list that the service already holds.
      get: async () => [...records],
      post: async (_path: string, body: ShopConfig) => records.push(body),
    };
    TestBed.configureTestingModule({ providers: [{ provide: HttpService, useValue: http }] });
    payments = TestBed.inject(PaymentService);
  });

  it('creates what is missing', async () => {
    await payments.initPayment();
    // The three settings are read side by side, so sorting keeps the order of creation out of the
    // comparison.
    expect(records.map(({ appArea, paramName }) => `${appArea} ${paramName}`).sort()).toEqual([
      'CREADER.1 CLOVER',
      'CREADER.1 MODEL_PAYMENT_TYPE',
      'CREADER.1 SQUARE',
    ]);
    // The Clover key was just created empty, which is why its field is open for entry.
    expect(payments.modelPayment()).toMatchObject({
      selectedType: 'NULL',
      selectedTypeLoaded: true,
      isEdit: { clientAPIKey: true },
    });
  });

  it('takes the chosen provider, and nothing of the shop before', async () => {
    // Of the two CLOVER entries the last one counts, so 'key' beats 'old'. For MODEL_PAYMENT_TYPE
    // it is the first one other than 'NULL', so CLOVER beats PAYPAL.
    records = [
      entry('MODEL_PAYMENT_TYPE', 'NULL'),
      entry('MODEL_PAYMENT_TYPE', 'CLOVER'),
      entry('MODEL_PAYMENT_TYPE', 'PAYPAL'),
      entry('CLOVER', '{"clientAPIKey":"old"}'),
      entry('CLOVER', '{"clientAPIKey":"key"}'),
      entry('SQUARE', '{"access_token":"abc"}'),
    ];
    await payments.initPayment();
    expect(payments.modelPayment()).toMatchObject({
      selectedType: 'CLOVER',
      paramClover: { clientAPIKey: 'key' },
      paramSquare: { access_token: 'abc', token_type: '' },
      isEdit: { clientAPIKey: false },
    });

    // Not awaited yet: the model must already be blank while the settings are still being read.
    const reading = payments.initPayment();
    expect(payments.modelPayment()).toMatchObject({ selectedType: '', paramClover: { clientAPIKey: '' } });
    await reading;
  });
});

describe('CardPaymentService', () => {
  const page = globalThis as { CardPayments?: object; handleOpenURL?: (address: string) => void };
  const request = { type: 'SQUARE', data: { clientId: 'id', amount: 1999, currency: 'USD', userInfo: '' } } as const;
  let cards: CardPaymentService;

  beforeEach(() => {
    TestBed.configureTestingModule({ providers: [{ provide: HttpService, useValue: {} }] });
    cards = TestBed.inject(CardPaymentService);
  });

  afterEach(() => {
    delete page.CardPayments;
    delete page.handleOpenURL;
  });

  it('waits for the card-reader app to come back', async () => {
    page.CardPayments = {
      // This immediate failure must not settle the payment: the test expects the reason that
      // handleCallback gives later.
      createPayment: (_request: unknown, _done: () => void, failed: () => void) => failed(),
      handleCallback: (_type: string, address: string, done: () => void, failed: (error: string) => void) =>
        address.endsWith('paid') ? done() : failed('payment_canceled'),
    };
    const canceled = cards.createPayment(request);
    page.handleOpenURL?.('korvex://canceled');
    await expect(canceled).rejects.toBe('payment_canceled');

    const paid = cards.createPayment(request);
    page.handleOpenURL?.('korvex://paid');
    await paid;
    // The handler must go once the payment is settled.
    expect(page.handleOpenURL).toBeUndefined();
  });

  it('fails at once in a browser', async () => {
    // No CardPayments is on the page here, so the call has to reject without waiting for a return
    // address.
    await expect(cards.createPayment(request)).rejects.toMatchObject({ code: 'CARD_READER_INSTALL_NOTE' });
  });
});
