import { applyPhoneMask } from '#model/phone';
import { knowCountries } from './known-countries';
import { formatPhone, isPartialPhone, phoneText, withCallingCode, withEitherCode } from './phone-format';

describe('phone format', () => {
  it.each([
    ['(###) ###-####', '555', '(555'],
    ['(###) ###-####', '5551', '(555) 1'],
    ['(###) ###-####', '555123456789', '(555) 123-4567'],
    ['', '555', ''],
  ])('writes the digits into the mask %s', (mask, digits, text) => {
    expect(applyPhoneMask(mask, digits)).toBe(text);
  });

  it.each([
    ['555-123-4567', false, '(555) 123-4567'],
    ['15551234567', false, '+1 (555) 123-4567'],
    ['380 50 123 4567', false, '+380 (50) 123-4567'],
    ['12345', false, '12345'],
    ['', false, ''],
    ['T-15551234567', false, '*Phone Number is blank but highly desired '],
    ['1 555 123 4567', true, '(555) 123-4567'],
    ['5551', true, '(555) 1'],
  ])('shows %s (last ten: %s) as %s', (value, lastTen, text) => {
    expect(formatPhone(value, lastTen)).toBe(text);
  });

  const usa = { id: 1, code: 'US', name: '', phoneCode: '1', phoneLength: 10 };

  it.each([
    ['525512345678', '+52 55 1234 5678', '55 1234 5678'],
    ['551133334444', '+55 (11) 3333-4444', '(11) 3333-4444'],
    ['4721234567', '+47 212 34 567', '212 34 567'],
    ['5511987654321', '+55 (11) 98765-4321', '(11) 98765-4321'],
    ['56912345678', '+56 9 1234 5678', '9 1234 5678'],
    ['380501234567', '+380 (50) 123-4567', '50 123 45 67'],
  ])('shows %s as its country writes it', (phone, whole, national) => {
    const countries: [string, string, number, string?][] = [
      ['52', '## #### ####', 10],
      ['55', '+55 (##) #####-####', 11, '(##) ####-####'],
      ['47', '### ## ###', 8],
      ['56', '# #### ####', 9],
      ['380', '## ### ## ##', 9],
    ];
    knowCountries(
      countries.map(([phoneCode, phoneMask, phoneLength, landlineMask]) => ({
        ...usa,
        ...{ phoneCode, phoneMask, phoneLength, landlineMask },
      })),
    );
    expect([formatPhone(phone), formatPhone(phone, true)]).toEqual([whole, national]);
    knowCountries([]);
  });

  it.each([
    ['MX', '15551234567', '+1 (555) 123-4567'],
    ['MX', '525512345678', '55 1234 5678'],
    ['US', '15551234567', '(555) 123-4567'],
    ['US', '5551234567', '(555) 123-4567'],
    ['US', '525512345678', '+52 55 1234 5678'],
    ['US', '380501234567', '+380 (50) 123-4567'],
    ['FR', '33612345678', '06 12 34 56 78'],
    ['DE', '4989859999', '0898 59999'],
    ['US', '4989859999', '(498) 985-9999'],
    ['FR', 'T-33612345678', '*Phone Number is blank but highly desired '],
    ['US', '', ''],
  ])('shows in %s the number %s as %s', (home, phone, text) => {
    const france = { ...usa, code: 'FR', phoneCode: '33', phoneMask: '# ## ## ## ##', phoneLength: 9 };
    const germany = { ...usa, code: 'DE', phoneCode: '49', phoneMask: '### #######' };
    knowCountries([usa, { ...usa, code: 'MX', phoneCode: '52', phoneMask: '## #### ####' }, france, germany]);
    expect(phoneText(phone, home)).toBe(text);
    knowCountries([]);
  });

  it.each([
    ['(555) 014-2231', '15550142231'],
    ['+1 (555) 014-2231', '15550142231'],
    ['+65 9123 4567', '6591234567'],
    ['555', '555'],
  ])('reads the phone %s as %s', (typed, phone) => {
    expect(withCallingCode(typed, usa)).toBe(phone);
  });

  it.each([
    ['(916) 555-0199', '19165550199'],
    ['+52 55 1234 9999', '525512349999'],
    ['525512349999', '525512349999'],
  ])('reads %s, typed in place of a Mexican number in the USA, as %s', (typed, phone) => {
    knowCountries([{ ...usa, phoneCode: '52' }]);
    expect(withEitherCode(typed, '525512345678', usa)).toBe(phone);
    knowCountries([]);
  });

  it.each([
    ['8899', true],
    ['1916555', true],
    ['19165550110', false],
    ['5255123456', false],
    ['52551234', true],
    ['4930123456', false],
    ['8005550', true],
  ])('knows whether %s is half a phone number: %s', (phone, isPartial) => {
    const mexico = { ...usa, phoneCode: '52' };
    const germany = { ...usa, phoneCode: '49', phoneLength: 11 };
    expect(isPartialPhone(phone, [usa, mexico, germany])).toBe(isPartial);
  });
});
