/*
 * Checks the import of customers, vehicles, invoices and stock from upload to report: who is
 * matched with whom, what counts as known, and which message each row gets. Most tests work in one
 * shop with the same worker and leave their records there, so their order matters; the vehicles,
 * for instance, go to a customer that the first test imports. The last tests watch the run itself:
 * stopping it, following it, and uploads that overlap.
 */
import { afterAll, expect, it } from 'vitest';
import type { WsErrorlogEntry } from '#model/error-log';
import type { InventoryItem } from '#model/inventory';
import type { Owner } from '#model/owner';
import type { Repair } from '#model/repair';
import type { FinancialTableRow, ImportMode, ImportProgress, ImportResult, ReportTableResult } from '#model/report';
import type { Vehicle } from '#model/vehicle';
import { startTestServer } from '../testing.ts';

const server = await startTestServer();
afterAll(() => server.stop());
const grace = await server.signIn('Grace');

/**
 * Uploads one file, waits until its import has ended and returns the counts together with the
 * messages. A worker of another shop can be passed instead of the usual one.
 */
async function importFile(mode: ImportMode, text: string, worker: Pick<typeof grace, 'get' | 'send'> = grace) {
  const path = mode === 'INVENTORY' ? 'uploadInventory' : `uploadCustomerData?mode=${mode}&sendInvitation=true`;
  await worker.send('POST', `/report/${path}`, Buffer.from(text).toString('base64'));
  const status = async () => (await worker.get<ImportProgress>(`/report/importStatus?mode=${mode}`)).body;
  // Counts and messages are read only once the bar is at 100, since before that they may still
  // grow.
  await expect.poll(status).toMatchObject({ bar: 100 });
  // The result is JSON in a text field. Without one, the counts come out undefined instead of
  // making the parser throw.
  const { totalLines, parsedLines, knownLines } = JSON.parse((await status()).result ?? '{}') as ImportResult;
  const log = (await worker.get<WsErrorlogEntry[]>(`/wsErrorlog/lastExecution?execType=IMPORT_${mode}`)).body;
  return {
    totalLines,
    parsedLines,
    knownLines,
    errors: log.map((entry) => `${entry.relatedColumn} ${entry.errorCode}`),
  };
}

it('takes thousands of customers once, and tells line by line who was left out and why', async () => {
  // The first of these has the same number as the row "Twice", written differently. Both are
  // taken, because their names differ.
  const people = Array.from({ length: 5000 }, (_, place) => `Ana,Müller ${place},,(209) 555-${1000 + place},,,,,`);
  // The quote that is never closed must spoil only its own row. If it ran on, it would swallow the
  // thousands of rows after it.
  const file = [
    'First name,Last name,Company,Phone,Email,Street,City,State,ZIP',
    '"Jörg ""Joe""",Groß,,+49 170 5550100,joerg@example.com,,,,',
    ',,,(209) 555-9000,,,,,',
    '"Never closed,Quote,,1,,,,,',
    'Twice,Again,,209.555.1000,,,,,',
    'Wrong,Mail,,,not an address,,,,',
    ...people,
    ',,"No Phone, Inc.",,,,,,',
  ].join('\n');
  const left = ['3 IMP-03', '4 IMP-01'];
  // Of 5006 rows, 3 and 4 are left out, one for having no name and one for its open quote, which
  // leaves 5004. Row 6 counts as taken, as it loses only its email.
  expect(await importFile('OWNER', file)).toEqual({
    ...{ totalLines: 5006, parsedLines: 5004, knownLines: 0 },
    errors: [...left, '6, Email IMP-25'],
  });
  // Found by the full number with its country code, and with the doubled quotes of the file turned
  // into single ones.
  const joerg = (await grace.get<Owner>('/owner?phone=491705550100')).body;
  expect(joerg).toMatchObject({ nameFirst: 'Jörg "Joe"', nameLast: 'Groß' });
  const again = await importFile('OWNER', file);
  // Rows that follow each other with the same code are told as one range. Row 6 is now simply
  // known, so its email is not mentioned again.
  expect(again).toMatchObject({
    ...{ parsedLines: 0, knownLines: 5004 },
    errors: ['2 IMP-02', ...left, '5–5007 IMP-02'],
  });
});

