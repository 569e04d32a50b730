/*
 * Drives the message routes of a running test server over HTTP and reads the results back from the
 * repair, the outbox page and the customer's public page. One server, one signed-in worker and the
 * repair behind repairId are shared, so messages and letters pile up from test to test, and an
 * expectation has to look for the newest entry or for a text of its own. Requests through grace
 * carry her session, while a bare fetch stands for a customer who has none.
 */
import { afterAll, beforeEach, expect, it, vi } from 'vitest';
import { type ChatMessage, messageMediaTypes } from '#model/chat';
import type { CorrectedOwner, Owner } from '#model/owner';
import type { VehicleInspection } from '#model/inspection';
import type { Repair, RepairItem } from '#model/repair';
import type { Vehicle } from '#model/vehicle';
import { startTestServer } from '../testing.ts';

const server = await startTestServer();
afterAll(() => server.stop());
const grace = await server.signIn();
/**
 * The mock replaces the real notifyShop, so just the calls are counted. They are cleared before
 * each test, because toHaveBeenCalledExactlyOnceWith would otherwise also count those of earlier
 * tests.
 */
const notify = vi.spyOn(server.broker, 'notifyShop').mockReturnValue();
beforeEach(() => notify.mockClear());

const addRepair = async (phone: string) => {
  const { vehicleId } = await grace.addCar({ nameLast: 'Quinn', phone });
  return (await grace.send<Repair>('POST', '/repair', { vehicleId })).body.id;
};
const [repairId, otherId] = [await addRepair('19165550886'), await addRepair('19165550887')];
const readRepair = async () => (await grace.get<Required<Repair>>(`/repair/${repairId}`)).body;

it('keeps a draft to itself until it is sent, and then sends what was written last', async () => {
  // A timeSend of 0 means not sent yet and comes back as null; the status null falls back to RN,
  // the default in the route's stateFields.
  const draft = { repairId, mediaType: 'SMS', message: 'Your car is', status: null, timeSend: 0 };
  const { id } = (await grace.send<ChatMessage>('POST', '/chat', draft)).body;
  expect((await readRepair()).chats.find((chat) => chat.id === id)).toMatchObject({ timeSend: null, status: 'RN' });
  expect(notify).not.toHaveBeenCalled();

  const written = { ...draft, id, message: 'Your car is ready.' };
  // The row has no sending time before this request, so the new text and the time are taken
  // together and the message is delivered. The request after it finds the time set: its text is
  // dropped, its timeRead is kept, and its timeSend of 0 doesn't turn the message back into a
  // draft.
  await grace.send('PUT', '/chat', { ...written, timeSend: 1_800_000_000_000 });
  await grace.send('PUT', '/chat', { ...written, message: 'Changed later', timeRead: 1_800_000_000_001 });
  expect(notify).toHaveBeenCalledExactlyOnceWith(100, { type: 'CHAT', payload: { repairId } });
  const outbox = await (await fetch(`${server.address}/outbox`)).text();
  expect(outbox.match(/Your car is[^<]*/g)).toEqual(['Your car is ready.']);
  const sent = (await readRepair()).chats.find((chat) => chat.id === id);
  expect(sent).toMatchObject({ message: 'Your car is ready.', timeRead: 1_800_000_000_001 });
});

it('was sent when it was written, however wrong the clock of the device and however late the line', async () => {
  // The device claims a time one day ahead, while the done-at header says that the work was done
  // ten minutes ago. The header has to win, and the time of arrival must not take its place.
  const written = { repairId, mediaType: 'SMS', message: 'On its way', timeSend: Date.now() + 86_400_000 };
  const doneAt = Date.now() - 600_000;
  const { body } = await grace.send<ChatMessage>('POST', '/chat', written, { 'done-at': String(doneAt) });
  expect(body.timeSend).toBe(doneAt);
});

