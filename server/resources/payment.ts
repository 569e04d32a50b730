import {
  type CloverPaymentAnswer,
  type CloverPaymentRequest,
  type PartialPayment,
  type PartialPaymentMethod,
  partialPaymentStatuses,
  payerTypes,
} from '#model/payment';
import { balanceOf } from '#model/money';
import type { FastifyReply } from 'fastify';
import { randomText } from '../frame/access.ts';
import { notFound } from '../frame/failure.ts';
import { amount, type Fields, grouped, long, oneOf, optionalText } from '../frame/fields.ts';
import { money } from '../frame/formats.ts';
import { escapeHtml, formText, sendPage } from '../frame/html.ts';
import type { Resource } from '../frame/resource.ts';
import { READ_REPAIRS, UPDATE_SETTINGS } from '../frame/rights.ts';
import { Payments } from '../rules/payments.ts';
import { remove as removeRecord } from '../rules/removal.ts';
import { ShopConfigs } from '../rules/shop-configs.ts';
import { checkoutTable } from '../tables/payment.ts';
import { partialPaymentTable, repairTable, type StoredRepair } from '../tables/repair.ts';
import { shopTable } from '../tables/shop.ts';

const methods: PartialPaymentMethod[] = ['CASH', 'CHECK', 'CCARD', 'DCARD'];
const paymentFields: Fields<Omit<PartialPayment, 'id' | 'repairId'>> = {
  paymentMethod: oneOf(methods, 'CASH'),
  payerType: oneOf(payerTypes, 'OWNER'),
  amount: grouped(amount),
  payerName: optionalText,
  payerId: optionalText,
  notes: long(optionalText),
  status: oneOf(partialPaymentStatuses, 'COMPLETED'),
  paymentTime: amount,
};

const resource: Resource = ({ get, getAndChange, post, put, delete: remove, page, form, store, secrets }) => {
  const payments = store.open(partialPaymentTable);
  const repairs = store.open(repairTable);
  const checkouts = store.open(checkoutTable);
  const configs = new ShopConfigs({ store, secrets });
  const rules = new Payments(store);

  // Payments in parts

  function changeParts<T>(repairId: number, change: () => T): T {
    const changed = change();
    rules.addUpParts(repairId);
    return changed;
  }

  get('/partialPayment/repair/:id', READ_REPAIRS, (call) =>
    payments.find({ repairId: call.own(repairTable, call.id()).id }),
  );

  post('/partialPayment', 'BY_RECORD', (call) => {
    const body = call.body<Partial<PartialPayment>>();
    const repair = call.own(repairTable, body.repairId, 'myUpdate');
    const { id: repairId } = repair;
    const record = call.record(paymentFields, { paymentTime: store.now, ...body });
    // Also when somebody else has just ended the division: no money that was taken is left out.
    rules.divide(repair);
    return changeParts(repairId, () => payments.insert({ ...record, repairId }));
  });

  put('/partialPayment', 'BY_RECORD', (call) => {
    const former = call.own(partialPaymentTable, call.body<Partial<PartialPayment>>().id, 'myUpdate');
    const changes = call.changes(paymentFields, former);
    return changeParts(former.repairId, () => payments.merge({ ...changes, id: former.id }));
  });

  remove('/partialPayment/:id', 'BY_RECORD', (call) => {
    const { id, repairId } = call.own(partialPaymentTable, call.id(), 'myUpdate');
    changeParts(repairId, () => removeRecord(store, partialPaymentTable, id));
    return true;
  });

  remove('/partialPayment/repair/:id', 'BY_RECORD', (call) => {
    const repairId = call.own(repairTable, call.id(), 'myUpdate').id;
    // Those that its user has been asked about: money that was noted since stays.
    const last = Number(call.query.last ?? Infinity);
    changeParts(repairId, () => {
      const known = payments.find({ repairId }).filter(({ id }) => id <= last);
      for (const { id } of known) removeRecord(store, partialPaymentTable, id);
    });
    return true;
  });

  // Card payments

  /** What was paid in full is only paid again as a whole. */
  const dueOf = (repair: StoredRepair) => ({
    total: Math.max(balanceOf(repair, store.open(shopTable).get(repair.shopId)!), 0) || repair.totalAmount,
    paid: Number(repair.amountPaid) || 0,
  });

  post('/payment/clover', 'BY_RECORD', (call): CloverPaymentAnswer => {
    const wanted = call.body<CloverPaymentRequest>().repairId;
    const repair = call.own(repairTable, wanted, 'myUpdate');
    const clover = configs.get(call.shopId, 'CREADER.1', 'CLOVER')?.paramValue;
    if (!clover || !(JSON.parse(clover) as { clientAPIKey?: string }).clientAPIKey) {
      return { success: false, location: null };
    }
    // Whoever asks again is sent to the same page, where nobody pays twice.
    const isOpen = { repairId: repair.id, isPaid: false };
    let open = checkouts.first({ ...isOpen, ...dueOf(repair) });
    if (!open) {
      checkouts.removeAll(isOpen);
      open = checkouts.insert({ ...isOpen, ...dueOf(repair), key: randomText(40) });
    }
    const { protocol, host } = call.reply.request;
    return { success: true, location: `${protocol}://${host}/payment/clover/${open.key}` };
  });

  const checkout = (params: unknown) => {
    const open = checkouts.first({ key: (params as { key: string }).key });
    const repair = open && repairs.get(open.repairId);
    if (!repair) throw notFound();
    const { total, paid } = dueOf(repair);
    return { open, repair, isCurrent: open.total === total && open.paid === paid };
  };

  const thanks = (reply: FastifyReply) =>
    sendPage(reply, 'Thank you', '<p>Your payment has been received. You can close this page.</p>');

  /** Stands in for the card company; its buttons are the cards that one may have. */
  const ask = (params: unknown, reply: FastifyReply, message = '') => {
    const { open, repair, isCurrent } = checkout(params);
    if (open.isPaid) return thanks(reply);
    if (!isCurrent) {
      const text =
        'The amount has changed since this page was opened. Nothing was paid. Please start the payment again.';
      return sendPage(reply, 'Payment', `<p>${text}</p>`);
    }
    const shop = store.open(shopTable).get(repair.shopId)!;
    const cards = [
      ['good', `Pay ${money(open.total, { metricCurrency: repair.currency ?? shop.metricCurrency })}`],
      ['declined', 'Pay with a card that is declined'],
      ['silent', 'Pay with a card whose bank never answers'],
    ];
    return sendPage(
      reply,
      shop.companyName,
      `<p>Repair order ${escapeHtml(repair.invoice ?? repair.id)}</p>
<p>${message}</p>
<form method="post" enctype="text/plain">
${cards.map(([card, text]) => `<p><button name="card" value="${card}">${text}</button></p>`).join('\n')}
</form>`,
    );
  };

  page('/payment/clover/:key', (request, reply) => ask(request.params, reply));

  form('/payment/clover/:key', (request, reply) => {
    const card = formText(request.body, 'card');
    if (card === 'declined') return ask(request.params, reply, 'The card was declined. Nothing was paid.');
    if (card === 'silent') return sendPage(reply, 'One moment', '<p>Waiting for the bank…</p>');
    const { open, repair, isCurrent } = checkout(request.params);
    if (open.isPaid || !isCurrent) return ask(request.params, reply);
    checkouts.merge({ id: open.id, isPaid: true });
    rules.payByCard(repair, open.total);
    return thanks(reply);
  });

  // No shop here has access that could be renewed: the client then asks for a new authorisation.
  getAndChange('/payment/square/token/renew', UPDATE_SETTINGS, () => '');
};
export default resource;
