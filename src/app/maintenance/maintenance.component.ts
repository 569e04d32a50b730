/*
 * Shows the maintenance schedule of one car, or what stands in for it while there is none. The
 * store is provided here, so each opened screen has its own, and the grid inside injects that same
 * one. Constructing the screen starts the search for the car, and from then on the store's signals
 * choose the branch of the template. Their order matters: columns are asked for first, so a grid
 * that has them stays even while something loads, and the empty state comes last, when nothing
 * else explains the lack of columns.
 */
import { Component, inject } from '@angular/core';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { EmptyComponent } from '#shared/controls/empty.component';
import { LoadingSpinnerComponent } from '#shared/controls/loading-spinner.component';
import { injectRepairHeading } from '#shared/estimate/repair-heading';
import { IconComponent } from '#shared/icon/icon.component';
import { BackToDirective } from '#shared/leaving/back-to.directive';
import type { HelpItem } from '#shared/screen/help-item';
import { InfoButtonComponent } from '#shared/screen/info-button.component';
import { ScreenComponent } from '#shared/screen/screen.component';
import { VehicleBandComponent } from '#shared/vehicle-band/vehicle-band.component';
import { MaintenanceStore } from './maintenance-store';
import { ScheduleGridComponent } from './schedule-grid/schedule-grid.component';

/** What the factory wants done on a car and when, what of it was done, and the way of it into the repair. */
@Component({
  selector: 'kvx-maintenance',
  imports: [
    BackToDirective,
    EmptyComponent,
    IconComponent,
    InfoButtonComponent,
    LoadingSpinnerComponent,
    ScheduleGridComponent,
    ScreenComponent,
    TranslatePipe,
    VehicleBandComponent,
  ],
  providers: [MaintenanceStore],
  template: `
    <kvx-screen title="LBL.MAINTENANCE.MAINTENANCE_TITLE" [subtitle]="subtitle()" [helps]="videoHelpButtons">
      @if (store.vehicle(); as vehicle) {
        <kvx-vehicle-band
          [vehicle]="vehicle"
          [owner]="store.repair()?.owner"
          [repair]="store.repair() ?? {}"
          [showChangeSpec]="store.showChangeSpec()"
          (changeVehicle)="store.findCar()"
          (odometerSaved)="store.odometerSaved($event)"
        />
      }
      @if (store.columns().length) {
        <kvx-schedule-grid />
      } @else if (store.isLoading()) {
        <kvx-loading-spinner />
      } @else if (store.noVehicle()) {
        <kvx-empty class="card" text="LBL.MAINTENANCE.NO_VEHICLE" />
      } @else if (store.isUndecided()) {
        <kvx-empty class="card" text="LBL.SELECT_VEHICLE_DIALOG.UNDECIDED">
          <button type="button" class="tonal" (click)="store.findCar()">
            {{ 'LBL.SELECT_VEHICLE_DIALOG.TITLE' | translate }}
          </button>
        </kvx-empty>
      } @else if (store.noMaintenance() || store.failed()) {
        <kvx-empty
          class="card"
          text="LBL.MAINTENANCE.NO_MAINTENANCE"
          [failed]="store.failed()"
          (again)="store.reload()"
        />
      }
      @if (store.isWorking()) {
        <kvx-loading-spinner [isFixed]="true" />
      }

      <ng-container screenFooter>
        @if (store.fullMode) {
          <a class="button text" [kvxBackTo]="['/main/repair', store.repairId]">
            <kvx-icon name="arrow_back" />{{ 'LBL.COMMC_PAGE.RETURN_TO_REP' | translate }}
          </a>
        } @else {
          <kvx-info-button />
        }
      </ng-container>
    </kvx-screen>
  `,
})
export class MaintenanceComponent {
  /**
   * Has to stand above the subtitle, which reads it while the fields are being initialized.
   */
  protected readonly store = inject(MaintenanceStore);
  /**
   * Gets the signal itself and not its present value, since the repair is not loaded yet at this
   * moment.
   */
  protected readonly subtitle = injectRepairHeading(this.store.repair);
  protected readonly videoHelpButtons: HelpItem[] = [
    { label: 'LBL.VIDEO.HELP.TECH_DOC', icon: 'glyphicon glyphicon-film', href: 'URL.VIDEO.HELP.TECH_DOC' },
  ];

  constructor() {
    // Nobody waits for it here, as the template follows the signals that it sets. The band's
    // change of vehicle and the button of the undecided state call it again later.
    void this.store.findCar();
  }
}