it('mails files under an address that the customer can open', async () => {
  const { ownerId, vehicleId } = await grace.addCar();
  await grace.send('PUT', '/owner', { id: ownerId, email: 'ana@example.com' });
  const { id } = (await grace.send<Repair>('POST', '/repair', { vehicleId })).body;
  const mail = { repairId: id, mediaType: 'EMAIL', message: 'Your brakes' };
  const draft = (await grace.send<ChatMessage>('POST', '/chat', mail)).body;
  const pdf = Buffer.from(`%PDF-1.4${' '.repeat(40)}`).toString('base64');
  const { body: name } = await grace.send<string>('POST', '/mediaAttachment/uploadMedia/chat?keyId=1&format=pdf', pdf);
  // recordTable and recordId tie the file to the draft. Delivery looks files up by these two, so
  // the attachment has to be saved before the timeSend below sends the mail.
  const file = { recordTable: 'chat', recordId: draft.id, mediaType: 'pdf', fileLocation: `/pdf/chat/${name}` };
  await grace.send('POST', '/mediaAttachment', { ...file, sequenceNum: 2 });
  await grace.send('PUT', '/chat', { id: draft.id, timeSend: 1 });
  const outbox = await (await fetch(`${server.address}/outbox`)).text();
  const [, address] = /href="([^"]+)/.exec(outbox)!;
  expect((await fetch(address)).status).toBe(200);
  const { token } = (await grace.get<{ token: string }>(`/auth/owner/${id}/login`)).body;
  expect(await (await fetch(`${server.address}/public/${id}/${token}`)).text()).toContain('>PDF 2</a>');
});

it('says of no message that it was sent where nobody can get it', async () => {
  const car = { modelYear: 2015, modelMake: 'Honda', modelName: 'Civic' };
  const vehicleId = (await grace.send<Vehicle>('POST', '/vehicle/quota', car)).body.id;
  const { id } = (await grace.send<Repair>('POST', '/repair', { vehicleId, status: 'Q' })).body;
  const refusals: Record<string, unknown> = {};
  // Runs through the list of the model, so a medium added there fails this test until its answer
  // is written down here. KVX_MSG and PUSH_NTF are refused for want of a customer; EMAIL and SMS
  // have checks of their own and name what is missing.
  for (const mediaType of messageMediaTypes) {
    const message = { repairId: id, mediaType, message: 'Come in', timeSend: 1 };
    refusals[mediaType] = (await grace.send<{ code: string }>('POST', '/chat', message)).body.code;
  }
  expect(refusals).toEqual({ KVX_MSG: 'NO_CUSTOMER', PUSH_NTF: 'NO_CUSTOMER', EMAIL: 'WRONG_EMAIL', SMS: 'NO_PHONE' });
});

it('sends a notice at once, though it names neither a time nor a medium', async () => {
  // The payloadid in the query makes the route treat this as a notice: it fills in PUSH_NTF and
  // the server's own time, and sends it without a draft in between.
  const notice = { repairId, message: 'Your repair is finished', direction: 'TO_OWNER', status: 'NN' };
  const sent = (await grace.send<ChatMessage>('POST', `/chat?payloadid=${repairId}`, notice)).body;
  expect(sent).toMatchObject({ ...notice, mediaType: 'PUSH_NTF', timeSend: expect.any(Number) });
  expect(await (await fetch(`${server.address}/outbox`)).text()).toContain(notice.message);
  const { token } = (await grace.get<{ token: string }>(`/auth/owner/${repairId}/login`)).body;
  expect(await (await fetch(`${server.address}/public/${repairId}/${token}`)).text()).toContain(notice.message);

  // What the server has told already isn't sent again by a page that doesn't know of it.
  const id = await addRepair('19165550889');
  const chats = async () => (await grace.get<Repair>(`/repair/${id}`)).body.chats!;
  // Finishing the repair makes the server write its own message. The two texts below say the same
  // in English and in Spanish, and must be recognized as already told, so one message is left
  // rather than three.
  await grace.send('PUT', '/repair', { id, status: 'F' });
  for (const text of [
    'Your vehicle is ready. The repair is finished.',
    'Su vehículo está listo. La reparación terminó.',
  ]) {
    await grace.send('POST', `/chat?payloadid=${id}`, { ...notice, repairId: id, message: text });
  }
  expect(await chats()).toHaveLength(1);
});

