/*
 * Writes the card that goes with a repair into the workshop, with a box for each piece of work and
 * room for findings and a signature. `make` does it in one pass: it finds the repair, opens a
 * house in the worker's language, merges requests and concerns into one list, and lays out the
 * lines block by block. Small functions above it put the engine, the transmission and the state of
 * an item into words. Totals are asked for only to print the hours.
 */
import { isText } from '#model/line-kinds';
import { personName, vehicleName } from '#model/names';
import type { RepairItem } from '#model/repair';
import type { Vehicle } from '#model/vehicle';
import { workerTable } from '../frame/access.ts';
import { distance, fineFigure, plateOf } from '../frame/formats.ts';
import type { Translate } from '../frame/labels.ts';
import { blocksOf, quantityOf, requestsOf, titleOf } from '../frame/lines.ts';
import { type Markup, markup } from '../frame/markup.ts';
import { READ_REPAIRS } from '../frame/rights.ts';
import { concernsOn } from '../rules/order-concerns.ts';
import { Repairs } from '../rules/repairs.ts';
import { readingOf } from '../rules/vehicles.ts';
import { workerNamed } from '../tables/former.ts';
import { repairTable } from '../tables/repair.ts';
import { type Document, openHouse } from './frame/document.ts';
import { customerFacts, facts } from './frame/sheet.ts';

/**
 * Configuration and cylinders are joined without a space, then the size follows: `V`, 6 and 3.5
 * give `V6, 3.5 L`. What is missing leaves no stray comma, so a size alone gives `3.5 L`.
 */
function engineOf({ engineConfiguration, engineCylinders, engineSize }: Vehicle): string {
  return [`${engineConfiguration ?? ''}${engineCylinders ?? ''}`, engineSize && `${engineSize} L`]
    .filter(Boolean)
    .join(', ');
}

/** Records have a letter for it. */
function transmissionOf({ transmissionType, transmissionSpeeds }: Vehicle, text: Translate): string {
  // Upper case is only for finding the label: `m` is found as `M`, while a type outside the three
  // letters is printed as it was stored.
  const type = transmissionType.toUpperCase();
  const name = ['A', 'C', 'M'].includes(type) ? text(`LBL.DOCUMENT.TRANSMISSION_${type}`) : transmissionType;
  // Text that isn't a number becomes NaN, which fails `count > 1` just as 0 and 1 do, so only real
  // gears are mentioned: `6` is, an empty value isn't.
  const count = Number(transmissionSpeeds);
  return [name, count > 1 && text('LBL.DOCUMENT.SPEEDS', { count })].filter(Boolean).join(', ');
}

/** A part is shipped and received where labor is begun and done; what must still come stands out. */
function stateOf({ type, status }: RepairItem, text: Translate): Markup | string {
  // Labor ends here with the label of its own status. For a part, `CM` gives RECEIVED in plain
  // text, `PR` gives SHIPPED in bold, and other codes give their usual label in bold.
  if (type !== 'P') return text(`REPAIR_ITEM.STATUS.${status}`);
  if (status === 'CM') return text('LBL.AUTOPART.ORDER_STATUS.RECEIVED');
  const state = status === 'PR' ? 'LBL.AUTOPART.ORDER_STATUS.SHIPPED' : `REPAIR_ITEM.STATUS.${status}`;
  return markup`<strong>${text(state)}</strong>`;
}

