/*
 * Lists, uploads, records, replaces, deletes and delivers the files that hang on concerns, chat
 * messages, vehicles and body damages. A new file takes two calls: the first stores it and notes
 * it in the uploads table, the second turns that note into an attachment of a record. The upload
 * routes read and shrink the file asynchronously, then hand back a function that does the storing
 * without a pause. A replaced picture leaves its old names in the former addresses, from which the
 * page routes at the end lead on to the present file.
 */
import {
  type MediaAttachment,
  type MediaRecordTable,
  mediaRecordTables,
  type MediaType,
  mediaTypes,
} from '#model/media';
import { isFinished } from '#model/repair-status';
import type { FastifyReply, FastifyRequest } from 'fastify';
import { Failure, invalid, notFound } from '../frame/failure.ts';
import { type LongFile, sendFile } from '../frame/files.ts';
import { fromPicture } from '../frame/pictures.ts';
import { type Call, type Resource, UPLOAD } from '../frame/resource.ts';
import { READ_CUSTOMERS, READ_REPAIRS, type Right, UPDATE_CUSTOMERS, UPDATE_REPAIRS } from '../frame/rights.ts';
import type { HasId, Store, Table } from '../frame/store.ts';
import { folderOf, mediaFormats, nameIn, pictureFormats, keepTaken, removeFiles } from '../rules/media.ts';
import { concernsOn, copyForRepairs } from '../rules/order-concerns.ts';
import { remove as removeRecord } from '../rules/removal.ts';
import { demandOpen, demandWork, workAbout, workOf, workOn } from '../rules/whose-work.ts';
import { chatTable } from '../tables/chat.ts';
import { concernTable } from '../tables/concern.ts';
import { damageTable } from '../tables/inspection.ts';
import {
  descriptionFields,
  filesOf,
  formerAddressTable,
  mediaFields,
  mediaTable,
  uploadTable,
} from '../tables/media.ts';
import { repairTable, type StoredRepair } from '../tables/repair.ts';
import { vehicleTable } from '../tables/vehicle.ts';

/**
 * What differs between the tables whose records can have files. Where `work` is missing, as for
 * vehicles, the right and the shop's ownership decide alone.
 */
interface Kind {
  table: Table<HasId>;
  /** The field that names the record whose files are listed together. */
  key: string;
  read: Right;
  write: Right;
  /** The repair orders that the record belongs to. */
  work?: (store: Store, id: number) => StoredRepair[];
}
/**
 * With a key other than `id`, files of several records are listed together: a chat message 7 on
 * repair order 3 gives its files the keyId 3, so one query finds the files of the whole chat.
 */
const kinds: Record<MediaRecordTable, Kind> = {
  request: {
    table: concernTable,
    key: 'id',
    read: READ_CUSTOMERS,
    write: UPDATE_REPAIRS,
    // The `!` relies on ownRecord, which has fetched the record with this id before it calls
    // `work`.
    work: (store, id) => workAbout(store, store.open(concernTable).get(id)!),
  },
  chat: {
    table: chatTable,
    key: 'repairId',
    read: READ_REPAIRS,
    write: UPDATE_REPAIRS,
    work: (store, id) => workOf(store, store.open(chatTable).get(id)!.repairId),
  },
  vehicle: { table: vehicleTable, key: 'id', read: READ_CUSTOMERS, write: UPDATE_CUSTOMERS },
  bodydamage: {
    table: damageTable,
    key: 'vehicleId',
    read: READ_CUSTOMERS,
    write: UPDATE_REPAIRS,
    work: (store, id) => workOn(store, Number(store.open(damageTable).get(id)!.vehicleId)),
  },
};

/**
 * These prefixes are written into the stored locations and also make up the routes below. If one
 * changes, locations stored earlier no longer match a route.
 */
const addresses: Record<MediaType, string> = {
  image: '/image/',
  video: '/media/video/',
  audio: '/media/audio/',
  pdf: '/media/pdf/',
};

/**
 * In milliseconds. So long may an upload wait for its record before removeForgotten takes it away.
 */
const DAY = 24 * 3600_000;
/** Lists show pictures up to 110 px wide, on sharp screens too. */
const SMALL = 330;

const drawnMeanwhile = () =>
  new Failure(409, 'MEDIA.ERROR', 'DRAWN_MEANWHILE', 'Somebody else has drawn on this picture meanwhile.');

