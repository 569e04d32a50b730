import { inject, Injectable } from '@angular/core';
import type { LoyaltyConfig } from '#model/loyalty';
import { HttpService } from '../http/http.service';

@Injectable({ providedIn: 'root' })
export class LoyaltyConfigClient {
  private readonly http = inject(HttpService);

  getConfig(shopId: number): Promise<LoyaltyConfig[]> {
    return this.http.get('/loyalty/config', { params: { shopId } });
  }
}
