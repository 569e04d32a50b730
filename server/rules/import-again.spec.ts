import { afterAll, expect, it } from 'vitest';
import type { InventoryItem } from '#model/inventory';
import type { Owner } from '#model/owner';
import type { Repair } from '#model/repair';
import type { ImportMode } from '#model/report';
import type { Shop } from '#model/shop';
import type { Vehicle } from '#model/vehicle';
import { readRecord } from '../frame/fields.ts';
import { type HasId, Store, type Table } from '../frame/store.ts';
import { importNoteTables } from '../tables/import-note.ts';
import { inventoryTable } from '../tables/inventory.ts';
import { ownerTable } from '../tables/owner.ts';
import { partOrderFields, partOrderTable } from '../tables/part-order.ts';
import { linesOf, repairTable } from '../tables/repair.ts';
import { newShop, shopTable } from '../tables/shop.ts';
import { vehicleTable } from '../tables/vehicle.ts';
import { hoursTable } from '../tables/worked-hours.ts';
import { Imports } from './imports.ts';
import { Stock } from './stock.ts';

const store = new Store(':memory:');
afterAll(() => store.close());
const imports = new Imports(store);

type File = [mode: ImportMode, ...lines: string[]];
interface Country extends Partial<Shop> {
  files: File[];
  /** Some of what it comes to. */
  told: string[];
}

function openShop(shop: Partial<Shop>) {
  const { id } = store.open(shopTable).insert({ ...newShop, timezone: 'UTC', metric: 'M', ...shop } as Shop);
  const take = async ([mode, ...lines]: File, invite?: (owners: Owner[]) => void): Promise<void> => {
    imports.start(id, mode, Buffer.from(lines.join('\r\n')), invite);
    await expect.poll(() => imports.status(id, mode).bar, { interval: 1 }).toBe(100);
  };
  return { id, take };
}

/** Whatever a shop has, without what is different each time. */
function allOf(shopId: number) {
  const of = <T extends HasId>(table: Table<T>, where: object) => store.open(table).find(where as Partial<T>);
  const plain = (record: object) => {
    const {
      id,
      shopId: _shop,
      ownerId: _owner,
      vehicleId: _car,
      repairId: _repair,
      ...others
    } = record as HasId & Record<string, unknown>;
    const { orderId: _order, transactionDate: _date, itemId: _item, ...fields } = others;
    return { ...fields, ...(fields.phone === `T-${id}` && { phone: '' }) };
  };
  const sorted = <T>(records: T[]) =>
    records.toSorted((one, other) => (JSON.stringify(one) < JSON.stringify(other) ? -1 : 1));
  const owners = of(ownerTable, { shopId });
  return {
    owners: sorted(
      owners.map((owner) => ({
        ...plain(owner),
        cars: sorted(
          of(vehicleTable, { ownerId: owner.id }).map((car) => ({
            ...plain(car),
            repairs: sorted(
              of(repairTable, { vehicleId: car.id }).map((repair) => ({
                ...plain(repair),
                formerOwner: owners.find(({ id }) => id === repair.ownerId)?.nameLast,
                items: linesOf(store, repair.id).map(plain),
                hours: sorted(of(hoursTable, { repairId: repair.id }).map(plain)),
              })),
            ),
          })),
        ),
      })),
    ),
    parts: sorted(of(inventoryTable, { shopId }).map(plain)),
    orders: sorted(of(partOrderTable, { shopId }).map(plain)),
  };
}

function brief({ owners, parts }: ReturnType<typeof allOf>): string[] {
  const ofCustomers = owners.flatMap(({ cars, ...owner }) => {
    const { nameFirst, nameLast, companyName, otherName } = owner as unknown as Owner;
    const name = [nameFirst, nameLast, companyName, otherName && `(${otherName})`].filter(Boolean).join(' ');
    return cars.map(({ repairs, ...car }) => {
      const { licensePlate, modelYear, modelMake, modelName } = car as unknown as Vehicle;
      const about = repairs.map((repair) => {
        const { invoice, status, totalAmount, amountPaid, taxesParts, items } = repair as unknown as Repair;
        const lines = items!.map(({ type }) => type).join('+');
        return `; ${invoice} ${status} ${lines} ${totalAmount}, ${amountPaid} paid, ${taxesParts} tax on parts`;
      });
      return `${name}: ${licensePlate} ${modelYear} ${modelMake} ${modelName}${about.join('')}`;
    });
  });
  const ofStock = parts.map((part) => {
    const { partNumber, manufacturer, qtyCurrent, priceCost, priceList } = part as unknown as InventoryItem;
    return `${qtyCurrent} × ${partNumber} ${manufacturer}, ${priceCost}, ${priceList}`;
  });
  return [...ofCustomers, ...ofStock];
}

