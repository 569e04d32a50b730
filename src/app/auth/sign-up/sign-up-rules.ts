import { phoneDigits } from '#core/phone/phone-format';
import type { Shop, ShopSearchRequest, ShopSignupRequest, TimeZoneEntry } from '#model/shop';
import type { NewWorkerRequest, Worker } from '#model/worker';

/** What a newcomer types: phones with the calling code in front. */
export interface SignUpModel {
  countryCode: string;
  /** Of the screen, and of the new worker. */
  language: string;
  firstName: string;
  lastName: string;
  phoneNumber: string;
  email: string;
  password: string;
  confirmPassword: string;
  companyName: string;
  officePhone: string;
  shopAddress: string;
  /** Empty in a country without any. */
  timezone: string;
  addressCity: string;
  /** Empty outside the USA. */
  addressState: string;
  addressZip: string;
}

/** Most shops are where somebody signs up for them. */
export function ownZoneFirst(zones: TimeZoneEntry[], device = zoneOf(undefined)): TimeZoneEntry[] {
  const own = zones.find(({ zoneId }) => zoneOf(zoneId) === device);
  return own ? [own, ...zones.filter((zone) => zone !== own)] : zones;
}

/** Some have several names, of which a browser always gives the same. */
const zoneOf = (timeZone: string | undefined) => new Intl.DateTimeFormat('en', { timeZone }).resolvedOptions().timeZone;

export function emptySignUp(language: string): SignUpModel {
  return {
    countryCode: '',
    language,
    firstName: '',
    lastName: '',
    phoneNumber: '',
    email: '',
    password: '',
    confirmPassword: '',
    companyName: '',
    officePhone: '',
    shopAddress: '',
    timezone: '',
    addressCity: '',
    addressState: '',
    addressZip: '',
  };
}

function addressOf({ countryCode, shopAddress, addressCity, addressZip, companyName }: SignUpModel) {
  return { addressCity, addressCountry: countryCode, addressStreet: shopAddress, addressZip, companyName };
}

export function searchRequest(model: SignUpModel): ShopSearchRequest {
  const { addressState, officePhone } = model;
  return { ...addressOf(model), addressState: addressState.toLowerCase() || null, phoneNumber: officePhone };
}

export function shopRequest(model: SignUpModel): ShopSignupRequest {
  const { addressState, email, firstName, lastName, officePhone, phoneNumber, password, timezone, language } = model;
  return {
    ...addressOf(model),
    addressState,
    email,
    nameFirst: firstName,
    nameLast: lastName,
    officePhoneNumber: phoneDigits(officePhone || phoneNumber),
    passcode: password,
    timezone: timezone || null,
    workerLanguage: language,
    workerPhoneNumber: phoneDigits(phoneNumber),
  };
}

export function workerRequest(model: SignUpModel, shopId: number): NewWorkerRequest {
  const { email, firstName, lastName, password, phoneNumber, language } = model;
  const names = { nameFirst: firstName, nameLast: lastName };
  return { email, ...names, passcode: password, phone: phoneDigits(phoneNumber), shopId, language };
}

export interface ExistingWorkerNotice {
  title: string;
  workerData: Worker;
}

/** Who stands in the way of a second account, found by the newcomer's own data or by the office phone. */
export function existingWorker(
  { phoneNumber, email }: SignUpModel,
  own: Worker | null,
  office: Worker | null,
): ExistingWorkerNotice | null {
  const byPhone = 'LBL.SC.WORKER_EXIST.TITLE_PHONE';
  if (own?.phone && own.phone === phoneNumber) return { title: byPhone, workerData: own };
  if (own?.email && own.email === email) return { title: 'LBL.SC.WORKER_EXIST.TITLE_EMAIL', workerData: own };
  return office?.phone && office.email ? { title: byPhone, workerData: office } : null;
}

/** The choice between the shops found and the one typed, which has no id yet. */
export type ShopChoice = Shop | ShopSearchRequest;

export function isKnown(choice: ShopChoice): choice is Shop {
  return 'id' in choice;
}

const USUAL_EMAIL = /^\w+(?:[.-]\w+)*@\w+(?:[.-]\w+)*\.\w{2,}$/;

export function validateEmail(email: string): boolean {
  return USUAL_EMAIL.test(email);
}