it.each([
  ['phone', { phone: '19165550861', email: 'ida@mail.example' }, 'Push to 19165550861'],
  ['e-mail address', { email: 'ida2@mail.example' }, 'E-mail to ida2@mail.example'],
  ['neither', {}, undefined],
])('tells a customer with a %s which car is ready, and says nothing that it did not', async (_, owner, expected) => {
  const { vehicleId } = await grace.addCar({ nameLast: 'Quinn', ...owner });
  await grace.send('PUT', '/vehicle', { id: vehicleId, licensePlate: '7ABC123' });
  const { id } = (await grace.send<Repair>('POST', '/repair', { vehicleId })).body;
  const before = await (await fetch(`${server.address}/outbox`)).text();
  await grace.send('PUT', '/repair', { id, status: 'F' });
  // The short text without the car, as a page would send it after the server has already told the
  // customer. It has to add nothing, neither to the chats nor to the outbox.
  const old = { repairId: id, message: 'Your vehicle is ready. The repair is finished.' };
  await grace.send('POST', `/chat?payloadid=${id}`, old);
  const outbox = await (await fetch(`${server.address}/outbox`)).text();
  const { chats } = (await grace.get<Repair>(`/repair/${id}`)).body;
  const message = `${old.message}\n2015 Honda Civic, 7ABC123`;
  expect(chats!.map((chat) => chat.message)).toEqual(expected ? [message] : []);
  // The first heading on the outbox page belongs to the latest letter.
  expect(outbox.match(/<h2>(.*)<\/h2>/)![1]).toBe(expected ?? before.match(/<h2>(.*)<\/h2>/)![1]);
  if (expected) expect(outbox).toContain(message);
  else expect(outbox).toBe(before);
});