const countries: Country[] = [
  {
    addressCountry: 'US',
    metric: 'USA',
    taxParts: 8.25,
    files: [
      [
        'OWNER',
        'Customer ID,First Name,Last Name,Home Phone,Cell Phone,Email,Address,City,State,Zip',
        '11,Ann,Lee,(916) 555-0101,(916) 555-0102,ann@example.com; lee@example.com,12 Oak St,Sacramento,CA,95814',
        '12,Bob,Lee,(916) 555-0101,,,,,,',
        'Total Customers:,,,,,,,,,2',
      ],
      [
        'VEHICLE',
        'Customer ID,VIN,Tag,Year,Make,Model,Mileage',
        '11,2HGFC2F59GH500123,7ABC123,2016,Honda,Civic,"84,200"',
        '12,1FTBW2CM5KKA00001,8XYZ987,2019,Ford,Transit,TMU',
      ],
      [
        'REPAIR_ITEM',
        'RO Number,Open Date,Close Date,Tag,Line Type,Description,Qty,Price,Sales Tax,Invoice Total,Status',
        '5001,3/14/2024,3/15/2024,7ABC123,Labor,Front brakes,1,120.00,8.25,228.25,Closed',
        '5001,3/14/2024,3/15/2024,7ABC123,Part,Brake pads,2,50.00,8.25,228.25,Closed',
        '5002,3/18/2024,,8XYZ987,Labor,Engine noise,1.5,120.00,,180.00,In Progress',
      ],
    ],
    told: [
      'Ann Lee: 7ABC123 2016 Honda Civic; 5001 F L+P 228.25, 228.25 paid, 8.25 tax on parts',
      'Bob Lee: 8XYZ987 2019 Ford Transit; 5002 P L 180, 0 paid, 0 tax on parts',
    ],
  },
  {
    addressCountry: 'MX',
    files: [
      [
        'OWNER',
        'Nombre,Celular,Calle,Colonia,Ciudad',
        'José Ángel Muñoz Peña,55 5555 0101,Reforma 10,Centro,Puebla',
        'Juan Pérez Soto,55 5555 0102,Juárez 5,,Puebla',
      ],
      [
        'VEHICLE',
        'Cliente,No. de Serie,Placas,Marca,Submarca,Modelo,Kilometraje',
        'José Ángel Muñoz Peña,3N1CN7AD0HL800001,ABC-12-34,Nissan,Versa,2017,"98,000"',
        'Juan Pérez Soto,,XYZ-98-76,Kia,Rio,2019,',
      ],
      [
        'REPAIR_ITEM',
        'Serie,Folio,Orden,Fecha,Placas,Tipo,Concepto,Cantidad,P. Unitario,IVA,Total',
        'A,901,1,15/03/2024,ABC-12-34,Mano de obra,Afinación,1,"1,250.00",200.00,"1,450.00"',
        'A,901,2,15/03/2024,ABC-12-34,Refacciones,Bujías,4,90.00,57.60,417.60',
        'B,902,1,16/03/2024,XYZ-98-76,Refacciones,Filtro,1,100.00,16.00,116.00',
      ],
    ],
    told: [
      'José Ángel Muñoz Peña: ABC-12-34 2017 Nissan Versa; 901 F L+P 1867.6, 1867.6 paid, 57.6 tax on parts',
      'Juan Pérez Soto: XYZ-98-76 2019 Kia Rio; 902 F P 116, 116 paid, 16 tax on parts',
    ],
  },
  {
    addressCountry: 'ES',
    files: [
      [
        'INVENTORY',
        'Referencia;Marca;Descripción;Existencias;Coste;PVP;Stock mínimo',
        'W 712/95;Mann;Filtro de aceite;12;5,20;9,49;4',
        'P 85 020;Brembo;Pastillas;0;31,00;64,90;2',
      ],
    ],
    told: ['0 × P 85 020 Brembo, 31, 64.9', '12 × W 712/95 Mann, 5.2, 9.49'],
  },
  {
    addressCountry: 'BR',
    files: [
      [
        'OWNER',
        'Código;Nome Fantasia;Razão Social;Celular;Endereço;Número;Bairro;Cidade;UF;CEP',
        '7;Padaria Sol;Sol Panificação Ltda;(11) 98765-4321;Rua Augusta;1500;Consolação;São Paulo;SP;01304-001',
        '8;Frota Já;Já Transportes S.A.;(11) 98765-4322;Rua Bela Cintra;20;;São Paulo;SP;',
      ],
      [
        'VEHICLE',
        'Cliente;Placa;Chassi;Marca;Modelo;Ano;KM Atual',
        'Sol Panificação Ltda;BRA2E19;9BWZZZ377VT004251;Fiat;Fiorino;2018/2019;78.450',
        'Frota Já;BRA3F20;;VW;Saveiro;2020;',
      ],
    ],
    told: [
      'Frota Já (Já Transportes S.A.): BRA3F20 2020 VW Saveiro',
      'Padaria Sol (Sol Panificação Ltda): BRA2E19 2019 Fiat Fiorino',
    ],
  },
  {
    addressCountry: 'DE',
    files: [
      [
        'OWNER',
        'Kundennr.;Name;Vorname;Telefon;Straße;PLZ;Ort',
        '10001;Müller;Hans;0171 5550101;Hauptstr. 1;80331;München',
        '10002;Groß GmbH;;089 5550102;Ring 2;80331;München',
      ],
      [
        'VEHICLE',
        'Kundennr.;Kennzeichen;FIN;Hersteller;Modell;Erstzulassung;km-Stand',
        '10001;M-AB 123;WVWZZZ1JZXW000001;VW;Golf;15.03.2018;84.200',
        '10002;M-CD 456;WDB9066331S000002;Mercedes;Sprinter;01.07.2020;120.000',
      ],
      [
        'REPAIR_ITEM',
        'Rechnungsnr.;Datum;Kennzeichen;Art;Artikelnr.;Bezeichnung;Menge;Einzelpreis;MwSt.;Rechnungsbetrag',
        'RE26-0001;15.01.2026;M-AB 123;Arbeit;;Ölwechsel;12 AW;9,50;19%;254,66',
        'RE26-0001;15.01.2026;M-AB 123;Teile;W712;Ölfilter;2;50,00;19%;254,66',
        '26/0002;16.01.2026;M-CD 456;Teile;W713;Luftfilter;1;100,00;19%;119,00',
      ],
    ],
    told: [
      'Groß GmbH: M-CD 456 2020 Mercedes Sprinter; 260002 F P 119, 119 paid, 19 tax on parts',
      'Hans Müller: M-AB 123 2018 VW Golf; 260001 F OT+P 254.66, 254.66 paid, 19 tax on parts',
    ],
  },
];

