import { inject } from '@angular/core';
import type { NavigationError } from '@angular/router';
import { ToastService } from '#core/toast/toast.service';

const NO_MATCH = 4002;

/** The screen shown before stays; a screen that could not be fetched is tried again at the next click. */
export function tellNavigationError({ error }: NavigationError): void {
  const isUnknown = (error as { code?: number } | null)?.code === NO_MATCH;
  inject(ToastService).errorPopupApi({
    status: isUnknown ? 'INFO' : 'ERROR',
    type: 'SYSTEM.ERROR',
    code: isUnknown ? 'NO_SUCH_PAGE' : 'NO_CONNECTION',
    message: '',
  });
}
