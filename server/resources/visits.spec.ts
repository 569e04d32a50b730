/*
 * Tests what an order's papers show of a car's complaints, photos and body damage over several
 * visits, and that a finished order's papers stay as they were. All requests go to one test
 * server, and the tests share its clock, which they move forward. Order makes an order with all it
 * needs and reads its four views back as one comparable object. The first test plays random visits
 * against its own model of the complaints; the others each fix one sequence that is easy to get
 * wrong.
 */
import type { Concern } from '#model/concern';
import type { BodyDamage, VehicleInspection } from '#model/inspection';
import type { MediaAttachment, MediaRecordTable } from '#model/media';
import type { Repair, RepairItem } from '#model/repair';
import sharp from 'sharp';
import { afterAll, expect, it, vi } from 'vitest';
import { Dice } from '../seed/dice.ts';
import { startTestServer } from '../testing.ts';

const server = await startTestServer();
afterAll(() => {
  vi.useRealTimers();
  return server.stop();
});
const grace = await server.signIn('Grace');
/**
 * Drops the status, so a refused request doesn't fail here but shows in a later expectation. Where
 * the refusal itself matters, grace.send is called directly.
 */
const send = async <T>(method: string, path: string, body?: unknown) => (await grace.send<T>(method, path, body)).body;
/**
 * Fetches without Grace's session, which is why the addresses below carry a token.
 */
const read = async (path: string) => (await fetch(server.address + path)).text();

// Only Date is faked. Timers stay real, because the requests to the server may need them.
vi.useFakeTimers({ toFake: ['Date'], now: Date.UTC(2026, 1, 2, 17) });
/**
 * Counts from the faked time, so the calls add up: 24 is a day, 0.2 is 12 minutes.
 */
const pass = (hours: number) => vi.setSystemTime(Date.now() + hours * 3600_000);

/**
 * One small valid PNG serves for all photos. What pictureOf appends behind it, such as <Photo 3>,
 * can be read back from the served file.
 */
const picture = await sharp({ create: { width: 4, height: 4, channels: 3, background: '#c00' } })
  .png()
  .toBuffer();
/** Bytes behind its end tell it from others. */
const pictureOf = (name: string) => Buffer.concat([picture, Buffer.from(`<${name}>`)]).toString('base64');

/**
 * Takes two requests: the first stores the bytes and answers with the name they got, the second
 * attaches that file to a record. Photos of dents are sent without an order.
 */
async function photograph(recordTable: MediaRecordTable, recordId: number, name: string, repairId?: number) {
  const stored = await send<string>('POST', `/mediaAttachment/uploadMedia/${recordTable}`, pictureOf(name));
  const fileLocation = `/image/${recordTable}/${stored}`;
  const photo = { recordTable, recordId, repairId, mediaType: 'image', fileLocation, descTitle: name };
  return send<MediaAttachment>('POST', '/mediaAttachment', { ...photo, fileCreated: new Date().toISOString() });
}

/** What an order shows of its car: to the customer, in the shop and on the inspection. */
class Order {
  readonly id: number;
  readonly vehicleId: number;
  private readonly token: string;
  /**
   * Stays 0 until the factory below has made the inspection, which needs the order and one of its
   * lines first.
   */
  inspectionId = 0;

  /**
   * Private because an order can't be had without awaiting the server; Order.of is the way in.
   */
  private constructor({ id, vehicleId }: Repair, token: string) {
    [this.id, this.vehicleId, this.token] = [id, vehicleId, token];
  }

  /**
   * The steps depend on each other: the order gives the id for the customer's token and for the
   * line, and the line gives the id the inspection hangs on.
   */
  static async of(vehicleId: number) {
    const repair = await send<Repair>('POST', '/repair', { vehicleId });
    const { token } = await send<{ token: string }>('GET', `/auth/owner/${repair.id}/login`);
    const order = new Order(repair, token);
    const look = { repairId: order.id, type: 'LD', workDescription: 'Inspection', status: 'AP' };
    const { id: repairItemId } = await send<RepairItem>('POST', '/repairItem', look);
    order.inspectionId = (await send<VehicleInspection>('POST', '/vehicle/inspection', { vehicleId, repairItemId })).id;
    return order;
  }
  add = (line: Partial<RepairItem>) => send<RepairItem>('POST', '/repairItem', { repairId: this.id, ...line });
  raise = (issueDescription: string) =>
    send<Concern>('POST', '/schedule', { vehicleId: this.vehicleId, repairId: this.id, issueDescription });
  move = (status: Repair['status']) => send<Repair>('PUT', '/repair', { id: this.id, status });

