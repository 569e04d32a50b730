import { Component, inject, signal } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { injectTask } from '#core/task';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { TranslateService } from '#core/translate/translate.service';
import { LoadingSpinnerComponent } from '#shared/controls/loading-spinner.component';
import { InfoButtonComponent } from '#shared/screen/info-button.component';
import { ScreenComponent } from '#shared/screen/screen.component';
import { MailchimpPublicService } from './mailchimp-public.service';
import { withMovedQuery } from './moved-query';

/** In milliseconds: nobody is hurried who reads the page. */
const STEP = 1200;
const STEPS = 10;

/** The end of a sign-in at another service, in a window of its own that goes by itself. */
@Component({
  selector: 'kvx-public',
  imports: [InfoButtonComponent, LoadingSpinnerComponent, ScreenComponent, TranslatePipe],
  templateUrl: './success-page.component.html',
  styleUrl: './success-page.component.scss',
})
export class SuccessPageComponent {
  private readonly mailchimpPublicService = inject(MailchimpPublicService);
  private readonly translate = inject(TranslateService);
  private readonly task = injectTask();

  protected readonly time = signal(STEPS);
  protected readonly isLoading = signal(true);
  protected readonly header = signal('');
  protected readonly text = signal('');
  /** The service was signed in to, but the shop has no use of it. */
  protected readonly isFailed = signal(false);

  constructor() {
    const { paramMap, queryParamMap } = inject(ActivatedRoute).snapshot;
    const code = queryParamMap.get('code');
    const moved = code ? undefined : withMovedQuery(location.href);
    if (moved) location.replace(moved);
    else if (paramMap.get('service') === 'mailchimp') void this.connectMailchimp(code ?? '');
    else {
      this.header.set(this.translate.translateRef('LBL.SUCCESS_PAGE.NEXPART_HEADER'));
      this.text.set(this.translate.translateRef('LBL.SUCCESS_PAGE.NEXPART_TEXT'));
      this.startTimer();
    }
  }

  private async connectMailchimp(code: string): Promise<void> {
    const isConnected = await this.task.run(async () => {
      await this.mailchimpPublicService.authInMailchimp(code);
      return true;
    });
    const header = isConnected ? 'LBL.SUCCESS_PAGE.MAILCHIMP_LOGIN' : 'LBL.SUCCESS_PAGE.MAILCHIMP_FAILED';
    this.header.set(this.translate.translateRef(header));
    if (isConnected) return this.startTimer();
    this.isFailed.set(true);
    this.isLoading.set(false);
  }

  /** It belongs to the window, whatever that shows meanwhile. */
  private startTimer(): void {
    this.isLoading.set(false);
    const timer = setInterval(() => {
      this.time.update((time) => time - 1);
      if (this.time() > 0) return;
      clearInterval(timer);
      this.closeWindow();
    }, STEP);
  }

  protected closeWindow(): void {
    window.close();
  }
}