it('finds the phone numbers of a table that nobody made for it, and names the column that it leaves out', async () => {
  // A slash between blanks separates two numbers, while the one in "0209/5558004" belongs to the
  // number. The last row has a number that a spreadsheet has rounded: its final digits are lost,
  // so it must not be taken for a phone number.
  const file = [
    'First Name;Phone Number;Zip Code;Notes;Fax',
    'Extension;(209) 555-8001 ext. 4;95814;VIP;',
    'Two;209.555.8002 / 209.555.8003;;;',
    'Slash;0209/5558004;;;',
    'Rounded;2.09556E+09;;;',
  ].join('\n');
  // The fourth customer is kept without the number. Notes holds something that is left out and is
  // named; Fax is empty throughout and is not.
  expect(await importFile('OWNER', file)).toMatchObject({
    parsedLines: 4,
    errors: ['Notes IMP-17', '5, Phone Number IMP-04'],
  });
  for (const phone of ['12095558001', '12095558002', '12095558004']) {
    expect((await grace.get<Owner>(`/owner?phone=${phone}`)).status).toBe(200);
  }
});

it('takes apart the names of a table that has them in one column', async () => {
  // With a comma the surname comes first, without one it comes last. Both customers have to end up
  // under the same surname, which the search below relies on.
  const file = 'Customer #;Name;Tel.\n1001;Paz, Ana;(209) 555-6001\nC-1002;Rui Paz;(209) 555-6002';
  expect(await importFile('OWNER', file)).toMatchObject({ parsedLines: 2, errors: [] });
  const found = await grace.send<Owner[]>('POST', '/owner/ownerVehicles', { ownerNameLast: 'Paz' });
  expect(found.body.map(({ nameFirst, phone }) => [nameFirst, phone]).sort()).toEqual([
    ['Ana', '12095556001'],
    ['Rui', '12095556002'],
  ]);
});

it('completes the customers of a file whose headings were corrected, and tells thousands of errors in a few lines', async () => {
  const rows = [
    'Lia,Moss,(209) 555-7001,,lia@example.com',
    'Lia,Moss,(209) 555-7002,,other@example.com',
    'Tom,Moss,(   )    -,(209) 555-7003,',
  ];
  // The same rows each time, with only the heading of the third column changed.
  const file = (phone: string) => [`First,Surname,${phone},Cell phone,E-mail`, ...rows].join('\n');
  const [lia, other, tom] = ['12095557001', '12095557002', '12095557003'];
  // The heading says nothing, so the numbers under it are left out, but the customers are taken
  // with what else is known of them.
  expect(await importFile('OWNER', file('Reached at'))).toMatchObject({
    parsedLines: 3,
    errors: ['Reached at IMP-17'],
  });
  // The corrected file fills in the numbers of the first two instead of adding them again. The
  // third has only empty brackets in that column and already has its cell phone number, so nothing
  // is new.
  expect(await importFile('OWNER', file('Home phone'))).toMatchObject({ parsedLines: 2, errors: ['4 IMP-02'] });
  const found = await grace.send<Owner[]>('POST', '/owner/ownerVehicles', { ownerNameLast: 'Moss' });
  expect(found.body.map(({ phone }) => phone).sort()).toEqual([lia, other, tom]);
  // Nameless and known rows alternate, so no two neighbours share a code and none can be joined to
  // a range.
  const half = Array.from({ length: 120 }, (_, place) => (place % 2 ? 'Lia,Moss,' : ',,1'));
  const { errors } = await importFile('OWNER', ['First,Last,Phone', ...half].join('\n'));
  const rest = (first: number) => Array.from({ length: 10 }, (_, place) => first + 2 * place).join('; ');
  // The 120 rows stand in rows 2 to 121 of the file. The first hundred, 2 to 101, have a message
  // each; the other twenty are gathered by code into two, the even rows from 102 and the odd ones
  // from 103, which makes 102.
  expect([errors.length, ...errors.slice(-2)]).toEqual([102, `${rest(102)} IMP-03`, `${rest(103)} IMP-02`]);
});

