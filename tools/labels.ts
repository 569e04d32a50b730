import { globSync, readFileSync } from 'node:fs';
import { basename } from 'node:path';
import { diagnosticTypes } from '#model/diagnostic';
import { repairItemTypes } from '#model/line-kinds';
import { isIncome, orderStatuses } from '#model/part-order';
import { partialPaymentStatuses, payerTypes } from '#model/payment';
import { paymentMethods, repairItemStatuses, repairOrderStatuses } from '#model/repair';
import { reportTypes } from '#model/report';
import { dayCodes } from '#model/shop';
import { specificationSystems } from '#model/vehicle-specification';
import { workflowSteps } from '#model/workflow';
import { isForClients } from '../server/frame/labels.ts';
import { defaultsOf } from '../server/frame/modules.ts';
import { tables } from '../server/frame/store.ts';
import { toKey } from '../src/app/data-and-analytics/recovery/described-fields.ts';

// Every label key in the code has a text in every language, also one that is put together from a code.

const LANGUAGES = ['EN', 'ES', 'PT'];
const KEY = /(['"`])([A-Z][A-Z0-9_-]*(?:\.[A-Z0-9][A-Za-z0-9_-]*)+)\1/g;
/** The beginning of a key that goes on with a code. */
const BUILT = /(?:'([A-Z][A-Z0-9_-]*\.[A-Z0-9_.-]*)' \+|`([A-Z][A-Z0-9_-]*\.[A-Z0-9_.-]*)\$\{)/g;
await defaultsOf('server/resources');
const bins = [...tables.values()].flatMap(({ bin }) => bin ?? []);
/** The cars' own data name more of these. */
const SPECIFICATIONS = 'LBL.SPEC_MAIN_PAGE.';
/** What such keys go on with. */
const CODES: Record<string, readonly string[]> = {
  'LBL.AUTOPART.ORDER_STATUS.': orderStatuses
    .filter((status) => !isIncome({ status }))
    .map((status) => status.toUpperCase()),
  'LBL.CONF_HOURS.': dayCodes,
  'LBL.CONF_TMPL.': diagnosticTypes,
  'LBL.PAYMENT_PAYER.': payerTypes,
  'LBL.PAYMENT_STATUS.': partialPaymentStatuses,
  'LBL.RACES.STEP.': workflowSteps,
  // The first two say whose or what a record was.
  'LBL.RECOVERY.': ['CUSTOMER', 'VEHICLE', ...bins.flatMap(({ fields }) => fields.map(toKey))],
  'LBL.REPAIR.': paymentMethods.filter((method) => method !== 'SPLITP'),
  'LBL.REPAIR.PLACEHOLDER_': repairItemTypes,
  'LBL.REPAIR_LEGEND.': repairOrderStatuses,
  'LBL.REPORT.TABLES_TYPES.': reportTypes,
  [SPECIFICATIONS]: specificationSystems,
  'RECOVERY.RECORD_TYPE.': bins.map(({ kind }) => kind),
  'REPAIR.STATUS.': ['Q', ...repairOrderStatuses, 'CF'],
  'REPAIR_ITEM.STATUS.': repairItemStatuses,
  'REPAIR_ITEM.TYPE.': repairItemTypes,
};
/** Dotted capitals that are no labels: areas and parameters of the shop's settings, codes of reports and the like. */
const NOT_LABELS = /^(CREADER|CST|SH|SC|IMAGE|QBO|OBDII|SYSTEM\.APP)\b/;
/** The server's short ways to a group, such as `word('CUSTOMER')`, and the groups that its file takes them from. */
const SHORT = /\b(?:words?|name)\('([A-Z][\w.-]*)'/g;
const SHORT_GROUP = /`([A-Z][\w.-]*)\$\{(?:code|name)\}`/g;

const faults: string[] = [];

const english = new Map<string, string>();
/** The file of each group, such as "LBL.REPAIR". */
const homes = new Map<string, string>();
for (const file of globSync('server/dictionary/*.json')) {
  type Texts = Record<string, Record<string, string>>;
  for (const [key, texts] of Object.entries(JSON.parse(readFileSync(file, 'utf8')) as Texts)) {
    if (english.has(key)) faults.push(`${key} stands twice (${basename(file)})`);
    for (const language of LANGUAGES) if (!texts[language]) faults.push(`${key} lacks a text in ${language}`);
    english.set(key, texts.EN);
    const group = /^[A-Z][\w-]*\.[\w-]+(?=\.)/.exec(key)?.[0];
    if (!group) continue;
    if (!homes.has(group)) homes.set(group, file);
    else if (homes.get(group) !== file) faults.push(`${key} stands apart from its group (${basename(file)})`);
  }
}
const groups = new Set<string>();
for (const key of english.keys()) {
  const parts = key.split('.');
  for (let length = 1; length < parts.length; length++) groups.add(parts.slice(0, length).join('.'));
}
for (const key of english.keys()) if (groups.has(key)) faults.push(`${key} is both a text and a group`);
for (const file of globSync(['src/app/**/*.{ts,html}', '{model,server}/**/*.ts'], { exclude: ['server/cars/**'] })) {
  if (file.endsWith('.spec.ts')) continue;
  const isServer = file.startsWith('server/');
  const code = readFileSync(file, 'utf8');
  for (const [, , key] of code.matchAll(KEY)) {
    // Its group may stand elsewhere, as with a failure's type.
    const isEnd = isServer && [...english.keys()].some((whole) => whole.endsWith(`.${key}`));
    if (!NOT_LABELS.test(key) && !english.has(key) && !groups.has(key) && !isEnd)
      faults.push(`${key} has no text (${file})`);
    if (!isServer && !isForClients(key)) faults.push(`${key} doesn't reach clients (${file})`);
  }
  const shortGroups = isServer ? [...code.matchAll(SHORT_GROUP)].map(([, start]) => start) : [];
  for (const [, short] of shortGroups.length ? code.matchAll(SHORT) : []) {
    if (!shortGroups.some((start) => english.has(start + short))) faults.push(`${short} has no text (${file})`);
  }
  for (const [, added, filled] of code.matchAll(BUILT)) {
    const start = added ?? filled;
    const hasText = [...english.keys()].some((key) => key.startsWith(start) || (isServer && key.includes(`.${start}`)));
    if (!NOT_LABELS.test(start) && !hasText) faults.push(`No text begins with ${start} (${file})`);
  }
}
for (const [start, codes] of Object.entries(CODES)) {
  for (const code of codes) if (!english.has(start + code)) faults.push(`${start}${code} has no text`);
}

// The client shows a server's failure by its type and code.
for (const file of globSync('server/**/*.ts')) {
  for (const [, type, code] of readFileSync(file, 'utf8').matchAll(/new Failure\(\s*\d+,\s*'([\w.]+)',\s*'(\w+)'/g)) {
    if (!english.has(`${type}.${code}`)) faults.push(`${type}.${code} has no text (${file})`);
  }
}

// Every visitor fetches the texts, so none stays that nothing shows.
const sources = globSync(['{src/app,model,server}/**/*.ts', 'src/app/**/*.html', 'server/frame/*.json']);
const code = sources
  .filter((file) => !file.endsWith('.spec.ts'))
  .map((file) => readFileSync(file, 'utf8'))
  .join('\n')
  // A failure shows one text of the group that it names. Other groups are read as lists.
  .replace(/(type: |Failure\(\s*\d+,\s*)'([\w.]+)',\s*(?:code: )?'(\w+)'/g, "$1'$2.$3'");
const written = new Set(code.match(/[A-Z][\w-]*(\.[\w-]+)+(?![\w.-])/g));
for (const [start, codes] of Object.entries(CODES)) for (const code of codes) written.add(start + code);
const begun = [...code.matchAll(/['"`]([A-Z][\w-]*\.(?:[\w.-]*(?=\$\{|['"] \+)|[\w.-]*[._](?=['"`])))/g)]
  .map(([, start]) => start)
  .filter((start) => !(start in CODES) || start === SPECIFICATIONS);
for (const key of english.keys()) {
  const parts = key.split('.');
  const isShown = parts.some((_part, index) => index > 0 && written.has(parts.slice(0, index + 1).join('.')));
  if (/^[A-Z][\w-]*(\.[\w-]+)+$/.test(key) && !isShown && !begun.some((start) => key.startsWith(start))) {
    faults.push(`${key} is shown nowhere`);
  }
}

for (const fault of new Set(faults)) console.error(fault);
process.exitCode = faults.length ? 1 : 0;
