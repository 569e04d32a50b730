import { Component, inject } from '@angular/core';
import { ShopConfigService } from '#core/clients/shop-config.service';
import { injectRead } from '#core/read';
import { AppConstants } from '#core/settings/app-constants';
import { IconComponent } from '#shared/icon/icon.component';
import { LabelEditComponent } from '#shared/label-edit/label-edit.component';
import { ChangeLogoComponent } from '#shared/logo/change-logo.component';
import { logoAddress } from '#shared/logo/logo-kinds';
import { OutsidePages } from '#shared/outside-window/outside-pages.service';
import { FEATURES_PAGE } from '../features-page';
import { InfoSheetComponent } from './info-sheet.component';

/** The app in which customers follow their repairs: how the shop tells them of it, and the logo in it. */
@Component({
  selector: 'marketing-cust-app',
  imports: [ChangeLogoComponent, IconComponent, InfoSheetComponent, LabelEditComponent],
  template: `
    <div class="sheets">
      <marketing-info-sheet typeDevice="CELL" />
      <marketing-info-sheet typeDevice="TABLET" />
    </div>
    <change-logo
      headerText="LBL.MARKETING.CUST_APP_CELL_LOGO"
      filesReqText="LBL.MARKETING.CUST_APP_CELL_FILES_REQ"
      logoType="CELL_LOGO"
      [logoImage]="imageCellLogo.value()"
      [imageHost]="imageHost"
    />
    <section class="card features">
      <h3><kvx-label-edit ref="LBL.MARKETING.CUST_APP_CELL_FEATURES" /></h3>
      <button type="button" class="text" (click)="openCellFeatures()">
        <kvx-label-edit ref="LBL.MARKETING.CUST_APP_CELL_FEATURE_ALL" /><kvx-icon name="open_in_new" />
      </button>
    </section>
  `,
  styleUrl: '../panel.scss',
  styles: `
    .sheets {
      display: grid;
      grid-template-columns: repeat(auto-fit, minmax(min(100%, 320px), 1fr));
      gap: 0 12px;
    }
  `,
})
export class MarketingCustAppComponent {
  private readonly configs = inject(ShopConfigService);
  private readonly pages = inject(OutsidePages);

  protected readonly imageHost = AppConstants.absoluteUrl;
  protected readonly imageCellLogo = injectRead({
    params: () => true,
    load: async () => logoAddress('CELL_LOGO', await this.configs.getValue('SH.IMAGE', 'CELL_LOGO'), this.imageHost),
    initial: '',
  });

  protected openCellFeatures(): void {
    this.pages.openWebPage(FEATURES_PAGE);
  }
}
