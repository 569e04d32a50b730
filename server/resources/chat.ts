/*
 * Registers the routes for what a shop and its customers write to each other. A stored message is
 * one of three things: without a repairId it is a template, with a repairId but no timeSend a
 * draft, and with both it has been sent. Posting and changing follow one path: check the rights,
 * store the row, then hand it to deliver, which runs only when the message first gets its timeSend
 * and either throws a failure or fills the outbox and notifies the shop.
 */
import { type ChatMessage, type ChatStatus, messageMediaTypes, type OwnerPublicToken } from '#model/chat';
import { personName } from '#model/names';
import { PLACEHOLDER_OWNER_ID, realPhone, wayTo } from '#model/owner';
import { AppSection, type PermissionAction } from '#model/worker';
import { ApprovalRequests } from '../documents/approval-requests.ts';
import { letterAddress } from '../documents/frame/links.ts';
import { Failure } from '../frame/failure.ts';
import { type Fields, long, number, oneOf, optionalText, text } from '../frame/fields.ts';
import type { Call, Resource } from '../frame/resource.ts';
import { READ_REPAIRS, UPDATE_CUSTOMERS } from '../frame/rights.ts';
import { CustomerKeys } from '../rules/customer-keys.ts';
import { Notices } from '../rules/notices.ts';
import { customerOf } from '../rules/owners.ts';
import { readablePlaceholders } from '../rules/placeholders.ts';
import { removeMessage } from '../rules/removal.ts';
import { demandWork, workOf } from '../rules/whose-work.ts';
import { chatTable, type StoredChat } from '../tables/chat.ts';
import { filesOf } from '../tables/media.ts';
import { repairTable, type StoredRepair } from '../tables/repair.ts';

const statuses: ChatStatus[] = ['RN', 'RC', 'NN', 'NC'];
/**
 * Kept apart from stateFields because a sent message may still change its state, for instance when
 * it is read, but no longer its content.
 */
const contentFields: Fields<Pick<ChatMessage, 'mediaType' | 'subject' | 'message' | 'image'>> = {
  mediaType: oneOf(messageMediaTypes, null),
  subject: optionalText,
  message: long(text),
  image: long(optionalText),
};
const stateFields: Fields<Pick<ChatMessage, 'status' | 'timeRead' | 'timeDone'>> = {
  status: oneOf(statuses, 'RN'),
  timeRead: number,
  timeDone: number,
};

const noEmail = () => new Failure(400, 'EMAIL.ERROR', 'WRONG_EMAIL', 'This customer has no e-mail address.');
const noPhone = () => new Failure(400, 'CHAT.ERROR', 'NO_PHONE', 'This customer has no phone number.');

const noCustomer = () => new Failure(400, 'CHAT.ERROR', 'NO_CUSTOMER', 'This vehicle has no customer yet.');
const soldMeanwhile = () =>
  new Failure(409, 'CHAT.ERROR', 'SOLD', 'This was written to the former owner of the vehicle.');