it('brings vehicles to their customers, and whole invoices to their vehicles', async () => {
  // A quote was asked for without a name.
  await grace.send('POST', '/vehicle/quota', { vin: 'X2' });
  // The customer of the first row comes from the first test. Nobody has the number in the second
  // row, so its car is left out.
  const cars =
    'Customer phone;VIN;Make;Odometer;Year\n+49 170 5550100;WVWZZZ1JZXW000001;VW;84.200,5;99\n555 0000;X1;VW;;\n';
  // The first of these two rows gives the car of the quote its customer and counts as taken; the
  // second finds nothing left to do.
  const known = '+49 170 5550100;X2;VW;;\n'.repeat(2);
  // A line break within quotes belongs to the cell. The odometer cannot be read from it, but the
  // car is taken without it.
  const noted = '+49 170 5550100;X3;VW;"9\n(2019)";\n';
  expect(await importFile('VEHICLE', cars + known + noted)).toMatchObject({
    parsedLines: 3,
    errors: ['3 IMP-06', '5 IMP-02', '6, Odometer IMP-09'],
  });
  const repairs = [
    'Invoice,VIN,Finished,Type,Description,Quantity,Price,Tax',
    'RO-7,WVWZZZ1JZXW000001,3/15/19,Labor,Brakes,1.5,100,',
    'RO-7,WVWZZZ1JZXW000001,3/15/19,Part,Pads,2,"$1,000.50",10%',
    '8,WVWZZZ1JZXW000001,03/15/2019,Labor,Brakes,1.5,100,',
    '8,WVWZZZ1JZXW000001,03/15/2019,Part,Pads,two,50,',
  ].join('\n');
  // Invoice 8 is left out as a whole, because the quantity "two" cannot be read and a part of an
  // invoice would have a wrong total.
  expect(await importFile('REPAIR_ITEM', repairs)).toMatchObject({
    parsedLines: 2,
    errors: ['4 IMP-12', '5, Quantity IMP-09'],
  });
  const period = { startTimeEpoch: Date.UTC(2019, 2, 1), endTimeEpoch: Date.UTC(2019, 3, 1) };
  const report = await grace.send<ReportTableResult<FinancialTableRow, null>>('POST', '/report/financialTable', period);
  // 1.5 × 100 + 2 × 1,000.50 is 2151, and 10% on the parts adds 200.10, which makes 2351.10.
  // "RO-7" has become 7, and the year 99 has become 1999.
  expect(report.body.data).toMatchObject([
    { invoice: 7, totalAmount: 2351.1, balance: 0, owner: 'Jörg "Joe" Groß', vehicle: '1999 VW' },
  ]);
});

