import { timingSafeEqual } from 'node:crypto';
import { type ChatMessage, type ChatStatus, messageMediaTypes, type OwnerPublicToken } from '#model/chat';
import { type Owner, PLACEHOLDER_OWNER_ID } from '#model/owner';
import { AppSection, type PermissionAction } from '#model/worker';
import { Access, randomText } from '../frame/access.ts';
import { Failure, notFound } from '../frame/failure.ts';
import { type Fields, number, oneOf, optionalText, readFields, readRecord, text } from '../frame/fields.ts';
import { escapeHtml, formText, sendPage } from '../frame/html.ts';
import type { Call, OfShop, Resource } from '../frame/resource.ts';
import { type HasId, table } from '../frame/store.ts';
import { repairTable, type StoredRepair } from '../rules/repairs.ts';
import { shopTable } from '../seed/shop.ts';
import { ownerTable } from './owner.ts';
import { vehicleTable } from './vehicle.ts';

type Stored = OfShop<ChatMessage & HasId>;
/** Messages about repairs; those of none are templates. */
export const chatTable = table<Stored>('chat', ['shopId', 'repairId']);

interface PublicKey extends HasId {
  /** Encrypted, since it opens the customer's messages. */
  token: string;
}
/** Filed under the customer's id. */
export const publicKeyTable = table<PublicKey>('owner_public_key');

const statuses: ChatStatus[] = ['RN', 'RC', 'NN', 'NC'];
const contentFields: Fields<Pick<ChatMessage, 'mediaType' | 'subject' | 'message' | 'image'>> = {
  mediaType: oneOf(messageMediaTypes, null),
  subject: optionalText,
  message: text,
  image: optionalText,
};
const stateFields: Fields<Pick<ChatMessage, 'status' | 'timeRead' | 'timeDone'>> = {
  status: oneOf(statuses, 'RN'),
  timeRead: number,
  timeDone: number,
};
const LONGEST_MESSAGE = 2000;

const noEmail = () => new Failure(400, 'EMAIL.ERROR', 'WRONG_EMAIL', 'This customer has no e-mail address.');
const noPhone = () => new Failure(400, 'CHAT.ERROR', 'NO_PHONE', 'This customer has no phone number.');

