import { Injectable } from '@angular/core';
import type { ShopReview } from '#model/loyalty';
import { PublicLoyaltyService } from './public-loyalty.service';
import type { Visitor } from './visitor';

/** What a customer writes about the shop. */
@Injectable({ providedIn: 'root' })
export class ReviewPageService extends PublicLoyaltyService {
  createReview(review: ShopReview, { key }: Visitor): Promise<unknown> {
    return this.http.post('/rating/create', review, { params: { key } });
  }
}
