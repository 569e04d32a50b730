import { DialogRef } from '@angular/cdk/dialog';
import { Component, inject, input } from '@angular/core';
import type { InfoData } from '#model/info';
import { PlatformService } from '#core/device/platform.service';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { DialogFrameComponent } from '../dialog/dialog-frame.component';
import { IconComponent } from '../icon/icon.component';

/** The versions in use, and the ways to the product's web site. */
@Component({
  selector: 'kvx-modal-info-app',
  imports: [DialogFrameComponent, IconComponent, TranslatePipe],
  templateUrl: './modal-info-app.component.html',
  styleUrl: './modal-info-app.component.scss',
})
export class ModalInfoAppComponent {
  readonly infoData = input.required<InfoData>();
  private readonly platform = inject(PlatformService);
  private readonly dialog = inject(DialogRef);

  protected reportBug(): void {
    this.platform.openOutside(this.infoData().reportBugUrl);
  }

  protected requestForDev(): void {
    this.platform.openOutside(this.infoData().requestForDevUrl);
  }

  protected help(): void {
    this.platform.openOutside(this.infoData().helpUrl);
  }

  protected hide(): void {
    this.dialog.close();
  }
}
