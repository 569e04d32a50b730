/*
 * Prints a repair as an invoice or a quote and serves it at a worker path. `make` reads the repair
 * with its items, vehicle, owner and payments from the records and packs them into one Bill.
 * `writeInvoice` works from that Bill: it settles the title, the date and the look, and has
 * smaller functions write the customer, the facts, the blocks of lines, the payments and the sums.
 * They share the Bill's house for formats and language, and a `words` function that finds labels
 * by short codes.
 */
import { isText } from '#model/line-kinds';
import { personName, vehicleName } from '#model/names';
import type { Owner } from '#model/owner';
import type { PartialPayment } from '#model/payment';
import type { Repair, RepairItem } from '#model/repair';
import { isQuote } from '#model/repair-status';
import { isWithoutHours } from '#model/status-moves';
import type { Vehicle } from '#model/vehicle';
import { addressLines, distance, figure, money, phone, plateOf, unitPrice } from '../frame/formats.ts';
import {
  amountOf,
  type Block,
  blocksOf,
  groupNotesOf,
  isEstimate,
  isOpen,
  noteOf,
  quantityOf,
  requestsOf,
  titleOf,
} from '../frame/lines.ts';
import { type Markup, markup } from '../frame/markup.ts';
import { READ_REPAIRS } from '../frame/rights.ts';
import { duesOf, sumsOf } from '../frame/sums.ts';
import { Repairs } from '../rules/repairs.ts';
import { ShopConfigs } from '../rules/shop-configs.ts';
import { readingOf } from '../rules/vehicles.ts';
import { workerNamed } from '../tables/former.ts';
import { partialPaymentTable, repairTable } from '../tables/repair.ts';
import {
  type Document,
  type House,
  namedBy,
  openHouse,
  type Sheet,
  withCurrency,
  withTerms,
} from './frame/document.ts';
import { facts, letterhead } from './frame/sheet.ts';

/** A repair with its totals, and what is printed beside them. */
export interface Bill {
  house: House;
  repair: Repair;
  /**
   * `make` takes these out of the repair, so sums and lines must be given them separately.
   */
  items: RepairItem[];
  vehicle: Vehicle;
  /** A quote may have none. */
  owner: Owner | null;
  technician: string;
  /** Of a payment in parts. */
  payments: PartialPayment[];
  /** How long a quote holds, in milliseconds. */
  lifetime?: number;
}

/**
 * Names are compared in lower case, and the first one stands in for a template that isn't listed.
 */
const looks = ['classic', 'modern', 'compact'];
type Words = (code: string) => string;
const wordsOf =
  ({ text }: House): Words =>
  (code) =>
    text(`LBL.REPORT.INVOICE_CUSTOM.${code}`);

function customer({ owner, house }: Bill, words: Words): Markup | undefined {
  if (!owner) return undefined;
  // The company comes first and the person moves to the lines below. The Set drops a repeat:
  // company A and person B print A in bold with B under it, while A and A print a single A.
  const [name, ...others] = new Set([owner.companyName, personName(owner)].filter(Boolean));
  const lines = [...others, ...addressLines(owner, house.shop), phone(owner.phone, house.shop)].filter(Boolean);
  return markup`
<div>
  <h2>${words('HEADER_CUSTOMER')}</h2>
  <strong>${name}</strong>
  <address>${lines.map((line) => markup`${line}<br>`)}</address>
</div>`;
}

/**
 * The odometer falls back on the vehicle's reading only while the repair has no end. A finished
 * repair without its own reading gets none, since the vehicle's may be from another time.
 */
function particulars(bill: Bill, words: Words): Markup {
  const { house, repair, vehicle } = bill;
  const { shop, dates } = house;
  // `!!` turns both null and 0 into false, so neither is formatted as a distance; `day` treats
  // times alike.
  const miles = (value: number | null) => !!value && distance(value, shop);
  const day = (time: number | null) => !!time && dates.short(time);
  // Only a quote with a lifetime has a last day. Both numbers are milliseconds: a start of 5000
  // and a lifetime of 2000 give the day of 7000.
  const until = isQuote(repair) && !!bill.lifetime && day(repair.timeStarted! + bill.lifetime);
  const insurance = [repair.insuranceCompany, repair.insuranceClaim].filter(Boolean).join(', ');
  return markup`
<section class="facts">
  ${customer(bill, words)}
  <div>
    <h2>${words('HEADER_VEHICLE')}</h2>
    <strong>${vehicleName(vehicle)}</strong>
    ${facts([
      [words('HEADER_LICENSE'), plateOf(vehicle)],
      [words('HEADER_VIN'), vehicle.vin],
      [words('HEADER_ODOMETER'), miles(repair.odometer || (repair.timeEnded ? null : readingOf(vehicle)))],
      [words('HEADER_ODOMETER_OUT'), miles(repair.odometerOut)],
    ])}
  </div>
  <div>
    <h2>${words('HEADER_REPAIR')}</h2>
    ${facts([
      [words('HEADER_STARTED'), !isQuote(repair) && day(repair.timeStarted)],
      [words('HEADER_FINISHED'), day(repair.timeEnded)],
      [words('HEADER_VALID_UNTIL'), until],
      [words('HEADER_TECHNICIAN'), bill.technician],
      [words('HEADER_INSURANCE'), insurance],
      [words('HEADER_OLD_PARTS'), repair.saveParts === 'Y' && words('HEADER_OLD_PARTS_KEPT')],
    ])}
  </div>
</section>`;
}

