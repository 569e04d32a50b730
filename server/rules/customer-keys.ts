import { type Owner, realPhone } from '#model/owner';
import { randomText } from '../frame/access.ts';
import type { Outbox } from '../frame/outbox.ts';
import type { Api } from '../frame/resource.ts';
import { type HasId, table } from '../frame/store.ts';
import { publicKeyTable } from '../tables/owner.ts';

/** How much of a key a text message has room for. It is still too long to be guessed. */
const SHORT_KEY = 12;
export const shortened = (key: string) => key.slice(0, SHORT_KEY);
export const shortPath = (repairId: number | string, key: string) => `/s/${repairId}/${shortened(key)}`;

/** Since when the links of a customer hold, under that customer's id. Of those who got a key before it isn't there. */
const linksTable = table<{ since: number } & HasId>('customer_links');

/** What opens the pages of a customer's repairs. */
export class CustomerKeys {
  private readonly keys;
  private readonly links;
  private readonly secrets: Api['secrets'];

  constructor({ store, secrets }: Pick<Api, 'store' | 'secrets'>) {
    this.keys = store.open(publicKeyTable);
    this.links = store.open(linksTable);
    this.secrets = secrets;
  }

  /** Whoever has never been given a key has no page. */
  of(ownerId: number): string | undefined {
    const known = this.keys.get(ownerId);
    return known && this.secrets.decrypt(known.token);
  }

  give(id: number): string {
    const known = this.of(id);
    if (known) return known;
    return this.renew(id, this.since(id));
  }

  private renew(id: number, since: number): string {
    const token = randomText(40);
    for (const records of [this.keys, this.links]) records.remove(id);
    this.keys.insert({ id, token: this.secrets.encrypt(token) });
    this.links.insert({ id, since });
    return token;
  }

  /** Whatever was sent to that customer before opens nothing any more. */
  since(ownerId: number | undefined): number {
    return (ownerId && this.links.get(ownerId)?.since) || 0;
  }

  /**
   * Whoever has the phone or the e-mail address that was wrong got the customer's links: a new key ends them all. True
   * where there were any.
   */
  correct(former: Owner, { phone, email }: Pick<Owner, 'phone' | 'email'>, outbox: Outbox): boolean {
    // Of older keys nobody knows where they went.
    const isOld = !!this.keys.get(former.id) && !this.links.get(former.id);
    const isLinked = (address: string) => !!address && (isOld || outbox.hasSentLink(address, this.since(former.id)));
    const isWrong =
      (phone !== former.phone && isLinked(realPhone(former.phone))) ||
      (email.trim().toLowerCase() !== former.email.trim().toLowerCase() && isLinked(former.email));
    if (isWrong) this.renew(former.id, Date.now());
    return isWrong;
  }
}
