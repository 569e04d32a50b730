import type { FastifyReply, FastifyRequest } from 'fastify';
import type { NexpartAnswer, NexpartBasketRequest, NexpartQuery } from '#model/part';
import { exampleNote } from '../catalogue/example.ts';
import { partByNumber } from '../catalogue/parts.ts';
import { fullAddress } from '../documents/frame/links.ts';
import { notFound } from '../frame/failure.ts';
import { formText, sendPage } from '../frame/html.ts';
import { markup, type Markup } from '../frame/markup.ts';
import type { Call, Resource, Sent } from '../frame/resource.ts';
import { CREATE_ORDERS } from '../frame/rights.ts';
import { keyOf, offered, type OfferedPart, purposeOf, SupplierBaskets } from '../rules/supplier-baskets.ts';
import { suppliers } from '../rules/suppliers.ts';
import { partOrderTable } from '../tables/part-order.ts';
import { repairTable } from '../tables/repair.ts';
import { shopSupplierTable, type StoredAccount, type SupplierBasket } from '../tables/supplier.ts';

const CATALOG = '/supplier-catalog/';
const LONGEST_SEARCH = 200;

const SPACED = 'margin-top: .5rem';
const FIELD = 'font: inherit; min-height: 2.5rem; box-sizing: border-box;';
const dollars = (amount: number) => `$${amount.toFixed(2)}`;

/** The catalog of a supplier behind Nexpart: a page of its own, in which a basket is filled. */
const resource: Resource = ({ post, page, form, store, secrets }) => {
  const baskets = new SupplierBaskets({ store, secrets });
  const accounts = store.open(shopSupplierTable);

  function purposeIn(call: Call, { shopSupplierId, ...sent }: Sent<NexpartQuery>) {
    const account = call.own(shopSupplierTable, shopSupplierId);
    return { account, purpose: purposeOf(call.worker, account.id, sent) };
  }

  // Whoever fills a basket there must be able to fetch it.
  post('/nexpart/searchByParameters', CREATE_ORDERS, (call): NexpartAnswer => {
    const query = call.body<NexpartQuery>();
    const { account, purpose } = purposeIn(call, query);
    if (purpose.repairId) call.own(repairTable, purpose.repairId, 'myUpdate');
    if (purpose.orderId) call.own(partOrderTable, purpose.orderId);
    const { key } = baskets.open(purpose, account, query);
    return { url: fullAddress(call.reply.request, CATALOG + key) };
  });

  post('/nexpart/basket/synchronization', CREATE_ORDERS, (call) => {
    // Only baskets that were opened for something of the shop's are found, which may be gone by now.
    const request = call.body<NexpartBasketRequest>();
    const { account, purpose } = purposeIn(call, request);
    return baskets.bringOver(purpose, account, request.isBought === true);
  });

  // The page

  function opened(request: FastifyRequest): { basket: SupplierBasket; account: StoredAccount } {
    const basket = baskets.byKey((request.params as { key: string }).key);
    const account = basket && accounts.get(basket.accountId);
    if (!basket || !account) throw notFound();
    return { basket, account };
  }

  function show(basket: SupplierBasket, account: StoredAccount, reply: FastifyReply): FastifyReply {
    const supplier = suppliers.find(({ id }) => id === account.supplierId)!;
    const name = (account.supplierId.includes('MORE_') && account.preference) || supplier.nameFull;
    return sendPage(
      reply,
      name,
      markup`<p><small>${exampleNote()}</small></p>
${basketOf(basket, account, baskets.wanted(basket))}
${
  !basket.isPlaced &&
  searchIn(
    basket.keyword,
    found(baskets.offers(basket, account), (part) => baskets.missing(basket, part)),
  )
}`.text,
    );
  }

  page(`${CATALOG}:key`, (request, reply) => {
    const { basket, account } = opened(request);
    return show(basket, account, reply);
  });

  form(`${CATALOG}:key`, (request, reply) => {
    const { basket, account } = opened(request);
    const { body } = request;
    // What has been bought waits to be fetched as it is.
    if (basket.isPlaced) return reply.redirect(request.url, 303);
    const [key, count] = formText(body, 'add').split(/(?<!\s)\s+qty=/);
    const [number, manufacturer] = key.split('|');
    const part = number ? partByNumber(number, manufacturer) : undefined;
    const chosen = part && offered(account.supplierId, part);
    if (chosen) baskets.add(basket, chosen, Math.floor(Number(count)) || undefined);
    else if (formText(body, 'remove')) baskets.take(basket, formText(body, 'remove'));
    else if (formText(body, 'order')) baskets.buy(basket, formText(body, 'order') === 'all');
    else if (String(body).startsWith('search='))
      baskets.search(basket, formText(body, 'search').slice(0, LONGEST_SEARCH));
    // Loaded anew, the page sends nothing twice.
    return reply.redirect(request.url, 303);
  });
};
export default resource;

