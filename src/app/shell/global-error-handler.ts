import { ErrorHandler, inject, Injectable, Injector } from '@angular/core';
import { LoggerService } from '#core/clients/logger.service';
import { PlatformService } from '#core/device/platform.service';

const APOLOGY =
  'It seems like the data is not correct on this transaction. The page will be closed. ' +
  'Please make screenshot and send it to support for the help';

/** A value of the wrong kind ends the page, once; every other error only reaches the console. */
@Injectable()
export class GlobalErrorHandler extends ErrorHandler {
  private readonly injector = inject(Injector);
  private canShowAlert = true;

  constructor() {
    super();
    // Errors of timers reach no view.
    window.addEventListener('error', ({ error }) => error && this.handleError(error));
  }

  override handleError(error: unknown): void {
    if (!(error instanceof TypeError)) return super.handleError(error);
    if (!this.canShowAlert) return;
    this.canShowAlert = false;
    console.error(error);
    setTimeout(() => void this.endPage(error), 500);
  }

  private async endPage(error: TypeError): Promise<void> {
    try {
      await this.injector.get(LoggerService).sendLog({ stringValue: error.stack ?? error.message }, 'ERROR');
    } catch {
      console.log('server is down');
    }
    alert(APOLOGY);
    if (!this.injector.get(PlatformService).isDevice()) location.replace('/');
  }
}