  async paper() {
    const page = await read(`/public/${this.id}/${this.token}`);
    // Takes the photos in the way a customer's browser would, from the links in the figures of the
    // public page.
    const addresses = [...page.matchAll(/<figure>\s*<a href="([^"]+)"/g)].map(([, address]) => address);
    // Opens each linked file and reads the mark at its end. This tells which bytes the paper
    // shows, whatever its caption says, and so reveals a picture that was replaced.
    const names = await Promise.all(addresses.map(async (address) => /<([^<]+)>$/.exec(await read(address))?.[1]));
    const card = await read(`/deze-ravo/jobcard/view?repairId=${this.id}&pubtoken=${grace.token}`);
    const list = await send<Concern[]>('GET', `/vehicle/${this.vehicleId}/doneConcerns?repairId=${this.id}`);
    const report = await read(
      `/deze-ravo/worker/inspection/view?inspectionId=${this.inspectionId}&pubtoken=${grace.token}`,
    );
    // The lists are sorted, so the order on the page isn't tested. A job card without the section
    // counts as one without complaints. The damage stays raw HTML, to be compared with an earlier
    // reading of the same order.
    return {
      photos: names.toSorted(),
      titles: [...page.matchAll(/<figcaption>(.+?)</g)].map(([, title]) => title).toSorted(),
      card: [...(/<section class="concerns">.*?<\/section>/s.exec(card)?.[0] ?? '').matchAll(/<li>(.+?)</g)]
        .map(([, words]) => words)
        .toSorted(),
      list: list.map(({ issueDescription }) => issueDescription).toSorted(),
      damage: /<section class="damage">.*?<\/section>/s.exec(report)?.[0],
    };
  }
}
type Paper = Awaited<ReturnType<Order['paper']>>;

interface Complaint {
  id: number;
  words: string;
  /**
   * The id of the order on which the complaint was made.
   */
  raisedOn: number;
  /**
   * The name is the mark in the file and the title is the caption. They start out equal and then
   * change separately, by a new drawing or a new description. The order on which the photo was
   * taken is kept in from.
   */
  photos: { id: number; name: string; title: string; from: number; file: string }[];
  /** The lines of the last order that had any. */
  work: { orderId: number; statuses: string[] };
}