function basketOf({ lines, isPlaced }: SupplierBasket, { supplierId }: StoredAccount, wanted: number[]): Markup {
  if (!lines.length) return markup`<h2>Your basket is empty</h2><p>Add the parts that you need.</p>`;
  const isShort = lines.some(({ qty }, place) => qty < wanted[place]);
  const rows = lines.map((line, place) => {
    const { partNumber, manufacturer, qty } = line;
    const part = partByNumber(partNumber, manufacturer);
    const offer = part && offered(supplierId, part)?.offer;
    return markup`<article><h2>${String(qty)} × ${part?.name ?? partNumber}</h2>
<p>${manufacturer} ${partNumber} ${offer ? dollars(offer.cost * qty) : ''}</p>
${!isPlaced && qty < wanted[place] && markup`<p><strong>${String(wanted[place])} are wanted.</strong></p>`}
${!isPlaced && markup`<button style="${SPACED}" name="remove" value="${keyOf(line)}">Remove</button>`}</article>`;
  });
  const end = isPlaced
    ? markup`<p><strong>Your order has been placed.</strong> Close this window, and it goes to Korvex.</p>`
    : markup`<p>${
        isShort
          ? markup`<button name="order" value="all">Order all that are wanted</button>
<button name="order" value="yes">Order only these</button></p>
<p>What is missing stays wanted in Korvex.`
          : markup`<button name="order" value="yes">Place the order</button>`
      }</p>
<p>Or close this window: the parts go to Korvex, to be ordered later.</p>`;
  return markup`<h2>Your basket</h2><form method="post" enctype="text/plain">${rows}${end}</form>`;
}

function searchIn(keyword: string, parts: Markup): Markup {
  return markup`<h2>Parts</h2>
<form method="post" enctype="text/plain"><p>
  <input name="search" aria-label="Search" value="${keyword}" style="${FIELD} width: 100%">
  <button>Search</button></p></form>
${parts}`;
}

function found(offers: OfferedPart[], missing: (offer: OfferedPart) => number): Markup {
  if (!offers.length) return markup`<p>No parts were found.</p>`;
  const rows = offers.map((offered) => {
    const { part, offer } = offered;
    const count = missing(offered);
    return markup`<article><h2>${part.name}</h2>
<p>${part.manufacturer} ${part.number}
${[part.specification, part.quality].filter(Boolean).join(', ')}
${dollars(offer.cost)}, ${String(offer.qty + offer.warehouseQty)} in stock</p>
${count > 1 && markup`<p><strong>${String(count)} are wanted.</strong></p>`}
<form method="post" enctype="text/plain"><input type="hidden" name="add" value="${part.number}|${part.manufacturerId}">
<input type="number" name="qty" min="1" max="99" value="${String(count)}" aria-label="Quantity" style="${FIELD} width: 5rem">
<button aria-label="Add ${part.number}">Add to basket</button></form></article>`;
  });
  return markup`${rows}`;
}