it('ends all links of a customer once a wrong phone or e-mail address is corrected that got one', async () => {
  const { ownerId, vehicleId } = await grace.addCar({ phone: '19165550862', email: 'wrong@mail.example' });
  const { id } = (await grace.send<Repair>('POST', '/repair', { vehicleId })).body;
  // Asks for the token again on each call, so it gives the address that is valid at that moment;
  // comparing it with first shows whether the key has changed.
  const page = async () =>
    `${server.address}/public/${id}/${(await grace.get<{ token: string }>(`/auth/owner/${id}/login`)).body.token}`;
  const linksTo = async (reader: string) => {
    const letters = (await (await fetch(`${server.address}/outbox`)).text()).split('<article>');
    return letters.filter((text) => text.includes(reader)).flatMap((text) => text.match(/http[^\s<"]+/g) ?? []);
  };
  // Redirects are not followed, so a short link answers with its own 302 while a page answers with
  // 200.
  const statuses = (links: string[]) =>
    Promise.all(links.map(async (link) => (await fetch(link, { redirect: 'manual' })).status));
  const correct = async (changes: Partial<Owner>) =>
    (await grace.send<CorrectedOwner>('PUT', '/owner', { id: ownerId, ...changes })).body.newLinkTo;

  // Nothing was sent there yet.
  const first = await page();
  expect(await correct({ phone: '19165550863' })).toBeUndefined();
  expect(await page()).toBe(first);

  // Between them these requests bring three links to the phone and the e-mail address, so from
  // here on a correction has something to end.
  await grace.send('POST', '/chat', { repairId: id, mediaType: 'SMS', message: `Look: ${first}`, timeSend: 1 });
  await grace.send('POST', '/loyalty/points', { customerId: ownerId, points: 5 });
  await grace.get(`/owner/invoice?repairId=${id}`);
  const sent = [...(await linksTo('19165550863')), ...(await linksTo('wrong@mail.example'))];
  expect(await statuses(sent)).toEqual([302, 200, 200]);
  // The same number and the same address in another spelling, with a prefix, brackets, a capital
  // and a trailing space. This is no correction, and the links go on working.
  expect(await correct({ phone: '+1 (916) 555-0863', email: 'Wrong@mail.example ' })).toBeUndefined();
  expect(await statuses(sent)).toEqual([302, 200, 200]);

  // Only the phone changes, yet the links that went to the e-mail address end as well, because
  // they rest on the same customer key. The answer names the repair for which a new link can be
  // sent.
  expect(await correct({ phone: '19165550864' })).toBe(id);
  expect(await statuses(sent)).toEqual([404, 404, 404]);
  expect(await (await fetch(first)).text()).toContain('Please ask the shop for a new link.');
  expect((await fetch(await page())).status).toBe(200);
  await grace.send('POST', `/repair/${id}/newLink`);
  const [newLink] = await linksTo('19165550864');
  expect((await fetch(newLink)).status).toBe(200);
  // The old e-mail address holds no link that still works, so correcting it ends nothing.
  expect(await correct({ email: 'right@mail.example' })).toBeUndefined();
});

it('asks for an approval in the language of the customer, whose page says what was found and what waits', async () => {
  const { ownerId, vehicleId } = await grace.addCar({ phone: '19165550888' });
  await grace.send('PUT', '/owner', { id: ownerId, language: 'es' });
  const { id } = (await grace.send<Repair>('POST', '/repair', { vehicleId })).body;
  const add = async (line: object) =>
    (await grace.send<RepairItem>('POST', '/repairItem', { repairId: id, workPrice: 9, ...line })).body.id;
  // The first line has no status and is the one that waits for approval. The second with AP and
  // the third with CM must not be shown as waiting.
  await add({ type: 'L', workDescription: 'Brake pads' });
  await add({ type: 'L', workDescription: 'Oil change', status: 'AP' });
  await add({ type: 'P', workDescription: 'Filter', status: 'CM' });
  const about = { vehicleId, repairItemId: await add({ type: 'LD', workDescription: 'Inspection' }) };
  const inspection = (await grace.send<VehicleInspection>('POST', '/vehicle/inspection', about)).body;
  await grace.send('PUT', '/vehicle/inspection', { id: inspection.id, lfBreaksPads: 'R' });
  await grace.send('PUT', '/repair', { id, status: 'D' });
  // The same two requests run twice, as with a button pressed again, and the customer must still
  // be asked once.
  for (let press = 0; press < 2; press++) {
    await grace.send('PUT', '/repairItem', { id: about.repairItemId, status: 'CM' });
    await grace.send('PUT', '/repair?isInspected=true', { id, status: 'C' });
  }
  const { chats } = (await grace.get<Repair>(`/repair/${id}`)).body;
  expect(chats!.map(({ message }) => message)).toEqual([
    'La inspección de su vehículo está lista. Revise el resultado y apruebe el trabajo.\n2015 Honda Civic',
  ]);
  const outbox = await (await fetch(`${server.address}/outbox`)).text();
  // The link is found only in the outbox: the stored message above ends with the car.
  const [, link] = /apruebe el trabajo\.\n.*\n(\S+\/s\/\w+\/\w+)/.exec(outbox)!;
  const page = await (await fetch(link)).text();
  expect(page).toMatch(/Requiere reparación inmediata:.*Pastillas/s);
  expect(page.match(/Espera su aprobación/g)).toHaveLength(1);
  expect(page).toMatch(/Brake pads(?:(?!<\/tr>).)*Espera su aprobación/s);
  // The filter has come, and isn't fitted.
  expect(page.match(/(?<=class="done">)[^<]+/g)).toEqual(['Terminado']);
  const [, result] = /href="([^"]+\/inspection\/\d+)"/.exec(page)!;
  expect(await (await fetch(`${server.address}${result}`)).text()).toContain('Pastillas');
});

it("tells the shop when a customer writes on the repair's page, and opens that page to nobody else", async () => {
  const { token } = (await grace.get<{ token: string }>(`/auth/owner/${repairId}/login`)).body;
  const address = `${server.address}/public/${repairId}/${token}`;
  const write = (address: string, message: string) =>
    fetch(address, { method: 'POST', headers: { 'content-type': 'text/plain' }, body: `message=${message}\r\n` });

  const page = await (await write(address, '<script>alert(1)</script>')).text();
  expect(page).toContain('&lt;script&gt;alert(1)&lt;/script&gt;');
  expect(page).not.toContain('<script>alert');
  expect(notify).toHaveBeenCalledExactlyOnceWith(100, { type: 'CHAT', payload: { repairId } });
  expect((await readRepair()).chats.at(-1)).toMatchObject({ direction: 'TO_MECH', status: 'RN', timeRead: null });

  // A click too many, or the same form again after the server was away.
  for (const text of ['Once', 'Once', 'Once more']) await write(`${address}?form=the-same`, text);
  const texts = (await readRepair()).chats.map(({ message }) => message);
  expect(texts.filter((text) => text.startsWith('Once'))).toEqual(['Once', 'Once more']);

  // Its total has changed under whoever answers.
  await grace.send('POST', '/repairItem', { repairId, type: 'L', workPrice: 900, workHours: 1 });
  // The query tells which total the customer had before them. With 100 in it, though a price of
  // 900 has been added, the answer is stored with the older total; with 0 it says that no price
  // was shown.
  for (const [total, seen] of [
    [100, 'The total on the page was $100.00.'],
    [0, 'There was no price on the page yet.'],
  ]) {
    // Each turn has a form of its own, or the second 'Yes' would be taken for a repetition.
    await write(`${address}?form=${total}&total=${total}`, 'Yes');
    expect((await readRepair()).chats.at(-1)?.message).toBe(`Yes\n(${seen})`);
  }

  // A text message has little room.
  const long = encodeURIComponent(`${server.address}/#/publicPage/${repairId}/${token}`);
  const { shorturl } = (await server.as().get<{ shorturl: string }>(`/create.php?format=json&url=${long}`)).body;
  expect(shorturl.length - server.address.length).toBeLessThan(25);
  expect((await fetch(shorturl)).url).toBe(address);

  const others = `${server.address}/public/${otherId}/${token}`;
  // Of the other customer nobody has asked for a key yet.
  const withoutKey = `${server.address}/public/${otherId}//`;
  // The token and the short link each have their last character exchanged; the third address uses
  // a valid token on another customer's repair, and the last has none at all.
  const wrongs = [`${address.slice(0, -1)}-`, `${shorturl.slice(0, -1)}-`, others, withoutKey];
  for (const wrong of wrongs) expect((await fetch(wrong)).status).toBe(404);
  expect((await write(others, 'Hi')).status).toBe(404);
});

it('marks as read what the reader got, not what they wrote', async () => {
  const { token } = (await grace.get<{ token: string }>(`/auth/owner/${repairId}/login`)).body;
  const address = `${server.address}/public/${repairId}/${token}`;
  const letter = { repairId, mediaType: 'KVX_MSG', message: 'Look at this', timeSend: Date.now() };
  const { id: own } = (await grace.send<ChatMessage>('POST', '/chat', letter)).body;
  await fetch(address, {
    method: 'POST',
    headers: { 'content-type': 'text/plain' },
    body: 'message=What is it?',
    redirect: 'manual',
  });
  const { id: customers } = (await readRepair()).chats.at(-1)!;
  const unread = async () =>
    (await readRepair()).chats
      .filter(({ id, timeRead }) => [own, customers].includes(id) && !timeRead)
      .map(({ id }) => id);
  expect(await unread()).toEqual([own, customers]);
  // Both ids are handed in, but the route looks only among messages to the shop, so the one that
  // the shop wrote stays unread.
  await grace.send('POST', `/chat/repair/${repairId}/markread?time=5&ids=${own},${customers}`);
  expect(await unread()).toEqual([own]);
  // As a messenger does for its preview.
  const page = await (await fetch(address)).text();
  expect(await unread()).toEqual([own]);
  // Loading the page marks nothing. The page carries a state that has to be sent back as seen, and
  // that request does the marking.
  const [, state] = /data-state="([^"]+)"/.exec(page)!;
  expect((await fetch(`${address}?seen=${state}`)).status).toBe(204);
  expect(await unread()).toEqual([]);
});

