import { now } from '#core/server-time';
import { roundCents } from '#model/money';
import { readNumber } from '#model/numbers';
import { amountsOf as orderAmounts, type OrderAmounts } from '#model/order-cost';
import { isReceived } from '#model/part-order';
import { fieldsOf, type OrderForm } from './order-form';

const money = (text: string) => readNumber(text, 'money') ?? 0;
export const count = (text: string): number => readNumber(text) ?? 0;

export const amountsOf = (form: OrderForm): OrderAmounts => orderAmounts({ ...fieldsOf(form), qty: count(form.qty) });

/** What the customer pays for a part that costs so much; null where that is agreed. */
export type SellPrice = (cost: number) => number | null;

export function withSellPrice(form: OrderForm, sellPrice: SellPrice): OrderForm {
  // While the quantity is typed anew, nothing follows from it.
  const price = count(form.qty) ? sellPrice(amountsOf(form).cost) : null;
  return price === null ? form : { ...form, priceList: String(price), isPriceTyped: false };
}

/** What containers hold. */
function withQuantity(form: OrderForm): OrderForm {
  const units = roundCents(count(form.containerSize) * count(form.qtyContainer));
  return units > 0 && units !== count(form.qty) ? { ...form, qty: String(units) } : form;
}

/** Not rounded: six quarts for 50.00 are to come to 50.00 again. */
function withUnitPrice(form: OrderForm): OrderForm {
  const price = money(form.containerPrice) / count(form.containerSize);
  return price > 0 && Number.isFinite(price) ? { ...form, priceUnit: String(price) } : form;
}

const priceFields = ['type', 'priceUnit', 'qty', 'priceShipping', 'priceTax', 'priceFee', 'priceCore'] as const;

/**
 * What follows from an edit. A sell price that was typed holds until something else about the price changes, and for good
 * once the customer has agreed to one.
 */
export function afterEdit(former: OrderForm, form: OrderForm, sellPrice: SellPrice, time = now()): OrderForm {
  const isEdited = (...fields: (keyof OrderForm)[]) => fields.some((field) => form[field] !== former[field]);
  if (isEdited('status')) return { ...form, timeDone: isReceived(form) ? time : null };
  let edited = form;
  if (form.type === 'C') {
    if (isEdited('type', 'containerPrice', 'containerSize')) edited = withUnitPrice(edited);
    // One that was typed holds as long as these are the same.
    if (isEdited('type', 'containerSize', 'qtyContainer')) edited = withQuantity(edited);
  }
  if (edited !== form || isEdited(...priceFields)) return withSellPrice(edited, sellPrice);
  return isEdited('priceList') ? { ...form, isPriceTyped: true } : form;
}

/** After a part was taken over. */
export const priced = (form: OrderForm, sellPrice: SellPrice): OrderForm =>
  withSellPrice(form.type === 'C' ? withQuantity(withUnitPrice(form)) : form, sellPrice);