/** Nobody needs to hear of it: the client sends the file again. */
const expired = () =>
  new Failure(409, 'MEDIA.ERROR', 'FILE_EXPIRED', 'The file has to be sent again before its record.', 'NONE');

/**
 * Narrows text from a path or a body to a known table name. Anything else ends as not found before
 * it is used to look up a kind or a folder.
 */
function tableOf(text: unknown): MediaRecordTable {
  const table = mediaRecordTables.find((name) => name === text);
  if (!table) throw notFound();
  return table;
}

const refused = (code: string, message: string) => new Failure(400, 'MEDIA.ERROR', code, message);

const damaged = () => refused('DAMAGED', 'This picture is damaged.');

/**
 * The picture has to fit into a square and is never enlarged: 1200 × 800 becomes 330 × 220, while
 * 200 × 100 keeps its size. JPEG knows no transparency, so clear parts are laid on white.
 */
const makeSmall = (shopId: number, data: Buffer) =>
  fromPicture({ shopId, data, damaged }, (picture) =>
    picture
      .resize(SMALL, SMALL, { fit: 'inside', withoutEnlargement: true })
      .flatten({ background: '#fff' })
      .jpeg({ quality: 80 })
      .toBuffer(),
  );

/**
 * `delete` is a reserved word and can't name a variable, so the route method is called `remove`
 * here. That is why the rule of the same name is imported as removeRecord.
 */
