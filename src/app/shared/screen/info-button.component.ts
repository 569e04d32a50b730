import { Component, inject, signal } from '@angular/core';
import type { InfoData } from '#model/info';
import { AppConstants } from '#core/settings/app-constants';
import { InfoService } from '#core/clients/info.service';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { DialogService } from '../dialog/dialog.service';
import { IconComponent } from '../icon/icon.component';

/** Opens the about dialog. */
@Component({
  selector: 'kvx-info-button',
  imports: [IconComponent, TranslatePipe],
  template: `<button type="button" class="mute" (click)="showInfo()">
    <kvx-icon name="info" />
    <span>{{ 'LBL.MAIN.ABOUT' | translate }}</span>
  </button>`,
  // The footer lays out its buttons.
  styles: ':host { display: contents; }',
})
export class InfoButtonComponent {
  private readonly info = inject(InfoService);
  private readonly dialogs = inject(DialogService);
  private readonly infoData = signal<InfoData>({
    restVersion: '',
    version: AppConstants.version,
    reportBugUrl: this.info.getReportBugUrl(),
    requestForDevUrl: this.info.getRequestForDevUrl(),
    helpUrl: this.info.getHelpUrl(),
  });

  constructor() {
    // Without an answer the dialog names no version.
    this.loadRestVersion().catch((error: unknown) => console.warn(error));
  }

  showInfo(): void {
    void this.dialogs.open(
      () => import('../about/modal-info-app.component').then((module) => module.ModalInfoAppComponent),
      { inputs: { infoData: this.infoData() }, size: 'modal-sm' },
    );
  }

  private async loadRestVersion(): Promise<void> {
    const restVersion = await this.info.getRestApiVersion();
    this.infoData.update((data) => ({ ...data, restVersion }));
  }
}
