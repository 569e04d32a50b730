import { PLACEHOLDER_OWNER_ID } from '#model/owner';
import type { Repair } from '#model/repair';
import { openHouse, withCurrency } from '../documents/frame/document.ts';
import { DAYS_TO_READ, letterAddress, INVOICE, linkTo } from '../documents/frame/links.ts';
import { Failure } from '../frame/failure.ts';
import { money } from '../frame/formats.ts';
import { translator } from '../frame/labels.ts';
import type { Call, Resource } from '../frame/resource.ts';
import { READ_REPAIRS } from '../frame/rights.ts';
import { handOver } from '../rules/finishing.ts';
import { invoiceLetter } from '../rules/letters.ts';
import { picturesOn } from '../rules/order-concerns.ts';
import { Repairs } from '../rules/repairs.ts';
import { ShopConfigs } from '../rules/shop-configs.ts';
import { repairTable } from '../tables/repair.ts';
import { shopTable } from '../tables/shop.ts';

const noEmail = () => new Failure(400, 'OWNER.ERROR', 'NO_EMAIL', 'This customer has no e-mail address.');
const noOwnEmail = () => new Failure(400, 'WORKER.ERROR', 'NO_EMAIL', 'You have no e-mail address in your profile.');

/** E-mails about the work on a car, to its customer or to the worker who asks. */
const resource: Resource = ({ getAndChange, store, secrets, files, outbox }) => {
  const repairs = new Repairs({ store, secrets });
  const configs = new ShopConfigs({ store, secrets });

  function send(to: string | undefined, letter: { subject: string; text: string; attachments?: string[] }): string {
    if (!to) throw noEmail();
    outbox.send({ mediaType: 'EMAIL', to, ...letter });
    return 'OK';
  }

  /** Nobody mails another sum than the one that stands on their page. */
  function checkTotal({ query, worker }: Call, { totalAmount, currency, shopId }: Repair): void {
    if (!query.total || Number(query.total) === totalAmount) return;
    const metricCurrency = currency ?? store.open(shopTable).get(shopId)!.metricCurrency;
    const text = translator(worker.language)('REPAIR.OTHER_TOTAL', {
      total: money(totalAmount, { metricCurrency }),
    });
    throw new Failure(409, 'REPAIR', 'OTHER_TOTAL', text, 'WARNING');
  }

  /** In the customer's language, as the document itself. */
  function letterFor(call: Call) {
    const stored = call.own(repairTable, call.query.repairId);
    const repair = { ...repairs.whole(stored), ...repairs.totalsOf(stored) };
    checkTotal(call, repair);
    const owner = repair.owner?.id === PLACEHOLDER_OWNER_ID ? null : repair.owner;
    const { shopId, worker, query } = call;
    // A worker forwards it: that shows nobody else, either.
    const ownerId = owner?.id ?? PLACEHOLDER_OWNER_ID;
    const asked = { path: INVOICE, query, shopId, workerId: worker.id, ownerId };
    const address = (path: string) => letterAddress(call.reply.request, path);
    const link = address(linkTo(asked, secrets, DAYS_TO_READ));
    const house = openHouse({ store, secrets, files }, shopId, owner?.language || query.language || '');
    const hasPictures = configs.setting(shopId, 'INVOICE', 'SEND_CONCERN_IMAGE');
    const attachments = hasPictures ? picturesOn(store, stored).map(({ fileLocation }) => address(fileLocation)) : [];
    return { stored, owner, letter: { ...invoiceLetter(repair, link, withCurrency(house, repair)), attachments } };
  }

  getAndChange('/owner/invoice', READ_REPAIRS, (call) => {
    const { stored, owner, letter } = letterFor(call);
    const answer = send(owner?.email, letter);
    handOver(store, stored);
    return answer;
  });

  getAndChange('/worker/invoice', READ_REPAIRS, (call) => {
    if (!call.worker.email) throw noOwnEmail();
    return send(call.worker.email, letterFor(call).letter);
  });
};
export default resource;