const resource: Resource = ({ get, post, put, delete: remove, page, store, files }) => {
  const media = store.open(mediaTable);
  const uploads = store.open(uploadTable);
  const formerAddresses = store.open(formerAddressTable);

  // The `!` holds because callers come with the name of a file that was just stored, opened or
  // found among the uploads.
  const formatOf = (name: string) => mediaFormats.find(({ ending }) => name.endsWith(`.${ending}`))!;

  /** The file, and a small version of a picture. */
  async function read(call: Call) {
    const data = call.file();
    // The first bytes decide what a file is, not a name or type that the client claims. Latin-1
    // turns each byte into one character, so the patterns can match raw bytes.
    const start = data.toString('latin1', 0, 16);
    if (!mediaFormats.some((format) => format.start.test(start)))
      throw refused('FORMAT', 'Nothing can open this file.');
    const isPicture = pictureFormats.some((format) => format.start.test(start));
    // `small` is false for anything but a picture. A damaged picture fails here, before any of it
    // is stored.
    return { data, small: isPicture && (await makeSmall(call.shopId, data)) };
  }

  function add(
    { shopId }: Call,
    recordTable: MediaRecordTable,
    { data, small }: Awaited<ReturnType<typeof read>>,
    formats = mediaFormats,
  ) {
    // Both versions go to the folder of the record's table, and their new names come back. `small`
    // becomes null where read() made none.
    const folder = folderOf(recordTable);
    return { name: files.add(shopId, folder, data, formats), small: small ? files.add(shopId, folder, small) : null };
  }

  /** What was sent but never came to a record, because the connection broke in between. */
  function removeForgotten(): void {
    // This runs with each upload, so it needs no timer. A note 25 hours old goes together with its
    // files, one of 23 hours stays. A recorded file is not touched, since its note is removed when
    // the record is made.
    for (const { id, shopId, recordTable, name, small } of uploads.query('time < ?', [store.clock - DAY])) {
      removeFiles(store, { shopId, recordTable, fileLocation: name, thumbnail: small });
      uploads.remove(id);
    }
  }

  // The common gate for changes: first the right to write, then that the record is the shop's own,
  // then the work it belongs to. New attachments pass it directly, existing ones through ownMedia.
  function ownRecord(call: Call, recordTable: MediaRecordTable, id: unknown): HasId {
    const { table, write, work } = kinds[recordTable];
    call.demandRight(write);
    const record = call.own(table, id);
    if (work) demandWork(call, work(store, record.id));
    return record;
  }

  function ownMedia(call: Call, id: unknown) {
    // The id can come as text from a path, hence Number() before it is compared with the ids of
    // the photos.
    demandOpen(call, store, ({ photos }) => photos.some((photo) => photo.id === Number(id)));
    const item = call.own(mediaTable, id);
    ownRecord(call, item.recordTable, item.recordId);
    return item;
  }

  get('/mediaAttachment/table/:recordTable', 'BY_RECORD', (call) => {
    const recordTable = tableOf(call.params.recordTable);
    call.demandRight(kinds[recordTable].read);
    const { key, keyId, repairId } = call.query;
    const repair = recordTable === 'request' && store.ofShop(call.shopId, repairTable, repairId);
    // A finished order shows the photos that concernsOn gives for it, not the present attachments.
    // A concern that is not among them gives an empty list.
    if (repair && isFinished(repair)) {
      const { photos = [] } = concernsOn(store, repair).find(({ id }) => id === Number(keyId)) ?? {};
      return photos.map((photo) => ({ ...photo, finishedId: repair.id }));
    }
    const isOne = key === 'concern' || key === 'vehicle';
    // With key=vehicle and keyId=12 the files whose recordId is 12 are sought, with other keys
    // those whose keyId is 12. A missing or unreadable number becomes 0 instead of NaN.
    const files = filesOf(store, { recordTable, [isOne ? 'recordId' : 'keyId']: Number(keyId) || 0 });
    // The search above does not name the shop, so files of other shops are sorted out here.
    return files.filter(({ shopId }) => shopId === call.shopId);
  });

  post(
    '/mediaAttachment/uploadMedia/:recordTable',
    'BY_RECORD',
    async (call) => {
      const recordTable = tableOf(call.params.recordTable);
      call.demandRight(kinds[recordTable].write);
      const sent = await read(call);
      // Nothing in this function awaits, so clearing up, storing the file and noting it happen in
      // one go. The client gets the name and has to send it back as fileLocation with the record.
      return () => {
        removeForgotten();
        return uploads.insert({ ...add(call, recordTable, sent), shopId: call.shopId, recordTable, time: store.clock })
          .name;
      };
    },
    UPLOAD,
  );

  /** Older pages don't say it. */
  function photographedFor(call: Call, concernId: number): number | null {
    const named = store.ofShop(call.shopId, repairTable, call.body<Partial<MediaAttachment>>().repairId);
    // Without a named order of this shop, the last one from workAbout is taken: of orders 4 and 9,
    // listed so, it is 9. If there is none, the answer is null.
    return (named ?? workAbout(store, store.open(concernTable).get(concernId)!).at(-1))?.id ?? null;
  }

  post('/mediaAttachment', 'BY_RECORD', (call) => {
    const body = call.body<Record<string, unknown>>();
    const recordTable = tableOf(body.recordTable);
    const record = ownRecord(call, recordTable, body.recordId);
    const name = nameIn(String(body.fileLocation));
    // Name, shop and table must all match, so a file can't be recorded for another table than it
    // was sent for. The note is removed further down, so a second try with the same name is told
    // that it expired.
    const upload = uploads.first({ name, shopId: call.shopId, recordTable });
    if (!upload) throw expired();
    const { ending: fileFormat, mediaTypes: possible } = formatOf(name);
    // Some formats allow more than one media type. The client says which is meant, but it has to
    // be one that the format allows.
    const mediaType = mediaTypes.find((type) => type === body.mediaType && possible.includes(type));
    if (!mediaType) throw invalid('The file is of another kind.');
    uploads.remove(upload.id);
    // The sent fields come first, so the ones worked out here win over whatever the client sent
    // under the same names. keyId falls back to the record's own id where the key field is empty.
    return media.insert({
      ...call.record(mediaFields),
      shopId: call.shopId,
      recordTable,
      recordId: record.id,
      ...(recordTable === 'request' && { repairId: photographedFor(call, record.id) }),
      keyId: Number((record as unknown as Record<string, unknown>)[kinds[recordTable].key]) || record.id,
      mediaType,
      fileFormat,
      fileLocation: `${addresses[mediaType]}${recordTable}/${name}`,
      thumbnail: upload.small && `${addresses.image}${recordTable}/${upload.small}`,
    });
  });

  put('/mediaAttachment', 'BY_RECORD', (call) => {
    const former = ownMedia(call, call.body<HasId>().id);
    return media.merge({ ...call.changes(descriptionFields, former), id: former.id });
  });

  // A drawn picture takes the place of the one it was drawn on, which the client names
  put(
    '/mediaAttachment/uploadMedia/:id',
    'BY_RECORD',
    async (call) => {
      const { recordTable, mediaType } = ownMedia(call, call.id());
      if (mediaType !== 'image') throw invalid('Only a picture can be replaced.');
      const sent = await read(call);
      return () => {
        // Reading the file took time, in which the item may have been deleted or replaced, so it
        // is fetched and checked anew.
        const former = ownMedia(call, call.id());
        const { drawnOn } = call.query;
        // If two people draw on a.jpg and the first one's picture is stored as b.jpg, the second
        // still names a.jpg and is refused. Without drawnOn nothing is compared.
        if (drawnOn && nameIn(drawnOn) !== nameIn(former.fileLocation)) throw drawnMeanwhile();
        const { name, small } = add(call, recordTable, sent, pictureFormats);
        copyForRepairs(store, former);
        // What keepTaken returns is stored as takenLocation below. The removal gets null in its
        // place, so it is not told to delete that file as well.
        const takenLocation = keepTaken(store, former);
        removeFiles(store, { ...former, takenLocation: null });
        // An old name leads to the item, not to the file that followed it. After a picture went
        // from a to b to c, both a and b therefore lead straight to c.
        const leadOn = (address: string, isSmall: boolean) =>
          formerAddresses.insert({ mediaId: former.id, name: nameIn(address), isSmall });
        leadOn(former.fileLocation, false);
        if (former.thumbnail) leadOn(former.thumbnail, true);
        return media.merge({
          id: former.id,
          takenLocation,
          fileFormat: formatOf(name).ending,
          fileLocation: `${addresses.image}${recordTable}/${name}`,
          thumbnail: `${addresses.image}${recordTable}/${small}`,
        });
      };
    },
    UPLOAD,
  );

  remove('/mediaAttachment/:id', 'BY_RECORD', (call) => {
    removeRecord(store, mediaTable, ownMedia(call, call.id()).id);
    return true;
  });

  // Gives undefined for a name that was never replaced or whose item is gone. An old small picture
  // leads to the present small one, not to the full picture.
  function latestAddress(name: string): string | null | undefined {
    const former = formerAddresses.first({ name });
    const item = former && media.get(former.mediaId);
    return former?.isSmall ? item?.thumbnail : item?.fileLocation;
  }

  for (const type of mediaTypes) {
    page(`${addresses[type]}:recordTable/:name`, (request, reply) => {
      const { recordTable, name } = request.params as Record<string, string>;
      const file = files.open(folderOf(tableOf(recordTable)), name);
      const latest = !file && latestAddress(name);
      // The redirect must not be kept by the browser: the picture can be drawn on again, and then
      // this target is a former address too.
      if (latest)
        return reply.headers({ 'access-control-allow-origin': '*', 'cache-control': 'no-store' }).redirect(latest);
      if (!file || !formatOf(name).mediaTypes.includes(type)) throw notFound();
      // Where a format can hold sound or film, the address decides: under the audio address, a
      // type such as video/mp4 is sent as audio/mp4.
      return sendPart(request, reply, {
        ...file,
        type: type === 'audio' ? file.type.replace('video/', 'audio/') : file.type,
      });
    });
  }
};
export default resource;

