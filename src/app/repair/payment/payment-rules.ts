import { AppConstants } from '#core/settings/app-constants';
import { hasCents, type Mint } from '#model/currencies';
import { balanceOf, roundCents, toCents } from '#model/money';
import { readNumber } from '#model/numbers';
import type { Owner } from '#model/owner';
import type { CardPaymentRequest, CloverPaymentRequest, PartialPayment } from '#model/payment';
import type { Repair } from '#model/repair';

/** Colours the payment block: green is paid in full, orange a part of it, red nothing. */
export function paidState(paid: number, total: number): 'greenDiv' | 'orangeDiv' | 'redDiv' | '' {
  if (!paid) return total >= 0 ? 'redDiv' : '';
  return paid >= total ? 'greenDiv' : 'orangeDiv';
}

/** What a card is asked for: what was paid in full is only paid again as a whole. */
export const dueOf = (repair: Pick<Repair, 'totalAmount' | 'amountPaid'>, shop: Mint) =>
  Math.max(balanceOf(repair, shop), 0) || repair.totalAmount;

export function paidInParts(parts: Pick<PartialPayment, 'status' | 'amount'>[]): number {
  const completed = parts.filter(({ status }) => status === 'COMPLETED');
  return completed.reduce((sum, { amount }) => sum + toCents(amount ?? 0), 0) / 100;
}

/** An amount as somebody types it; null when nobody can pay that. An emptied field is nothing. */
export function typedAmount(text: string, money: Mint = {}): number | null {
  const amount = text.trim() ? readNumber(text, 'money') : 0;
  const payable = amount && (hasCents(money) ? roundCents(amount) : Math.round(amount));
  return payable === amount ? amount : null;
}

/** Label of how an amount is written. */
export const amountAdvice = (money: Mint) => (hasCents(money) ? 'LBL.REPAIR.NO_AMOUNT' : 'LBL.REPAIR.NO_WHOLE_AMOUNT');

/**
 * What an amount in the field may mean otherwise: another payment beside the one that is there, or a slip of the hand.
 * Where no work is listed yet, nobody knows what is due.
 */
export function doubtAbout(amount: number, { paid, total }: { paid: number; total: number }) {
  if (total > 0 && amount > total) return 'TOO_MUCH';
  const isMore = paid > 0 && amount > 0 && (total <= 0 || toCents(amount) <= toCents(total) - toCents(paid));
  return isMore ? 'ANOTHER' : undefined;
}

const PAYER_DOMAIN = 'payer.korvex.example';

/** The card companies insist on one. */
export const payerEmail = ({ email, phone }: Partial<Pick<Owner, 'email' | 'phone'>>) =>
  email || `${phone || 'customer'}@${PAYER_DOMAIN}`;

export function readerRequest(
  type: CardPaymentRequest['type'],
  { total, currency, email, car }: { total: number; currency: string; email: string; car: string },
): CardPaymentRequest {
  if (type === 'SQUARE') {
    const clientId = AppConstants.SquareId;
    // In the smallest coin, which isn't a cent everywhere.
    const amount = hasCents({ metricCurrency: currency }) ? toCents(total) : Math.round(total);
    return { type, data: { clientId, amount, currency, userInfo: email } };
  }
  const name = car || 'repair';
  const price = { unitPrice: total, quantity: '1.0', taxRate: '0.0', taxName: 'Tax' };
  return {
    type,
    data: {
      merchantEmail: '',
      payerEmail: email,
      currencyCode: currency,
      paymentTerms: 'DueOnReceipt',
      discountPercent: '0',
      itemList: { item: [{ name, description: name, ...price }] },
    },
  };
}

export function cloverRequest(
  repair: Repair,
  owner: Partial<Owner>,
  access: Pick<CloverPaymentRequest, 'host' | 'apiKey'>,
  shop: Mint,
): CloverPaymentRequest {
  const customer = {
    name: [owner.nameFirst, owner.nameLast].filter(Boolean).join(' '),
    address: owner.addressStreet ?? '',
    city: owner.addressCity ?? '',
    state: owner.addressState ?? '',
    zipcode: owner.addressZip ?? '',
    email: owner.email ?? '',
  };
  return {
    ...access,
    total: dueOf(repair, shop),
    taxAmount: (toCents(repair.taxesLabor) + toCents(repair.taxesParts)) / 100,
    orderType: 'default',
    merchantEmail: '',
    merchantPhone: '',
    repairId: String(repair.id),
    note: JSON.stringify({ customer }),
  };
}

const squareReasons: Record<string, string> = {
  not_logged_in: 'LBL.REPAIR.CARD_READER_SQUARE',
  USER_NOT_LOGGED_IN: 'LBL.REPAIR.CARD_READER_SQUARE',
  payment_canceled: 'LBL.REPAIR.CARD_READER_CANCELED',
  could_not_perform: 'LBL.REPAIR.CARD_READER_FAIL',
  INVALID_REQUEST: 'LBL.REPAIR.CARD_READER_FAIL',
};

/** Label of what went wrong in the Square app; the two systems name their codes differently. */
export function squareReason(failure: unknown, system: 'ANDROID' | 'IOS' | null): string {
  const { errorCode, code } = (failure ?? {}) as { errorCode?: string; code?: string };
  const reason = system === 'ANDROID' ? errorCode : system === 'IOS' ? code : undefined;
  return squareReasons[reason ?? ''] ?? 'LBL.REPAIR.CARD_READER_INSTALL_NOTE';
}