it('puts nothing on a stranger, and tells who has what it leaves out', async () => {
  const take = async (mode: ImportMode, ...lines: string[]) => (await importFile(mode, lines.join('\n'))).errors;
  // The first two share a real number and stay two people. The 999 numbers and "none" only fill
  // their cells, so they must not link the other two.
  const people = [
    'Ann,Lee,209 555 0001,',
    'Bob,Lee,209 555 0001,',
    'Cid,Roy,999-999-9999,',
    'Dan,Roy,999-999-9999,none',
  ];
  const customers = ['First name,Last name,Phone,Email', ...people];
  expect(await take('OWNER', ...customers, 'Ann,Lee,(209) 5550001,ann@example.com')).toEqual(['6, Email IMP-20']);
  // After the file with one more row, the same four rows are known, so nothing was added twice.
  expect(await take('OWNER', ...customers)).toEqual(['2–5 IMP-02']);

  const eve = (await grace.send<Owner>('POST', '/owner', { nameFirst: 'Eve', nameLast: 'Fox', phone: '12095550009' }))
    .body;
  // A car entered by hand, whose plate has a blank that the files below do not write.
  const typed = { ownerId: eve.id, licensePlate: 'EVE 1', modelMake: 'Kia' };
  const { id: vehicleId } = (await grace.send<Vehicle>('POST', '/vehicle', typed)).body;
  // Two cars share the plate TEMP and differ in VIN, so the plate alone must not make them one.
  // The last three rows are refused: a number that two customers share without a name to decide, a
  // car that already belongs to somebody else, and a name that does not fit the number.
  const cars = [
    ...['209 555 0001,Bob Lee,V1,TEMP,Kia', ',"ROY, CID",V2,TEMP,Ford', ',Dan Roy,V3,EVE1,Audi'],
    ...['209 555 0009,,V4,EVE1,', '209 555 0001,,V5,,', '209 555 0009,,V1,,', '209 555 0001,Jim Poe,V6,,'],
  ];
  expect(await take('VEHICLE', 'Customer phone,Customer name,VIN,License plate,Make', ...cars)).toEqual([
    ...['6, Ann Lee; Bob Lee IMP-22', '7, Bob Lee IMP-21', '8, Jim Poe IMP-06'],
  ]);

  // A number that the shop has already given to a repair of its own. Old invoices with that number
  // must neither be lost nor be mixed with it.
  const orderOfOurs = (await grace.send<Repair>('POST', '/repair', { vehicleId })).body.invoice;
  // The discount has no car and no date and belongs to the invoice above it. The next row has the
  // same number but another car, so it is an invoice of its own. The plate EVE1 fits more than one
  // car, so the row that has nothing else is refused, while the one with a VIN is taken.
  const invoices = [
    ...[`${orderOfOurs},V2,TEMP,2018-03-17 10:22:00,Parts,Engine,900`, `${orderOfOurs},,,,Discount,Friend,-20`],
    ...[
      `${orderOfOurs},V1,TEMP,3/18/2018 0:00,Labour,Oil,50`,
      '7,,EVE1,2018-03-17,L,Wash,10',
      '7,V4,,2018-03-17,L,Wash,10',
    ],
  ];
  const old = ['Invoice,VIN,License plate,Date,Type,Description,Price', ...invoices];
  expect(await take('REPAIR_ITEM', ...old)).toEqual(['5, EVE1 IMP-22']);
  // The rows that were taken are known now. The refused one is told again, as nothing of it was
  // kept.
  expect(await take('REPAIR_ITEM', ...old)).toEqual(['2–4 IMP-02', '5, EVE1 IMP-22', '6 IMP-02']);
  const period = { startTimeEpoch: Date.UTC(2018, 2, 1), endTimeEpoch: Date.UTC(2018, 3, 1) };
  const report = await grace.send<ReportTableResult<FinancialTableRow, null>>('POST', '/report/financialTable', period);
  const told = report.body.data.map(({ owner, totalAmount, priceLabor }) => [owner, totalAmount, priceLabor]);
  // 900 less the discount of 20 makes 880. None of it is labor, as the row is of type Parts.
  expect(told.sort()).toEqual([
    ['Bob Lee', 50, 50],
    ['Cid Roy', 880, 0],
    ['Eve Fox', 10, 10],
  ]);
});

it("reads miles, dates and prices as the shop's country writes them, or as the file shows that it does", async () => {
  const home = { addressCountry: 'BR', timezone: 'America/Sao_Paulo', workerLanguage: 'PT' };
  const rosa = await server.signInElsewhere(home);
  // Expects each row after the heading to be taken, so a file that loses one fails at once.
  const take = async (mode: ImportMode, ...lines: string[]) =>
    expect(await importFile(mode, lines.join('\n'), rosa)).toMatchObject({ parsedLines: lines.length - 1 });
  await take('OWNER', 'First name;Phone', 'Ana;(55) 98765-4321');
  // The first odometer is in kilometers, as the country uses them, with a point for thousands. The
  // second names miles and has a comma for thousands.
  const cars = ['Ana1;100.000', 'Ana2;100,000 mi'].map((car) => `(55) 98765-4321;${car}`);
  await take('VEHICLE', 'Customer phone;License plate;Odometer', ...cars);
  // Read as the country writes: the 5th of April, and 1250 × 1.5 = 1875.
  await take('REPAIR_ITEM', 'Invoice;License plate;Finished;Price;Quantity', '1;Ana1;05/04/2024;R$ 1.250;1,500');
  // The date 05/25 can only have the month first, which settles 05/06 in the row above as the 6th
  // of May. In the same way 12.50 shows that the point is a decimal one, so 1.250 is 1.25 and not
  // 1250.
  await take(
    'REPAIR_ITEM',
    'Invoice;License plate;Finished;Price',
    '2;Ana1;05/06/2024;12.50',
    '3;Ana1;05/25/2024;1.250',
  );

  const rows = (await rosa.send<Required<Owner>[]>('POST', '/owner/ownerVehicles', {})).body;
  expect(rows[0]).toMatchObject({ phone: '5555987654321', language: 'PT' });
  const odometers = rows.flatMap(({ vehicles }) => vehicles.map(({ odometer }) => odometer));
  // Odometers are kept in miles: 100,000 km are 62,137.1. The sort compares them as text, which is
  // why 100000 comes first.
  expect(odometers.sort()).toEqual([100000, 62137.1]);
  // The shop's midnight is 03:00 UTC, so its year begins and ends there. The days expected below
  // start at the same hour.
  const year = { startTimeEpoch: Date.UTC(2024, 0, 1, 3), endTimeEpoch: Date.UTC(2025, 0, 1, 3) };
  const report = await rosa.send<ReportTableResult<FinancialTableRow, null>>('POST', '/report/financialTable', year);
  const days = report.body.data.map(({ repairEnded }) => new Date(repairEnded!).toISOString());
  expect(days).toEqual(['2024-04-05T03:00:00.000Z', '2024-05-06T03:00:00.000Z', '2024-05-25T03:00:00.000Z']);
  expect(report.body.data.map(({ totalAmount }) => totalAmount)).toEqual([1875, 12.5, 1.25]);
});

