import type { Integration } from '#model/integration';
import type { TechDocResult } from '#model/techdoc';
import { messageFor } from './message';

const card = { username: '1234', accountId: '7', status: 'ACTIVE', serviceUrl: 'https://library.example' };
const steps = ['page: 12', 'year: 2010', 'make: Ford', 'model: Focus', 'tree: Engine: Cooling', 'tree: Hoses'];
const chilton: TechDocResult = { sourceExtensionName: 'CHILTON', sourceExtensionData: steps };
const haynes: TechDocResult = {
  sourceExtensionName: 'HAYNES',
  sourceExtensionData: ['no colon'],
  sourceLink: 'https://haynes.example/1',
};
const array = [
  { year: '2010' },
  { make: 'Ford' },
  { model: 'Focus' },
  null,
  null,
  { tree: 'Engine' },
  { tree: 'Hoses' },
];

it.each([
  [
    'the library',
    chilton,
    card,
    { getCookieUrl: '/rest/techdoc/haynes/login', url: card.serviceUrl, page: '12', array },
  ],
  [
    'the library without a card',
    chilton,
    null,
    { getCookieUrl: '/rest/vehicle/techDocs/haynes/login', url: null, page: '12', array },
  ],
  [
    'the other library',
    haynes,
    card,
    { getCookieUrl: '/rest/techdoc/haynes/login', url: haynes.sourceLink, page: '', array: ['no colon'] },
  ],
])('tells the extension its way through %s', (_, document, link, expected) => {
  const message = messageFor(document, link as Integration | null, '/rest');
  expect({ ...message, array: JSON.parse(message.array) as unknown }).toMatchObject(expected);
});
