/*
 * Imports whole files as other programs export them and checks what the shop then holds. Each test
 * opens a shop of its own in the country whose notation matters, so the tests share the server but
 * no customers or invoices. A file goes up through take, which waits for the import to end and
 * returns its messages; afterwards the invoices, stock or customers are read back through the
 * ordinary routes.
 */
import { afterAll, expect, it } from 'vitest';
import type { WsErrorlogEntry } from '#model/error-log';
import type { InventoryItem } from '#model/inventory';
import type { Owner } from '#model/owner';
import type { FinancialTableRow, ImportMode, ImportProgress, ReportTableResult } from '#model/report';
import type { Vehicle } from '#model/vehicle';
import { startTestServer } from '../testing.ts';

const server = await startTestServer();
afterAll(() => server.stop());

/** Tables as other programs write them, each with what it comes to by its own account. */
interface Case {
  /**
   * Decides how the shop reads dates, amounts and some words, such as a status.
   */
  country: string;
  file: string[];
  /** Of each invoice, or of the stock's value. */
  totals: number[];
  /**
   * The messages expected from the import; without it the file has to go in with none.
   */
  told?: string[];
}

/**
 * Makes phone number and email differ for each shop. It has to keep three digits, as it fills up
 * the end of the phone number.
 */
let shops = 100;
async function openShop(country: string) {
  // The phone number comes first and raises the counter, so the email after it uses the same new
  // value.
  const own = { workerPhoneNumber: `14155550${++shops}`, email: `shop${shops}@elsewhere.example` };
  const worker = await server.signInElsewhere({ ...own, addressCountry: country, timezone: 'UTC' });
  expect(worker.token).toBeDefined();
  // Uploads one file and returns its messages as text, such as "5, Quantity IMP-27": the row,
  // where needed the column or what was found, then the code. Rows are counted from 1 with the
  // heading as the first.
  const take = async (mode: ImportMode, lines: string[]) => {
    const path = mode === 'INVENTORY' ? 'uploadInventory' : `uploadCustomerData?mode=${mode}`;
    await worker.send('POST', `/report/${path}`, Buffer.from(lines.join('\r\n')).toString('base64'));
    const status = async () => (await worker.get<ImportProgress>(`/report/importStatus?mode=${mode}`)).body.bar;
    // The upload's answer does not mean that the import is done. The log is read only after the
    // bar has reached 100, or messages could still be missing.
    await expect.poll(status).toBe(100);
    const log = await worker.get<WsErrorlogEntry[]>(`/wsErrorlog/lastExecution?execType=IMPORT_${mode}`);
    return log.body.map((entry) => `${entry.relatedColumn} ${entry.errorCode}`);
  };
  const invoices = async () => {
    // Covers the years 2023 and 2024, as months count from 0. A case with a date outside them
    // would find no invoices.
    const period = { startTimeEpoch: Date.UTC(2023, 0, 1), endTimeEpoch: Date.UTC(2025, 0, 1) };
    const path = '/report/financialTable';
    const { data } = (await worker.send<ReportTableResult<FinancialTableRow, null>>('POST', path, period)).body;
    // Sorted by number, because a case lists its totals in the order of its invoices.
    return data.sort((one, other) => one.invoice! - other.invoice!);
  };
  return { worker, take, invoices };
}

/**
 * The phone column stays empty, so the cars find their customer by name alone. The cases refer to
 * the cars by these plates.
 */
const cars = ['Name,Phone,License plate,Make', ...['A1', 'A2', 'A3'].map((plate) => `Ana Paz,,${plate},Kia`)];

