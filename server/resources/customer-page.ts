import type { ChatMessage } from '#model/chat';
import type { Repair } from '#model/repair';
import type { FastifyRequest } from 'fastify';
import {
  customerPage,
  customerScript,
  languageOf,
  LONGEST_MESSAGE,
  NEWEST,
  noPage,
} from '../documents/customer-page.ts';
import { openHouse, withCurrency } from '../documents/frame/document.ts';
import { randomText } from '../frame/access.ts';
import { formText, sendDocument, sendPage } from '../frame/html.ts';
import { Limit } from '../frame/limit.ts';
import type { Resource } from '../frame/resource.ts';
import { isSameSecret } from '../frame/secrets.ts';
import { Repairs } from '../rules/repairs.ts';
import { ShopConfigs } from '../rules/shop-configs.ts';
import { chatTable } from '../tables/chat.ts';
import { concernTable } from '../tables/concern.ts';
import { mediaTable } from '../tables/media.ts';
import { publicKeyTable } from '../tables/owner.ts';
import { repairTable } from '../tables/repair.ts';

/** What a customer sees of a repair, and writes about it: a page whose address is the key. */
const resource: Resource = ({ page, form, store, secrets, files, notifier }) => {
  const chats = store.open(chatTable);
  const media = store.open(mediaTable);
  const repairs = new Repairs({ store, secrets });
  const configs = new ShopConfigs({ store, secrets });

  /** Whoever has never been given a key has no page. */
  function openedBy(request: FastifyRequest) {
    const { id, token } = request.params as { id: string; token: string };
    const stored = store.open(repairTable).get(id);
    const repair = stored && { ...repairs.whole(stored), ...repairs.totalsOf(stored) };
    const key = repair?.owner && store.open(publicKeyTable).get(repair.owner.id);
    const secret = key && secrets.decrypt(key.token);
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

  function photosOf(repairId: number) {
    const concerns = store.open(concernTable).find({ repairId });
    return concerns
      .flatMap(({ id }) => media.find({ recordTable: 'request', recordId: id }))
      .filter(({ mediaType }) => mediaType === 'image');
  }

  page('/public/:id/:token', (request, reply) => {
    const repair = openedBy(request);
    const messages = messagesOf(repair);
    markRead(messages);
    const language = repair.owner?.language || languageOf(request);
    const lifetime = configs.get(repair.shopId, 'QUOTA_REPAIR', 'TIME_TO_LIVE')?.paramValue;
    return sendDocument(
      reply,
      customerPage({
        house: withCurrency(openHouse({ store, secrets, files }, repair.shopId, language), repair),
        repair,
        messages,
        photos: photosOf(repair.id),
        files: media.find({ recordTable: 'chat', keyId: repair.id }),
        lifetime: Number(lifetime) || 0,
        formId: randomText(16),
      }),
      customerScript,
    );
  });

  const written = new Limit(30);

  form('/public/:id/:token', (request, reply) => {
    const repair = openedBy(request);
    if (written.isReached(request.ip)) {
      return sendPage(reply.code(429), 'Too many messages', '<p>Please wait a minute before you write again.</p>');
    }
    const { form: formId = '' } = request.query as { form?: string };
    const message = formText(request.body, 'message').replaceAll('\r\n', '\n').slice(0, LONGEST_MESSAGE);
    const isKnown = !!formId && chats.find({ repairId: repair.id }).some((chat) => chat.formId === formId);
    if (message && !isKnown) {
      written.count(request.ip);
      const now = { timeSend: Date.now(), timeRead: null, timeDone: null };
      const content = { mediaType: 'KVX_MSG', subject: null, message, image: null, ...now } as const;
      const { shopId, id: repairId } = repair;
      chats.insert({ ...content, direction: 'TO_MECH', status: 'RN', shopId, repairId, formId: String(formId) });
      notifier.notifyShop(shopId, { type: 'CHAT', payload: { repairId } });
    }
    return reply.redirect(`${request.url.split('?')[0]}#${NEWEST}`, 303);
  });
};
export default resource;
