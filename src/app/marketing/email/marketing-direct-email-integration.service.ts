import { inject, Injectable } from '@angular/core';
import { IntegrationService } from '#core/clients/integration.service';
import { HttpService } from '#core/http/http.service';
import type { Integration } from '#model/integration';
import type { SenderDomain } from '#model/marketing';

/** The shop's account at the e-mail service, and the domains that its e-mails come from. */
@Injectable({ providedIn: 'root' })
export class MarketingDirectEmailIntegrationService {
  private readonly http = inject(HttpService);
  private readonly integrations = inject(IntegrationService);

  /** The address of the service's sign-in page. */
  getMailchimpPage(): Promise<string> {
    return this.http.get('/mailchimp/login');
  }

  /** Brings the account up to date; forced, it is set up anew. */
  refershMailchimpAccount(force: boolean): Promise<unknown> {
    return this.http.post('/mailchimp/updateAccount', undefined, { params: { force } });
  }

  sendCode(code: string): Promise<unknown> {
    return this.http.get('/mailchimp/auth', { params: { code }, isWrite: true });
  }

  getMailchimpIntegration(): Promise<Integration | null> {
    return this.integrations.getIntegrationByShopAndServices('ACCNT', 'CHIMP');
  }

  /** Has a code sent to the address, each time anew. */
  mailchimpVerifyDomain(domain: SenderDomain): Promise<SenderDomain> {
    return this.http.post('/mailchimp/domains', domain);
  }

  verifyDomain({ domain }: SenderDomain, code: string): Promise<SenderDomain> {
    return this.http.post('/mailchimp/domains/verify', undefined, { params: { domainName: domain, code } });
  }

  getDomains(): Promise<SenderDomain[]> {
    return this.http.get('/mailchimp/domains');
  }

  getDomain({ domain }: SenderDomain): Promise<SenderDomain> {
    return this.http.get(`/mailchimp/domains/${encodeURIComponent(domain ?? '')}`);
  }

  deleteDomain({ domain }: SenderDomain): Promise<unknown> {
    return this.http.delete(`/mailchimp/domains/${encodeURIComponent(domain ?? '')}`);
  }

  getDomainFromEmail(email: string): string | undefined {
    return email.split('@')[1];
  }
}