it("keeps a car's buyer from what its former owner wrote", async () => {
  const { ownerId, vehicleId } = await grace.addCar();
  const buyer = await grace.addCar({ nameLast: 'Buyer' });
  const { id } = (await grace.send<Repair>('POST', '/repair', { vehicleId })).body;
  const write = (message: string) =>
    grace.send('POST', '/chat', { repairId: id, message, mediaType: 'KVX_MSG', timeSend: 1 });
  await write('To the seller');
  const draft = { repairId: id, message: 'Also to the seller', mediaType: 'KVX_MSG', timeSend: 0 };
  const { id: draftId } = (await grace.send<ChatMessage>('POST', '/chat', draft)).body;
  // Of the three messages written here two are expected after the sale: the one that was sent and
  // the draft that has a text.
  await grace.send('POST', '/chat', { ...draft, message: '' });
  await grace.send('PUT', '/repair', { id, customerUrl: 'The link of the seller' });
  await grace.send('PUT', '/vehicle', { id: vehicleId, ownerId: buyer.ownerId });
  const sold = (await grace.get<Required<Repair>>(`/repair/${id}`)).body;
  expect(sold).toMatchObject({ customerUrl: null, chats: [{}, { id: draftId }] });
  // From a page that still shows the seller.
  const late = { ...draft, message: 'To the seller again', timeSend: 1, ownerId };
  expect((await grace.send('POST', '/chat', late)).body).toMatchObject({ code: 'SOLD' });
  await write('To the buyer');
  // The draft was saved while the car was still the seller's, so it is refused although this
  // request names no owner.
  expect((await grace.send('PUT', '/chat', { id: draftId, timeSend: 1 })).body).toMatchObject({ code: 'SOLD' });
  const { token } = (await grace.get<{ token: string }>(`/auth/owner/${id}/login`)).body;
  const page = await (await fetch(`${server.address}/public/${id}/${token}`)).text();
  expect(page.match(/To the \w+/g)).toEqual(['To the buyer']);
});
