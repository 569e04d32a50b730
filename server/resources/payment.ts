import {
  type CloverPaymentAnswer,
  type CloverPaymentRequest,
  type PartialPayment,
  type PartialPaymentMethod,
  partialPaymentStatuses,
  payerTypes,
} from '#model/payment';
import { randomText } from '../frame/access.ts';
import { notFound } from '../frame/failure.ts';
import { amount, type Fields, grouped, oneOf, optionalText } from '../frame/fields.ts';
import { escapeHtml, sendPage } from '../frame/html.ts';
import type { Resource } from '../frame/resource.ts';
import { READ_REPAIRS, UPDATE_REPAIRS, UPDATE_SETTINGS } from '../frame/rights.ts';

import { Repairs } from '../rules/repairs.ts';
import { ShopConfigs } from '../rules/shop-configs.ts';
import { partialPaymentTable, repairTable } from '../tables/repair.ts';
import { shopTable } from '../tables/shop.ts';

const methods: PartialPaymentMethod[] = ['CASH', 'CHECK', 'CCARD', 'DCARD'];
const paymentFields: Fields<Omit<PartialPayment, 'id' | 'repairId'>> = {
  paymentMethod: oneOf(methods, 'CASH'),
  payerType: oneOf(payerTypes, 'OWNER'),
  amount: grouped(amount),
  payerName: optionalText,
  payerId: optionalText,
  notes: optionalText,
  status: oneOf(partialPaymentStatuses, 'COMPLETED'),
  paymentTime: amount,
};

const resource: Resource = ({ get, getAndChange, post, put, delete: remove, page, form, store, secrets }) => {
  const payments = store.open(partialPaymentTable);
  const repairs = store.open(repairTable);
  const configs = new ShopConfigs({ store, secrets });
  const rules = new Repairs({ store, secrets });

  // Payments in parts

  get('/partialPayment/repair/:id', READ_REPAIRS, (call) =>
    payments.find({ repairId: call.own(repairTable, call.id()).id }),
  );

  post('/partialPayment', UPDATE_REPAIRS, (call) => {
    const body = call.body<Partial<PartialPayment>>();
    const repairId = call.own(repairTable, body.repairId).id;
    const record = call.record(paymentFields, { paymentTime: Date.now(), ...body });
    const payment = payments.insert({ ...record, repairId });
    rules.addUpParts(repairId);
    return payment;
  });

  put('/partialPayment', UPDATE_REPAIRS, (call) => {
    const former = call.own(partialPaymentTable, call.body<Partial<PartialPayment>>().id);
    const payment = payments.merge({ ...call.changes(paymentFields, former), id: former.id });
    rules.addUpParts(former.repairId);
    return payment;
  });

  remove('/partialPayment/:id', UPDATE_REPAIRS, (call) => {
    const { id, repairId } = call.own(partialPaymentTable, call.id());
    payments.remove(id);
    rules.addUpParts(repairId);
    return true;
  });

  remove('/partialPayment/repair/:id', UPDATE_REPAIRS, (call) => {
    const repairId = call.own(repairTable, call.id()).id;
    store.transaction(() => {
      payments.removeAll({ repairId });
      rules.addUpParts(repairId);
    });
    return true;
  });

  // Card payments

  /** What the open payment pages ask for, by what their addresses end in. */
  const checkouts = new Map<string, { repairId: number; total: number }>();

  post('/payment/clover', UPDATE_REPAIRS, (call): CloverPaymentAnswer => {
    const { id, totalAmount } = call.own(repairTable, call.body<CloverPaymentRequest>().repairId);
    const clover = configs.get(call.shopId, 'CREADER.1', 'CLOVER')?.paramValue;
    if (!clover || !(JSON.parse(clover) as { clientAPIKey?: string }).clientAPIKey) {
      return { success: false, location: null };
    }
    const key = randomText(40);
    checkouts.set(key, { repairId: id, total: totalAmount });
    const { protocol, host } = call.reply.request;
    return { success: true, location: `${protocol}://${host}/payment/clover/${key}` };
  });

  const checkout = (params: unknown) => {
    const { key } = params as { key: string };
    const open = checkouts.get(key);
    const repair = open && repairs.get(open.repairId);
    if (!repair) throw notFound();
    return { key, repair, total: open.total };
  };

  page('/payment/clover/:key', (request, reply) => {
    const { repair, total } = checkout(request.params);
    const shop = store.open(shopTable).get(repair.shopId)!;
    return sendPage(
      reply,
      shop.companyName,
      `<p>Repair order ${escapeHtml(repair.invoice ?? repair.id)}</p>
<form method="post" enctype="text/plain"><button>Pay $${total.toFixed(2)}</button></form>`,
    );
  });

  form('/payment/clover/:key', (request, reply) => {
    const { key, repair, total } = checkout(request.params);
    repairs.merge({ id: repair.id, amountPaid: total, paymentMethod: 'CLOVER' });
    checkouts.delete(key);
    return sendPage(reply, 'Thank you', '<p>Your payment has been received. You can close this page.</p>');
  });

  // No shop here has access that could be renewed: the client then asks for a new authorisation.
  getAndChange('/payment/square/token/renew', UPDATE_SETTINGS, () => '');
};
export default resource;
