/*
 * Tests attachments end to end over HTTP against one server that is started once and shared by all
 * tests. A file takes two steps: upload sends the content as base64 and answers with a name, then
 * attach ties that name to a vehicle's record. The tests then read the record back with list and
 * fetch the addresses found there. Tests that attach files add a car of their own, so their lists
 * hold nothing from other tests.
 */
import sharp from 'sharp';
import type { MediaAttachment } from '#model/media';
import { afterAll, expect, it, vi } from 'vitest';
import { startTestServer } from '../testing.ts';

const server = await startTestServer();
afterAll(() => server.stop());
const grace = await server.signIn('Grace');

/** Taller than wide once it stands upright, red above and blue below. */
const sideways = await sharp({ create: { width: 400, height: 1200, channels: 3, background: '#00f' } })
  .composite([{ input: { create: { width: 400, height: 600, channels: 3, background: '#f00' } }, gravity: 'north' }])
  .png()
  .toBuffer()
  .then((upright) => sharp(upright).rotate(-90).jpeg().withMetadata({ orientation: 6 }).toBuffer());

/**
 * Latin1 turns each character into one byte, so '\xff\xd8\xff' becomes exactly three; UTF-8 would
 * write two for each. The 40 dots only give the content some length.
 */
const text = (start: string) => Buffer.from(`${start}${'.'.repeat(40)}`, 'latin1');
/**
 * The table goes into the path unescaped, which lets a test send '..%2f..' as it stands. On
 * refusal the body is an error object with a code instead of a name.
 */
const upload = (content: Buffer, table = 'vehicle') =>
  grace.send<string>('POST', `/mediaAttachment/uploadMedia/${table}?keyId=1&format=x`, content.toString('base64'));
const fetchFile = (address: string, headers = {}) => fetch(server.address + address, { headers });

/**
 * The thumbnail sent here points elsewhere on purpose. Tests fetch item.thumbnail from the test
 * server, which works only if the server puts its own address in its place.
 */
const attach = (recordId: number, fileLocation: string, mediaType = 'image', as: Pick<typeof grace, 'send'> = grace) =>
  as.send<MediaAttachment>('POST', '/mediaAttachment', {
    recordTable: 'vehicle',
    recordId,
    mediaType,
    fileLocation,
    thumbnail: 'https://elsewhere.example/',
  });
const list = async (id: number) =>
  (await grace.get<MediaAttachment[]>(`/mediaAttachment/table/vehicle?keyId=${id}&key=vehicle`)).body;

it('shows a photo upright and small in lists, and whatever is drawn on it in its place', async () => {
  const { vehicleId } = await grace.addCar();
  const { body: name } = await upload(sideways);
  await attach(vehicleId, `/image/vehicle/${name}`);
  const [item] = await list(vehicleId);
  expect(await fetchFile(item.fileLocation).then(async (file) => Buffer.from(await file.arrayBuffer()))).toEqual(
    sideways,
  );
  // The sample is stored as 1200 by 400 with a note to turn it. Upright it is 400 by 1200, so a
  // width of 110 gives a height of 330; ignoring the note would make it wider than tall.
  const small = sharp(await (await fetchFile(item.thumbnail!)).arrayBuffer());
  expect(await small.metadata()).toMatchObject({ width: 110, height: 330 });
  const { data } = await small.raw().toBuffer({ resolveWithObject: true });
  // The first pixel is the top left corner: much red and little blue proves that the red half is
  // above.
  expect([data[0] > 200, data[2] < 50]).toEqual([true, true]);

  // The new title must take, but the new fileLocation must not: the drawing below still names the
  // old location as the one it was made on.
  await grace.send('PUT', '/mediaAttachment', { ...item, descTitle: 'Rust', fileLocation: '/image/vehicle/other.jpg' });
  const drawn = await sharp(sideways).autoOrient().jpeg().toBuffer();
  // drawnOn names the file the drawing was made from. Once another drawing has replaced that file,
  // the request is answered with 409, so nobody overwrites a change they haven't seen.
  const draw = (on: string) =>
    grace.send('PUT', `/mediaAttachment/uploadMedia/${item.id}?drawnOn=${on}`, drawn.toString('base64'));
  await draw(item.fileLocation);
  // By somebody who hasn't seen that yet.
  expect((await draw(item.fileLocation)).status).toBe(409);
  const [changed] = await list(vehicleId);
  expect(changed).toMatchObject({ id: item.id, descTitle: 'Rust' });
  // The address from before the drawing has to keep working and give the new picture, for anyone
  // still holding an older list.
  for (const address of [changed.fileLocation, item.fileLocation]) {
    expect(Buffer.from(await (await fetchFile(address)).arrayBuffer())).toEqual(drawn);
  }
  // fetch follows redirects, so url is where the old thumbnail address finally led.
  expect((await fetchFile(item.thumbnail!)).url).toContain(changed.thumbnail);
  // As it was taken it can still be had, however often somebody draws on it.
  await draw(changed.fileLocation);
  const [{ fileLocation, takenLocation }] = await list(vehicleId);
  expect(Buffer.from(await (await fetchFile(takenLocation!)).arrayBuffer())).toEqual(sideways);

  await grace.send('DELETE', `/mediaAttachment/${item.id}`);
  expect(await list(vehicleId)).toEqual([]);
  // Covers the first address, the latest one, a thumbnail from in between and the photo as taken:
  // deleting the record must leave none of them behind.
  for (const address of [item.fileLocation, fileLocation, changed.thumbnail!, takenLocation!]) {
    expect((await fetchFile(address)).status).toBe(404);
  }
});

