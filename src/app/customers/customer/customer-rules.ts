import { phoneDigits } from '#core/phone/phone-format';
import { type Owner, type OwnerConnection, realPhone } from '#model/owner';

export { isPartialPhone } from '#core/phone/phone-format';

/** What the customer's form edits; empty texts for what is not there. */
export interface CustomerFormValue {
  nameFirst: string;
  email: string;
  nameLast: string;
  /** Calling code and number, digits only; empty for a customer without a phone. */
  ownerPhone: string;
  addressStreet: string;
  addressCity: string;
  addressState: string;
  addressZip: string;
  companyName: string;
  language: string;
  otherPhone: string;
  otherName: string;
}

/** The customer's own prices with this shop, as the form's choices hold them. */
export interface CustomerPrices {
  priceCalc: string;
  /** Empty for the shop's own rates. */
  shopRateId: string;
}

export const emptyCustomer: CustomerFormValue = {
  nameFirst: '',
  email: '',
  nameLast: '',
  ownerPhone: '',
  addressStreet: '',
  addressCity: '',
  addressState: '',
  addressZip: '',
  companyName: '',
  language: '',
  otherPhone: '',
  otherName: '',
};

/** Nothing in it says who is meant. */
export function isNobody({ language: _, ...rest }: CustomerFormValue): boolean {
  return Object.values(rest).every((text) => !text.trim());
}

export function customerOf(owner: Partial<Owner>): CustomerFormValue {
  const known = Object.keys(emptyCustomer).map((field) => [field, String(owner[field as keyof Owner] ?? '')]);
  return {
    ...(Object.fromEntries(known) as unknown as CustomerFormValue),
    ownerPhone: realPhone(owner.phone),
  };
}

export function pricesOf({ pricecalcId, shopRateId }: Pick<OwnerConnection, 'pricecalcId' | 'shopRateId'>) {
  return { priceCalc: String(pricecalcId ?? ''), shopRateId: String(shopRateId ?? '') } satisfies CustomerPrices;
}

/** Form fields under the names of the record. An emptied phone takes none away. */
export function ownerChanges({ ownerPhone = '', ...rest }: Partial<CustomerFormValue>): Partial<Owner> {
  const phone = phoneDigits(ownerPhone);
  // A name with a blank before it can't be found.
  const texts = Object.fromEntries(Object.entries(rest).map(([field, text]) => [field, text.trim()]));
  return phone ? { ...texts, phone } : texts;
}

/** The code is temporary: the customer app asks for another one. */
export function newOwner(customer: CustomerFormValue, language: string, now: number): Partial<Owner> {
  const record = ownerChanges(customer);
  return {
    ...record,
    // The server makes up a number for none.
    phone: (record.phone ?? null)!,
    language: customer.language || language,
    phoneOs: 'temp',
    appId: 'temp',
    code: `<ps>${String(now).slice(-4)}`,
  };
}

export function connectionChanges({ priceCalc, shopRateId }: Partial<CustomerPrices>): Partial<OwnerConnection> {
  return {
    ...(priceCalc === undefined ? {} : { pricecalcId: Number(priceCalc) || null }),
    ...(shopRateId === undefined ? {} : { shopRateId: Number(shopRateId) || null }),
  };
}
