import { inject, Injectable } from '@angular/core';
import type { ActivatedRouteSnapshot, CanActivate, RouterStateSnapshot } from '@angular/router';
import { LocalStorageService } from '#core/storage/local-storage.service';
import { ToastService } from '#core/toast/toast.service';
import { TranslateService } from '#core/translate/translate.service';

@Injectable({ providedIn: 'root' })
export class SessionExpiredGuard implements CanActivate {
  private readonly storage = inject(LocalStorageService);
  private readonly toast = inject(ToastService);
  private readonly translate = inject(TranslateService);

  canActivate(_route: ActivatedRouteSnapshot, state: RouterStateSnapshot): boolean {
    if (!this.storage.getIsLogout() || state.url.includes('/auth/')) return true;
    this.toast.infoPopup('Info', this.translate.translateRef('OWNER.MESSAGE.SESSION_EXPIRED'));
    return false;
  }
}
