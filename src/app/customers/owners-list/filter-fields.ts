import { inject } from '@angular/core';
import { OwnerSearchService, type QueryPair } from '#core/clients/owner-search.service';
import { LocalStorageService } from '#core/storage/local-storage.service';
import type { Task } from '#core/task';
import type { OwnerVehiclesFilter } from '#model/owner';

/** A field of the filter row. */
export interface FilterField {
  name: Exclude<keyof OwnerVehiclesFilter, 'ownerNameFirst' | 'repairStatus'>;
  label: string;
  minLength: number;
  keypad?: 'numeric' | 'tel';
  suggest: (text: string) => Promise<string[] | undefined>;
}

/** The filter's fields in the order of the table's columns, with what the server suggests for them. */
export function injectFilterFields(filter: () => OwnerVehiclesFilter, task: Task): FilterField[] {
  const ownerVehiclesService = inject(OwnerSearchService);
  const storage = inject(LocalStorageService);
  const country = storage.getPhoneInfo()?.find(({ code }) => code === storage.getCountry());
  const shop: QueryPair[] = [
    { key: 'shopId', value: String(storage.getShopId()) },
    { key: 'code', value: country?.phoneCode ?? '1' },
  ];
  const from =
    (path: string, key: string, more: () => QueryPair[] = () => []) =>
    (value: string) =>
      task.run(() => ownerVehiclesService.getOwnerVehiclesAutoComplete(path, [{ key, value }, ...more()]));

  return [
    {
      name: 'ownerNameLast',
      label: 'LBL.OWNER_VEHICLE.LAST_NAME',
      minLength: 2,
      suggest: from('owner/lastNames', 'lastName'),
    },
    {
      name: 'ownerPhone',
      label: 'LBL.SEARCH_CUSTOMER.PHONE',
      minLength: 5,
      keypad: 'tel',
      suggest: (value) =>
        task.run(() =>
          ownerVehiclesService.getOwnerPhoneAutoCompleteFormat('owner/phonesForShop', [
            { key: 'phone', value },
            ...shop,
          ]),
        ),
    },
    {
      name: 'vehicleModelYear',
      label: 'LBL.SEARCH_CUSTOMER.YEAR',
      minLength: 3,
      keypad: 'numeric',
      suggest: from('refVehicle/years', 'year'),
    },
    {
      name: 'vehicleModelMake',
      label: 'LBL.SEARCH_CUSTOMER.MAKE',
      minLength: 1,
      suggest: from('refVehicle/makes', 'make'),
    },
    {
      name: 'vehicleModelName',
      label: 'LBL.SEARCH_CUSTOMER.MODEL',
      minLength: 3,
      suggest: from('refVehicle/models', 'model', () => [{ key: 'make', value: filter().vehicleModelMake }]),
    },
    {
      name: 'vehicleVin',
      label: 'LBL.SEARCH_CUSTOMER.VIN',
      minLength: 3,
      suggest: from('vehicle/vins', 'vin'),
    },
    {
      name: 'vehicleLicensePlate',
      label: 'LBL.SEARCH_CUSTOMER.LICENSE',
      minLength: 3,
      suggest: from('vehicle/licensePlates', 'licensePlate'),
    },
  ];
}
