import { DestroyRef, inject, Injectable } from '@angular/core';
import { PlatformService } from '#core/device/platform.service';
import { AppConstants } from '#core/settings/app-constants';
import { ToastService } from '#core/toast/toast.service';
import type { Integration } from '#model/integration';
import type { TechDocResult } from '#model/techdoc';
import { DialogService } from '#shared/dialog/dialog.service';
import { MessageModalService } from '#shared/message/message-modal.service';
import { messageFor } from './message';

/** The sites that refuse a library card. */
const LIBRARIES = ['CHILTON', 'GALEAPP'];

/** Libraries open their documents only to a browser extension, which signs in there. Each screen has its own link to it. */
@Injectable()
export class DocumentationExtension {
  private readonly platform = inject(PlatformService);
  private readonly toast = inject(ToastService);
  private readonly messages = inject(MessageModalService);
  private readonly dialogs = inject(DialogService);
  private readonly screen = inject(DestroyRef);

  readonly isChrome = navigator.userAgent.includes('Chrome');

  constructor() {
    window.addEventListener('message', this.listener);
    this.screen.onDestroy(() => window.removeEventListener('message', this.listener));
  }

  existExt(): boolean {
    return !!document.documentElement.getAttribute(AppConstants.extensionText);
  }

  openByExtension(entry: TechDocResult, link: Integration | null | undefined): void {
    if (this.isChrome && this.existExt()) {
      window.postMessage(messageFor(entry, link, AppConstants.REST_URL), location.origin);
    } else if (this.isChrome) this.checkExt();
    else this.toast.errorPopup('LBL.EXTENSION.AVAILABLE');
  }

  checkExt(): void {
    if (this.platform.isDevice()) this.toast.errorPopup('LBL.EXTENSION.AVAILABLE_ON_WEB');
    else if (!this.isChrome) this.toast.errorPopup('LBL.EXTENSION.AVAILABLE');
    else if (this.existExt()) this.messages.info('LBL.MAIN.INFO', 'LBL.EXTENSION.INSTALLED');
    else {
      void this.dialogs.open(
        () => import('./install-dialog.component').then((module) => module.InstallDialogComponent),
        { size: 'modal-sm', screen: this.screen },
      );
    }
  }

  /** Pages inside ours could write to it, too. */
  private readonly listener = ({ source, data }: MessageEvent<{ type?: string; resource?: string } | null>): void => {
    if (source !== window || data?.type !== 'TO_KVX' || !LIBRARIES.includes(data.resource ?? '')) return;
    this.messages.info('LBL.MAIN.INFO', 'LBL.EXTENSION.CARD_REFUSED');
  };
}
