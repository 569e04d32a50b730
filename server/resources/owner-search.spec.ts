import { afterAll, expect, it, vi } from 'vitest';
import type { Owner, OwnerVehiclesFilter } from '#model/owner';
import type { PageEnd } from '#model/page';
import type { Vehicle } from '#model/vehicle';
import { Store } from '../frame/store.ts';
import { startTestServer } from '../testing.ts';

const server = await startTestServer();
afterAll(() => server.stop());
const grace = await server.signIn();

const search = async (query: string, filter: Partial<OwnerVehiclesFilter> = {}) =>
  (await grace.send<Required<Owner>[]>('POST', `/owner/ownerVehicles${query}`, filter)).body;
const rowsOf = (owners: Required<Owner>[]) =>
  owners.flatMap(({ id, vehicles }) => (vehicles.length ? vehicles.map((vehicle) => `${id}:${vehicle.id}`) : `${id}:`));

it('gives pages of twenty table rows, over which a customer with several cars may be split', async () => {
  await grace.send('POST', '/owner?', { nameFirst: 'Nobody', phone: '19165550000' });
  const everything = await search('');
  for (const order of ['NO_SORT', 'LAST_NAME_ASC', 'LAST_NAME_DESC']) {
    for (const goOn of [(page: number) => `page=${page}`, (_: number, place = '') => `page=0&after=${place}`]) {
      const pages: string[][] = [];
      let place: string | undefined;
      do {
        const owners = await search(`?sortBy=${order}&${goOn(pages.length, place)}`);
        pages.push(rowsOf(owners));
        place = encodeURIComponent((owners.at(-1) as PageEnd).place ?? '');
      } while (pages.at(-1)!.length === 20);
      expect(pages.flat().toSorted()).toEqual(rowsOf(everything).toSorted());
    }
  }
  const names = (await search('?sortBy=LAST_NAME_ASC&page=0')).map(({ nameLast }) => nameLast);
  expect(names).toEqual(names.toSorted((one, other) => one.localeCompare(other)));
});

it('finds customers by any part of what is typed, with all their cars', async () => {
  const add = async (owner: Partial<Owner>, ...cars: Partial<Vehicle>[]) => {
    const { id } = (await grace.send<Owner>('POST', '/owner?', owner)).body;
    for (const car of cars) await grace.send('POST', '/vehicle', { ...car, ownerId: id });
    return id;
  };
  const civic = {
    modelYear: 1999,
    modelMake: 'Honda',
    modelName: 'Civic',
    licensePlate: '6 TRJ-244',
    vin: 'oldcivic777',
  };
  const munoz = await add({ nameLast: ' Muñoz', phone: '1 (916) 555-7788' }, { modelMake: 'Ford' }, civic);
  const fleet = { nameFirst: 'Marta', nameLast: 'Ruiz', companyName: 'Tenvan', phone: '19165557700' };
  const tenvan = await add({ ...fleet, otherName: 'Ana Lopez', otherPhone: '(916) 555-7701 driver' });
  const glass = await add(
    { companyName: 'Groß & O’Brien', phone: '' },
    { modelMake: 'Kia' },
    { licensePlate: 'FLEET2' },
  );
  await add({ nameLast: 'Other', phone: '19165557789' }, { modelMake: 'Honda', modelYear: 2001 }, { modelYear: 1999 });

  const filters: Partial<OwnerVehiclesFilter>[] = [
    { ownerNameLast: 'MUNO' },
    { ownerPhone: '5557788' },
    { vehicleLicensePlate: 'trj 24' },
    { vehicleVin: 'civic777' },
    { vehicleModelMake: 'honda', vehicleModelYear: '1999' },
  ];
  for (const filter of filters) {
    const found = await search('?page=0', filter);
    expect([filter, found.map(({ id, vehicles }) => [id, vehicles.length])]).toEqual([filter, [[munoz, 2]]]);
  }
  for (const filter of [
    { ownerNameLast: 'tenv' },
    { ownerNameLast: 'ruiz' },
    { ownerNameLast: 'ana' },
    { ownerPhone: '7701' },
  ]) {
    expect([filter, (await search('?page=0', filter)).map(({ id }) => id)]).toEqual([filter, [tenvan]]);
  }
  const typed = ['/owner/lastNames?lastName=tenv', '/owner/phones?phone=5557701'];
  expect((await Promise.all(typed.map((path) => grace.get(path)))).map(({ body }) => body)).toEqual([
    ['Tenvan'],
    ['9165557701DRIVER'],
  ]);
  // A company that names nobody, and of its cars first the one that was asked for.
  expect(await search('', { ownerNameLast: "gross & o'br" })).toMatchObject([{ id: glass }]);
  const [{ vehicles }] = await search('?page=0', { vehicleLicensePlate: 'fleet2' });
  expect(vehicles.map(({ licensePlate }) => licensePlate)).toEqual(['FLEET2', '']);
});

it('reads no table from end to end, whatever is searched for', async () => {
  const prepare = vi.spyOn(Store.prototype, 'prepare');
  const filters: (keyof OwnerVehiclesFilter)[] = [
    ...(['ownerNameLast', 'ownerNameFirst', 'ownerPhone', 'vehicleVin', 'vehicleLicensePlate'] as const),
    ...(['vehicleModelYear', 'vehicleModelMake', 'vehicleModelName', 'repairStatus'] as const),
  ];
  for (const field of filters) await search('?page=0&sortBy=LAST_NAME_ASC', { [field]: '20' });
  await search(`?sortBy=LAST_NAME_ASC&after=${encodeURIComponent('["m","",1,null]')}`);
  const typed = [
    '/owner?phone=5550110',
    '/owner?email=a@b.c',
    '/owner/phones?phone=555',
    '/owner/lastNames?lastName=m',
  ];
  const others = ['/owner/emails?email=m', '/vehicle/vins?vin=20', '/vehicle/licensePlates?licensePlate=20'];
  for (const path of [...typed, ...others]) await grace.get(path);

  const store = prepare.mock.contexts[0] as Store;
  const plans = [...new Set(prepare.mock.calls.map(([sql]) => sql))].flatMap((sql) =>
    store.database
      .prepare(`EXPLAIN QUERY PLAN ${sql}`)
      .all()
      .map(({ detail }) => String(detail)),
  );
  prepare.mockRestore();
  expect(plans).toContainEqual(expect.stringMatching(/^SEARCH owner USING INDEX owner~fold\(coalesce/));
  expect(
    plans.filter((step) => /^SCAN (owner|vehicle|repair)\b/.test(step) || /\.shopId \(shopId=\?\)$/.test(step)),
  ).toEqual([]);
});
