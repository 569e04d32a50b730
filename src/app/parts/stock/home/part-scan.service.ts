import { inject, Injectable } from '@angular/core';
import { Router } from '@angular/router';
import { PartsService } from '#core/clients/parts.service';
import { PlatformService } from '#core/device/platform.service';
import { ScannerService } from '#core/device/scanner.service';
import { LocalStorageService } from '#core/storage/local-storage.service';
import { ToastService } from '#core/toast/toast.service';
import { MessageModalService } from '#shared/message/message-modal.service';

/** A part's barcode, read with the device's camera, leads to the part's order. */
@Injectable({ providedIn: 'root' })
export class PartScanService {
  private readonly platform = inject(PlatformService);
  private readonly scanner = inject(ScannerService);
  private readonly parts = inject(PartsService);
  private readonly storage = inject(LocalStorageService);
  private readonly messages = inject(MessageModalService);
  private readonly toast = inject(ToastService);
  private readonly router = inject(Router);

  async scan(): Promise<void> {
    if (!this.platform.isDevice()) return this.messages.warning('LBL.REPAIR.WARNING', 'LBL.OWNER_VEHICLE.TABLET_ONLY');
    try {
      const code = await this.scanner.scanPartBarcode();
      if (code) await this.openOrderOf(code);
    } catch {
      this.tell('Scan was canceled.', 'scanWasCanceled');
    }
  }

  /** The one suggested already, else a new one with the part in it. */
  private async openOrderOf(code: string): Promise<void> {
    const [part] = (await this.parts.callSpecBarcode(`*${code}*`)) ?? [];
    if (!part) return this.tell(`Auto part # ${code} not found.`, 'autoPartNotFound');
    const { partNumber, manufacturer: manufacturerId } = part;
    const filter = { partNumber, manufacturer: manufacturerId, supplier: null, status: 'suggested' } as const;
    const orders = await this.parts.callOrderList(filter);
    if (orders && 'error' in orders) return this.toast.errorPopupApi(orders.error);
    if (orders?.length) {
      await this.router.navigate(['/main/order', orders[0].id]);
      return;
    }
    const maker = await this.parts.callManufacturerById(manufacturerId);
    this.storage.setSelectBarcodePart({ partNumber, manufacturerId, manufacturerName: maker?.nameFull ?? null });
    await this.router.navigate(['/main/order']);
  }

  private tell(text: string, id: string): void {
    if (!this.messages.dontShowDialog(id)) this.messages.warning('Info', text, id, true);
  }
}
