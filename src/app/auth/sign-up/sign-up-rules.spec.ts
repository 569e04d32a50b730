import type { Worker } from '#model/worker';
import {
  emptySignUp,
  existingWorker,
  ownZoneFirst,
  searchRequest,
  shopRequest,
  validateEmail,
  workerRequest,
} from './sign-up-rules';

const model = {
  ...emptySignUp('ES'),
  countryCode: 'US',
  phoneNumber: '19165550777',
  email: 'ann@lee.example',
  password: 'open',
  companyName: "Lee's",
  addressState: 'CA',
};

it('tells the server of the office phone, and in which form it reads the state', () => {
  const withOffice = { ...model, officePhone: '19165550100' };
  expect(searchRequest(withOffice)).toMatchObject({ addressState: 'ca', phoneNumber: '19165550100' });
  expect(searchRequest({ ...model, addressState: '' }).addressState).toBeNull();
  expect(shopRequest(withOffice)).toMatchObject({
    addressState: 'CA',
    officePhoneNumber: '19165550100',
    workerPhoneNumber: '19165550777',
    workerLanguage: 'ES',
    timezone: null,
  });
  expect(shopRequest(model).officePhoneNumber).toBe('19165550777');
  expect(workerRequest(model, 7)).toMatchObject({ phone: '19165550777', passcode: 'open', shopId: 7, language: 'ES' });
});

it.each([
  ['Europe/Moscow', 'Europe/Moscow,Asia/Anadyr,Asia/Calcutta'],
  [
    new Intl.DateTimeFormat('en', { timeZone: 'Asia/Kolkata' }).resolvedOptions().timeZone,
    'Asia/Calcutta,Asia/Anadyr,Europe/Moscow',
  ],
  ['Europe/Paris', 'Asia/Anadyr,Europe/Moscow,Asia/Calcutta'],
])('offers the zone of a device in %s first', (device, order) => {
  const zones = ['Asia/Anadyr', 'Europe/Moscow', 'Asia/Calcutta'].map((zoneId) => ({ zoneId, zoneName: '' }));
  expect(
    ownZoneFirst(zones, device)
      .map(({ zoneId }) => zoneId)
      .join(),
  ).toBe(order);
});

it.each([
  ['nobody', null, null, undefined],
  ['the own phone', { phone: model.phoneNumber, email: 'other' }, null, 'TITLE_PHONE'],
  ['the own e-mail address', { phone: '1', email: model.email }, null, 'TITLE_EMAIL'],
  ['an e-mail address spelled otherwise', { phone: '1', email: 'Ann@lee.example' }, null, undefined],
  ['the office phone', null, { phone: '2', email: 'b' }, 'TITLE_PHONE'],
  ['an office phone that nobody signs in with', null, { phone: '2', email: '' }, undefined],
])('finds an account by %s', (_case, own, office, title) => {
  const found = existingWorker(model, own as Worker | null, office as Worker | null);
  expect(found?.title.split('.').pop()).toBe(title);
});

it.each([
  ['ann.lee-2@mail.example.co', true],
  ['ann@lee.info', true],
  ['ann@lee', false],
  // Takes a careless pattern longer than the test may last.
  ['a'.repeat(5000), false],
])('knows the usual look of an e-mail address', (address, isUsual) => {
  expect(validateEmail(address)).toBe(isUsual);
});