const resource: Resource = ({ get, post, put, delete: remove, store, secrets, notifier, outbox }) => {
  const chats = store.open(chatTable);
  const keys = new CustomerKeys({ store, secrets });
  const notices = new Notices({ store, outbox, notifier });
  const requests = new ApprovalRequests({ store, secrets, outbox, notifier });

  const tell = ({ shopId, id }: StoredRepair) =>
    notifier.notifyShop(shopId, { type: 'CHAT', payload: { repairId: id } });

  /** Every visit to the message screen leaves a draft, so whoever may open it may write one. */
  function demand(call: Call, message: Pick<ChatMessage, 'repairId' | 'timeSend'>, action: PermissionAction): void {
    // Three cases: a template falls under the configurations, a sent message needs the right to
    // work on its repair, and a draft asks only for myGet, whatever the action is. Posting and
    // changing pass the timeSend that the row is going to have, so sending a draft is judged as
    // sending.
    if (!message.repairId) call.demand(AppSection.CONFIGURATIONS, action);
    else if (message.timeSend) demandWork(call, workOf(store, message.repairId));
    else call.demand(AppSection.QUOTAS_AND_REPAIRS, 'myGet');
  }

  /** Also a quote that somebody only writes about doesn't run out under their hands. */
  const use = (id: number | null) => id && store.open(repairTable).merge({ id, lastUsed: Date.now() });

  // Expects a stored row, since its files are found by its id. The checks stand before the first
  // outbox.send, so a refused message reaches nobody.
  function deliver(call: Call, repair: StoredRepair, sent: StoredChat): void {
    const { id, mediaType, subject, message, formerOwnerId } = sent;
    const owner = customerOf(store, repair);
    // The owner noted on the row outweighs the one that the page names. If that gives 7 and the
    // car now belongs to 9, the message is refused; if neither is given, nothing is compared. A
    // vehicle without a customer counts as PLACEHOLDER_OWNER_ID.
    const wanted = formerOwnerId ?? call.body<Partial<ChatMessage>>().ownerId;
    if (wanted && wanted !== (owner?.id ?? PLACEHOLDER_OWNER_ID)) throw soldMeanwhile();
    const phone = realPhone(owner?.phone);
    // A notice of what has happened just goes to nobody.
    const isWritten = mediaType === 'KVX_MSG' || (mediaType === 'PUSH_NTF' && call.query.payloadid === undefined);
    if (isWritten && !owner) throw noCustomer();
    if (mediaType === 'EMAIL' && !owner?.email) throw noEmail();
    if (mediaType === 'SMS' && !phone) throw noPhone();
    const files = filesOf(store, { recordTable: 'chat', recordId: id });
    const attachments = files.map(({ fileLocation }) => letterAddress(call.reply.request, fileLocation));
    if (mediaType === 'EMAIL') {
      outbox.send({ mediaType, to: owner!.email, subject: subject ?? '', text: message, attachments });
    }
    if (mediaType === 'SMS') outbox.send({ mediaType, to: phone, text: message });
    if ((mediaType === 'PUSH_NTF' || mediaType === 'KVX_MSG') && owner) {
      outbox.send({ mediaType, to: phone || personName(owner), text: message });
    }
    tell(repair);
  }

  post('/chat', 'BY_RECORD', (call) => {
    const body = call.body<Partial<ChatMessage>>();
    const repair = body.repairId ? call.own(repairTable, body.repairId) : undefined;
    // What the customer is told at once comes without a time and a medium.
    const isNotice = !!repair && call.query.payloadid !== undefined;
    const state = call.record(stateFields);
    const content = call.record(contentFields);
    // Direction, shop and worker come from the server's side, whatever the body says about them.
    const message: Omit<StoredChat, 'id'> = {
      ...content,
      ...state,
      mediaType: content.mediaType ?? (isNotice ? 'PUSH_NTF' : null),
      direction: 'TO_OWNER',
      shopId: call.shopId,
      repairId: repair?.id ?? null,
      workerId: call.worker.id,
      timeSend: isNotice ? store.now : call.moment(body.timeSend),
    };
    demand(call, message, 'myCreate');
    // Comes before the insert: a notice that the customer has got already is answered with what
    // alreadyTold found, and no second row is written or sent.
    const told = message.mediaType === 'PUSH_NTF' && notices.alreadyTold(message);
    if (told) return told;
    const reader = repair && customerOf(store, repair);
    // A notice that cannot reach anybody is answered without being stored, and so without an id.
    if (isNotice && !(reader && wayTo(reader))) return message;
    const created = chats.insert(message);
    use(created.repairId);
    if (repair && created.timeSend) deliver(call, repair, created);
    return created;
  });

  put('/chat', 'BY_RECORD', (call) => {
    const body = call.body<Partial<ChatMessage>>();
    const former = call.own(chatTable, body.id);
    // The first sending time stays for good; a later timeSend in the body has no effect.
    const timeSend = former.timeSend ?? call.moment(body.timeSend);
    demand(call, { ...former, timeSend }, 'myUpdate');
    // What has been sent stays as it was written; a template only notes when it was saved.
    const isSent = former.repairId && former.timeSend;
    // For a template the changes are measured against the text with readable placeholders, because
    // that is what the route /chat/all has given out.
    const content = isSent ? {} : call.changes(contentFields, former.repairId ? former : shown(call, former));
    const message = chats.merge({ ...content, ...call.changes(stateFields, former), timeSend, id: former.id });
    use(former.repairId);
    // Delivers only on the step from no timeSend to one. A sent message that is changed once more,
    // say to set timeRead, isn't sent again.
    if (former.repairId && timeSend && !former.timeSend) deliver(call, call.own(repairTable, former.repairId), message);
    return message;
  });

  remove('/chat/:id', 'BY_RECORD', (call) => {
    const message = call.own(chatTable, call.id());
    demand(call, message, 'myDelete');
    removeMessage(store, message.id);
    return true;
  });

  /** A template as its reader sees it. */
  const shown = ({ worker }: Call, template: StoredChat) => ({
    ...template,
    message: readablePlaceholders(template.message, worker.language),
  });

  get('/chat/all', 'ANY_WORKER', (call) =>
    chats.find({ shopId: call.shopId, repairId: null }).map((template) => shown(call, template)),
  );

  post('/chat/repair/:id/markread', READ_REPAIRS, (call) => {
    const repair = call.own(repairTable, call.id());
    const ids = (call.query.ids ?? '').split(',').map(Number);
    // Its own messages are read by the customer, on their page.
    const messages = chats.find({ repairId: repair.id, direction: 'TO_MECH' });
    // Ids of another repair, of a message from the shop or of an unsent one drop out silently. The
    // check of timeRead after the loop needs these rows as they were before the merge.
    const read = messages.filter(({ id, timeSend }) => ids.includes(id) && timeSend);
    for (const { id, status } of read) {
      // NN becomes NC and RN becomes RC, so the first letter survives; a status that already ends
      // in C stays as it is.
      chats.merge({
        id,
        status: status.startsWith('N') ? 'NC' : 'RC',
        timeRead: store.now,
      });
    }
    // The colleagues' marks go as well.
    if (read.some(({ timeRead }) => !timeRead)) tell(repair);
    return true;
  });

  /** To a customer whose former links have ended. */
  post('/repair/:id/newLink', UPDATE_CUSTOMERS, (call) => {
    requests.sendLink(call, call.own(repairTable, call.id()), 'NOTIFICATION.TYPE.NEW_LINK');
    return true;
  });

  /** Opens the customer's page of the repair. */
  get('/auth/owner/:id/login', READ_REPAIRS, (call): OwnerPublicToken => {
    const owner = customerOf(store, call.own(repairTable, call.id()));
    // The key is asked for by owner, so the repairs of one customer share it; without a customer
    // there is none to give.
    return { token: owner ? keys.give(owner.id) : '' };
  });
};
export default resource;
