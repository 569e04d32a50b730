import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import type { BodyDamage } from '#model/inspection';
import { INSPECTION_GROUPS, INSPECTION_SIDES } from '#model/inspection-list';
import { personName, vehicleName } from '#model/names';
import { distance, plateOf } from '../frame/formats.ts';
import { type Markup, markup } from '../frame/markup.ts';
import { READ_REPAIRS } from '../frame/rights.ts';
import { type CheckFound, damagesOf, findingsOf, photosOf } from '../rules/inspections.ts';
import { folderOf, nameIn } from '../rules/media.ts';
import { inspectedFor } from '../rules/owners.ts';
import { readingOf } from '../rules/vehicles.ts';
import { workerNamed } from '../tables/former.ts';
import { inspectionTable, type KeptDamage } from '../tables/inspection.ts';
import { repairItemTable, repairTable } from '../tables/repair.ts';
import { vehicleTable } from '../tables/vehicle.ts';
import { type Document, namedBy, openHouse } from './frame/document.ts';
import { customerFacts, letterhead } from './frame/sheet.ts';

const pictures = join(import.meta.dirname, '../../src/assets/a1/img/scheme/vehicles/');
const inPage = (type: string, data: Buffer) => `data:${type};base64,${data.toString('base64')}`;

/** Each result has a shape of its own, for those who print without colours. */
const sign = (shapes: string) =>
  inPage('image/svg+xml', Buffer.from(`<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 24 24">${shapes}</svg>`));
const results = {
  R: {
    look: 'urgent',
    picture: sign(
      '<path d="M7.5 1h9L23 7.5v9L16.5 23h-9L1 16.5v-9z" fill="#b3261e"/><path d="M12 5.5V14M12 16.500v2.8" stroke="#fff" stroke-width="3"/>',
    ),
  },
  Y: {
    look: 'attention',
    picture: sign(
      '<path d="M12 2.500 23 21.500H1z" fill="none" stroke="#b36b00" stroke-width="2.2" stroke-linejoin="round"/><path d="M12 9v6.500M12 17v2.3" stroke="#b36b00" stroke-width="2.4"/>',
    ),
  },
  G: {
    look: 'fine',
    picture: sign(
      '<circle cx="12" cy="12" r="10" fill="none" stroke="#1d7a46" stroke-width="2"/><path d="m7 12.500 3.5 3.500L17 9" fill="none" stroke="#1d7a46" stroke-width="2.4"/>',
    ),
  },
};
type Result = keyof typeof results;
const resultOf = ({ mark }: CheckFound) => (mark && mark !== 'N' ? mark : undefined);
const severities: Record<BodyDamage['severity'], Result> = { GREEN: 'G', YELLOW: 'Y', RED: 'R' };

