import { inject } from '@angular/core';
import { VehicleService } from '#core/clients/vehicle.service';
import { PlatformService } from '#core/device/platform.service';
import { ScannerService } from '#core/device/scanner.service';
import { injectTask } from '#core/task';
import type { Vehicle } from '#model/vehicle';
import { MessageModalService } from '#shared/message/message-modal.service';

const LENGTH = 17;

/** The car that a part is for, by its VIN. */
export function injectVinLookup() {
  const vehicles = inject(VehicleService);
  const scanner = inject(ScannerService);
  const platform = inject(PlatformService);
  const messages = inject(MessageModalService);
  const task = injectTask();
  const warn = (text: string) => messages.warning('LBL.REPAIR.WARNING', text);
  return {
    find: async (vin: string): Promise<Vehicle | undefined> => {
      if (vin.length !== LENGTH) return undefined;
      const [found] = (await vehicles.getVehicleByVin(vin).catch(() => [])) ?? [];
      return found?.modelMake || found?.modelYear ? found : undefined;
    },
    tellUnknown: () => warn('LBL.OWNER_VEHICLE.VIN_NOT_FOUND'),
    /** Nothing without a scanner, which is told; an empty text where nothing was scanned. */
    scan: async (): Promise<string | undefined> => {
      if (platform.isDevice()) return task.run(async () => (await scanner.scanBarcode()) ?? '');
      warn('LBL.OWNER_VEHICLE.TABLET_ONLY');
      return undefined;
    },
  };
}