// The seed decides every throw of the dice, and it stands in the test's name, so a failing car can
// be played again.
it.each([1, 2, 3, 4])('knows at each visit of car %i what is open, and changes no former paper', async (seed) => {
  const dice = new Dice(seed);
  const { vehicleId } = await grace.addCar();
  // Holds what each order showed right after it was finished, to be compared after every later
  // visit.
  const [papers, dents] = [new Map<Order, Paper>(), [] as BodyDamage[]];
  let complaints: Complaint[] = [];
  // Shared by complaints, photos, captions and dents, so no two texts are the same and a mix-up
  // shows.
  let count = 0;
  // A complaint is open without any line, or if one of its lines on the last order that had some
  // is RJ. So AP with RJ leaves it open, and AP alone settles it.
  const isOpen = ({ work }: Complaint) => !work.statuses.length || work.statuses.includes('RJ');
  const checkOpen = async () => {
    const open = await send<Concern[]>('GET', `/vehicle/${vehicleId}/incompleteConcerns`);
    const words = open.map(({ issueDescription }) => issueDescription).toSorted();
    expect(words).toEqual(
      complaints
        .filter(isOpen)
        .map((complaint) => complaint.words)
        .toSorted(),
    );
  };

  for (let visit = 0; visit < 3; visit++) {
    pass(24 * dice.between(20, 200));
    await checkOpen();
    const order = await Order.of(vehicleId);
    for (let raised = dice.between(1, 2); raised > 0; raised--) {
      const words = `Noise ${++count}`;
      const { id } = await order.raise(words);
      // Order 0 matches no real one, so a complaint nobody has worked on counts as open and as
      // worked on nowhere.
      complaints.push({ id, words, raisedOn: order.id, photos: [], work: { orderId: 0, statuses: [] } });
    }
    // The filter makes a list of its own, so a complaint that is deleted on the way doesn't upset
    // the loop.
    for (const complaint of complaints.filter(isOpen)) {
      pass(0.2);
      for (let photos = dice.between(0, 2); photos > 0; photos--) {
        const name = `Photo ${++count}`;
        const { id, fileLocation } = await photograph('request', complaint.id, name, order.id);
        complaint.photos.push({ id, name, title: name, from: order.id, file: fileLocation });
      }
      // May be undefined. The deeds that need a photo then do nothing, on the server as in the
      // model.
      const [photo] = complaint.photos;
      // One of these happens to each open complaint. Whatever a deed changes on the server it
      // changes in the model too, or the expectations below would drift apart from it.
      const deeds: (() => unknown)[] = [
        () => undefined,
        () => {
          complaint.words = `${complaint.words}, louder`;
          return send('PUT', '/schedule', { id: complaint.id, issueDescription: complaint.words });
        },
        () => {
          complaints = complaints.filter((other) => other !== complaint);
          return send('DELETE', `/schedule/${complaint.id}`);
        },
        () => photo && send('DELETE', `/mediaAttachment/${complaint.photos.shift()!.id}`),
        () => photo && send('PUT', '/mediaAttachment', { id: photo.id, descTitle: (photo.title = `Seen ${++count}`) }),
        async () => {
          if (!photo) return;
          photo.name = `Drawn ${++count}`;
          const path = `/mediaAttachment/uploadMedia/${photo.id}`;
          await send('PUT', path, pictureOf(photo.name));
        },
      ];
      await dice.pick(deeds)();
      const statuses = dice.pick([[], ['AP'], ['AP', 'RJ'], ['RJ']] as const);
      // Skips a complaint just deleted, or one without lines this time. The latter keeps the work
      // of an earlier order, as that was the last that had any.
      if (!complaints.includes(complaint) || !statuses.length) continue;
      for (const status of statuses)
        await order.add({ type: 'L', workDescription: 'Mend it', concernId: complaint.id, status });
      // Replaces the former work instead of adding to it, because the last order decides.
      complaint.work = { orderId: order.id, statuses: [...statuses] };
    }
    const [dent] = dents;
    // The oldest dent is either repaired or photographed again, and a new one follows in any case.
    // The damage thus differs from visit to visit, and a former inspection that followed it would
    // be caught.
    if (dent && dice.between(0, 1)) await send('DELETE', `/vehicle/bodydamage/${dents.shift()!.id}`);
    else if (dent) await photograph('bodydamage', dent.id, `Dent ${++count}`);
    const marked = { vehicleId, side: 'TOP', description: `Dent ${++count}` };
    dents.push(await send<BodyDamage>('POST', '/vehicle/bodydamage', marked));
    await photograph('bodydamage', dents.at(-1)!.id, `Dent ${++count}`);

    await order.move('F');
    // An order shows a complaint that was raised, worked on or photographed on it.
    const isShown = ({ raisedOn, work, photos }: Complaint) =>
      raisedOn === order.id || work.orderId === order.id || photos.some(({ from }) => from === order.id);
    const told = complaints.filter(isShown);
    // If the order has lines for the complaint, it shows all its photos, also those of former
    // visits. If not, it shows just those taken on it.
    const photos = told.flatMap((complaint) =>
      complaint.photos.filter(({ from }) => from === order.id || complaint.work.orderId === order.id),
    );
    const words = told.map((complaint) => complaint.words).toSorted();
    const paper = await order.paper();
    // The damage isn't compared with the model. It is part of the paper, though, and the loop
    // below holds it against later readings.
    expect(paper).toMatchObject({
      photos: photos.map(({ name }) => name).toSorted(),
      titles: photos.map(({ title }) => title).toSorted(),
      ...{ card: words, list: words },
    });
    papers.set(order, paper);
    pass(3);
    await checkOpen();
    // Includes the order just finished, so a paper that changes within three hours is noticed as
    // well.
    for (const [former, then] of papers) expect(await former.paper()).toEqual(then);
  }
});