/** Players ask for a video piece by piece, and some play none that comes only as a whole. */
function sendPart({ headers }: FastifyRequest, reply: FastifyReply, { type, size, read }: LongFile): FastifyReply {
  reply.header('accept-ranges', 'bytes');
  // A header of another form, such as one that asks for several ranges, matches nothing and gets
  // the whole file.
  const [, first, last] = /^bytes=(\d*)-(\d*)$/.exec(headers.range ?? '') ?? [];
  const isWhole = !first && !last;
  // With 1000 bytes, `bytes=200-499` gives 200 to 499, `bytes=900-` gives 900 to 999, and
  // `bytes=-100` means the last hundred, also 900 to 999. A longer tail than the file starts at 0,
  // and an end beyond the file is cut to 999.
  const from = first ? Number(first) : isWhole ? 0 : Math.max(0, size - Number(last));
  const to = first && last ? Math.min(Number(last), size - 1) : size - 1;
  // Reached by a start behind the end of the file, as `bytes=1000-` of 1000 bytes, or by a first
  // byte after the last.
  if (from > to) return reply.code(416).header('content-range', `bytes */${size}`).send();
  if (!isWhole) reply.code(206).header('content-range', `bytes ${from}-${to}/${size}`);
  // `to` is the last byte that is sent, while read() takes the one after it: 200 to 499 are 300
  // bytes, read as 200 to 500.
  reply.header('content-length', to + 1 - from);
  return sendFile(reply, { type, data: read(from, to + 1) });
}
