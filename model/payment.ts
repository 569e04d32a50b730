import type { PaymentMethod } from './repair.ts';

/** The shop's card-payment provider; 'NULL' for none. */
export const paymentProviders = ['PAYPAL', 'SQUARE', 'CLOVER', 'NULL'] as const;
export type PaymentProvider = (typeof paymentProviders)[number];

/** The shop's access to Square, kept as a setting. */
export interface SquareAccess {
  access_token: string;
  token_type: string;
  expires_at: string;
  merchant_id: string;
}

export interface CloverAccess {
  clientAPIKey: string;
}

export type PartialPaymentMethod = Extract<PaymentMethod, 'CASH' | 'CHECK' | 'CCARD' | 'DCARD'>;

export const payerTypes = ['OWNER', 'FAMILY', 'INSURANCE', 'OTHER'] as const;
export type PayerType = (typeof payerTypes)[number];

export const partialPaymentStatuses = ['COMPLETED', 'HOLD', 'IN_PROCESS', 'FAILED'] as const;
/** Only completed parts count as paid. */
export type PartialPaymentStatus = (typeof partialPaymentStatuses)[number];

/** One part of a split payment. */
export interface PartialPayment {
  id: number | null;
  repairId: number;
  paymentMethod: PartialPaymentMethod;
  payerType: PayerType;
  amount: number | null;
  payerName: string | null;
  payerId: string | null;
  notes: string | null;
  status: PartialPaymentStatus;
  paymentTime: number;
}

/** Handed to the card-reader app on the device. */
export type CardPaymentRequest =
  | {
      type: 'PAYPAL';
      data: {
        merchantEmail: string;
        payerEmail: string;
        currencyCode: string;
        paymentTerms: string;
        discountPercent: string;
        itemList: { item: CardPaymentItem[] };
      };
    }
  | {
      type: 'SQUARE';
      data: {
        clientId: string;
        /** Cents. */
        amount: number;
        currency: string;
        userInfo: string;
      };
    };

export interface CardPaymentItem {
  name: string;
  description: string;
  unitPrice: number | string;
  quantity: string;
  taxRate: string;
  taxName: string;
}

export interface CloverPaymentRequest {
  total: number;
  taxAmount: number;
  /** Where Clover reports back to. */
  host: string;
  orderType: string;
  merchantEmail: string;
  merchantPhone: string;
  repairId: string;
  apiKey: string;
  /** The customer, as JSON text. */
  note: string;
}

export interface CloverPaymentAnswer {
  success: boolean;
  /** The payment page. */
  location: string | null;
}
