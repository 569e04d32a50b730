import { type Owner, realPhone } from '#model/owner';
import { randomText } from '../frame/access.ts';
import { hasLinkSince } from '../frame/outbox.ts';
import type { Api } from '../frame/resource.ts';
import { type HasId, type Store, table } from '../frame/store.ts';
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
    const token = randomText(40);
    this.keys.remove(id);
    this.keys.insert({ id, token: this.secrets.encrypt(token) });
    if (!this.links.get(id)) this.links.insert({ id, since: 0 });
    return token;
  }

  /** Whatever was sent to that customer before opens nothing any more. */
  since(ownerId: number | undefined): number {
    return (ownerId && this.links.get(ownerId)?.since) || 0;
  }
}

/**
 * Whoever has the phone or the e-mail address that was wrong got the customer's links: they all end, and the next one has
 * a new key. True where there were any.
 */
export function endLinks(store: Store, former: Owner, { phone, email }: Pick<Owner, 'phone' | 'email'>): boolean {
  const [keys, links] = [store.open(publicKeyTable), store.open(linksTable)];
  const { id } = former;
  const since = links.get(id)?.since;
  // Of older keys nobody knows where they went.
  const isOld = since === undefined && !!keys.get(id);
  const isLinked = (address: string) => !!address && (isOld || hasLinkSince(store, address, since ?? 0));
  const isWrong =
    (phone !== former.phone && isLinked(realPhone(former.phone))) ||
    (email.trim().toLowerCase() !== former.email.trim().toLowerCase() && isLinked(former.email));
  if (!isWrong) return false;
  keys.remove(id);
  links.remove(id);
  links.insert({ id, since: Date.now() });
  return true;
}