const resource: Resource = ({ get, post, put, delete: remove, page, form, store, secrets, notifier, outbox }) => {
  const access = new Access(store);
  const chats = store.open(chatTable);
  const repairs = store.open(repairTable);
  const keys = store.open(publicKeyTable);

  const ownerOf = (repair: StoredRepair): OfShop<Owner> | undefined => {
    const ownerId = store.open(vehicleTable).get(repair.vehicleId)?.ownerId;
    return ownerId && ownerId !== PLACEHOLDER_OWNER_ID ? store.open(ownerTable).get(ownerId) : undefined;
  };

  const tell = ({ shopId, id }: StoredRepair) =>
    notifier.notifyShop(shopId, { type: 'CHAT', payload: { repairId: id } });

  /** Drafts are nobody's business yet, and every visit to the message screen leaves one. */
  function demand(call: Call, message: Pick<ChatMessage, 'repairId' | 'timeSend'>, action: PermissionAction): void {
    if (!message.repairId) access.demand(call.worker, AppSection.CONFIGURATIONS, action);
    else if (message.timeSend) access.demand(call.worker, AppSection.QUOTAS_AND_REPAIRS, 'myUpdate');
  }

  /** In-app messages wait for the customer; the others leave the house. */
  function deliver(repair: StoredRepair, { mediaType, subject, message }: ChatMessage): void {
    const owner = ownerOf(repair);
    const phone = owner && !owner.phone.startsWith('T') ? owner.phone : '';
    if (mediaType === 'EMAIL' && !owner?.email) throw noEmail();
    if (mediaType === 'SMS' && !phone) throw noPhone();
    if (mediaType === 'EMAIL') outbox.send({ mediaType, to: owner!.email, subject: subject ?? '', text: message });
    if (mediaType === 'SMS') outbox.send({ mediaType, to: phone, text: message });
    if (mediaType === 'PUSH_NTF' && owner) outbox.send({ mediaType, to: phone || owner.nameLast, text: message });
    tell(repair);
  }

  post('/chat', (call) => {
    const body = call.body<Partial<ChatMessage>>();
    const repair = body.repairId ? call.own(repairs, body.repairId) : undefined;
    const message: Omit<Stored, 'id'> = {
      ...readRecord(contentFields, body),
      ...readRecord(stateFields, body),
      direction: 'TO_OWNER',
      shopId: call.shopId,
      repairId: repair?.id ?? null,
      timeSend: number.read(body.timeSend || 0, 'timeSend') || null,
    };
    demand(call, message, 'myCreate');
    return store.transaction(() => {
      const created = chats.insert(message);
      if (repair && created.timeSend) deliver(repair, created);
      return created;
    });
  });

  put('/chat', (call) => {
    const body = call.body<Partial<ChatMessage>>();
    const former = call.own(chats, body.id);
    const timeSend = former.timeSend ?? (number.read(body.timeSend || 0, 'timeSend') || null);
    demand(call, { ...former, timeSend }, 'myUpdate');
    return store.transaction(() => {
      // What has been sent stays as it was written.
      const content = former.timeSend ? {} : readFields(contentFields, body);
      const message = chats.merge({ ...content, ...readFields(stateFields, body), timeSend, id: former.id });
      if (former.repairId && timeSend && !former.timeSend) deliver(call.own(repairs, former.repairId), message);
      return message;
    });
  });

  remove('/chat/:id', (call) => {
    const message = call.own(chats, call.id());
    demand(call, message, 'myDelete');
    chats.remove(message.id);
    return true;
  });

  get('/chat/all', (call) => chats.find({ shopId: call.shopId, repairId: null }));

  post('/chat/repair/:id/markread', (call) => {
    const repairId = call.own(repairs, call.id()).id;
    const ids = (call.query.ids ?? '').split(',').map(Number);
    for (const { id, status, timeSend } of chats.find({ repairId })) {
      if (!ids.includes(id) || !timeSend) continue;
      chats.merge({
        id,
        status: status.startsWith('N') ? 'NC' : 'RC',
        timeRead: Number(call.query.time) || Date.now(),
      });
    }
    return true;
  });

  // The customer's side: a page whose address is the key

  get('/auth/owner/:id/login', (call): OwnerPublicToken => {
    const owner = ownerOf(call.own(repairs, call.id()));
    if (!owner) return { token: '' };
    const known = keys.get(owner.id) ?? keys.insert({ id: owner.id, token: secrets.encrypt(randomText(40)) });
    return { token: secrets.decrypt(known.token) };
  });

  function openedBy(params: unknown): StoredRepair {
    const { id, token } = params as { id: string; token: string };
    const repair = repairs.get(id);
    const key = repair && keys.get(ownerOf(repair)?.id ?? 0);
    const [expected, given] = [key ? secrets.decrypt(key.token) : '', token].map((text) => Buffer.from(text));
    if (!repair || expected.length !== given.length || !timingSafeEqual(expected, given)) throw notFound();
    return repair;
  }

  page('/public/:id/:token', (request, reply) => {
    const repair = openedBy(request.params);
    const shop = store.open(shopTable).get(repair.shopId)!;
    const { modelYear, modelMake, modelName } = store.open(vehicleTable).get(repair.vehicleId)!;
    const messages = chats
      .find({ repairId: repair.id })
      .filter(({ timeSend }) => timeSend)
      .sort((one, other) => one.timeSend! - other.timeSend!)
      .map(
        ({ direction, message, timeSend }) => `<article>
<small>${direction === 'TO_MECH' ? 'You' : escapeHtml(shop.companyName)}, ${formatTime(timeSend!, shop.timezone)}</small>
<p>${escapeHtml(message)}</p>
</article>`,
      );
    return sendPage(
      reply,
      shop.companyName,
      `<p>${escapeHtml([modelYear, modelMake, modelName].filter(Boolean).join(' '))}</p>
${messages.join('\n') || '<p>No messages yet.</p>'}
<form method="post" enctype="text/plain">
<p><label>Your message<br><textarea name="message" rows="4" maxlength="${LONGEST_MESSAGE}" required></textarea></label></p>
<button>Send</button>
</form>`,
    );
  });

  form('/public/:id/:token', (request, reply) => {
    const repair = openedBy(request.params);
    const message = formText(request.body, 'message').slice(0, LONGEST_MESSAGE);
    if (message) {
      const now = { timeSend: Date.now(), timeRead: null, timeDone: null };
      const written = { mediaType: 'KVX_MSG', subject: null, message, image: null, ...now } as const;
      chats.insert({ ...written, direction: 'TO_MECH', status: 'RN', shopId: repair.shopId, repairId: repair.id });
      tell(repair);
    }
    return reply.redirect(request.url, 303);
  });
};
export default resource;

function formatTime(time: number, timeZone: string | null): string {
  const zone = timeZone ? { timeZone } : {};
  return new Intl.DateTimeFormat('en-US', { dateStyle: 'medium', timeStyle: 'short', ...zone }).format(time);
}