function line(item: RepairItem, house: House, waits: Markup | false): Markup {
  // A text line has no figures, so its one cell spans all four columns of the table.
  if (isText(item)) return markup`<tr><td colspan="4">${item.workDescription}${noteOf(item)}</td></tr>`;
  // Done for free, or still to be estimated.
  const isCounted = !isWithoutHours(item);
  // Without counted hours the quantity and unit price stay out, but the amount is still printed.
  // `waits` comes ready from `block`, which knows whether the mark belongs on the line or on the
  // heading.
  return markup`
<tr>
  <td>${item.workDescription}${item.partNumber && markup` <small>PN ${item.partNumber}</small>`}${waits}${noteOf(item)}</td>
  <td class="number">${isCounted && quantityOf(item, house)}</td>
  <td class="number">${isCounted && unitPrice(item.workPrice, house.shop)}</td>
  <td class="number">${figure(amountOf([item], house.shop), house.shop)}</td>
</tr>`;
}

/** `isPartly`: some of the work is agreed. */
function block(content: Block, house: House, isPartly: boolean): Markup {
  const { head, isShort, lines } = content;
  // One open item is enough to mark the list it is given. In a group of three with one open, a
  // short group gets the mark on its heading, because its lines aren't printed; otherwise only the
  // open line gets it.
  const waits = (items: RepairItem[]) =>
    isPartly && items.some(isOpen) && markup` <small class="waits">${house.text('LBL.CUSTOMER_PAGE.WAITS')}</small>`;
  return markup`
<tbody>
  ${
    head &&
    markup`
  <tr class="group">
    <th scope="rowgroup" colspan="3">${titleOf(head)}${isShort && waits(lines)}${groupNotesOf(content)}</th>
    <td class="number">${figure(amountOf(lines, house.shop), house.shop)}</td>
  </tr>`
  }
  ${!isShort && lines.map((item) => line(item, house, waits([item])))}
</tbody>`;
}

function sums({ house, repair, items }: Bill, words: Words): Markup {
  const dues = duesOf(repair, items, house);
  // Decides which row stands out as the amount to pay: the last of the dues, or the total itself
  // when there are none.
  const isOwed = dues.length > 0;
  const row = (name: string, amount: string, look = '', method = '') => markup`
<tr class="${look}"><th scope="row">${name}${method && markup` <small>${method}</small>`}</th><td class="number">${amount}</td></tr>`;
  const total = money(repair.totalAmount, house.shop);
  // `paymentMethod` counts only when `paidBy` is null or undefined. Payment in parts names no
  // method here, as `paymentList` names one for each part.
  const paidBy = repair.paidBy ?? repair.paymentMethod;
  const method = paidBy && paidBy !== 'SPLITP' ? `LBL.REPAIR.${paidBy}` : '';
  // With two dues, the first is a plain row that names the payment method, and the second is
  // written by `money` with the `due` look. The total then has the look `total` instead of `due`.
  return markup`
<table class="sums">
  ${sumsOf(repair, items, house).map(([name, amount]) => row(name, figure(amount, house.shop)))}
  ${row(words('BODY_TOTAL'), total, isOwed ? 'total' : 'due')}
  ${dues.map(([name, amount], place) =>
    isOwed && place === dues.length - 1
      ? row(name, money(amount, house.shop), 'due')
      : row(name, figure(amount, house.shop), '', method && house.text(method)),
  )}
</table>`;
}

function paymentList({ house, payments }: Bill, words: Words): Markup | undefined {
  // Without payments there is no table, so its caption never stands alone.
  if (!payments.length) return undefined;
  const { text, dates } = house;
  const rows = payments.map(({ paymentTime, paymentMethod, payerType, payerName, amount }) => {
    // A name wins over the kind of payer. An owner without a name adds nothing, so only the method
    // is printed; another kind of payer is shown by its label.
    const payer = payerName || (payerType === 'OWNER' ? '' : text(`LBL.PAYMENT_PAYER.${payerType}`));
    const method = [text(`LBL.REPAIR.${paymentMethod}`), payer].filter(Boolean).join(', ');
    return markup`
<tr><td>${dates.short(paymentTime)}</td><td>${method}</td><td class="number">${figure(amount ?? 0, house.shop)}</td></tr>`;
  });
  return markup`<table class="payments"><caption>${words('BODY_PAYMENTS')}</caption><tbody>${rows}</tbody></table>`;
}