it('lists photos as they were taken, whatever arrives first', async () => {
  const { vehicleId } = await grace.addCar();
  // Arrival order 2, 1, 3 differs from both rising and falling order, so the expected 1, 2, 3 can
  // come only from sorting by fileCreated.
  for (const minute of [2, 1, 3]) {
    const fileLocation = `/image/vehicle/${(await upload(sideways)).body}`;
    const photo = {
      recordTable: 'vehicle',
      recordId: vehicleId,
      mediaType: 'image',
      fileLocation,
      descTitle: `${minute}`,
    };
    await grace.send('POST', '/mediaAttachment', { ...photo, fileCreated: `2026-05-04T10:0${minute}:00.000Z` });
  }
  expect((await list(vehicleId)).map(({ descTitle }) => descTitle)).toEqual(['1', '2', '3']);
});

// Two of the samples have 'ftyp' at the fifth byte and differ only in the four letters after it,
// which tell video from audio.
it.each([
  ['pdf', '%PDF-1.7', '/media/pdf/', 'application/pdf'],
  ['video', '....ftypisom', '/media/video/', 'video/mp4'],
  ['audio', '....ftypM4A ', '/media/audio/', 'audio/mp4'],
  ['audio', 'RIFF....WAVE', '/media/audio/', 'audio/wav'],
])('serves a %s that begins with %s as what it is, also in pieces', async (mediaType, start, folder, type) => {
  const { vehicleId } = await grace.addCar();
  const { body: name } = await upload(text(start));
  await attach(vehicleId, `${folder}vehicle/${name}`, mediaType);
  const [{ fileLocation }] = await list(vehicleId);
  const whole = await fetchFile(fileLocation);
  expect([whole.headers.get('content-type'), whole.headers.get('x-content-type-options')]).toEqual([type, 'nosniff']);
  // A byte range includes both ends, so 0-3 is four bytes, answered with 206 for partial content.
  const piece = await fetchFile(fileLocation, { range: 'bytes=0-3' });
  expect([piece.status, await piece.text()]).toEqual([206, start.slice(0, 4)]);
  // The same name under the image folder must not be found: a file is served only where its kind
  // belongs.
  expect((await fetchFile(`/image/vehicle/${name}`)).status).toBe(404);
});

it('takes the files along with their car, which a deleted file names', async () => {
  const { vehicleId } = await grace.addCar();
  const { body: name } = await upload(sideways);
  const { body: item } = await attach(vehicleId, `/image/vehicle/${name}`);
  // Shows that the file was there, so that the 404 at the end can be put down to the car's
  // deletion.
  expect((await fetchFile(item.fileLocation)).status).toBe(200);
  const { body: other } = await attach(vehicleId, `/image/vehicle/${(await upload(sideways)).body}`);
  await grace.send('DELETE', `/mediaAttachment/${other.id}`);
  const [deleted] = (await grace.send<{ description: string }[]>('POST', '/recovery/filter', { tableName: 'media' }))
    .body;
  expect(JSON.parse(deleted.description)).toMatchObject({
    mediaType: 'image',
    vehicle: expect.stringContaining('Civic'),
  });
  await grace.send('DELETE', `/vehicle/${vehicleId}/`);
  expect((await fetchFile(item.fileLocation)).status).toBe(404);
});