const marks = /[,;]/;
/** With another word above one of its columns. */
function renamed([mode, headings, ...lines]: File, column: number): File {
  const words = headings.split(marks).with(column, 'Xyz');
  return [mode, words.join(marks.exec(headings)![0]), ...lines];
}

it.each(countries)(
  'corrects what a file from $addressCountry had wrong, by the corrected file',
  async ({ files, told, ...country }) => {
    const take = async (...taken: File[]) => {
      const shop = openShop(country);
      for (const file of taken) await shop.take(file);
      return allOf(shop.id);
    };
    const right = await take(...files);
    expect(brief(right)).toEqual(told);
    for (const [place, file] of files.entries()) {
      for (const [column, heading] of file[1].split(marks).entries()) {
        const wrong = renamed(file, column);
        const others = files.toSpliced(place, 1, wrong);
        expect(await take(...files.slice(0, place), wrong, ...files.slice(place)), heading).toEqual(right);
        // Noticed only when all of them are in.
        expect(await take(...others, ...files), `${heading}, late`).toEqual(right);
      }
    }
  },
);

it('leaves what people have changed since, invites nobody twice, and moves no stock twice', async () => {
  const { id: shopId, take } = openShop({ addressCountry: 'US' });
  const invited: string[] = [];
  const takeAll = async (files: File[]) => {
    for (const file of files) await take(file, (owners) => invited.push(...owners.flatMap(({ email }) => email || [])));
  };
  const files: File[] = [
    ['OWNER', 'Name,Phone,Email,Street,City', 'Ann Lee,916 555 0101,ann@example.com,1 Oak St,Davis'],
    ['VEHICLE', 'Customer name,Plate,Make,Model,Mileage', 'Ann Lee,A1,Kia,Rio,"50,000"'],
    [
      'REPAIR_ITEM',
      'RO,Date,Plate,Type,Description,Price,Tax',
      ...['7', '8', '9'].map((number) => `${number},3/5/2024,A1,Part,Pads,100,8%`),
    ],
    ['INVENTORY', 'Part,Description,Qty,Cost', 'P1,Pads,4,10', 'P2,Hose,3,5'],
  ];
  const wrong = [2, 2, 6, 3].map((column, place) => renamed(files[place], column));
  await takeAll(wrong);

  const [owners, cars, repairs] = [store.open(ownerTable), store.open(vehicleTable), store.open(repairTable)];
  const [{ id: ownerId }] = owners.find({ shopId });
  owners.merge({ id: ownerId, addressStreet: '2 Elm St' });
  const [{ id: carId }] = cars.find({ ownerId });
  cars.merge({ id: carId, odometer: 60_000 });
  const [paid, taken] = repairs.find({ vehicleId: carId });
  repairs.merge({ id: paid.id, amountPaid: 40 });
  repairs.merge({ id: taken.id, firstEnded: taken.timeEnded });
  const counted = { partNumber: 'P2', manufacturer: '', qty: 1, status: 'noord_income', type: 'I', transactionDate: 1 };
  const order = store.open(partOrderTable).insert({ ...readRecord(partOrderFields, counted), shopId });
  new Stock(store).recountOrder(order);

  await takeAll(files);
  await takeAll(files);
  expect(invited).toEqual(['ann@example.com']);
  expect(owners.find({ shopId })).toMatchObject([{ addressStreet: '2 Elm St', addressCity: 'Davis' }]);
  expect(cars.find({ ownerId })).toMatchObject([{ modelMake: 'Kia', odometer: 60_000 }]);
  const invoices = repairs.find({ vehicleId: carId }).map(({ totalAmount, amountPaid }) => [totalAmount, amountPaid]);
  expect(invoices).toEqual([
    ...[
      [108, 40],
      [100, 100],
      [108, 108],
    ],
  ]);
  const there = store.open(inventoryTable).find({ shopId });
  expect(there).toMatchObject([
    { partNumber: 'P1', qtyCurrent: 4, priceCost: 10 },
    { partNumber: 'P2', qtyCurrent: 4, priceCost: 5 },
  ]);
});

