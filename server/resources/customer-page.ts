import type { ChatMessage } from '#model/chat';
import type { Repair } from '#model/repair';
import { isOpenOrder } from '#model/repair-status';
import { isReached } from '#model/status-moves';
import type { FastifyRequest } from 'fastify';
import { customerPage, customerScript, LONGEST_MESSAGE, NEWEST, noPage } from '../documents/customer-page.ts';
import { openHouse, withCurrency } from '../documents/frame/document.ts';
import { DAYS_TO_READ, linkTo } from '../documents/frame/links.ts';
import { randomText } from '../frame/access.ts';
import { money } from '../frame/formats.ts';
import { formText, sendDocument, sendPage } from '../frame/html.ts';
import { languageOf } from '../frame/labels.ts';
import { Limit } from '../frame/limit.ts';
import type { Resource } from '../frame/resource.ts';
import { isSameSecret } from '../frame/secrets.ts';
import { CustomerKeys } from '../rules/customer-keys.ts';
import { hearFrom } from '../rules/customer-messages.ts';
import { handOver } from '../rules/finishing.ts';
import { picturesOn } from '../rules/order-concerns.ts';
import { Repairs } from '../rules/repairs.ts';
import { ShopConfigs } from '../rules/shop-configs.ts';
import { wordingIn } from '../rules/shop-texts.ts';
import { chatTable, type StoredChat } from '../tables/chat.ts';
import { inspectionTable } from '../tables/inspection.ts';
import { filesOf } from '../tables/media.ts';
import { repairTable } from '../tables/repair.ts';
import { shopTable } from '../tables/shop.ts';

/** What a customer sees of a repair, and writes about it: a page whose address is the key. */
const resource: Resource = ({ page, form, store, secrets, files, notifier }) => {
  const chats = store.open(chatTable);
  const repairs = new Repairs({ store, secrets });
  const configs = new ShopConfigs({ store, secrets });
  const keys = new CustomerKeys({ store, secrets });

  /** Whoever has never been given a key has no page. */
  function openedBy(request: FastifyRequest) {
    const { id, token } = request.params as { id: string; token: string };
    const stored = store.open(repairTable).get(id);
    const repair = stored && { ...repairs.whole(stored), ...repairs.totalsOf(stored) };
    const secret = repair?.owner && keys.of(repair.owner.id);
    if (!repair || !secret || !isSameSecret(token, secret)) throw noPage(request);
    return repair;
  }

  /** A car's buyer doesn't read what its former owner wrote and got. */
  const messagesOf = ({ id, owner }: Repair) =>
    chats
      .find({ repairId: id })
      .filter(({ timeSend, formerOwnerId }) => timeSend && (!formerOwnerId || formerOwnerId === owner?.id))
      .sort((one, other) => one.timeSend! - other.timeSend!);

  function markRead(messages: ChatMessage[]): void {
    for (const { id, direction, status, timeRead } of messages) {
      if (direction !== 'TO_OWNER' || timeRead) continue;
      chats.merge({ id: id!, timeRead: Date.now(), status: status.startsWith('N') ? 'NC' : 'RC' });
    }
  }

  /** Until the repair goes on to its approval, the technician is still at work on them. */
  const inspectionsOf = ({ items = [], status }: Repair) =>
    isOpenOrder({ status }) && !isReached('C', status)
      ? []
      : items.flatMap(({ id: repairItemId }) => store.open(inspectionTable).find({ repairItemId }));

  page('/public/:id/:token', (request, reply) => {
    const repair = openedBy(request);
    const messages = messagesOf(repair);
    const language = repair.owner?.language || languageOf(request);
    const { html, state } = customerPage({
      house: withCurrency(openHouse({ store, secrets, files }, repair.shopId, language), repair),
      repair,
      address: request.url.split('?')[0],
      messages,
      inspections: inspectionsOf(repair),
      photos: picturesOn(store, store.open(repairTable).get(repair.id)!),
      files: filesOf(store, { recordTable: 'chat', keyId: repair.id }),
      lifetime: configs.quoteLifetime(repair.shopId, repair.timeStarted),
      formId: randomText(16),
    });
    // The page itself asks for what is new while somebody looks at it.
    const { seen } = request.query as { seen?: string };
    if (seen) {
      markRead(messages);
      handOver(store, store.open(repairTable).get(repair.id)!);
    }
    return seen === state ? reply.code(204).send() : sendDocument(reply, html, customerScript);
  });

  /** Its result on a page of its own, which prints well. */
  page('/public/:id/:token/inspection/:inspectionId', (request, reply) => {
    const repair = openedBy(request);
    const { inspectionId } = request.params as { inspectionId: string };
    if (!inspectionsOf(repair).some(({ id }) => id === Number(inspectionId))) throw noPage(request);
    const language = repair.owner!.language || languageOf(request);
    const asked = { path: '/worker/inspection/view', query: { inspectionId, language }, shopId: repair.shopId };
    return reply.redirect(linkTo({ ...asked, workerId: 0, ownerId: repair.owner!.id }, secrets, DAYS_TO_READ));
  });

  const written = new Limit(30);

  form('/public/:id/:token', (request, reply) => {
    const repair = openedBy(request);
    const { text } = wordingIn(store, repair.shopId, repair.owner?.language || languageOf(request));
    if (written.isReached(request.ip)) {
      const [title, advice] = ['TOO_MANY', 'WAIT'].map((code) => text(`LBL.CUSTOMER_PAGE.${code}`));
      return sendPage(reply.code(429), title, `<p>${advice}</p>`);
    }
    const { form: formId = '', total = '' } = request.query as { form?: string; total?: string };
    const answer = formText(request.body, 'message').replaceAll('\r\n', '\n').slice(0, LONGEST_MESSAGE);
    const { shop } = withCurrency({ shop: store.open(shopTable).get(repair.shopId)! }, repair);
    // A "Yes" to $100 is none to $900.
    const read = Number(total)
      ? text('LBL.CUSTOMER_PAGE.TOTAL_READ', { total: money(Number(total), shop) })
      : text('LBL.CUSTOMER_PAGE.NO_TOTAL_READ');
    const toTotal = `${answer}\n${read}`;
    const message = total && Number(total) !== repair.totalAmount ? toTotal : answer;
    // On a slow line somebody adds a few words and sends it again: that is another message.
    const isSame = (chat: StoredChat) => chat.formId === formId && [answer, toTotal].includes(chat.message);
    const isKnown = !!formId && chats.find({ repairId: repair.id }).some(isSame);
    if (answer && !isKnown) {
      written.count(request.ip);
      hearFrom({ store, notifier }, repair, message, String(formId));
    }
    return reply.redirect(`${request.url.split('?')[0]}#${NEWEST}`, 303);
  });
};
export default resource;
