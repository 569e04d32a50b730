import { inject } from '@angular/core';
import type { NavigationError } from '@angular/router';
import { toApiError } from '#core/http/api-error';
import { ToastService } from '#core/toast/toast.service';

const NO_MATCH = 4002;

/** The screen shown before stays; a screen that could not be fetched is tried again at the next click. */
export function tellNavigationError({ error }: NavigationError): void {
  const isUnknown = (error as { code?: number } | null)?.code === NO_MATCH;
  inject(ToastService).errorPopupApi(
    isUnknown ? { status: 'INFO', type: 'SYSTEM.ERROR', code: 'NO_SUCH_PAGE', message: '' } : toApiError(error),
  );
}
