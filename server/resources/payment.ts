import {
  type CloverPaymentAnswer,
  type CloverPaymentRequest,
  type PartialPayment,
  type PartialPaymentMethod,
  partialPaymentStatuses,
  payerTypes,
} from '#model/payment';
import { AppSection } from '#model/worker';
import { randomText } from '../frame/access.ts';
import { notFound } from '../frame/failure.ts';
import { amount, type Fields, oneOf, optionalText, readFields, readRecord } from '../frame/fields.ts';
import { escapeHtml, sendPage } from '../frame/html.ts';
import type { Call, Resource, RouteOptions } from '../frame/resource.ts';
import { type HasId, table } from '../frame/store.ts';
import { repairTable } from '../rules/repairs.ts';
import { shopTable } from '../seed/shop.ts';
import { ShopConfigs } from './shop-config.ts';

export const partialPaymentTable = table<PartialPayment & HasId>('partial_payment', ['repairId']);

const methods: PartialPaymentMethod[] = ['CASH', 'CHECK', 'CCARD', 'DCARD'];
const paymentFields: Fields<Omit<PartialPayment, 'id' | 'repairId'>> = {
  paymentMethod: oneOf(methods, 'CASH'),
  payerType: oneOf(payerTypes, 'OWNER'),
  amount,
  payerName: optionalText,
  payerId: optionalText,
  notes: optionalText,
  status: oneOf(partialPaymentStatuses, 'COMPLETED'),
  paymentTime: amount,
};

const resource: Resource = ({ get, post, put, delete: remove, page, form, store, secrets }) => {
  const payments = store.open(partialPaymentTable);
  const repairs = store.open(repairTable);
  const configs = new ShopConfigs(store, secrets);
  const mayUpdate: RouteOptions = { right: [AppSection.QUOTAS_AND_REPAIRS, 'myUpdate'] };

  // Payments in parts

  const own = (call: Call, id: unknown) => {
    const payment = payments.get(Number(id));
    call.own(repairs, payment?.repairId);
    return payment!;
  };

  /** What has been paid of a divided payment is the sum of its completed parts. */
  function addUp(repairId: number): void {
    if (repairs.get(repairId)!.paymentMethod !== 'SPLITP') return;
    const cents = payments
      .find({ repairId, status: 'COMPLETED' })
      .reduce((sum, payment) => sum + Math.round((payment.amount ?? 0) * 100), 0);
    repairs.merge({ id: repairId, amountPaid: cents / 100 });
  }

  get('/partialPayment/repair/:id', (call) => payments.find({ repairId: call.own(repairs, call.id()).id }));

  post('/partialPayment', mayUpdate, (call) => {
    const body = call.body<Partial<PartialPayment>>();
    const repairId = call.own(repairs, body.repairId).id;
    const payment = payments.insert({ ...readRecord(paymentFields, { paymentTime: Date.now(), ...body }), repairId });
    addUp(repairId);
    return payment;
  });

  put('/partialPayment', mayUpdate, (call) => {
    const body = call.body<Partial<PartialPayment>>();
    const { id, repairId } = own(call, body.id);
    const payment = payments.merge({ ...readFields(paymentFields, body), id });
    addUp(repairId);
    return payment;
  });

  remove('/partialPayment/:id', mayUpdate, (call) => {
    const { id, repairId } = own(call, call.id());
    payments.remove(id);
    addUp(repairId);
    return true;
  });

  remove('/partialPayment/repair/:id', mayUpdate, (call) => {
    const repairId = call.own(repairs, call.id()).id;
    store.transaction(() => {
      for (const payment of payments.find({ repairId })) payments.remove(payment.id);
      addUp(repairId);
    });
    return true;
  });

  // Card payments

  /** What the open payment pages ask for, by what their addresses end in. */
  const checkouts = new Map<string, { repairId: number; total: number }>();

  post('/payment/clover', mayUpdate, (call): CloverPaymentAnswer => {
    const { id, totalAmount } = call.own(repairs, call.body<CloverPaymentRequest>().repairId);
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
  get('/payment/square/token/renew', { right: [AppSection.CONFIGURATIONS, 'myUpdate'], changes: true }, () => '');
};
export default resource;
