import { inject, Injectable } from '@angular/core';
import { HttpService } from '#core/http/http.service';
import type { Integration } from '#model/integration';
import type { Campaign, EmailTemplate } from '#model/marketing';

/** What a rule needs of the e-mail service. */
@Injectable({ providedIn: 'root' })
export class LoyaltyRuleRowService {
  private readonly http = inject(HttpService);

  getCampaigns(hidden: boolean): Promise<Campaign[]> {
    return this.http.get('/mailchimp/campaigns', { params: { hidden } });
  }

  getTemplates(): Promise<EmailTemplate[]> {
    return this.http.get('/mailchimp/templates');
  }

  getMailChimpAccount(shopId: number): Promise<Integration | null> {
    return this.http.get(`/shop/${shopId}/integration/ACCNT/CHIMP`);
  }

  saveTemplateCampaignId(campaignId: number, templateId: string): Promise<unknown> {
    const path = `/mailchimp/campaigns/${campaignId}/content/${encodeURIComponent(templateId)}`;
    return this.http.post(path, {}, { responseType: 'text' });
  }
}
