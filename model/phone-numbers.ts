import {
  AsYouType,
  type CountryCode,
  parsePhoneNumberFromString as parse,
  type PhoneNumber,
} from 'libphonenumber-js/min';
import type { Country } from './country.ts';
import { dialled } from './phone.ts';

// Lengths, leading zeros and layouts of all countries are many: a client loads this once a phone is typed.

type Home = Pick<Country, 'code' | 'phoneCode' | 'phoneLength'>;

const digitsOf = (phone: string) => phone.replace(/\D/g, '');
const digitsIn = (number: PhoneNumber) => digitsOf(number.number);

const read = (typed: string, home?: Home) => parse(typed, home?.code as CountryCode | undefined);

const OLD_MOBILE = /^(?:0?1|04[45])(\d{10})$/;

/** A number with its calling code in front. */
function named(digits: string, home?: Home): PhoneNumber | undefined {
  const number = read(`+${digits}`);
  // Old North American ones lack the code: they are no shorter ones from elsewhere.
  const isOwn = (home?.phoneCode ?? '1') === '1' && digits.length === 10 && number && digitsIn(number) !== digits;
  return number?.isValid() && !isOwn ? number : undefined;
}

/**
 * A phone as records hold it: digits with the calling code in front, and without the zero that is dialled only within
 * a country. It may have been typed in any way that is usual at home; what is no whole number keeps its digits.
 */
export function wholePhone(typed: string, home?: Home): string {
  const text = dialled(typed, home);
  const digits = digitsOf(text.replace('(0)', ''));
  const isNamed = text.includes('+');
  // Mexican mobiles were once called with more digits in front.
  const [, mobile] =
    (/^521(\d{10})$/.exec(digits) ?? (!isNamed && home?.code === 'MX' && OLD_MOBILE.exec(digits))) || [];
  if (mobile) return `52${mobile}`;
  const own = isNamed ? undefined : read(text, home);
  // Where lengths differ, a long one without the zero that is dialled at home begins with the code.
  const lacksZero = digits.length > 10 && !digits.startsWith('0') && !!own?.formatNational().match(/^\D*0/);
  const isLong = !!home && (lacksZero || digits.length > Number(home.phoneLength));
  const hasCode = isLong && digits.startsWith(home.phoneCode);
  const number = own?.isPossible() && !hasCode ? own : named(digits, home);
  return number ? digitsIn(number) : digits;
}

/** Whether a zero is dialled before numbers at home, which no record has. */
function hasTrunkZero(home?: Home): boolean {
  const typing = new AsYouType(home?.code as CountryCode | undefined);
  typing.input('01');
  return typing.getNumberValue() === `+${home?.phoneCode}1`;
}

/** So many digits are the last ones of a number, and no way abroad. */
const LAST_DIGITS = 4;

/** What stored numbers hold of one that may be typed in part. */
export function searchedPhone(sent: unknown, home?: Home): string {
  const text = String(sent ?? '');
  const typed = digitsOf(text).length > LAST_DIGITS ? dialled(text, home) : text;
  const digits = digitsOf(typed);
  const [, mobile] = (home?.code === 'MX' && OLD_MOBILE.exec(digits)) || [];
  // Where lengths differ, one with its calling code looks like a longer one without.
  const isCoded = !!home && digits.startsWith(home.phoneCode) && wholePhone(typed, home) === digits;
  const number = (isCoded && named(digits, home)) || read(typed, home);
  if (mobile || number?.isValid()) return mobile ?? number!.nationalNumber;
  return hasTrunkZero(home) ? digits.replace(/^0/, '') : digits;
}

/** As people at home write it; only numbers from elsewhere need their calling code. */
export function writtenPhone(digits: string, home?: Home): string {
  const number = named(digits, home) ?? [read(digits, home), read(`+${digits}`)].find((other) => other?.isPossible());
  if (!number) return digits && `+${digits}`;
  const isAtHome = number.countryCallingCode === (home?.phoneCode ?? '1');
  const national = number.formatNational();
  // One of a length that has no layout there would lack the zero that is dialled before it.
  return isAtHome && national !== number.nationalNumber ? national : number.formatInternational();
}
