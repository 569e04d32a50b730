import { inject, Injectable } from '@angular/core';
import { HttpService } from '#core/http/http.service';
import type { LoyaltyConfig } from '#model/loyalty';

/** What points are worth. */
@Injectable({ providedIn: 'root' })
export class LoyaltyConfigService {
  private readonly http = inject(HttpService);

  /** The first one is the shop's. */
  getConfig(shopId: number): Promise<LoyaltyConfig[]> {
    return this.http.get('/loyalty/config', { params: { shopId } });
  }

  /** What is left out stays. */
  updateLoyaltyConfig(config: Partial<LoyaltyConfig> & Pick<LoyaltyConfig, 'id' | 'shopId'>): Promise<unknown> {
    return this.http.put('/loyalty/config', config);
  }
}
