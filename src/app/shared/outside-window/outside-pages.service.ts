import { inject, Injectable } from '@angular/core';
import { openPageWindow, type PageWindow } from '#core/device/page-window';
import { pause } from '#core/pause';
import { PlatformService } from '#core/device/platform.service';
import { ToastService } from '#core/toast/toast.service';
import { ConfirmService } from '../message/confirm.service';
import { webAddress } from './web-address';

export interface PageVisit {
  /** The browser let no window open, or the address was none of a web page. */
  isBlocked: boolean;
  /** What the page said when it asked to be closed, otherwise true. */
  status: string | true;
}

const LOOK_AGAIN = 500;

/** Pages of somebody else. None of them gets hold of ours, and only web pages open. */
@Injectable({ providedIn: 'root' })
export class OutsidePages {
  private readonly platform = inject(PlatformService);
  private readonly toast = inject(ToastService);
  private readonly confirmation = inject(ConfirmService);

  /** To be looked at. */
  openWebPage(address: string): void {
    const page = this.addressOf(address);
    if (page) this.platform.openOutside(page);
  }

  /**
   * Something is done there: answers once the window is closed. Browsers hold back what comes later than the click,
   * so an address that must first be asked for is handed over as a promise. It fails as that does.
   */
  async visit(address: string | Promise<string>, features = 'location=yes'): Promise<PageVisit> {
    if (this.platform.isDevice()) {
      const page = this.addressOf(await address);
      const opened = page && openPageWindow(page);
      return opened ? endOf(opened) : { isBlocked: true, status: true };
    }
    let opened = window.open('', '_blank', features);
    try {
      const page = this.addressOf(await address);
      // A click of its own opens what was held back.
      while (page && !opened && (await this.confirmation.confirm('LBL.REPAIR.WARNING', 'LBL.SHARED.OPEN_PAGE'))) {
        opened = window.open('', '_blank', features);
      }
      if (!page || !opened) {
        opened?.close();
        return { isBlocked: true, status: true };
      }
      opened.opener = null;
      opened.location.href = page;
    } catch (error) {
      opened?.close();
      throw error;
    }
    while (!opened.closed) await pause(LOOK_AGAIN);
    return { isBlocked: false, status: true };
  }

  private addressOf(text: string): string | undefined {
    const address = webAddress(text);
    if (!address) this.toast.errorPopup('LBL.SHARED.NO_WEB_PAGE');
    return address;
  }
}

function endOf(page: PageWindow): Promise<PageVisit> {
  return new Promise((resolve) => {
    page.addEventListener('exit', () => resolve({ isBlocked: false, status: true }));
    page.addEventListener('message', ({ data }) => {
      if (data.action !== 'close') return;
      resolve({ isBlocked: false, status: data.status ?? true });
      page.close();
    });
  });
}
