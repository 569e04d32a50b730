import type { Shop } from '#model/shop';
import type { Worker } from '#model/worker';
import { Access, type Hashed, workerTable } from '../frame/access.ts';
import type { Store } from '../frame/store.ts';
import { givePermissions } from '../rules/permissions.ts';
import { shopTable } from '../tables/shop.ts';

const shop: Omit<Shop, 'id'> = {
  companyName: 'Northside Auto Care',
  addressStreet: '2140 Northgate Boulevard',
  addressCity: 'Sacramento',
  addressState: 'CA',
  addressZip: '95833',
  addressCountry: 'US',
  phones: ['19165550100'],
  registrationNumber: 'ARD00281944',
  timezone: 'America/Los_Angeles',
  latitude: 38.6141,
  longtitude: -121.4732,
  metric: 'USA',
  metricCurrency: 'USD',
  subdomain: 'northside',
  logoHeader: '',
  status: 'A',
  taxLabor: 0,
  taxParts: 8.25,
  rateStandard: 95,
  rateDiagnostic: 110,
  rateOvertime: 140,
  invoiceTemplate: 'Classic',
  invoiceStaticText: 'All repairs carry a 12 month / 12,000 mile warranty on parts and labor.',
  invoiceFooter: 'Thank you for trusting Northside Auto Care.',
};

type Person = Pick<Worker, 'nameFirst' | 'nameLast' | 'phone' | 'role'>;

export const workers: Person[] = [
  { nameFirst: 'Grace', nameLast: 'Holloway', phone: '19165550101', role: 'ADMIN' },
  { nameFirst: 'Marcus', nameLast: 'Bell', phone: '19165550102', role: 'MANAGER' },
  { nameFirst: 'Dan', nameLast: 'Wu', phone: '19165550103', role: 'TECHNICIAN' },
  { nameFirst: 'Ana', nameLast: 'Ruiz', phone: '19165550104', role: 'TECHNICIAN' },
  { nameFirst: 'Sam', nameLast: 'Okoye', phone: '19165550105', role: 'TECHNICIAN' },
  { nameFirst: 'Priya', nameLast: 'Nair', phone: '19165550106', role: 'OTHER' },
];

export function seedShop(store: Store, passcode: Hashed): number {
  const access = new Access(store);
  const { id: shopId } = store.open(shopTable).insert(shop);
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