// Most cases can be checked by hand. In the first, 1.5 × 120.00 + 2 × 54.95 + 39.92 is 329.82, and
// the tax of 12.36 makes 342.18. Where a file's own total is wrong, the sum of the lines counts:
// 20.00 is kept against 25.00 and both are told. Rows for subtotals, taxes and totals must not
// become items, and a deposit of -40,00 leaves the total at 238.
it.each<[string, Case]>([
  [
    'the tax and the total of the invoice on each line',
    {
      country: 'US',
      file: [
        'RO Number,Close Date,Plate,Line Type,Description,Qty,Unit Price,Sales Tax,Invoice Total',
        '5001,03/15/2024,A1,Labor,Front brakes,1.5,120.00,12.36,342.18',
        '5001,03/15/2024,A1,Part,Brake pads,2,54.95,12.36,342.18',
        '5001,03/15/2024,A1,Part,"Rotor, 11 inch",1,39.92,12.36,342.18',
        '5002,03/18/2024,A2,Labor,Oil change,0.5,120.00,3.38,104.32',
        '5002,03/18/2024,A2,Part,"Oil 5W-30, 5 qt",1,40.94,3.38,104.32',
      ],
      totals: [342.18, 104.32],
    },
  ],
  [
    'rows of sums between the lines, and one total that is wrong',
    {
      country: 'US',
      file: [
        'Invoice #,Date,License,Type,Description,Qty,Amount',
        ...['77,3/5/2024,A1,Labor,Diagnosis,1,95.00', '77,3/5/2024,A1,Parts,Sensor,1,61.20'],
        ...['77,3/5/2024,A1,Subtotal,,,156.20', '77,3/5/2024,A1,Tax,8.25%,,5.05', '77,3/5/2024,A1,Total,,,161.25'],
        ...['78,3/6/2024,A2,Labor,Wash,1,20.00', '78,3/6/2024,A2,Total,,,25.00'],
        'Total,,,,,,186.25',
      ],
      totals: [161.25, 20],
      told: ['7, 20.00 / 25.00 IMP-26', '9 IMP-28'],
    },
  ],
  [
    'points where its country writes commas, and amounts with their tax',
    {
      country: 'DE',
      file: [
        'Rechnungsnr.;Rechnungsdatum;Kennzeichen;Art;Bezeichnung;Menge;Betrag;MwSt.;Rechnungsbetrag',
        'R-2024-0017;15.03.2024;A1;Arbeit;Ölwechsel;0.500;47.60;7.60;97.58',
        'R-2024-0017;15.03.2024;A1;Teile;Motoröl;4.000;49.98;7.98;97.58',
        'R-2024-0018;16.03.2024;A2;Teile;Schraube;3.000;1.19;0.19;1.19',
      ],
      totals: [97.58, 1.19],
    },
  ],
  [
    'amounts with their tax, and no total',
    {
      country: 'US',
      file: [
        'RO,Date,Plate,Description,Amount,Tax Amount',
        ...['61,1/5/2024,A1,Pads,108.25,8.25', '62,1/6/2024,A1,Rotors,216.50,16.50', '63,1/7/2024,A2,Hose,54.13,4.13'],
      ],
      totals: [108.25, 216.5, 54.13],
    },
  ],
  [
    'pesos without cents, and the tax in a line of its own',
    {
      country: 'CL',
      file: [
        'Boleta;Fecha;Patente;Detalle;Cantidad;Precio Unitario;Total',
        '310;06-01-2024;A1;Cambio de aceite;1;$25.000;$25.000',
        '310;06-01-2024;A1;Filtro;2;$37.745;$75.490',
        '310;06-01-2024;A1;IVA 19%;;;$19.093',
        '310;06-01-2024;A1;Total;;;$119.583',
      ],
      totals: [119583],
    },
  ],
  [
    'sums, taxes and payments named in many ways',
    {
      country: 'DE',
      file: [
        'Rechnung;Datum;Kennzeichen;Bezeichnung;Menge;Gesamtpreis',
        ...['5;05.01.2024;A1;Bremsen;2;200,00', '5;05.01.2024;A1;Nettobetrag;;200,00'],
        ...['5;05.01.2024;A1;zzgl. 19% MwSt.;;38,00', '5;05.01.2024;A1;Gesamtbetrag inkl. MwSt.;;238,00'],
        ...['5;05.01.2024;A1;Anzahlung;;-40,00', '6;06.01.2024;A1;Freins;1;100,00', '6;06.01.2024;A1;Total HT;;100,00'],
        ...['6;06.01.2024;A1;TVA 20%;;20,00', '6;06.01.2024;A1;Net à payer;;120,00'],
      ],
      totals: [238, 120],
    },
  ],
  [
    'what was never billed between them, and the ends of pages',
    {
      country: 'US',
      file: [
        'RO,Date,Plate,Description,Amount,Status,Voided',
        ...['21,1/5/2024,A1,Pads,100,Closed,No', '21,1/5/2024,A1,Rotors,250,Declined,No', 'Page 1 of 2,1/9/2024,,,,,'],
        ...['22,1/6/2024,A1,Pads,100,Canceled,No', '22,1/6/2024,A1,Hose,10,Canceled,No'],
        ...[
          '23,1/7/2024,A2,Hose,50,Closed,Yes',
          '24,1/8/2024,A2,Hose,50,Closed,No',
          ...['25,1/9/2024,A1,Pads,100,Void,', '25,,,Rotors,250,,'],
          'Total,,,,410,,',
          'Page 2 of 2,,,,,,',
        ],
      ],
      totals: [100, 50],
      told: ['3–7 IMP-29', '9–10 IMP-29', '11 IMP-28'],
    },
  ],
  [
    'a word that means void in Brazil and paid in Chile',
    {
      country: 'CL',
      file: [
        'Boleta;Fecha;Patente;Detalle;Precio;Estado',
        ...['41;06-01-2024;A1;Filtro;5.555;Cancelada', '42;06-01-2024;A1;Filtro;5.555;Anulada'],
      ],
      totals: [5555],
      told: ['3 IMP-29'],
    },
  ],
  [
    'two taxes beside each other',
    {
      country: 'CA',
      file: [
        'Facture,Date,Plaque,Type,Description,Qté,Prix,TPS,TVQ,Total facture',
        ...[
          '5,2024-01-05,A1,Pièces,Rotor,2,50,10,19.95,229.95',
          "5,2024-01-05,A1,Main d'œuvre,Pose,1,100,10,19.95,229.95",
        ],
      ],
      totals: [229.95],
    },
  ],
  [
    'prices with their tax, in whole pesos',
    {
      country: 'CL',
      file: [
        'Boleta;Fecha;Patente;Detalle;Precio;IVA;Total',
        ...['311;06-01-2024;A1;Filtro;5.555;887;5.555', '312;06-01-2024;A1;Correa;7.777;1.242;7.777'],
      ],
      totals: [5555, 7777],
    },
  ],
  [
    'a tax for each line within its total',
    {
      country: 'MX',
      file: [
        'Folio,Fecha,Placas,Tipo,Concepto,Cant.,P. Unitario,Importe,IVA,Total',
        '901,15/03/2024,A1,Mano de obra,Afinación,1,"1,250.00","1,250.00",200.00,"1,450.00"',
        '901,15/03/2024,A1,Refacciones,Bujías,4,89.90,359.60,57.54,417.14',
        '902,16/03/2024,A2,Refacciones,Filtro,1,133.33,133.33,21.33,154.66',
      ],
      totals: [1867.14, 154.66],
    },
  ],
  [
    'a discount, and the total on the first line only',
    {
      country: 'BR',
      file: [
        'Nº OS;Data Fechamento;Placa;Tipo;Descrição;Qtde;Vlr. Unit.;Total da OS',
        '2301;15/03/2024;A1;Serviço;Alinhamento;1;R$ 1.120,00;R$ 1.245,50',
        '2301;15/03/2024;A1;Peça;Pastilha;1;R$ 175,50;',
        '2301;15/03/2024;A1;Desconto;Cliente antigo;1;R$ 50,00;',
      ],
      totals: [1245.5],
    },
  ],
])('takes invoices with %s', async (_, { country, file, totals, told = [] }) => {
  const { take, invoices } = await openShop(country);
  // Customer and cars have to be there first, since the invoices name only plates. Both imports
  // must give no message, so that a failure further down belongs to the invoices.
  expect(await take('OWNER', ['Name,City', 'Ana Paz,Rome'])).toEqual([]);
  expect(await take('VEHICLE', cars)).toEqual([]);
  expect(await take('REPAIR_ITEM', file)).toEqual(told);
  // The balance of 0 matters as much as the total: an old invoice comes in as paid and must not
  // show up as a debt.
  expect((await invoices()).map(({ totalAmount, balance }) => [totalAmount, balance])).toEqual(
    totals.map((total) => [total, 0]),
  );
});

