import { DialogRef } from '@angular/cdk/dialog';
import { Component, inject, model } from '@angular/core';
import { VehicleService } from '#core/clients/vehicle.service';
import { PlatformService } from '#core/device/platform.service';
import { ScannerService } from '#core/device/scanner.service';
import { toApiError } from '#core/http/api-error';
import { ToastService } from '#core/toast/toast.service';
import { TranslatePipe } from '#core/translate/translate.pipe';
import type { Vehicle } from '#model/vehicle';
import { DialogFrameComponent } from '#shared/dialog/dialog-frame.component';
import { IconButtonComponent } from '#shared/icon/icon-button.component';
import { MessageModalService } from '#shared/message/message-modal.service';

const VIN_LENGTH = 17;

/** Finds the car that parts are searched for. Ends with it, or with null for none. */
@Component({
  selector: 'kvx-vehicle-vin',
  imports: [DialogFrameComponent, IconButtonComponent, TranslatePipe],
  template: `
    <form novalidate (submit)="$event.preventDefault(); searchByVinFnc()">
      <kvx-dialog-frame title="LBL.OWNER_VEHICLE.VIN">
        <div class="controls">
          <input
            class="grow"
            autocomplete="off"
            autocapitalize="characters"
            maxlength="17"
            [placeholder]="'LBL.OWNER_VEHICLE.VIN' | translate"
            [attr.aria-label]="'LBL.OWNER_VEHICLE.VIN' | translate"
            [value]="vin()"
            (input)="vin.set($any($event.target).value)"
          />
          <button
            kvx-icon-button
            type="button"
            icon="barcode_scanner"
            label="LBL.AUTOPART.SCAN_VIN"
            (click)="scanBarcode()"
          ></button>
          <button kvx-icon-button type="submit" icon="search" label="LBL.ESTIMATE.SEARCH"></button>
          <button
            kvx-icon-button
            type="button"
            icon="ink_eraser"
            label="LBL.AUTOPART.CLEAR_VEHICLE"
            (click)="dialog.close(null)"
          ></button>
        </div>
      </kvx-dialog-frame>
    </form>
  `,
  styles: `
    .controls {
      flex-wrap: nowrap;
    }
  `,
})
export class VehicleVinComponent {
  readonly vin = model('');
  protected readonly dialog = inject<DialogRef<Vehicle | null>>(DialogRef);
  private readonly vehicles = inject(VehicleService);
  private readonly scanner = inject(ScannerService);
  private readonly platform = inject(PlatformService);
  private readonly messages = inject(MessageModalService);
  private readonly toast = inject(ToastService);

  protected async searchByVinFnc(): Promise<void> {
    const vin = this.vin().trim();
    const [found] = vin.length < VIN_LENGTH ? [] : ((await this.vehicles.getVehicleByVin(vin).catch(() => [])) ?? []);
    if (found?.modelMake || found?.modelYear) this.dialog.close(found);
    else this.warn('LBL.OWNER_VEHICLE.VIN_NOT_FOUND');
  }

  protected async scanBarcode(): Promise<void> {
    if (!this.platform.isDevice()) return this.warn('LBL.OWNER_VEHICLE.TABLET_ONLY');
    try {
      this.vin.set((await this.scanner.scanBarcode()) ?? '');
      await this.searchByVinFnc();
    } catch (error) {
      this.toast.errorPopupApi(toApiError(error));
    }
  }

  private warn(text: string): void {
    this.messages.warning('LBL.REPAIR.WARNING', text);
  }
}
