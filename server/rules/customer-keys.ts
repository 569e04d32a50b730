import { randomText } from '../frame/access.ts';
import type { Api } from '../frame/resource.ts';
import { publicKeyTable } from '../tables/owner.ts';

/** How much of a key a text message has room for. It is still too long to be guessed. */
const SHORT_KEY = 12;
export const shortened = (key: string) => key.slice(0, SHORT_KEY);
export const shortPath = (repairId: number | string, key: string) => `/s/${repairId}/${shortened(key)}`;

/** What opens the pages of a customer's repairs. */
export class CustomerKeys {
  private readonly keys;
  private readonly secrets: Api['secrets'];

  constructor({ store, secrets }: Pick<Api, 'store' | 'secrets'>) {
    this.keys = store.open(publicKeyTable);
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
    return token;
  }
}
