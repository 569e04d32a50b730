import { DialogRef } from '@angular/cdk/dialog';
import { Component, inject, input, linkedSignal, type OnInit, signal } from '@angular/core';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { vehicleName } from '#model/names';
import { TrimPasteDirective } from '#shared/controls/trim-paste.directive';
import { DialogFrameComponent } from '#shared/dialog/dialog-frame.component';
import { IconButtonComponent } from '#shared/icon/icon-button.component';
import { NO_VEHICLE_NAME } from '#shared/parts/part-search';
import { injectVinLookup } from '../../pages/vin-lookup';

/** Some suppliers sell a part only for a certain car. Answers with its VIN. */
@Component({
  selector: 'kvx-vin-dialog',
  imports: [DialogFrameComponent, IconButtonComponent, TranslatePipe, TrimPasteDirective],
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
            kvxTrimPaste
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
          data-aimed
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
  private readonly lookup = injectVinLookup();
  protected readonly vin = linkedSignal(() => this.stored());
  protected readonly name = signal(NO_VEHICLE_NAME);

  ngOnInit(): void {
    if (this.stored()) void this.search();
  }

  protected async search(event?: Event): Promise<void> {
    event?.preventDefault();
    const vin = this.vin().trim();
    const vehicle = await this.lookup.find(vin);
    if (vin !== this.vin().trim()) return;
    this.name.set((vehicle && vehicleName(vehicle)) || NO_VEHICLE_NAME);
    if (!vehicle) this.lookup.tellUnknown();
  }

  protected async scan(): Promise<void> {
    const vin = await this.lookup.scan();
    if (!vin) return;
    this.vin.set(vin);
    await this.search();
  }

  protected clear(): void {
    this.vin.set('');
    this.name.set('');
  }
}
