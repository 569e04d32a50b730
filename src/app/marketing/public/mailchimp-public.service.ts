import { inject, Injectable } from '@angular/core';
import { HttpService } from '#core/http/http.service';

@Injectable({ providedIn: 'root' })
export class MailchimpPublicService {
  private readonly http = inject(HttpService);

  /** Hands over what the e-mail service gave the shop at its sign-in. */
  authInMailchimp(code: string): Promise<unknown> {
    return this.http.get('/mailchimp/auth', { params: { code }, isWrite: true });
  }
}