it('takes a stock with what it is worth, and names what is less than nothing', async () => {
  const { worker, take } = await openShop('US');
  // The third row has a comma outside quotes and so one field too many. "PAG 46" is a part,
  // although it looks much like the page end "Pág. 1 de 2" below it, which is passed over without
  // a message.
  const told = await take('INVENTORY', [
    'Part number,Description,Quantity,Avg Cost,Sell Price,Alert at',
    'WB20,"Blade, 20 inch",4,5.20,9.49,',
    'WB22,Blade, 22 inch,12,5.20,9.49,',
    'OF-1,Oil filter,"1,200",3.15,7.99,10',
    'OF-2,Oil filter,-3,3.15,7.99,',
    'PAG 46,,2,,,',
    'Pág. 1 de 2,,,,,',
    'Total,,1201,3800.80,,',
  ]);
  expect(told).toEqual(['3 IMP-01', '5, Quantity IMP-27', '8 IMP-28']);
  const parts = (await worker.send<InventoryItem[]>('POST', '/parts/inventory/inventoryList', {})).body;
  // 4 × 5.20 and 1200 × 3.15 make 20.80 + 3780.00 = 3800.80, the file's own total. The part with
  // the negative quantity is among the four that are kept, but must add nothing here.
  const worth = parts.reduce((sum, { qtyCurrent, priceCost }) => sum + qtyCurrent! * priceCost!, 0);
  expect([parts.length, worth]).toEqual([4, 3800.8]);
});

