/*
 * Reads what a car's diagnostic interface answers and keeps such readings on the lines of repairs.
 * The first routes only translate the answers they are sent and store nothing. Saving and updating
 * both end in keep, which merges the reading, replaces its graphs and then works out the status
 * from what is stored; whole puts the full record together for the answer. A reading leads to its
 * line and the line to its repair, so both have to exist wherever whole or repairOf is called.
 */
import type {
  DiagnosticHistoryEntry,
  DiagnosticPid,
  DiagnosticRecord,
  DiagnosticStatus,
  LiveDataSample,
  SmogCheckResult,
} from '#model/diagnostic';
import type { RepairItem } from '#model/repair';
import { isFinished } from '#model/repair-status';
import { carOf } from '../cars/cars.ts';
import { texts } from '../frame/fields.ts';
import { isAmerican } from '../frame/formats.ts';
import { translator } from '../frame/labels.ts';
import { type Call, RECORDING, type Resource } from '../frame/resource.ts';
import { READ_CUSTOMERS, READ_REPAIRS } from '../frame/rights.ts';
import { followReading } from '../rules/concerns.ts';
import { isInCar } from '../rules/findings.ts';
import { codesOf, described } from '../rules/obd-codes.ts';
import { readinessOf } from '../rules/obd-readiness.ts';
import { readingFor, summaryFor } from '../rules/obd-reading.ts';
import { commandsFor, named, type Reader, valuesOf } from '../rules/obd-values.ts';
import { finished, Repairs } from '../rules/repairs.ts';
import { ShopConfigs } from '../rules/shop-configs.ts';
import { languageAt } from '../rules/shop-texts.ts';
import {
  readingFields,
  readingTable,
  sampleTable,
  type SentReading,
  type StoredReading,
} from '../tables/diagnostic.ts';
import { itemFields, repairItemTable, repairTable } from '../tables/repair.ts';
import { shopTable } from '../tables/shop.ts';
import { vehicleTable } from '../tables/vehicle.ts';

/** Stored codes, pending codes, and those that only the car itself clears. */
const codeModes = [0x03, 0x07, 0x0a];