export function writeInvoice(bill: Bill, layout = bill.house.shop.invoiceTemplate): Sheet {
  const { house, repair, items, vehicle, owner } = bill;
  const { shop, dates } = house;
  const words = wordsOf(house);
  // `isEstimate` also looks at the items, while `isQuote` looks at the repair alone. Where the
  // first holds and the second doesn't, the paper is titled a quote but dated like an invoice, and
  // its open lines are marked as waiting.
  const isAsked = isEstimate(repair, items);
  const title = `${words(isAsked ? 'HEADER_QUOTE' : 'HEADER_INVOICE')} ${repair.invoice || repair.id}`;
  // A quote is dated by its start, other repairs by their end. Where that time is null, the date
  // is the moment of printing.
  const date = (isQuote(repair) ? repair.timeStarted : repair.timeEnded) ?? Date.now();
  const request = requestsOf(repair).join(', ');
  const note = noteOf(repair);
  // A shop without a template gives an empty string here, which isn't in `looks` and so ends as
  // `classic`.
  const look = (layout ?? '').toLowerCase();
  const body = markup`
${letterhead(house, title, dates.long(date))}
${particulars(bill, words)}
${request && markup`<section class="request"><h2>${words('BODY_REQUEST')}</h2><p>${request}</p></section>`}
<table class="lines priced">
  <thead>
    <tr>
      <th scope="col">${words('BODY_DESCRIPTION')}</th>
      <th scope="col" class="number">${words('BODY_HOURS')}</th>
      <th scope="col" class="number">${words('BODY_PRICE')}</th>
      <th scope="col" class="number">${words('BODY_TOTAL')}</th>
    </tr>
  </thead>
  ${blocksOf(items).map((lines) => block(lines, house, isAsked && !isQuote(repair)))}
</table>
<section class="closing">
  <div class="texts">
    ${paymentList(bill, words)}
    ${note && markup`<section><h2>${words('FOOTER_NOTES')}</h2>${note}</section>`}
  </div>
  ${sums(bill, words)}
</section>
${shop.invoiceStaticText && markup`<p class="terms">${shop.invoiceStaticText}</p>`}
<section class="signing">
  ${isAsked && markup`<p><strong>${words('FOOTER_AUTHORIZATION')}</strong></p>`}
  <div class="signature"><p>${words('FOOTER_SIGNATURE')}</p><p>${words('FOOTER_DATE')}</p></div>
  <p class="thanks">${house.thanks}</p>
</section>`;
  // Here the person goes before the company, the other way round than in `customer`.
  const about = [personName(owner) || owner?.companyName || '', vehicleName(vehicle)];
  return { title, about, look: looks.includes(look) ? look : looks[0], body, house };
}

const invoice: Document = {
  path: '/worker/invoice/view',
  caller: READ_REPAIRS,
  make: (asked, records) => {
    const { query, shopId } = asked;
    const { store } = records;
    const stored = store.ofShop(shopId, repairTable, query.repairId);
    if (!stored) return undefined;
    const repairs = new Repairs(records);
    // The totals are spread last, so they replace fields of the same name in the whole repair.
    const { items, vehicle, owner: kept, ...repair } = { ...repairs.whole(stored), ...repairs.totalsOf(stored) };
    // A car that was sold takes its repairs along: they are no business of its former owner.
    const owner = namedBy(asked, kept);
    // Null and undefined differ here: null is a repair without an owner and goes on, undefined
    // ends the request without a document.
    if (!vehicle || owner === undefined) return undefined;
    const isInParts = repair.paymentMethod === 'SPLITP';
    // The owner's language goes before the one asked for, because the paper is for the customer.
    const language = owner?.language || query.language || '';
    const house = withTerms(openHouse(records, shopId, language, query.offset), records, stored, language);
    // `writeInvoice` dates by the `timeEnded` set here. With no end of its own but a `firstEnded`
    // of 5000, a repair that is no estimate is dated 5000 rather than today; an estimate keeps
    // null. Of payments in parts, only completed ones are listed.
    return writeInvoice({
      house: withCurrency(house, repair),
      // One that was taken up again keeps its date.
      repair: {
        ...repair,
        timeEnded: repair.timeEnded ?? (isEstimate(repair, items!) ? null : stored.firstEnded) ?? null,
      },
      items: items!,
      vehicle,
      owner,
      technician: personName(workerNamed(store, repair.workerId)),
      payments: isInParts ? store.open(partialPaymentTable).find({ repairId: repair.id, status: 'COMPLETED' }) : [],
      lifetime: new ShopConfigs(records).quoteLifetime(shopId, repair.timeStarted),
    });
  },
};
export default invoice;
