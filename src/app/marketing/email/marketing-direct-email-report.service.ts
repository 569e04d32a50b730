import { inject, Injectable } from '@angular/core';
import { HttpService } from '#core/http/http.service';
import type { AnalyticsPeriod, CampaignAnalytics, CampaignType } from '#model/marketing';

@Injectable({ providedIn: 'root' })
export class MarketingDirectEmailReportService {
  private readonly http = inject(HttpService);

  getAnalytics(campaignType: CampaignType, period: AnalyticsPeriod): Promise<CampaignAnalytics[]> {
    return this.http.get('/emarket/specialAnalytics', { params: { period, campaignType } });
  }
}