it('takes the tables of other programs whole, and gives old invoices to whom they name', async () => {
  const take = async (mode: ImportMode, ...lines: string[]) => (await importFile(mode, lines.join('\n'))).errors;
  const people = 'Nombre,Apellido Paterno,Apellido Materno,Empresa,Calle,No. Ext.,Celular';
  // Two relatives share a mobile number and both surnames. In the other row \N stands for an empty
  // cell, as MySQL exports it, and must not become a name.
  const [luis, fleet] = [
    'José Luis,Ríos,Vega,,Reforma,10,209 555 4001\nLuis,Ríos,Vega,,,,209 555 4001',
    '\\N,\\N,\\N,Fletes S.A.,\\N,\\N,209 555 4002',
  ];
  expect(await take('OWNER', people, luis, fleet)).toEqual([]);
  const cars = ['José Luis Ríos Vega,F1,\\N,2010/2011', 'Fletes S.A.,F2,\\N,2012', 'Fletes S.A.,\\N,F-3,2012'];
  // The number under "Teléfono" belongs to nobody here, the one under "Celular" to both relatives,
  // so the name has to decide.
  const ofFamily = 'Luis Ríos Vega,F4,\\N,2012,209 555 4009,209 555 4001';
  expect(await take('VEHICLE', 'Cliente,No. de Serie,Placas,Año,Teléfono,Celular', ...cars, ofFamily)).toEqual([
    'Teléfono IMP-17',
  ]);

  // The parts row says 3 × 5, but its extended price is 10, and that counts: 150 + 10 = 160. The
  // third invoice has only part of the customer's name, which is enough because the car is that
  // customer's.
  const lines = [
    ...['R-2016-0012,2016-05-04,Fletes S.A.,F1,Labor - Engine,1,1.5,,150', 'R-2016-0012,2016-05-04,,,Parts,3,0,5,10'],
    'R-2016-0013,2016-05-04,"Ríos, José",F1,Labor,1,0,20,20',
    'R-2016-0014,2016-05-04,Nobody Known,F2,Fee,0,0,0,5',
  ];
  // The file is refused as a whole. The message names no column, so its text begins with a blank.
  expect(await take('REPAIR_ITEM', 'Invoice,VIN,Date,Total', 'R-2016-0012,F1,2016-05-04,160')).toEqual([' IMP-14']);
  const headings = 'Order,RO Date,Customer,VIN,Line type,Qty,Hours,Unit price,Extended';
  // The invoice with the unknown name is still taken, but without an owner, although its car has
  // one. The money is counted and nobody gets a stranger's invoice.
  expect(await take('REPAIR_ITEM', headings, ...lines)).toEqual(['5, Nobody Known IMP-24']);
  // The car of a quote gets its customer: what else is nobody's stays so.
  const { id } = (await grace.send<Vehicle>('POST', '/vehicle/quota', { vin: 'F5' })).body;
  const { id: ownerId } = (await grace.get<Owner>('/owner?phone=12095554002')).body;
  // Giving another car its customer must not make the ownerless invoice somebody's, which the
  // empty owner in the report below shows.
  await grace.send('PUT', '/vehicle?isSamePerson=true', { id, ownerId });

  const year = { startTimeEpoch: Date.UTC(2016, 0, 2), endTimeEpoch: Date.UTC(2017, 0, 1) };
  const report = await grace.send<ReportTableResult<FinancialTableRow, null>>('POST', '/report/financialTable', year);
  const told = report.body.data.map((row) => [row.invoice, row.owner, row.vehicle, row.priceLabor, row.totalAmount]);
  // The digits of "R-2016-0012" run together to 20160012. Of the two years in "2010/2011" the
  // later one is kept.
  expect(told.sort()).toEqual([
    [20160012, 'Fletes S.A.', '2011', 150, 160],
    [20160013, 'José Luis Ríos Vega', '2011', 20, 20],
    [20160014, '', '2012', 0, 5],
  ]);
});