/** For the shop floor, in the language of whoever opens it: no prices, and every note. */
const jobCard: Document = {
  path: '/jobcard/view',
  caller: READ_REPAIRS,
  make: ({ query, shopId, workerId }, records) => {
    const { store } = records;
    const stored = store.ofShop(shopId, repairTable, query.repairId);
    const repairs = new Repairs(records);
    const repair = stored && repairs.whole(stored);
    // Covers a repair that wasn't found as well as one without a vehicle. The later `stored!`
    // relies on this return.
    if (!repair?.vehicle) return undefined;

    const { vehicle, owner, notes } = repair;
    const items = repair.items!;
    // The language is the worker's, not the owner's as on the invoice; without one it is an empty
    // string.
    const house = openHouse(records, shopId, store.open(workerTable).get(workerId)?.language ?? '', query.offset);
    const { shop, text, dates } = house;
    const word = (code: string) => text(`LBL.DOCUMENT.${code}`);
    const title = `${word('JOB_CARD')} ${repair.invoice || repair.id}`;
    const plate = plateOf(vehicle);
    const car = vehicleName(vehicle);
    // Once the repair has ended, the vehicle's present reading no longer stands in for a missing
    // one.
    const odometer = repair.odometer || (repair.timeEnded ? null : readingOf(vehicle));

    // Some are begun and never described.
    const concerns = concernsOn(store, stored!).filter(({ issueDescription }) => issueDescription.trim());
    // One concern without a finding is enough to leave the repair's own requests off the list.
    // When each has a finding, or there are no concerns, the requests are printed first and the
    // concerns after them.
    const isAsked = concerns.some(({ finding }) => !finding);
    const wishes = [
      ...(isAsked ? [] : requestsOf(repair)),
      ...concerns.map(({ issueDescription }) => issueDescription),
    ];

    // Notes of nothing but spaces trim to an empty string, so they make no empty paragraph.
    const note = (item: RepairItem) => item.notes?.trim() && markup`<p>${item.notes.trim()}</p>`;
    const line = (item: RepairItem) =>
      isText(item)
        ? markup`<tr><td class="box"></td><td colspan="4">${item.workDescription}${note(item)}</td></tr>`
        : markup`
<tr>
  <td class="box"><span></span></td>
  <td>${item.workDescription}${item.partNumber && markup` <small>PN ${item.partNumber}</small>`}${note(item)}</td>
  <td class="number">${quantityOf(item, house)}</td>
  <td>${stateOf(item, text)}</td>
  <td>${personName(workerNamed(store, item.workerId))}</td>
</tr>`;
    // `isShort` is not read here: a group that the invoice sums up in its heading still shows each
    // line, because each is work to be ticked off.
    const blocks = blocksOf(items).map(
      ({ head, lines }) => markup`
<tbody>
  ${head && markup`<tr class="group"><th scope="rowgroup" colspan="5">${titleOf(head)}${note(head)}</th></tr>`}
  ${lines.map(line)}
</tbody>`,
    );

    // An unknown odometer reading at the end becomes an empty span instead of being left out, so
    // its label stays on the card with a place beside it.
    const body = markup`
<header class="letterhead">
  <div class="vehicle"><strong>${car}</strong><p>${plate}</p></div>
  <div class="title">
    <h1>${title}</h1>
    <p>${!!repair.timeStarted && `${word('STARTED')} ${dates.moment(repair.timeStarted)}`}</p>
  </div>
</header>
<section class="facts">
  ${customerFacts(owner, house)}
  <div>
    <h2>${word('VEHICLE')}</h2>
    ${facts([
      [word('VIN'), vehicle.vin],
      [word('ENGINE'), engineOf(vehicle)],
      [word('TRANSMISSION'), transmissionOf(vehicle, text)],
    ])}
  </div>
  <div>
    <h2>${word('REPAIR')}</h2>
    ${facts([
      [word('TECHNICIAN'), personName(workerNamed(store, repair.workerId))],
      [word('HOURS'), fineFigure(repairs.totalsOf(stored!).totalHours, shop)],
      [word('ODOMETER_IN'), !!odometer && distance(odometer, shop)],
      [
        word('ODOMETER_OUT'),
        repair.odometerOut ? distance(repair.odometerOut, shop) : markup`<span class="blank"></span>`,
      ],
      [word('OLD_PARTS'), repair.saveParts === 'Y' && word('OLD_PARTS_KEEP')],
    ])}
  </div>
</section>
<section class="concerns">
  ${
    wishes.length > 0 &&
    markup`<div><h2>${word('CONCERNS')}</h2><ol>${wishes.map((wish) => markup`<li>${wish}</li>`)}</ol></div>`
  }
  ${notes?.trim() && markup`<div><h2>${word('NOTES')}</h2><p>${notes.trim()}</p></div>`}
</section>
<table class="lines">
  <thead>
    <tr>
      <th scope="col" class="box">${word('DONE')}</th>
      <th scope="col">${word('DESCRIPTION')}</th>
      <th scope="col" class="number">${word('QUANTITY')}</th>
      <th scope="col">${word('STATUS')}</th>
      <th scope="col">${word('TECHNICIAN')}</th>
    </tr>
  </thead>
  ${blocks}
</table>
<section class="closing">
  <section class="found"><h2>${word('FOUND')}</h2></section>
  <div class="signature"><p>${word('TECHNICIAN_SIGNATURE')}</p><p>${word('DATE')}</p></div>
</section>`;
    return { title, about: [car, plate], look: 'jobcard', body, house };
  },
};
export default jobCard;
