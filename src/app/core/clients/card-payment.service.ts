import { inject, Injectable } from '@angular/core';
import type { ApiError } from '#model/api-error';
import type { CardPaymentRequest } from '#model/payment';
import { HttpService } from '../http/http.service';

type Failed = (error?: unknown) => void;
type CardReader = CardPaymentRequest['type'];

/** Reaches the payment apps on the device. A failure without an error means that the outcome comes later. */
interface CardPayments {
  checkInstalled(provider: CardReader, done: (answer: { installed: boolean }) => void, failed: Failed): void;
  createPayment(request: CardPaymentRequest, done: () => void, failed: Failed): void;
  handleCallback(provider: CardReader, address: string, done: () => void, failed: Failed): void;
}

/** What the device app puts on the page; a browser has none of it. */
const device = globalThis as {
  CardPayments?: CardPayments;
  /** Gets the address with which another app comes back to this one. */
  handleOpenURL?: (address: string) => void;
};

const noCardReader: ApiError = {
  status: 'WARNING',
  type: 'LBL.REPAIR',
  code: 'CARD_READER_INSTALL_NOTE',
  message: '',
};

/** Payments through the card-reader apps of phones and tablets. */
@Injectable({ providedIn: 'root' })
export class CardPaymentService {
  private readonly http = inject(HttpService);

  isAppInstall(provider: CardReader): Promise<boolean> {
    return this.use((plugin, done, failed) =>
      plugin.checkInstalled(provider, ({ installed }) => done(installed), failed),
    );
  }

  /** The card-reader app answers directly or by coming back with an address. */
  async createPayment(request: CardPaymentRequest): Promise<void> {
    await this.use<void>((plugin, done, failed) => {
      const onReturn = (address: string) => plugin.handleCallback(request.type, address, paid, failed);
      const paid = () => {
        // A later payment has put its own in place.
        if (device.handleOpenURL === onReturn) delete device.handleOpenURL;
        done();
      };
      device.handleOpenURL = onReturn;
      plugin.createPayment(request, paid, (error) => {
        if (error) failed(error);
      });
    });
  }

  /** Nothing when the shop has to authorise anew. */
  renewToken(): Promise<string | null> {
    return this.http.get('/payment/square/token/renew');
  }

  private use<T>(call: (plugin: CardPayments, done: (value: T) => void, failed: Failed) => void): Promise<T> {
    return new Promise((resolve, reject) => {
      if (device.CardPayments) call(device.CardPayments, resolve, reject);
      else reject(noCardReader);
    });
  }
}
