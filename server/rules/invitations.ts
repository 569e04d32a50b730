import type { Owner } from '#model/owner';
import { translator } from '../frame/labels.ts';
import type { Api, OfShop } from '../frame/resource.ts';
import { invitationTable } from '../tables/invitation.ts';
import { shopTable } from '../tables/shop.ts';
import { ShopConfigs } from './shop-configs.ts';

/** To the customer app, by e-mail and once. */
export class Invitations {
  private readonly store;
  private readonly outbox;
  private readonly configs;
  private readonly open;

  constructor({ store, secrets, outbox }: Pick<Api, 'store' | 'secrets' | 'outbox'>) {
    this.store = store;
    this.outbox = outbox;
    this.configs = new ShopConfigs({ store, secrets });
    this.open = store.open(invitationTable);
  }

  /** To be called for each customer whom somebody has entered, where the shop wants that. */
  begin(owner: OfShop<Owner>): void {
    if (!this.configs.setting(owner.shopId, 'SH.APP-CUSTOMER', 'sendInvitation')) return;
    this.open.insert({ ownerId: owner.id });
    this.follow(owner);
  }

  /** To be called after a change: the address may be known now. */
  follow(owner: OfShop<Owner>): void {
    const invitation = owner.email ? this.open.first({ ownerId: owner.id }) : undefined;
    if (!invitation || !this.configs.setting(owner.shopId, 'SH.APP-CUSTOMER', 'sendInvitation')) return;
    this.open.remove(invitation.id);
    this.send(owner.shopId, [owner]);
  }

  send(shopId: number, owners: Owner[]): void {
    const { companyName: shop } = this.store.open(shopTable).get(shopId)!;
    for (const { email: to, nameFirst, companyName, language } of owners) {
      if (!to) continue;
      const text = translator(language);
      this.outbox.send({
        mediaType: 'EMAIL',
        to,
        subject: text('LBL.IMPORT.INVITATION_SUBJECT', { shop }),
        text: text('LBL.IMPORT.INVITATION', { name: nameFirst || companyName, shop }),
      });
    }
  }
}