it('takes customers by the names that their country gives its columns', async () => {
  const { worker, take } = await openShop('DE');
  const german = [
    'Name;Vorname;Telefon',
    'Müller;Hans;0171 5550101',
    'Schmidt;Hans;0171 5550101',
    'Groß GmbH;;',
    'Gesamt Kunden: 3;;',
  ];
  // Row 5 is a count of customers at the foot of the table and must not become a customer.
  expect(await take('OWNER', german)).toEqual(['5 IMP-28']);
  expect(await take('OWNER', ['Nom;Prénom;Courriel', 'Roy;Zoé;zoe@example.com'])).toEqual([]);
  // One cell holds a surname, a first name and a suffix, and another holds two phone numbers. The
  // second number has to end up in otherPhone.
  const spanish = ['Nombre o Razón Social,Celular', '"Smith, John, Jr.",0171 5550102 / 0171 5550103'];
  // Words in the phone column cost the customer only that cell: the row is told, yet the company
  // is in the list at the end.
  expect(await take('OWNER', [...spanish, '"Example Plumbing, Inc.",call after 5'])).toEqual(['3, Celular IMP-04']);
  // Both columns name the same company, so it has to come out as one company and not also as a
  // person.
  const companies = ['Customer,Company,Main Email', '"Example Towing, Inc.",Example Towing Inc,'];
  expect(await take('OWNER', companies)).toEqual([]);
  // In this table "Modelo" holds the year and "Submarca" the name of the model, so the headings
  // cannot be taken word by word.
  expect(await take('VEHICLE', ['Cliente,Marca,Submarca,Modelo,Placas', 'Zoé Roy,Nissan,Versa,2018,A1'])).toEqual([]);
  const owners = (await worker.send<(Owner & { vehicles: Vehicle[] })[]>('POST', '/owner/ownerVehicles', {})).body;
  expect(owners.flatMap(({ vehicles }) => vehicles)).toMatchObject([{ modelName: 'Versa', modelYear: 2018 }]);
  // Leaves out the main phone. Of the two customers who share a number, only the second shows it,
  // because there it went to otherPhone.
  const told = owners.map(({ nameFirst, nameLast, companyName, otherPhone }) =>
    [nameFirst, nameLast, companyName, otherPhone].filter(Boolean).join('|'),
  );
  // Sorted, because the order in which the server lists customers is not what is tested.
  expect(told.sort()).toEqual([
    ...['Example Plumbing, Inc.', 'Example Towing Inc', 'Groß GmbH', 'Hans|Müller', 'Hans|Schmidt|491715550101'],
    ...['John|Smith Jr.|491715550103', 'Zoé|Roy'],
  ]);
});