it('asks before it changes on a finished order what its customer was shown, and follows changes once it is open', async () => {
  const { vehicleId } = await grace.addCar();
  const order = await Order.of(vehicleId);
  const { id } = await order.raise('Hums');
  const photo = await photograph('request', id, 'Hub', order.id);
  await order.move('F');
  const changes: [method: string, path: string, body?: object][] = [
    ['PUT', '/schedule', { id, issueDescription: 'Hums at 50 mph' }],
    ['DELETE', `/schedule/${id}`],
    ['PUT', '/mediaAttachment', { id: photo.id, descTitle: 'Rust' }],
    ['DELETE', `/mediaAttachment/${photo.id}`],
  ];
  // Naming the finished order in the query makes the server refuse with 409 and answer with the
  // request to send first, a change of that very order.
  for (const [method, path, body] of changes) {
    const answer = await grace.send(method, `${path}?repairId=${order.id}`, body);
    expect(answer).toMatchObject({ status: 409, body: { first: { path: '/repair', body: { id: order.id } } } });
  }
  const told = async () => {
    const { photos, list } = await order.paper();
    return [...photos, ...list];
  };
  // From the next visit's page.
  for (const change of [changes[0], changes[3]]) await send(...change);
  // Sent without the order in the query, both changes were accepted, yet the finished paper still
  // has the photo and the former words.
  expect(await told()).toEqual(['Hub', 'Hums']);
  // What was noted on it since is nobody's paper yet.
  const { id: later } = await order.raise('');
  await send('PUT', `/schedule?repairId=${order.id}`, { id: later, issueDescription: 'Rattles' });
  expect(await told()).toEqual(['Hub', 'Hums', 'Rattles']);
  await order.move('C');
  await order.move('F');
  // Moving the order to C and back to F renews its paper: the corrected words appear and the
  // deleted photo is gone.
  expect(await told()).toEqual(['Hums at 50 mph', 'Rattles']);
  // One that nobody has described gets its first words at the next visit.
  const { id: empty } = await order.raise('');
  const next = await Order.of(vehicleId);
  await send('PUT', `/schedule?repairId=${next.id}`, { id: empty, issueDescription: 'Squeaks' });
  // Though raised on the first order, the complaint got its words on the second, so it appears
  // there alone.
  expect([await told(), (await next.paper()).list]).toEqual([['Hums at 50 mph', 'Rattles'], ['Squeaks']]);
});

it('takes a corrected invoice for no later visit', async () => {
  const { vehicleId } = await grace.addCar();
  const first = await Order.of(vehicleId);
  const { id: concernId } = await first.raise('Hums');
  await photograph('request', concernId, 'Hub', first.id);
  // RJ leaves the complaint open, so the second visit can take it up.
  await first.add({ type: 'L', workDescription: 'Replace wheel bearing', concernId, status: 'RJ' });
  const dent = await send<BodyDamage>('POST', '/vehicle/bodydamage', { vehicleId, side: 'TOP', description: 'Dent' });
  await photograph('bodydamage', dent.id, 'Dent');
  await first.move('F');
  // Read before the second visit adds its own photos of the hub and the dent, which must not turn
  // up on the first order.
  const paper = await first.paper();
  pass(24 * 30);
  const second = await Order.of(vehicleId);
  await second.add({ type: 'L', workDescription: 'Replace wheel bearing', concernId, status: 'AP' });
  await photograph('request', concernId, 'Hub in pieces', second.id);
  await photograph('bodydamage', dent.id, 'Dent with rust');
  await second.move('F');
  pass(24 * 30);
  // The second correction follows on the same day.
  for (const status of ['C', 'F', 'C', 'F'] as const) await first.move(status);
  // The second order's AP still settles the complaint, though the first one with its RJ has been
  // finished again a month later.
  expect(await send('GET', `/vehicle/${vehicleId}/incompleteConcerns`)).toEqual([]);
  expect(await first.paper()).toEqual(paper);
});

it('takes a complaint for settled by the order that was finished last, though it was begun first', async () => {
  const { vehicleId } = await grace.addCar();
  const long = await Order.of(vehicleId);
  const { id: concernId } = await long.raise('Hums');
  await long.add({ type: 'L', workDescription: 'Replace wheel bearing', concernId, status: 'AP' });
  pass(24);
  const short = await Order.of(vehicleId);
  await short.add({ type: 'L', workDescription: 'Replace wheel bearing', concernId, status: 'RJ' });
  await short.move('F');
  // The long order is begun a day before the short one and finished a week after it. Going by the
  // start, the RJ of the short one would decide and leave the complaint open.
  pass(24 * 7);
  await long.move('F');
  expect(await send('GET', `/vehicle/${vehicleId}/incompleteConcerns`)).toEqual([]);
});
