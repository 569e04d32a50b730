import { DialogRef } from '@angular/cdk/dialog';
import { Component, inject } from '@angular/core';
import { RouterLink } from '@angular/router';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { DialogFrameComponent } from '#shared/dialog/dialog-frame.component';

/** Leads to where the extension is installed. */
@Component({
  selector: 'kvx-install-dialog',
  imports: [DialogFrameComponent, RouterLink, TranslatePipe],
  template: `
    <kvx-dialog-frame title="LBL.MAIN.INFO" icon="info" iconClass="info">
      <p>{{ 'LBL.EXTENSION.INSTALL_NOW' | translate }}</p>
      <button type="button" dialogFooter class="text" (click)="close()">{{ 'LBL.DIALOGS.CLOSE' | translate }}</button>
      <a dialogFooter class="button filled" routerLink="/main/configs/techdoc-config" (click)="close()">
        {{ 'LBL.EXTENSION.GO_TO_CONFIG' | translate }}
      </a>
    </kvx-dialog-frame>
  `,
})
export class InstallDialogComponent {
  private readonly dialog = inject(DialogRef);

  protected close(): void {
    this.dialog.close();
  }
}
