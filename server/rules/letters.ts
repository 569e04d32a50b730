/*
 * Composes the subject and text of two letters to a customer, one about a quote or invoice and one
 * about an inspection. Both put their paragraphs into a list in the order of the letter, where an
 * absent one is falsy, and join the rest with blank lines. The wording comes from the translator
 * that the caller passes in the writer, so the language is settled before either is called. The
 * helpers for car names and greetings need just a translator and serve other letters too.
 */
import type { VehicleInspection } from '#model/inspection';
import { isDiscount, isText } from '#model/line-kinds';
import { vehicleName } from '#model/names';
import type { Repair, RepairItem } from '#model/repair';
import { isQuote } from '#model/repair-status';
import type { Shop } from '#model/shop';
import type { Vehicle } from '#model/vehicle';
import { money } from '../frame/formats.ts';
import type { Translate } from '../frame/labels.ts';
import { amountOf, blocksOf, discountName, isEstimate, isOpen, titleOf } from '../frame/lines.ts';
import { duesOf } from '../frame/sums.ts';
import { findingsOf } from './inspections.ts';

interface Letter {
  subject: string;
  text: string;
}

/** The shop as it writes to somebody. */
interface Writer {
  shop: Shop;
  text: Translate;
  thanks: string;
}

/** As it follows "your": some cars are known by their plate only. */
export const carName = (vehicle: Vehicle | null | undefined, text: Translate) =>
  vehicleName(vehicle) || [text('LBL.LETTER.CAR'), vehicle?.licensePlate].filter(Boolean).join(' ');
/** Equal ones by their plates, too. */
export function carNames(cars: Vehicle[], text: Translate): string {
  // One entry for each id: a car that is passed twice would otherwise make its own name look
  // shared.
  const each = [...new Map(cars.map((car) => [car.id, car])).values()];
  const names = each.map((car) => carName(car, text));
  const isAlone = (name: string) => names.indexOf(name) === names.lastIndexOf(name);
  // Two cars named Civic with the plates A1 and B2 become "Civic (A1), Civic (B2)". Without plates
  // both stay "Civic", and the set below leaves one of them.
  const told = each.map(({ licensePlate }, place) =>
    licensePlate && !isAlone(names[place]) ? `${names[place]} (${licensePlate})` : names[place],
  );
  return [...new Set(told)].join(', ');
}
const signatureOf = ({ shop, thanks }: Writer) => [thanks, shop.companyName].filter(Boolean).join('\n');
export const greetingOf = (name: string | undefined, text: Translate) =>
  name ? text('LBL.LETTER.HELLO_NAME', { name }) : text('LBL.LETTER.HELLO');

/** Of a group only its name and sum. */
function linesOf(repair: Repair, shop: Shop, text: Translate): string {
  const items = repair.items ?? [];
  const priced = (name: string, amount: number) => `- ${name}: ${money(amount, shop)}`;
  const asked = (name: string, lines: RepairItem[]) => {
    // The remark needs all three: the repair as a whole is no quote, it still counts as an
    // estimate, and a line of this group is open. In a plain quote it would stand beside
    // everything.
    const waits = !isQuote(repair) && isEstimate(repair, items) && lines.some(isOpen);
    return priced(name, amountOf(lines, shop)) + (waits ? ` (${text('LBL.CUSTOMER_PAGE.WAITS')})` : '');
  };
  // A block with a head becomes one row with the sum of its lines. Without a head each line gets
  // its own row, and text lines appear without a price.
  const work = blocksOf(items).flatMap(({ head, lines }) =>
    head
      ? asked(titleOf(head), lines)
      : lines.map((line) => (isText(line) ? line.workDescription : asked(line.workDescription, [line]))),
  );
  // Discounts are listed after the work with their sign turned: where amountOf gives 20, the row
  // shows minus 20.
  const discounts = items.filter((item) => isDiscount(item) && item.status !== 'RJ');
  return [...work, ...discounts.map((item) => priced(discountName(item, text, shop), -amountOf([item], shop)))].join(
    '\n',
  );
}

/** What a customer gets by e-mail; refused work isn't on it. The whole document is behind the link. */
export function invoiceLetter(repair: Repair, link: string, writer: Writer): Letter {
  const { shop, text } = writer;
  // A repair without an invoice number goes by its id.
  const number = repair.invoice || repair.id;
  const items = repair.items ?? [];
  const kind = isEstimate(repair, items) ? 'QUOTE' : 'INVOICE';
  // Pairs of name and amount, in the order in which they are printed. What duesOf returns has to
  // have the same shape, as it is spread in among them.
  const sums = [
    [text('LBL.LETTER.TAX'), repair.taxesLabor + repair.taxesParts + repair.taxesOther],
    [text('LBL.LETTER.TOTAL'), repair.totalAmount],
    ...duesOf(repair, items, { text, shop }),
  ] as const;
  const parts = [
    greetingOf(repair.owner?.nameFirst, text),
    text(`LBL.LETTER.${kind}_FOR`, { number, vehicle: carName(repair.vehicle, text) }),
    linesOf(repair, shop, text),
    sums.map(([name, amount]) => `${name}: ${money(amount, shop)}`).join('\n'),
    `${text('LBL.LETTER.LINK')}\n${link}`,
    repair.notesPrint === 'T' && repair.notes,
    shop.invoiceStaticText,
    signatureOf(writer),
  ];
  return { subject: text(`LBL.LETTER.${kind}`, { number }), text: parts.filter(Boolean).join('\n\n') };
}

export function inspectionLetter(
  inspection: VehicleInspection,
  vehicle: Vehicle,
  name: string | undefined,
  link: string,
  writer: Writer,
): Letter {
  const { text } = writer;
  const findings = findingsOf(inspection, text);
  const marked = (mark: string) => findings.filter((finding) => finding.mark === mark).map(({ name }) => `- ${name}`);
  // Words beside a good mark, or without any.
  const notes = findings.filter(({ mark, text }) => text && !'RY'.includes(mark || '-'));
  // Titles without lines drop out; the others keep this order. The dash in the filter above stands
  // in for an empty mark, because every string includes the empty one and such a note would be
  // left out.
  const told = Object.entries({
    URGENT: marked('R'),
    SOON: marked('Y'),
    NOTED: [...notes.map(({ name }) => `- ${name}`), inspection.comments ?? ''].filter(Boolean),
  }).filter(([, lines]) => lines.length);
  // A remark may be about anything, so beside one nothing is called good.
  const summary = marked('G').length ? 'ALL_GOOD' : 'NOTHING_CHECKED';
  const car = { vehicle: carName(vehicle, text) };
  // The summary is used just when no title has lines.
  const parts = [
    greetingOf(name, text),
    text('LBL.LETTER.INSPECTED', car),
    ...told.map(([title, lines]) => `${text(`LBL.LETTER.${title}`)}\n${lines.join('\n')}`),
    !told.length && text(`LBL.LETTER.${summary}`),
    `${text('LBL.LETTER.LINK')}\n${link}`,
    signatureOf(writer),
  ];
  return { subject: text('LBL.LETTER.INSPECTION', car), text: parts.filter(Boolean).join('\n\n') };
}