it('takes a photo with stray bytes between its parts, as phones write them, and none that is cut off', async () => {
  // A JPEG starts with a two-byte marker, then the first part's own marker and at byte 4 its
  // length, which counts itself. The next part thus begins at 4 plus that length: with a length of
  // 16, at byte 20. Two zero bytes are slipped in there.
  const second = 4 + sideways.readUInt16BE(4);
  const stray = Buffer.concat([sideways.subarray(0, second), Buffer.alloc(2), sideways.subarray(second)]);
  expect((await upload(stray)).status).toBe(200);
  expect((await upload(sideways.subarray(0, sideways.length / 2))).status).toBe(400);
});

it('opens no picture that needs more memory than the server can spare', async () => {
  // Works on a copy, as other tests share the sample. After the frame marker ff c0 come two bytes
  // of length and one of precision, so the height is at 5 and the width at 7.
  const [huge, size] = [Buffer.from(sideways), sideways.indexOf(Buffer.from([0xff, 0xc0])) + 5];
  // Only the header claims 16,000 by 16,000, or 256 million pixels; the file stays small. The
  // refusal must therefore come from the stated size.
  huge.writeUInt16BE(16_000, size);
  huge.writeUInt16BE(16_000, size + 2);
  expect((await upload(huge)).body).toMatchObject({ code: 'TOO_MANY_PIXELS' });
});

it('asks for a file again that has waited for its record too long', async () => {
  const { vehicleId } = await grace.addCar();
  const path = '/mediaAttachment/uploadMedia/vehicle?keyId=1';
  // The request id is chosen by the test, so that sending 'first' twice counts as one request
  // repeated, while 'second' is a new one.
  const bring = (id: string) =>
    grace.send<string>('POST', path, text('%PDF-1.7').toString('base64'), { 'x-request-id': id });
  const attachTo = ({ body: name }: Awaited<ReturnType<typeof bring>>) =>
    attach(vehicleId, `/media/pdf/vehicle/${name}`, 'pdf');
  await bring('first');
  // 25 hours in milliseconds. Replacing the clock works because the server runs in the same
  // process as the test.
  const later = performance.now() + 25 * 3600_000;
  const clock = vi.spyOn(performance, 'now').mockReturnValue(later);
  await upload(sideways);
  // The repeat yields a name whose file has expired, although the content was just sent again.
  // Under a new request id the same content can be attached.
  expect((await attachTo(await bring('first'))).body).toMatchObject({ code: 'FILE_EXPIRED' });
  expect((await attachTo(await bring('second'))).status).toBe(200);
  clock.mockRestore();
});

// The damaged picture has the right first bytes and nothing usable after them, so recognising the
// beginning can't be enough. The last case sends a good picture, leaving only the place to be
// refused.
it.each([
  ['a page', text('<!doctype html><script>'), 'vehicle'],
  ['a drawing with a script', text('<svg onload="alert(1)">'), 'vehicle'],
  ['a damaged picture', text('\xff\xd8\xff'), 'vehicle'],
  ['an unknown place', sideways, '..%2f..'],
])('refuses %s', async (_, content, table) => {
  expect((await upload(content, table)).status).toBeGreaterThanOrEqual(400);
});

it("keeps a shop's files from other shops", async () => {
  const { vehicleId } = await grace.addCar();
  const { body: name } = await upload(sideways);
  const other = await server.signInElsewhere();
  // Tried before the owner attaches the file: knowing its name doesn't help another shop, and the
  // failed try doesn't use the file up, as the next step shows.
  expect((await attach(vehicleId, `/image/vehicle/${name}`, 'image', other)).status).toBe(404);
  const { body: item } = await attach(vehicleId, `/image/vehicle/${name}`);
  const seen = await other.get(`/mediaAttachment/table/vehicle?keyId=${vehicleId}&key=vehicle`);
  expect(seen.body).toEqual([]);
  const tries = [
    other.send('PUT', '/mediaAttachment', { id: item.id, descTitle: 'Mine' }),
    other.send('PUT', `/mediaAttachment/uploadMedia/${item.id}`, sideways.toString('base64')),
    other.send('DELETE', `/mediaAttachment/${item.id}`),
  ];
  // The answer is 404 for each, the same as for a record that doesn't exist.
  expect((await Promise.all(tries)).map(({ status }) => status)).toEqual([404, 404, 404]);
  // Comparing the whole item shows that none of the tries changed anything, the title included.
  expect(await list(vehicleId)).toEqual([item]);
});