it('reads what Brazilian programs write: whole names, addresses in parts, "Nº OS" and "Código"', async () => {
  const take = async (mode: ImportMode, ...lines: string[]) => (await importFile(mode, lines.join('\n'))).errors;
  // "Número" stands here twice: first it is the customer's number, and after the street it is the
  // number of the house.
  const people = 'Número;Nome/Razão Social;Celular;Endereço;Número;Complemento;Bairro';
  const rui = '17;Rui Gomes de Sá;209 555 6101;Rua Augusta;1500;apto 42;Consolação';
  expect(await take('OWNER', people, rui)).toEqual([]);
  // The "de" goes with the surname, and the 17 of the first column must not appear in the address.
  expect((await grace.get<Owner>('/owner?phone=12095556101')).body).toMatchObject({
    ...{ nameFirst: 'Rui Gomes', nameLast: 'de Sá', addressStreet: 'Rua Augusta 1500 apto 42, Consolação' },
  });
  expect(await take('VEHICLE', 'Placa;KM Atual;Cliente', 'BRA2E19;78450;Rui Gomes de Sá')).toEqual([]);
  const order = 'Nº OS;Data Fechamento;Placa;Descrição;Vlr. Total';
  expect(await take('REPAIR_ITEM', order, '2301;13/11/2025;BRA2E19;Troca de óleo;90,00')).toEqual([]);
  const stock = 'Código;Estoque;Preço de Custo;Preço de Venda';
  expect(await take('INVENTORY', stock, 'BR-1234;12;18,90;39,90')).toEqual([]);
  const parts = await grace.send<InventoryItem[]>('POST', '/parts/inventory/inventoryList', { partNumber: 'BR-1234' });
  expect(parts.body).toMatchObject([{ qtyCurrent: 12, priceCost: 18.9, priceList: 39.9 }]);
});