it('finds people by either of their surnames', async () => {
  const { worker, take } = await openShop('MX');
  expect(await take('OWNER', ['Nombre,Ciudad', 'José Ángel Muñoz Peña,', 'Ana Peña Soto,', 'Luis Soto,'])).toEqual([]);
  // Case and accents do not count, so "pena" finds both people who have that surname, be it their
  // first or second one. "Ángel" finds nobody, as it is a given name.
  for (const [ownerNameLast, count] of [
    ['pena', 2],
    ['Muñoz', 1],
    ['soto', 2],
    ['Muñoz Peña', 1],
    ['Ángel', 0],
  ]) {
    const found = await worker.send<Owner[]>('POST', '/owner/ownerVehicles', { ownerNameLast });
    // The name is compared along with the count, so that a failure shows which search went wrong.
    expect([ownerNameLast, found.body.length]).toEqual([ownerNameLast, count]);
  }
});

it('takes the county for the state only where no column has that', async () => {
  const { worker, take } = await openShop('US');
  // The second row has a county but an empty state. As the table has a column for states, the
  // county must not fill the gap: the choice is made for the table, not for each row.
  await take('OWNER', ['Name,Suburb,Town,County,ST', 'Ann Yolo,Oak Park,Sacramento,Yolo,CA', 'Bo Yolo,,Davis,Yolo,']);
  // Here no column has the state or the town, so county and suburb take their places.
  await take('OWNER', ['Name,Suburb,County', 'Cy Kent,Hythe,Kent']);
  const owners = (await worker.send<Owner[]>('POST', '/owner/ownerVehicles', {})).body;
  // Joining turns a state that is not set into nothing, hence the expected "Davis," with its bare
  // comma.
  const places = owners.map(({ addressCity, addressState }) => [addressCity, addressState].join());
  expect(places.sort()).toEqual(['Davis,', 'Hythe,Kent', 'Sacramento,CA']);
});

it('completes invoices whose parts stand in another file, once, and goes on from its number', async () => {
  const { worker, take, invoices } = await openShop('US');
  await take('OWNER', ['Name,City', 'Ana Paz,Rome']);
  await take('VEHICLE', cars);
  const labor = [
    'Invoice,Date,Plate,Description,Hours,Price,Sales Tax,Invoice Total',
    '7001,3/5/2024,A1,Brakes,2,100,4.13,254.13',
  ];
  const parts = [
    'Invoice,Date,Plate,Part #,Description,Qty,Price,Sales Tax,Invoice Total',
    '7001,3/5/2024,A1,P-1,Pads,1,50,4.13,254.13',
  ];
  // The labor alone does not reach the total that the file states. The invoice is taken all the
  // same, with both sums in the message.
  expect(await take('REPAIR_ITEM', labor)).toEqual(['2, 208.26 / 254.13 IMP-26']);
  // Now 2 × 100 + 50 + 4.13 is 254.13, which fits, so the message does not come again.
  expect(await take('REPAIR_ITEM', parts)).toEqual([]);
  // Either file a second time must add nothing, or labor and parts would be counted twice.
  for (const file of [labor, parts]) expect(await take('REPAIR_ITEM', file)).toEqual(['2 IMP-02']);
  // A changed line replaces the former one: 3 × 100 + 50 + 4.13 is 354.13. Had it been added
  // instead, the labor below would be 500 and not 300.
  const corrected = labor.map((line) => line.replace('Brakes,2', 'Brakes,3').replace('254.13', '354.13'));
  expect(await take('REPAIR_ITEM', corrected)).toEqual([]);
  expect(await invoices()).toMatchObject([
    { invoice: 7001, priceLabor: 300, priceParts: 50, totalAmount: 354.13, balance: 0 },
  ]);
  // A new repair follows the highest number that was imported, so it cannot collide with an old
  // invoice.
  const { vehicleId } = await worker.addCar();
  expect((await worker.send('POST', '/repair', { vehicleId })).body).toMatchObject({ invoice: 7002 });
});
