import { inject, Injectable } from '@angular/core';
import { HttpService } from '#core/http/http.service';
import type { LoyaltyPoints, LoyaltyReason, LoyaltyRule } from '#model/loyalty';
import type { Owner } from '#model/owner';
import type { Shop } from '#model/shop';
import type { Visitor } from './visitor';

export type PublicOwner = Pick<Owner, 'nameFirst' | 'nameLast' | 'birthday' | 'language'>;
export interface PublicShop extends Pick<Shop, 'logoHeader'> {
  name: string;
}
export type NewPoints = Omit<LoyaltyPoints, 'id'>;

/** What a shop and its program show to a customer without a sign-in. */
@Injectable({ providedIn: 'root' })
export class PublicLoyaltyService {
  protected readonly http = inject(HttpService);

  getRules(shopId: number): Promise<LoyaltyRule[]> {
    return this.http.get('/loyalty/rules', { params: { shopId } });
  }

  /** Nothing unless the link is that customer's own. */
  getCustomerName({ ownerId, key }: Visitor): Promise<PublicOwner | null> {
    return this.http.get('/owner/getPublicInfo', { params: { ownerId, key } });
  }

  getShopInfo(shopId: number): Promise<PublicShop> {
    return this.http.get(`/shop/public/${shopId}/info`, { params: { shopId } });
  }

  getCustomerPoint({ shopId, ownerId: customerId, key }: Visitor): Promise<LoyaltyPoints[]> {
    return this.http.get('/loyalty/points/byCustomer', { params: { shopId, customerId, key } });
  }

  /** Gives how many there were: the shop may have changed its rule since the page was opened. */
  async createLoyaltyPoint(record: NewPoints, { key }: Visitor): Promise<number> {
    const given = await this.http.post<LoyaltyPoints | null>('/loyalty/points', record, { params: { key } });
    return given?.points ?? record.points;
  }

  getLoyaltyByReasonSopId(
    reason: LoyaltyReason,
    { shopId, ownerId: customerId, key }: Visitor,
  ): Promise<LoyaltyPoints[]> {
    return this.http.get('/loyalty/points/byCustomerAndReason', { params: { shopId, customerId, reason, key } });
  }

  updateDateOfBirth({ ownerId, key }: Visitor, birthdayDate: string): Promise<unknown> {
    return this.http.post('/owner/setOwnerBirthday', {}, { params: { ownerId, birthdayDate, key } });
  }
}