it('takes a stock back as it was exported', async () => {
  // Part number and description begin with signs that a spreadsheet would take for a formula.
  const part = {
    ...{ partNumber: '-7', manufacturer: 'Müller', description: '=3" hose', category: '1001', qtyUnit: 'FT' },
    ...{ priceCost: 2, priceList: 4.5, qtyNotification: 3 },
  };
  const { id } = (await grace.send<InventoryItem>('POST', '/parts/inventory', part)).body;
  const path = '/deze-ravo/parts/inventory/inventoryList/export?manufacturer=M%C3%BCller&pubtoken=';
  const answer = await fetch(server.address + path + grace.token);
  const file = Buffer.from(await answer.arrayBuffer()).toString();
  // The export puts an apostrophe before such values and doubles the quotes within them. The byte
  // order mark at the start has to be there too, and none of this may remain after the import.
  expect(file).toMatch(/^\ufeffPart number,.*\r\n'-7,Müller,"'=3"" hose",/);
  // Without deleting it first, the import would find the part already there and prove nothing.
  await grace.send('DELETE', `/parts/inventory/${id}`);
  expect(await importFile('INVENTORY', file)).toMatchObject({ parsedLines: 1, errors: [] });
  const filter = { manufacturer: part.manufacturer };
  expect((await grace.send('POST', '/parts/inventory/inventoryList', filter)).body).toMatchObject([part]);
});

it('takes no file of another kind', async () => {
  expect((await importFile('INVENTORY', 'Name,City\nA,B')).errors).toEqual([' IMP-14']);
  const nameless = await importFile('REPAIR_ITEM', 'Invoice,VIN,Date,Cuota\n1,F1,2016-05-04,160');
  expect(nameless).toMatchObject({ totalLines: 1, parsedLines: 0, errors: [' IMP-14', 'Cuota IMP-17'] });
  // The two rows differ only in the case of the brand, so they are one part and the second counts
  // as known.
  const parts = 'Part no.,Brand,Qty\nKT-1,Wix,4\nKT-1,WIX,4\n';
  expect(await importFile('INVENTORY', parts)).toMatchObject({ parsedLines: 1, errors: ['3 IMP-02'] });
});

it('tells how far an import came that a colleague has stopped, and goes on from there', async () => {
  // Enough rows that the import is still running when it is stopped.
  const rows = Array.from({ length: 6000 }, (_, place) => `Stopped,Ray ${place},(209) 556-${1000 + place}`);
  const file = ['First name,Last name,Phone', ...rows].join('\n');
  await grace.send('POST', '/report/uploadCustomerData?mode=OWNER', Buffer.from(file).toString('base64'));
  const path = '/report/importStatus?mode=OWNER';
  // Asks every 5 milliseconds, so as to catch the import past its half but before its end.
  await expect.poll(async () => (await grace.get<ImportProgress>(path)).body.bar, { interval: 5 }).toBeGreaterThan(50);
  expect((await grace.send('DELETE', path)).status).toBe(200);
  const told = (await grace.get<ImportProgress>(path)).body;
  expect(told).toMatchObject({ status: 'FINISHED_ERROR', bar: 100, errors: ['STOPPED'] });
  const { parsedLines } = JSON.parse(told.result!) as ImportResult;
  const log = (await grace.get<WsErrorlogEntry[]>('/wsErrorlog/lastExecution?execType=IMPORT_OWNER')).body;
  // The message tells how many rows were taken out of how many, and has to agree with the result.
  expect(log).toMatchObject([{ errorCode: 'IMP-23', relatedColumn: `${parsedLines} / 6000` }]);
  // Had 3500 rows been taken, the second run would take the other 2500 and know rows 2 to 3501,
  // the heading being row 1. This holds only if the first run went in order and kept what it had
  // done.
  expect(await importFile('OWNER', file)).toMatchObject({
    parsedLines: 6000 - parsedLines,
    errors: [`2–${parsedLines + 1} IMP-02`],
  });
});

it('answers a follower only when there is something new, or after a while', async () => {
  const rows = Array.from({ length: 3000 }, (_, place) => `Followed,Fay ${place},(209) 557-${1000 + place}`);
  const file = ['First name,Last name,Phone', ...rows].join('\n');
  await grace.send('POST', '/report/uploadCustomerData?mode=OWNER', Buffer.from(file).toString('base64'));
  const idle: number[] = [];
  // Asks again as soon as an answer is there, until the bar is at 100. It starts at -1, so the
  // first answer always counts as new.
  for (let former = -1; former < 100;) {
    const asked = performance.now();
    const { bar } = (await grace.get<ImportProgress>('/report/importStatus?mode=OWNER')).body;
    // An unchanged bar is fine if the server held the answer back for a while. One that comes
    // within 900 milliseconds would mean that a follower asks without pause and learns nothing.
    if (bar === former && performance.now() - asked < 900) idle.push(bar);
    former = bar;
  }
  expect(idle).toEqual([]);
});

it('takes only the later one of two files that come at the same moment', async () => {
  const send = (name: string) =>
    grace.send(
      'POST',
      '/report/uploadCustomerData?mode=OWNER',
      Buffer.from(`First,Last\n${name},Same`).toString('base64'),
    );
  // The uploads are sent without waiting for each other, so they overlap.
  await Promise.all(['One', 'Two', 'Three'].map(send));
  const status = async () => (await grace.get<ImportProgress>('/report/importStatus?mode=OWNER')).body;
  await expect.poll(status).toMatchObject({ bar: 100, status: 'FINISHED_OK' });
  const found = await grace.send<Owner[]>('POST', '/owner/ownerVehicles', { ownerNameLast: 'Same' });
  // The files differ in the first name, so each one that was taken would leave a customer of its
  // own.
  expect(found.body).toHaveLength(1);
});