/** What is urgent, what needs attention and what is fine: for the customer, on one or two pages. */
const inspectionReport: Document = {
  path: '/worker/inspection/view',
  caller: READ_REPAIRS,
  make: (asked, records) => {
    const { query, shopId } = asked;
    const { store, files } = records;
    const inspection = store.ofShop(shopId, inspectionTable, query.inspectionId);
    const vehicle = store.open(vehicleTable).get(inspection?.vehicleId ?? 0);
    const owner = inspection && namedBy(asked, inspectedFor(store, inspection));
    if (!inspection || !vehicle || owner === undefined) return undefined;

    const line = store.open(repairItemTable).get(inspection.repairItemId);
    const repair = store.open(repairTable).get(line?.repairId ?? 0);
    const technician = workerNamed(store, line?.workerId || repair?.workerId || null);
    const house = openHouse(records, shopId, query.language ?? '', query.offset);
    const { shop, text, dates } = house;
    const word = (code: string) => text(`LBL.DOCUMENT.${code}`);
    const resultName = (result: Result) => text(`LBL.INSPECTION_TEMPLATE.MARKS.${result}`);
    const picture = (result: Result) => markup`<img src="${results[result].picture}" alt="${resultName(result)}">`;

    const found = findingsOf(inspection, text);
    const summary = (['R', 'Y', 'G'] as const).map((result) => {
      const names = found.filter((check) => resultOf(check) === result).map(({ name }) => name);
      const list = result === 'G' ? [] : names;
      return markup`
<section>
  <h2>${picture(result)} ${resultName(result)} <b>${String(names.length)}</b></h2>
  ${list.length > 0 && markup`<ul>${list.map((name) => markup`<li>${name}</li>`)}</ul>`}
  ${!list.length && (names.length > 0 || result !== 'G') && markup`<p>${word('NOTHING_TO_DO')}</p>`}
</section>`;
    });

    const groupName = (code: string) => text(INSPECTION_GROUPS.find(({ value }) => value === code)!.name);
    const group = (code: string) => {
      const checks = found.filter((check) => check.group === code);
      const line = (check: CheckFound) => {
        const result = resultOf(check);
        const name = check.text ? `${text(check.caption)}: ${check.text}` : check.name;
        return result
          ? markup`<li class="${results[result].look}">${picture(result)}${name}</li>`
          : markup`<li class="unchecked">${name} ${!check.text && markup`<small>${word('NOT_CHECKED')}</small>`}</li>`;
      };
      return checks.length > 0 && markup`<section><h2>${groupName(code)}</h2><ul>${checks.map(line)}</ul></section>`;
    };

    /** A row for each wheel that was asked for. */
    const wheels = () => {
      const checks = found.filter((check) => check.group === 'BT');
      const [rows, columns] = [checks.map(({ wheel }) => wheel!), checks.map(({ caption }) => caption)].map((names) => [
        ...new Set(names),
      ]);
      const cell = (wheel: string, caption: string): Markup => {
        const check = checks.find((check) => check.wheel === wheel && check.caption === caption);
        const result = check && resultOf(check);
        return markup`<td>${result ? picture(result) : check && '–'}</td>`;
      };
      return (
        rows.length > 0 &&
        markup`
<section>
  <h2>${groupName('BT')}</h2>
  <table>
    <thead><tr><td></td>${columns.map((caption) => markup`<th scope="col">${text(caption)}</th>`)}</tr></thead>
    <tbody>${rows.map(
      (wheel) => markup`
      <tr><th scope="row">${text(wheel)}</th>${columns.map((caption) => cell(wheel, caption))}</tr>`,
    )}</tbody>
  </table>
</section>`
      );
    };

    const damages = damagesOf(store, inspection);
    const sides = INSPECTION_SIDES.map(({ value, name }) => ({
      name: text(name),
      look: value.toLowerCase(),
      drawing: `${vehicle.submodelImage || 'other'}-${value === 'TOP' ? 'top' : 'side'}.svg`,
      pins: damages
        .filter(({ side }) => side === value)
        .map((damage, place) => ({
          ...damage,
          number: String(place + 1),
          result: severities[damage.severity],
        })),
    }));
    const picturesOf = (damage: KeptDamage) =>
      photosOf(store, damage).flatMap(({ thumbnail, fileLocation }) => {
        const file = files.read(folderOf('bodydamage'), nameIn(thumbnail || fileLocation));
        return file ? markup`<img src="${inPage(file.type, file.data)}" alt="">` : [];
      });

    const damageLabel = 'LBL.REMOVE_INSPECTION_TEMPLATE_DIALOG';
    const damage =
      damages.length > 0 &&
      markup`
<section class="damage">
  <h2>${text(`${damageLabel}.ADD_MARKER`)}</h2>
  <div class="sides">${sides.map(
    ({ name, look, drawing, pins }) => markup`
    <figure class="${look}">
      <figcaption>${name}</figcaption>
      <div>
        <img src="${inPage('image/svg+xml', readFileSync(pictures + drawing))}" alt="">
        <ol>${pins.map(
          ({ number, result, pointX, pointY }) =>
            markup`<li class="${results[result].look}" style="left: ${String(pointX)}%; top: ${String(pointY)}%">${number}</li>`,
        )}</ol>
      </div>
    </figure>`,
  )}</div>
  <table class="lines">
    <thead>
      <tr>
        <th scope="col">${word('SIDE')}</th>
        <th scope="col">${word('PIN')}</th>
        <th scope="col">${word('DAMAGE')}</th>
        <th scope="col">${word('SEVERITY')}</th>
        <th scope="col">${word('DESCRIPTION')}</th>
      </tr>
    </thead>
    <tbody>${sides.flatMap(({ name, pins }) =>
      pins.map((pin) => {
        const photos = picturesOf(pin);
        return markup`
      <tr>
        <td>${name}</td>
        <td><span class="pin ${results[pin.result].look}">${pin.number}</span></td>
        <td>${text(`${damageLabel}.MARKER_TYPE.${pin.pointType}`)}</td>
        <td>${text(`${damageLabel}.${pin.severity}`)}</td>
        <td>${pin.description}${photos.length > 0 && markup`<div class="photos">${photos}</div>`}</td>
      </tr>`;
      }),
    )}</tbody>
  </table>
</section>`;

    const car = vehicleName(vehicle);
    const plate = plateOf(repair?.plate ?? vehicle);
    // Of the visit, not of today.
    const odometer = repair?.odometer || (repair?.timeEnded ? null : readingOf(vehicle));
    const title = word('INSPECTION');
    const comments = inspection.comments?.trim();
    const body = markup`
${letterhead(house, title, inspection.dateCheck ? dates.long(inspection.dateCheck) : '')}
<section class="facts">
  ${customerFacts(owner, house)}
  <div>
    <h2>${word('VEHICLE')}</h2>
    <strong>${car}</strong>
    <p>${[plate, odometer && distance(odometer, shop)].filter(Boolean).join(', ')}</p>
  </div>
  <div>
    <h2>${[word('REPAIR'), repair?.invoice].filter(Boolean).join(' ')}</h2>
    <strong>${inspection.title}</strong>
    <p>${technician && `${word('TECHNICIAN')} ${personName(technician)}`}</p>
  </div>
</section>
<section class="result">${summary}</section>
${
  comments &&
  markup`<section class="comments"><h2>${text('LBL.INSPECTION_TEMPLATE.COMMENTS')}</h2><p>${comments}</p></section>`
}
<section class="checklist">${group('UH')}<div>${group('IN')}${group('UV')}</div>${wheels()}</section>
${damage}`;
    return { title: `${title} ${car}`, about: [personName(owner)], look: 'inspection', body, house };
  },
};
export default inspectionReport;
