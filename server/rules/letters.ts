import { inspectionCheckFields, type VehicleInspection } from '#model/inspection';
import type { Repair, RepairItem } from '#model/repair';
import type { Shop } from '#model/shop';
import type { Vehicle } from '#model/vehicle';
import { lineAmount } from './totals.ts';

const money = (amount: number) => `${amount < 0 ? '-' : ''}$${Math.abs(amount).toFixed(2)}`;
const carName = (vehicle: Vehicle | null | undefined) =>
  [vehicle?.modelYear, vehicle?.modelMake, vehicle?.modelName].filter(Boolean).join(' ');
const greetingOf = (name: string | undefined) => `Hello${name ? ` ${name}` : ''},`;
const signatureOf = (shop: Shop) => [shop.invoiceFooter, shop.companyName].filter(Boolean).join('\n');

function lineText(item: RepairItem): string {
  const { type, workDescription, notes, notesPrint } = item;
  const note = notesPrint === 'T' && notes ? `\n  ${notes}` : '';
  if (type.startsWith('GH')) return `${workDescription}${note}`;
  return `- ${workDescription}: ${money(lineAmount(item) * (type.startsWith('DISCOUNT') ? -1 : 1))}${note}`;
}

/** What a customer gets by e-mail when the work is done; refused work isn't on it. */
export function invoiceLetter(repair: Repair, shop: Shop): { subject: string; text: string } {
  const number = repair.invoice || repair.id;
  const lines = (repair.items ?? []).filter((item) => item.status !== 'RJ').map(lineText);
  const taxes = repair.taxesLabor + repair.taxesParts + repair.taxesOther;
  const text = [
    greetingOf(repair.owner?.nameFirst),
    `this is your invoice ${number} for your ${carName(repair.vehicle)}.`,
    lines.join('\n'),
    `Tax: ${money(taxes)}\nTotal: ${money(repair.totalAmount)}\nPaid: ${money(Number(repair.amountPaid))}`,
    repair.notesPrint === 'T' && repair.notes,
    shop.invoiceStaticText,
    signatureOf(shop),
  ];
  return { subject: `Invoice ${number}`, text: text.filter(Boolean).join('\n\n') };
}

const places: Record<string, string> = {
  in: 'Interior and exterior',
  uh: 'Under the hood',
  uv: 'Under the vehicle',
  lf: 'Left front wheel',
  rf: 'Right front wheel',
  lr: 'Left rear wheel',
  rr: 'Right rear wheel',
};

/** The checks' names are spelled as they were first stored. */
function checkName(field: string): string {
  const words = field
    .slice(2)
    .replace(/(?<!^)([A-Z])/g, ' $1')
    .toLowerCase()
    .replace(/breaks?\b/, 'brake')
    .replace(/^(fluid|filter) (.+)$/, '$2 $1')
    .replace('engineoil fluid', 'engine oil');
  return `${places[field.slice(0, 2)]}: ${words}`;
}

export function inspectionLetter(
  inspection: VehicleInspection,
  vehicle: Vehicle,
  name: string,
  shop: Shop,
): { subject: string; text: string } {
  const marked = (mark: string) =>
    inspectionCheckFields.filter((field) => inspection[field] === mark).map((field) => `- ${checkName(field)}`);
  const [urgent, soon] = [marked('R'), marked('Y')];
  const text = [
    greetingOf(name),
    `we have inspected your ${carName(vehicle)}.`,
    urgent.length && `Needs repair now:\n${urgent.join('\n')}`,
    soon.length && `Needs attention soon:\n${soon.join('\n')}`,
    !urgent.length && !soon.length && 'Everything we checked is in good order.',
    signatureOf(shop),
  ];
  return { subject: `Inspection of your ${carName(vehicle)}`, text: text.filter(Boolean).join('\n\n') };
}
