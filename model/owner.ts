import type { RepairStatus } from './repair.ts';
import type { Vehicle } from './vehicle.ts';

/** A quote without a customer belongs to this one. */
export const PLACEHOLDER_OWNER_ID = 1;

/** The customer, who owns vehicles. */
export interface Owner {
  id: number;
  nameFirst: string;
  nameLast: string;
  /** Digits with the calling code in front; one that begins with 'T' stands for no phone. */
  phone: string;
  email: string;
  emailUse?: string | null;
  phoneOs?: string | null;
  appId?: string | null;
  /** First access code for the customer app; one that begins with '<ps>' is temporary. */
  code?: string | null;
  birthday?: string | number | null;
  companyName: string;
  language: string;
  /** Another person to call. */
  otherName?: string | null;
  otherPhone?: string | null;
  addressStreet: string;
  addressCity: string;
  addressState: string;
  addressZip: string;
  addressCountry?: string | null;
  shopLink?: string | null;
  /** Only where one customer is read: another one with the same number, which is kept in another form here. */
  phoneHolder?: string;
  /** Only in answers of the customer search. */
  vehicles?: Vehicle[];
}

/** Whoever a caller's number may belong to. */
export interface FoundOwner extends Owner {
  /** It stands on their records, too. */
  others?: Owner[];
}

/** A wrong phone or e-mail address was corrected, and the links that went there have ended. */
export interface CorrectedOwner extends Owner {
  /** An open order or quote of theirs, which has a new one. */
  newLinkTo?: number;
}

/** Empty for a customer without one: what stands for no phone is none. */
export const realPhone = (phone: string | null | undefined): string => (phone?.startsWith('T') ? '' : (phone ?? ''));

/** How they hear at once of something that nobody has written: nothing without a phone and an e-mail address. */
export function wayTo({ phone, email }: Pick<Owner, 'phone' | 'email'>) {
  const number = realPhone(phone);
  if (number) return { mediaType: 'PUSH_NTF', to: number } as const;
  return email ? ({ mediaType: 'EMAIL', to: email } as const) : undefined;
}

/** What ties an owner to the shop: the customer's parts prices and labor rates. */
export interface OwnerConnection {
  id: number | null;
  ownerId: number;
  shopId: number;
  dateInit: string | null;
  feedback: string | null;
  numberVisits: number | null;
  pricecalcId: number | null;
  rate: string | null;
  /** Without it the shop's own rates apply. */
  shopRateId: number | null;
  status: string | null;
}

/** The finished repairs that leave the reports with a customer or a vehicle. */
export interface FinishedAlong {
  count: number;
  /** Their totals, with the currency. */
  amount: string;
  /** On its quotes. */
  paid: string;
  /** Hours on its other repairs that nobody was paid yet, by technician: they count then. */
  unpaid: string;
}
/** Before a customer is deleted, or only the vehicle on the screen. */
export interface Removable {
  owner: FinishedAlong;
  vehicle?: FinishedAlong;
}

/** Body of the customer search; an empty text is no condition. */
export interface OwnerVehiclesFilter {
  ownerNameFirst: string;
  ownerNameLast: string;
  ownerPhone: string;
  repairStatus: RepairStatus | '';
  vehicleLicensePlate: string;
  vehicleModelMake: string;
  vehicleModelName: string;
  vehicleModelYear: string;
  vehicleVin: string;
}

export const ownerSortOrders = [
  { code: 'NO_SORT', icon: 'glyphicon-time', label: 'LBL.CUSTOMER.NO_SORT' },
  { code: 'LAST_NAME_ASC', icon: 'glyphicon-sort-by-alphabet', label: 'LBL.CUSTOMER.LAST_NAME_ASC' },
  { code: 'LAST_NAME_DESC', icon: 'glyphicon-sort-by-alphabet-alt', label: 'LBL.CUSTOMER.LAST_NAME_DESC' },
] as const;
export type OwnerSortOrder = (typeof ownerSortOrders)[number];
export type OwnerSortCode = OwnerSortOrder['code'];
