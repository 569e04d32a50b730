import type { Content } from 'pdfmake';
import { NO_NOTE } from '#model/diagnostic';
import { personName, vehicleName } from '#model/names';
import { type House, openHouse } from '../documents/frame/document.ts';
import { sendPdf } from '../documents/frame/pdf-file.ts';
import { pdfFacts, type PdfTable } from '../documents/pdf.ts';
import { notFound } from '../frame/failure.ts';
import { count, distance, isAmerican, phone, plateOf } from '../frame/formats.ts';
import type { Resource } from '../frame/resource.ts';
import { READ_REPAIRS } from '../frame/rights.ts';
import { readingFor } from '../rules/obd-reading.ts';
import { customerOf } from '../rules/owners.ts';
import { readingTable } from '../tables/diagnostic.ts';
import { repairItemTable, repairTable } from '../tables/repair.ts';
import { vehicleTable } from '../tables/vehicle.ts';

type Reading = ReturnType<typeof readingFor>;

/** What was read, for the customer. */
const resource: Resource = ({ get, store, secrets, files }) => {
  get('/diagnostic/report/:kind', READ_REPAIRS, ({ query, reply, shopId }) => {
    const line = store.ofShop(shopId, repairItemTable, query.repairItemId);
    const kept = line && store.open(readingTable).first({ repairItemId: line.id });
    if (!kept) throw notFound();
    const house = openHouse({ store, secrets, files }, shopId, query.language ?? '', query.offset);
    const { shop, text, dates } = house;
    const reading = readingFor(store, kept, { language: query.language, text, isAmerican: isAmerican(shop) });
    const repair = store.open(repairTable).get(reading.repairId)!;
    const vehicle = store.open(vehicleTable).get(reading.vehicleId)!;
    const owner = customerOf(store, repair);
    const facts = pdfFacts(
      [
        vehicleName(vehicle),
        vehicle.vin,
        plateOf(repair.plate ?? vehicle),
        reading.odometer ? distance(reading.odometer, shop) : '',
      ],
      owner ? [personName(owner) || owner.companyName, phone(owner.phone, shop)] : [],
    );
    const note: Content[] =
      reading.description === NO_NOTE ? [] : [{ text: reading.description, margin: [0, 6, 0, 0] }];
    const sheet = {
      title: text(`LBL.CONF_TMPL.${reading.type}`),
      about: [dates.moment(reading.timeStart), `${text('LBL.DIAGNOSTIC.REPAIR')}${repair.invoice ?? repair.id}`],
      house,
      page: text('LBL.REPORT.INVOICE_CUSTOM.FOOTER_PAGE'),
      content: [facts, ...note, ...tablesOf(reading, house)],
    };
    return sendPdf(reply, sheet, { isFile: query.download === 'true' });
  });
};
export default resource;

function tablesOf(
  { type, diagnosticPids, current, pending, permanent, smog }: Reading,
  { shop, text }: House,
): PdfTable[] {
  if (type === 'DTC') {
    const lists = { CURRENT: current, PENDING: pending, PERMANENT: permanent };
    const flags = { C: 'CLEANED', R: 'CLEANED_RETURNED' };
    return Object.entries(lists)
      .filter(([, codes]) => codes.length)
      .map(([name, codes]) => ({
        title: text(`LBL.DIAGNOSTIC_REPORT.${name}`),
        columns: [
          { title: text('LBL.DIAGNOSTIC_REPORT.CODE') },
          { title: text('LBL.DIAGNOSTIC_CONNECT.DESCRIPTION'), isWide: true },
          { title: text('LBL.DIAGNOSTIC_CONNECT.STATUS') },
        ],
        rows: codes.map(({ code, definition, description, cleanedFlag }) => [
          code,
          [definition, description].filter(Boolean).join('\n'),
          cleanedFlag ? text(`LBL.DIAGNOSTIC_CONNECT.${flags[cleanedFlag]}`) : '',
        ]),
      }));
  }
  if (smog) {
    const word = (name: string) => text(`LBL.DIAGNOSTIC_SMOG.${name}`);
    const { mil, engine, available, passed, notPassed, availableMonitors } = smog;
    const state = (isAvailable: boolean, isComplete: boolean) =>
      text(`LBL.DIAGNOSTIC_REPORT.${isAvailable ? (isComplete ? 'PASSED' : 'NOT_PASSED') : 'NOT_AVAILABLE'}`);
    return [
      {
        columns: [
          { title: word('SUMMARY'), isWide: true },
          { title: '', isFigure: true },
        ],
        rows: [
          [word('CHECK_ENGINE'), text(`LBL.DIAGNOSTIC.LIGHT_${mil ? 'ON' : 'OFF'}`)],
          [word('ENGINE_TYPE'), engine],
          [word('AVAILABLE'), String(available)],
          [word('PASSED'), String(passed)],
          [word('NOT_PASSED'), String(notPassed)],
        ],
      },
      {
        columns: [{ title: word('MONITOR'), isWide: true }, { title: text('LBL.DIAGNOSTIC_CONNECT.STATUS') }],
        rows: availableMonitors.map(({ name, available, complete }) => [name, state(available, complete)]),
      },
    ];
  }
  return [
    {
      columns: [
        { title: text('LBL.DIAGNOSTIC_SNAPSHOT.PID') },
        { title: text('LBL.DIAGNOSTIC_SNAPSHOT.DESCRIPTION'), isWide: true },
        { title: text('LBL.DIAGNOSTIC_SNAPSHOT.VALUE'), isFigure: true },
        { title: text('LBL.DIAGNOSTIC_SNAPSHOT.UNITS') },
      ],
      rows: diagnosticPids.map(({ pid, description, value, units }) => [
        pid,
        description,
        value === null ? text('LBL.DIAGNOSTIC.NO_DATA') : count(value, shop),
        value === null ? '' : units,
      ]),
    },
  ];
}
