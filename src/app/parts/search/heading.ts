import { computed, inject, type Signal } from '@angular/core';
import { RepairService } from '#core/clients/repair.service';
import { injectRead } from '#core/read';
import type { PartParams } from '#core/storage/records';
import { vehicleName } from '#model/names';
import type { Repair } from '#model/repair';
import type { Vehicle } from '#model/vehicle';
import { injectRepairHeading } from '#shared/estimate/repair-heading';

/** What the parts are for: "Repair order #1275", "2017 Chevrolet Malibu", "Amir Phillips". */
export function injectHeading(
  { isFromRepair, repairId }: PartParams,
  vehicle: Signal<Partial<Vehicle> | null | undefined>,
): Signal<string[]> {
  const repairs = inject(RepairService);
  const repair = injectRead<Repair | null, number | undefined>({
    params: () => (isFromRepair && repairId) || undefined,
    load: (id) => repairs.getRepairById(id),
    initial: null,
    // The search does without it.
    tell: () => undefined,
  });
  const heading = injectRepairHeading(repair.value);
  return computed(() => {
    const [title = '', customer = ''] = heading();
    return [title, vehicleName(vehicle() ?? repair.value()?.vehicle), customer];
  });
}