it('takes nothing from what one file says because another one leaves it out, however often that comes', async () => {
  const { id: shopId, take } = openShop({ addressCountry: 'US' });
  const [whole, ...brief]: File[] = [
    ['OWNER', 'Name,Phone,Email,Street,City', 'Ann Lee,916 555 0101,ann@example.com,1 Oak St,Davis'],
    ['OWNER', 'Name,Email', 'Ann Lee,ann@example.com'],
    ['VEHICLE', 'Customer name,Plate,Make,Model,Mileage', 'Ann Lee,A1,Kia,Rio,"50,000"'],
    ['VEHICLE', 'Customer name,Plate,Make', 'Ann Lee,A1,Kia'],
    ['INVENTORY', 'Part,Description,Brand,Qty,Cost', 'P1,Pads,Brembo,4,10'],
    ['INVENTORY', 'Part,Brand,Qty', 'P1,Brembo,4'],
  ];
  for (const file of [whole, brief[1], brief[3]]) await take(file);
  const there = allOf(shopId);
  for (const file of brief) for (const again of [file, file]) await take(again);
  expect(allOf(shopId)).toEqual(there);
});

it('doubles no invoice that came in before imports left notes', async () => {
  const { id: shopId, take } = openShop({ addressCountry: 'US' });
  const invoices = (status: string): File => [
    'REPAIR_ITEM',
    'RO,Date,Plate,Type,Description,Price,Status',
    '7,3/5/2024,A1,Labor,Brakes,100,Closed',
    `8,3/5/2024,A1,Labor,Noise,50,${status}`,
  ];
  await take(['OWNER', 'Name,City', 'Ann Lee,Davis']);
  await take(['VEHICLE', 'Customer name,Plate,Make', 'Ann Lee,A1,Kia']);
  await take(invoices('Closed'));
  const there = allOf(shopId);
  const [notes, repairs] = [store.open(importNoteTables.REPAIR_ITEM), store.open(repairTable)];
  for (const { id } of repairs.find({ shopId })) notes.removeAll({ recordId: id });
  await take(invoices('In Progress'));
  expect(allOf(shopId)).toEqual(there);
});
