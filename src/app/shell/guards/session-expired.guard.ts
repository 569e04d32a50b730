import { inject, Injectable } from '@angular/core';
import type { ActivatedRouteSnapshot, CanActivate, RouterStateSnapshot } from '@angular/router';
import { LocalStorageService } from '#core/storage/local-storage.service';
import { ToastService } from '#core/toast/toast.service';

@Injectable({ providedIn: 'root' })
export class SessionExpiredGuard implements CanActivate {
  private readonly storage = inject(LocalStorageService);
  private readonly toast = inject(ToastService);

  canActivate(_route: ActivatedRouteSnapshot, state: RouterStateSnapshot): boolean {
    if (!this.storage.getIsLogout() || state.url.includes('/auth/')) return true;
    this.toast.infoPopup('Info', 'OWNER.MESSAGE.SESSION_EXPIRED');
    return false;
  }
}
