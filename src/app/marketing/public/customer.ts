import { DestroyRef, inject } from '@angular/core';
import { TranslateService } from '#core/translate/translate.service';
import { PublicLoyaltyService, type PublicOwner } from './public-loyalty.service';
import type { Visitor } from './visitor';

/** Finds out whose link it is, and speaks their language as long as the page is open. Null is nobody. */
export function injectCustomer(visitor: Visitor): () => Promise<PublicOwner | null> {
  const publicService = inject(PublicLoyaltyService);
  const translate = inject(TranslateService);
  const page = inject(DestroyRef);
  page.onDestroy(() => void translate.speakTo(null));
  return async () => {
    const customer = visitor.key ? await publicService.getCustomerName(visitor) : null;
    const language = customer?.language?.toUpperCase();
    // Without the texts of that language the page can still be used.
    if (language && !page.destroyed) await translate.speakTo(language).catch(() => undefined);
    return customer;
  };
}
