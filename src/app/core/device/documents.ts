import { inject, Injectable } from '@angular/core';
import { PlatformService } from './platform.service';

const FEATURES = 'location=yes,closebuttoncaption=back';

/** Documents that the server makes, once all that they tell of is `saved`, and not at all when it can't be. */
@Injectable({ providedIn: 'root' })
export class Documents {
  private readonly platform = inject(PlatformService);

  /**
   * To be read and printed. A later one takes the place of the former in its window, which opens at once: browsers hold
   * back what comes later than the click.
   */
  async open(address: string, saved: Promise<boolean | undefined>): Promise<void> {
    const link = `${address}&download=false`;
    const opened = this.platform.isDevice() ? null : window.open('', '_system', FEATURES);
    // Not every browser brings it forward again.
    opened?.focus();
    const isSaved = await saved;
    if (!isSaved) opened?.close();
    else if (this.platform.isDevice()) this.platform.openOutside(link);
    else if (opened) opened.location.href = link;
  }

  /** As a file; the page stays. */
  async download(address: string, saved: Promise<boolean | undefined>): Promise<void> {
    if (!(await saved)) return;
    const link = `${address}&download=true`;
    if (this.platform.isDevice()) return this.platform.openOutside(link);
    Object.assign(document.createElement('a'), { href: link, download: '' }).click();
  }
}
