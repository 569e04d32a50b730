import type { Owner } from '#model/owner';
import { importModes } from '#model/report';
import { streamCsv } from '../frame/csv.ts';
import { invalid } from '../frame/failure.ts';
import { translator } from '../frame/labels.ts';
import type { Call, Resource } from '../frame/resource.ts';
import { EXCHANGE_DATA } from '../frame/rights.ts';
import { importKinds } from '../rules/import-kinds.ts';
import { Imports } from '../rules/imports.ts';
import { shopTable } from '../tables/shop.ts';

/** Of 25 MB, as Base64: more than a million customers. */
const FILE = { bodyLimit: Math.ceil((25 * 1024 * 1024 * 4) / 3) };

const resource: Resource = ({ get, post, delete: remove, page, store, outbox }) => {
  const imports = new Imports(store);

  function modeOf({ query }: Call) {
    const mode = importModes.find((name) => name === query.mode);
    if (!mode) throw invalid('There is no such import.');
    return mode;
  }

  function invite(shopId: number, owners: Owner[]): void {
    const { companyName: shop } = store.open(shopTable).get(shopId)!;
    for (const { email: to, nameFirst, companyName, language } of owners) {
      if (!to) continue;
      const text = translator(language);
      outbox.send({
        mediaType: 'EMAIL',
        to,
        subject: text('LBL.IMPORT.INVITATION_SUBJECT', { shop }),
        text: text('LBL.IMPORT.INVITATION', { name: nameFirst || companyName, shop }),
      });
    }
  }

  post(
    '/report/uploadCustomerData',
    EXCHANGE_DATA,
    (call) => {
      const { shopId, query } = call;
      const isInviting = query.sendInvitation === 'true';
      imports.start(shopId, modeOf(call), call.file(), isInviting ? (owners) => invite(shopId, owners) : undefined);
      return true;
    },
    FILE,
  );

  post(
    '/report/uploadInventory',
    EXCHANGE_DATA,
    (call) => {
      imports.start(call.shopId, 'INVENTORY', call.file());
      return true;
    },
    FILE,
  );

  get('/report/importStatus', EXCHANGE_DATA, (call) => imports.follow(call.shopId, modeOf(call)));
  remove('/report/importStatus', EXCHANGE_DATA, (call) => imports.stop(call.shopId, modeOf(call)));

  // What a file looks like, empty and with examples

  for (const { file, columns, example } of Object.values(importKinds)) {
    const cells = columns.map((heading, place): [string, (row: string[]) => string | number] => [
      heading,
      (row) => (/^\d+\.\d+$/.test(row[place]) ? Number(row[place]) : row[place]),
    ]);
    for (const [name, rows] of [
      [`import_${file}_template.csv`, () => []],
      [`import_${file}.csv`, example],
    ] as const) {
      page(`/system/import/${name}`, ({ query }, reply) => {
        const country = String((query as { country?: string }).country);
        reply.header('content-disposition', `attachment; filename="${name}"`);
        return streamCsv({ reply }, { addressCountry: country }, (heading) => heading, cells, [rows(country)]);
      });
    }
  }
};
export default resource;
