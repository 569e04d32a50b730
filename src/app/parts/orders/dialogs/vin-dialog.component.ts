import { DialogRef } from '@angular/cdk/dialog';
import { Component, inject, input, linkedSignal, type OnInit, signal } from '@angular/core';
import { VehicleService } from '#core/clients/vehicle.service';
import { PlatformService } from '#core/device/platform.service';
import { ScannerService } from '#core/device/scanner.service';
import { injectTask } from '#core/task';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { vehicleName } from '#model/names';
import { DialogFrameComponent } from '#shared/dialog/dialog-frame.component';
import { IconButtonComponent } from '#shared/icon/icon-button.component';
import { MessageModalService } from '#shared/message/message-modal.service';
import { NO_VEHICLE_NAME } from '#shared/parts/part-search';

const LENGTH = 17;

/** Some suppliers sell a part only for a certain car. Answers with its VIN. */
@Component({
  selector: 'kvx-vin-dialog',
  imports: [DialogFrameComponent, IconButtonComponent, TranslatePipe],
  template: `
    <form (submit)="search($event)">
      <kvx-dialog-frame title="LBL.PURCHASE.VIN_TITLE" icon="directions_car">
        <p>
          {{ 'LBL.PURCHASE.VIN_NEEDED' | translate }} <strong>{{ name() | translate }}</strong>
        </p>
        <label for="purchaseVin">{{ 'LBL.OWNER_VEHICLE.VIN' | translate }}</label>
        <div class="row">
          <input
            #field
            id="purchaseVin"
            autocomplete="off"
            autocapitalize="characters"
            maxlength="17"
            [value]="vin()"
            (input)="vin.set(field.value.toUpperCase())"
          />
          <button kvx-icon-button icon="search" label="LBL.OWNER_VEHICLE.SEARCH" (click)="search()"></button>
          <button kvx-icon-button icon="barcode_scanner" label="LBL.PURCHASE.SCAN" (click)="scan()"></button>
          <button kvx-icon-button icon="ink_eraser" label="LBL.PURCHASE.CLEAR" (click)="clear()"></button>
        </div>
        <button type="button" dialogFooter class="text" (click)="dialog.close()">
          {{ 'LBL.MAIN.CANCEL_BTN' | translate }}
        </button>
        <button
          type="button"
          dialogFooter
          class="filled"
          [disabled]="!vin().trim()"
          (click)="dialog.close(vin().trim())"
        >
          {{ 'LBL.AUTOPART.PURCHASE' | translate }}
        </button>
      </kvx-dialog-frame>
    </form>
  `,
  styles: `
    label {
      display: block;
      margin: 16px 0 4px;
      font-weight: 550;
      color: var(--mute);
    }
    .row {
      display: flex;
      gap: 4px;
      align-items: center;
    }
    input {
      max-width: 240px;
      text-transform: uppercase;
    }
  `,
})
export class VinDialogComponent implements OnInit {
  /** That of an earlier try. */
  readonly stored = input('');
  protected readonly dialog = inject<DialogRef<string>>(DialogRef);
  private readonly vehicles = inject(VehicleService);
  private readonly scanner = inject(ScannerService);
  private readonly platform = inject(PlatformService);
  private readonly messages = inject(MessageModalService);
  private readonly task = injectTask();
  protected readonly vin = linkedSignal(() => this.stored());
  protected readonly name = signal(NO_VEHICLE_NAME);

  ngOnInit(): void {
    if (this.stored()) void this.search();
  }

  protected async search(event?: Event): Promise<void> {
    event?.preventDefault();
    const vin = this.vin().trim();
    const isWhole = vin.length === LENGTH;
    const [vehicle] = (isWhole && (await this.vehicles.getVehicleByVin(vin).catch(() => []))) || [];
    if (vin !== this.vin().trim()) return;
    const isKnown = !!(vehicle?.modelMake || vehicle?.modelYear);
    this.name.set((isKnown && vehicleName(vehicle)) || NO_VEHICLE_NAME);
    if (!isKnown) this.messages.warning('LBL.REPAIR.WARNING', 'LBL.OWNER_VEHICLE.VIN_NOT_FOUND');
  }

  protected async scan(): Promise<void> {
    if (!this.platform.isDevice()) {
      this.messages.warning('LBL.REPAIR.WARNING', 'LBL.OWNER_VEHICLE.TABLET_ONLY');
      return;
    }
    const vin = await this.task.run(() => this.scanner.scanBarcode());
    if (!vin) return;
    this.vin.set(vin);
    await this.search();
  }

  protected clear(): void {
    this.vin.set('');
    this.name.set('');
  }
}