const resource: Resource = ({ get, post, put, store, secrets }) => {
  const readings = store.open(readingTable);
  const samples = store.open(sampleTable);
  const items = store.open(repairItemTable);
  const repairs = new Repairs({ store, secrets });
  const configs = new ShopConfigs({ store, secrets });

  const readerOf = ({ worker, shopId }: Call): Reader => ({
    language: worker.language,
    text: translator(worker.language),
    isAmerican: isAmerican(store.open(shopTable).get(shopId)!),
  });

  // What a car says

  const answersIn = (call: Call) => texts.read(call.body<{ list?: unknown }>().list, 'list');

  get('/diagnostic/available', READ_REPAIRS, (call) => commandsFor(readerOf(call)));

  post('/diagnostic/chart', READ_REPAIRS, (call) => valuesOf(answersIn(call), 'present', readerOf(call)));

  post('/diagnostic/freezeFrame', READ_REPAIRS, (call) =>
    // A frame holds less than the car can tell now.
    valuesOf(answersIn(call), 'frozen', readerOf(call)).filter(({ value }) => value !== null),
  );

  // Answers are matched to modes by their place: the first belongs to 0x03, the second to 0x07,
  // the third to 0x0a. The result has one list for each mode in that order, even if fewer answers
  // came.
  post('/diagnostic/DTCList', READ_REPAIRS, (call) => {
    const car = carOf(call.own(vehicleTable, call.body<{ vehicleId?: unknown }>().vehicleId));
    const answers = answersIn(call);
    const { language } = call.worker;
    return codeModes.map((mode, place) =>
      codesOf(answers[place] ?? '', mode).map((code) => described({ code }, car, language)),
    );
  });

  post('/diagnostic/smog', READ_REPAIRS, (call) =>
    readinessOf(String(call.body<{ hex?: unknown }>().hex), readerOf(call).text),
  );

  // What is kept of it

  function whole(reading: StoredReading, call: Call): DiagnosticRecord {
    const repairItem = items.get(reading.repairItemId)!;
    const reader = readerOf(call);
    const graphs = (samples.get(reading.id)?.graphs ?? []).map((sample) => ({
      ...sample,
      diagnosticPids: named(sample.diagnosticPids, reader),
    }));
    return { ...readingFor(store, reading, reader), repairItem, itemDescription: repairItem.workDescription, graphs };
  }

  // May get only a part of a reading, so the status is judged on the merged row and not on what
  // was sent. The graphs are split off because they stand in a table of their own, under the
  // reading's id.
  function keep(id: number, { graphs, ...sent }: Partial<SentReading>, call: Call): DiagnosticRecord {
    const reading = readings.merge({ ...sent, id });
    // Without graphs in the call the kept ones stay. An empty list is truthy, so it replaces them
    // with none.
    if (graphs) {
      samples.remove(id);
      samples.insert({ id, repairItemId: reading.repairItemId, graphs });
    }
    // The samples are read back from the table instead of using the sent graphs, so an update that
    // sends none is still judged by those kept earlier.
    const status = statusOf(reading, samples.get(id)?.graphs ?? [], summaryFor(store, reading, readerOf(call)).smog);
    // Counts the values of the last sample only: samples with 5, 5 and 6 values give 6. It is
    // undefined when no graphs came.
    const paramCount = graphs?.at(-1)?.diagnosticPids?.length;
    followReading(store, reading, languageAt(configs, call.shopId));
    return whole(readings.merge({ id, status, paramCount }), call);
  }

  // The repair and its car are checked before addItems, so a call refused there adds no line. The
  // line has to be added before the reading, which stores its id.
  post(
    '/diagnostic/saveDiagnostic',
    'BY_RECORD',
    (call) => {
      const repairItem = call.body<RepairItem>(call.body<DiagnosticRecord>().repairItem);
      const repair = call.own(repairTable, repairItem.repairId, 'myCreate');
      const repairId = repair.id;
      // A template has no car to read.
      const vehicleId = call.own(vehicleTable, repair.vehicleId).id;
      const notesPrint = repairs.notesPrintOf(call.shopId);
      // Type and notesPrint stand after the spread, so they override whatever the caller sent for
      // them.
      const line = call.record(itemFields, { ...repairItem, type: 'OD', notesPrint });
      const [{ id: repairItemId }] = repairs.addItems(repairId, [line]);
      const { graphs, ...reading } = call.record(readingFields);
      const { id } = readings.insert({ ...reading, vehicleId, repairItemId, status: 'G', paramCount: 0 });
      return keep(id, { graphs }, call);
    },
    RECORDING,
  );

  const ownReading = (call: Call) => call.own(readingTable, call.body<Partial<DiagnosticRecord>>().id, 'myUpdate');

  put(
    '/diagnostic/updateDiagnostic',
    'BY_RECORD',
    (call) => {
      const reading = ownReading(call);
      const repair = repairOf(reading);
      // Its customer has the former one.
      if (isFinished(repair)) throw finished(repair.id);
      return keep(reading.id, call.changes(readingFields, {}), call);
    },
    RECORDING,
  );

  // Writes the text alone and goes past keep: status and graphs stay as they are, and a finished
  // repair does not stop it.
  put('/diagnostic/updateDescription', 'BY_RECORD', (call) => {
    const reading = ownReading(call);
    const { description } = call.changes(readingFields, reading);
    readings.merge({ id: reading.id, description });
    return true;
  });

  /** Nothing for a line that is gone, or never had one. */
  get('/diagnostic/repairItemId/:id', 'BY_RECORD', (call) => {
    // Looks for the line before asking for any right to it, so that a line that is gone ends in an
    // empty object. The right is checked only for a line that is there.
    const isThere = store.ofShop(call.shopId, repairItemTable, call.id());
    if (isThere) call.own(repairItemTable, call.id(), 'myGet');
    const reading = isThere && readings.first({ repairItemId: call.id() });
    return reading ? whole(reading, call) : {};
  });

  const readingsOf = (call: Call) =>
    readings
      .find({ vehicleId: call.own(vehicleTable, call.id()).id })
      .sort((one, other) => other.timeStart - one.timeStart || other.id - one.id);

  get('/diagnostic/DTCHistory/:id', READ_CUSTOMERS, (call) =>
    readingsOf(call)
      .filter(({ type }) => type === 'DTC')
      .map((reading) => readingFor(store, reading, readerOf(call))),
  );

  get('/diagnostic/history/:id', READ_CUSTOMERS, (call): DiagnosticHistoryEntry[] => {
    const { type, status, repairStatus } = call.query;
    // Without a filter, wanted is ALL and fits any value. For a reading of type DTC, the filters
    // ALL and DTC let it through, while SMOG_CHECK does not.
    const isWanted = (value: string, wanted = 'ALL') => ['ALL', value].includes(wanted);
    const reader = readerOf(call);
    // The limit comes after the filters, so it counts entries that fit, and summaries are made
    // only for those that remain. It keeps the newest, as readingsOf sorts by falling timeStart. A
    // limit of 0 becomes undefined, with which slice returns the whole list.
    return readingsOf(call)
      .filter((reading) => isWanted(reading.type, type) && isWanted(reading.status, status))
      .map((reading) => ({ reading, repair: repairOf(reading) }))
      .filter(({ repair }) => isWanted(isFinished(repair) ? 'F' : 'NF', repairStatus))
      .slice(0, call.count('limit') || undefined)
      .map(({ reading, repair: { invoice, status } }) => {
        const summary = summaryFor(store, reading, reader);
        const diagnosticPids = summary.diagnosticPids.filter(({ value }) => value !== null);
        return {
          ...summary,
          diagnosticPids,
          paramCount: reading.paramCount,
          invoice,
          finished: isFinished({ status }),
        };
      });
  });

  // Declared after the handlers that use it, which works because they run on a request, when the
  // setup is done.
  const repairOf = ({ repairItemId }: StoredReading) => store.open(repairTable).get(items.get(repairItemId)!.repairId)!;
};
export default resource;

function statusOf(
  { type, diagnosticPids, current }: StoredReading,
  graphs: LiveDataSample[],
  smog: SmogCheckResult | null,
): DiagnosticStatus {
  // Few cars tell every value: what is missing says nothing of the car.
  const isOff = ({ value, status }: DiagnosticPid) => value !== null && !status;
  // These are functions, so that only the check for the reading's own type runs.
  const isBad = {
    SNAPSHOT: () => diagnosticPids.some(isOff),
    FREEZE: () => diagnosticPids.some(isOff),
    DTC: () => current.some(isInCar),
    SMOG_CHECK: () => !!smog?.mil,
    GRAPH: () => graphs.some((sample) => sample.diagnosticPids.some(isOff)),
  }[type];
  return isBad() ? 'R' : 'G';
}
