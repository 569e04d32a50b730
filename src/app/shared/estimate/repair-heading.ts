import { computed, inject, type Signal } from '@angular/core';
import { TranslateService } from '#core/translate/translate.service';
import { personName } from '#model/names';
import { PLACEHOLDER_OWNER_ID } from '#model/owner';
import type { Repair } from '#model/repair';
import { isQuote } from '#model/repair-status';

/** Whose repair a screen is about: "Repair order #1275", "Amir Phillips". */
export function injectRepairHeading(repair: Signal<Repair | null>): Signal<string[]> {
  const translate = inject(TranslateService);
  return computed(() => {
    const { status, invoice, owner } = repair() ?? {};
    if (!status) return [];
    const name = isQuote({ status }) ? 'REPAIR.STATUS.Q' : 'LBL.REPAIR.RO';
    return [
      [translate.translateRef(name), invoice && `#${invoice}`].filter(Boolean).join(' '),
      owner?.id === PLACEHOLDER_OWNER_ID ? '' : personName(owner),
    ];
  });
}
