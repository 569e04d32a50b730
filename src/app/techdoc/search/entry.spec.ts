import type { TechDocResult } from '#model/techdoc';
import { type Equipment, lacksOf, markWords, prepareEntry } from './entry';

const everything: Equipment = { isDevice: false, isChrome: true, hasExtension: true, hasCard: true };

it.each([
  ['Fit the Brake PADs', 'brake pads', 'Fit the <b>Brake</b> <b>PADs</b>'],
  ['a padlock, a pad', 'pad', 'a padlock, a <b>pad</b>'],
  ['v1.5 or v1x5 (dry)', '1.5 v1.5 (dry', '<b>v1.5</b> or v1x5 <b>(dry</b>)'],
  ['<i title="pad">pad</i> &amp; amp', 'pad amp', '<i title="pad"><b>pad</b></i> &amp; <b>amp</b>'],
  ['5 < 6 pads', 'pads', '5 < 6 <b>pads</b>'],
])('marks in %o the words of %o', (snippet, keyword, expected) => {
  expect(markWords(snippet, keyword)).toBe(expected);
});

it('reads what a bulletin says of itself', () => {
  const snippet = 'tsb_number: 10-045 tsb_type: Recall issue_date: 2019-05-01 Water\n leaks file:///a/b.pdf x y in';
  const options = { keyword: 'water', equipment: everything, absoluteUrl: '', translate: (key: string) => `[${key}]` };
  expect(prepareEntry({ type: 'bulletin', source: 'CMD', title: 'Leaks', snippet }, options)).toMatchObject({
    bulletinTitle: ' # 10-045',
    path: ['[TECHDOC.FILTER_SOURCE.CMD]', '[Techinal Bulletins]', 'Recall', '2019-05-01'],
    snippet: expect.stringMatching(/^\[TECHDOC.BULLETIN.TSB_NUMBER\]: 10-045 .* Water leaks <br>in$/),
  });
});

it.each<[string, TechDocResult, Partial<Equipment>, string[]]>([
  ["the provider's manual", { source: 'MOTOR' }, { isChrome: false, hasExtension: false, hasCard: false }, []],
  ['a code', { source: 'CL', type: 'obd' }, { isChrome: false, hasExtension: false }, []],
  ['a free bulletin', { source: 'CMD', type: 'bulletin' }, { isChrome: false, hasCard: false }, []],
  ["a library's manual", { source: 'HN' }, { isChrome: false, hasExtension: false }, ['needChrome']],
  [
    "another library's manual",
    { source: 'CL', sourceExtensionName: 'CHILTON' },
    { hasExtension: false, hasCard: false },
    ['needExtension', 'needChiltonCard'],
  ],
  [
    'the same in the installed app',
    { source: 'CL', sourceExtensionName: 'CHILTON' },
    { isDevice: true, isChrome: false, hasExtension: false, hasCard: false },
    ['needChiltonCard'],
  ],
])('says what is missing for %s', (_, document, equipment, expected) => {
  expect(lacksOf(document, { ...everything, ...equipment })).toEqual(expected);
});
