import { importModes } from '#model/report';
import { streamCsv } from '../frame/csv.ts';
import { invalid } from '../frame/failure.ts';
import type { Call, Resource } from '../frame/resource.ts';
import { EXCHANGE_DATA } from '../frame/rights.ts';
import { importKinds } from '../rules/import-kinds.ts';
import { Imports } from '../rules/imports.ts';
import { Invitations } from '../rules/invitations.ts';

/** Of 25 MB, as Base64: more than a million customers. */
const FILE = { bodyLimit: Math.ceil((25 * 1024 * 1024 * 4) / 3) };

const resource: Resource = ({ get, post, delete: remove, page, store, secrets, outbox }) => {
  const imports = new Imports(store);
  const invitations = new Invitations({ store, secrets, outbox });

  function modeOf({ query }: Call) {
    const mode = importModes.find((name) => name === query.mode);
    if (!mode) throw invalid('There is no such import.');
    return mode;
  }

  post(
    '/report/uploadCustomerData',
    EXCHANGE_DATA,
    (call) => {
      const { shopId, query } = call;
      const isInviting = query.sendInvitation === 'true';
      imports.start(
        shopId,
        modeOf(call),
        call.file(),
        isInviting ? (owners) => invitations.send(shopId, owners) : undefined,
      );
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
