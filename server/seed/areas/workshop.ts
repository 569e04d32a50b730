import type { ChatMessage, MessageMediaType } from '#model/chat';
import type { DeviceInfo } from '#model/device';
import type { DiagnosticType } from '#model/diagnostic';
import type { ShopSupplier } from '#model/supplier';
import { storesOf } from '../../catalogue/offers.ts';
import { workerTable } from '../../frame/access.ts';
import { chatTable } from '../../tables/chat.ts';
import { deviceTable } from '../../tables/device.ts';
import { inspectionTable, unchecked } from '../../tables/inspection.ts';
import { integrationTable } from '../../tables/integration.ts';
import { shopSupplierTable } from '../../tables/supplier.ts';
import type { Seed } from '../seed.ts';

const messages: [MessageMediaType, subject: string, message: string][] = [
  ['SMS', 'Appointment reminder', "Hi [customer's first name], we expect your [vehicle] tomorrow. [shop name]"],
  ['SMS', 'Parts have arrived', 'The parts for your [vehicle] are here. We start right away. [shop name]'],
  ['KVX_MSG', 'Thank you', "Thank you for your visit, [customer's first name]!"],
];

const tablet: Omit<DeviceInfo, 'workerId'> = {
  appType: 'SHOP-APP',
  browser: 'Chrome',
  browserAgent: '',
  browserVersion: '140',
  hardware: 'TABLET',
  platform: 'Android',
  platformVersion: '16',
  screenColor: 24,
  screenResolutionH: 1200,
  screenResolutionW: 1920,
  screenSizeH: 5.3,
  screenSizeW: 8.5,
  screenDiagonal: 10,
  hardwareBrand: 'Samsung',
  hardwareVersion: 'Galaxy Tab A9+',
  signLast: '',
};

type Account = Pick<ShopSupplier, 'supplierId' | 'status'> &
  Partial<Pick<ShopSupplier, 'preference' | 'locationId' | 'username'>>;

/** An account with one of the supplier's stores. */
const atStore = (supplierId: string, place = 0): Account => {
  const { locationId, name, address } = storesOf(supplierId)[place];
  return { supplierId, status: 'on', locationId, preference: supplierId === 'NAPA' ? `NAPA ${name}` : address };
};

const accounts: Account[] = [
  atStore('NAPA'),
  atStore('NAPA', 1),
  atStore('ADVN_DIR'),
  { supplierId: 'VALLEY_NEXP', status: 'on' },
  { supplierId: 'PARTSTECH', status: 'on', username: 'office@northside.example' },
  atStore('AZON'),
  atStore('ORLY'),
  { supplierId: 'WPAC_PRTC', status: 'on' },
  { supplierId: 'EBAY', status: 'on' },
  { supplierId: 'ROCK', status: 'off' },
];

const noAccess: Omit<ShopSupplier, 'id' | 'shopId' | 'supplierId' | 'status'> = {
  preference: null,
  username: null,
  password: null,
  subscriptionLevel: null,
  subscriptionCode: null,
  entryId: null,
  locationId: null,
  credentials: null,
};

const readings: Record<DiagnosticType, [price: number, hours: number]> = {
  SNAPSHOT: [25, 0.2],
  FREEZE: [25, 0.2],
  DTC: [45, 0.3],
  SMOG_CHECK: [35, 0.3],
  GRAPH: [60, 0.5],
};

/** What a shop has set up after its first weeks. */
const seed: Seed = (store, shopId) => {
  const unsent = { image: null, direction: 'TO_OWNER', status: 'RN', repairId: null } satisfies Partial<ChatMessage>;
  for (const [mediaType, subject, message] of messages) {
    const times = { timeSend: Date.now(), timeRead: null, timeDone: null };
    store.open(chatTable).insert({ ...unsent, ...times, mediaType, subject, message, shopId });
  }

  const [{ id: workerId }] = store.open(workerTable).find({ shopId });
  const signLast = new Date(Date.now() - 3_600_000).toISOString();
  const devices = store.open(deviceTable);
  const used = { shopId, workerId, signLast };
  devices.insert({ ...tablet, ...used, statusObd: 'OBDII-4471', appSysid: 'tablet-1' });
  const phone = { hardware: 'MOBILE', hardwareBrand: 'Google', hardwareVersion: 'Pixel 9' } as const;
  devices.insert({ ...tablet, ...phone, ...used, statusObd: 'Carista', appSysid: 'phone-1' });

  for (const [type, [price, hours]] of Object.entries(readings)) {
    const template = { title: `OBDII.${type}`, price, hours, vehicleId: 0, repairItemId: 0, dateCheck: null };
    store.open(inspectionTable).insert({ ...unchecked, ...template, shopId });
  }

  for (const account of accounts) store.open(shopSupplierTable).insert({ ...noAccess, ...account, shopId });

  const links = store.open(integrationTable);
  const unlinked = { shopId, username: null, accountId: null, serviceUrl: null, metaData: null };
  links.insert({ ...unlinked, service: 'CARFAX', packageName: 'CARFAX_PACKAGE', status: 'NOT_YET' });
  const card = '21180004217735';
  links.insert({
    ...unlinked,
    service: 'TECHDOC',
    packageName: 'CHILTON',
    status: 'ACTIVE',
    username: card,
    accountId: 'northside',
  });
};
export default seed;
