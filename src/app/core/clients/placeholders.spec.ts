import { fillPlaceholders, type ReplacementData } from './placeholders';

const labels: Record<string, string> = { 'REPAIR.STATUS.F': 'Finished' };
const translate = (key: string) => labels[key] ?? key.replace('LBL.COMMC_PAGE.', '').replaceAll('_', ' ');

const data = {
  owner: { nameFirst: 'Ana', nameLast: 'Diaz', phone: '15551234567' },
  vehicle: { modelYear: 2015, modelMake: 'Honda', modelName: 'Civic', odometer: 123456, averageMileage: 0 },
  repair: { id: 12, invoice: null, status: 'F', description: 'Costs $& more', totalAmount: 0, discountLabor: 0 },
  shop: { companyName: 'Korvex', addressCity: 'Reno', phones: ['1', '2'] },
  repairLink: 'https://long',
} as unknown as ReplacementData;

describe('placeholders', () => {
  it.each([
    ['[customer name], yes [customer name]', {}, 'Diaz Ana, yes Diaz Ana'],
    ['[Customer Name]', {}, '[Customer Name]'],
    ['[customer phone]', {}, '15551234567'],
    ['[customer phone]', { owner: { phone: 'T-15551234567' } }, '[customer phone]'],
    ['[vehicle]', {}, '2015, Honda Civic'],
    ['[repair number] [repair status] [repair desc]', {}, '12 Finished Costs $& more'],
    ['[total amount] [discount labor]', {}, '0 [discount labor]'],
    ['[odometer] [milage]', {}, '198,683 [milage]'],
    ['[comp addr] [comp phones] [tech]', {}, '[comp addr] 1 2 [tech]'],
    ['[public link]', {}, '[public link]'],
    ['[public link]', { ownerPubtoken: { token: 't' } }, 'https://long'],
    ['[public link]', { ownerPubtoken: { token: 't' }, repair: { id: 1, customerUrl: 'https://own' } }, 'https://own'],
    ['[repair start time]', { repair: { timeStarted: new Date(2024, 0, 5, 23).getTime() } }, '2024-01-05'],
    [null, {}, ''],
  ])('fills %s', (text, changes, filled) => {
    const changed = { ...data, ...changes } as ReplacementData;
    expect(fillPlaceholders(text, changed, { translate, distanceUnit: 'km' })).toBe(filled);
  });
});
