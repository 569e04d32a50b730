import { dayCodes, type Shop } from '#model/shop';
import { Access, type Hashed, workerTable } from '../frame/access.ts';
import type { Store } from '../frame/store.ts';
import { givePermissions } from '../rules/permissions.ts';
import { configTable } from '../rules/shop-configs.ts';
import { newShop, shopTable, timetableTable } from '../tables/shop.ts';
import { workers } from './workers.ts';

/** The shop's clock goes on, wherever its server stands. */
export const timezone = 'America/Los_Angeles';

const shop: Omit<Shop, 'id'> = {
  ...newShop,
  companyName: 'Northside Auto Care',
  addressStreet: '2140 Northgate Boulevard',
  addressCity: 'Sacramento',
  addressState: 'CA',
  addressZip: '95833',
  addressCountry: 'US',
  phones: ['19165550100'],
  registrationNumber: 'ARD00281944',
  timezone,
  latitude: 38.6141,
  longtitude: -121.4732,
  metric: 'USA',
  metricCurrency: 'USD',
  subdomain: 'northside',
  taxLabor: 0,
  taxParts: 8.25,
  rateStandard: 95,
  rateDiagnostic: 110,
  rateOvertime: 140,
  invoiceTemplate: 'Classic',
  invoiceStaticText: 'All repairs carry a 12 month / 12,000 mile warranty on parts and labor.',
  invoiceFooter: 'Thank you for trusting Northside Auto Care.',
};

/** Open from Monday to Saturday noon. */
const workHours = dayCodes.map((dayCode) => {
  const [openTime, closeTime] = { SU: [null, null], SA: ['09:00', '13:00'] }[dayCode as string] ?? ['08:00', '17:30'];
  return { dayCode, openTime, closeTime };
});

export function seedShop(store: Store, passcode: Hashed): number {
  const access = new Access(store);
  const { id: shopId } = store.open(shopTable).insert(shop);
  store.open(timetableTable).insert({ id: shopId, shopId, workHours, holiday: null });
  const month = String(30 * 86_400_000);
  store.open(configTable).insert({ shopId, appArea: 'QUOTA_REPAIR', paramName: 'TIME_TO_LIVE', paramValue: month });
  for (const person of workers) {
    const { id, role } = store.open(workerTable).insert({
      ...person,
      shopId,
      email: `${person.nameFirst.toLowerCase()}@northside.example`,
      language: 'EN',
      confirmEmail: 'CONFIRMED',
    });
    givePermissions(store, id, role);
    access.keepPasscode(id, passcode);
  }
  const [phone] = shop.phones;
  const nobody = { nameFirst: '', nameLast: '', email: '', role: '', language: 'EN' };
  store.open(workerTable).insert({ ...nobody, shopId, phone, type: 'OP' });
  return shopId;
}
