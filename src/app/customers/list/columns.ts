import { inject } from '@angular/core';
import { OwnerSearchService, type QueryPair } from '#core/clients/owner-search.service';
import { LocalStorageService } from '#core/storage/local-storage.service';
import type { OwnerVehiclesFilter } from '#model/owner';
import type { Column } from '#shared/list/column';
import type { OwnerVehicle } from './owner-rows';

/** The columns of the customers list. What the server suggests for a field may depend on the rest of the filter. */
export function injectColumns(filter: () => OwnerVehiclesFilter): Column<OwnerVehicle, OwnerVehiclesFilter>[] {
  const service = inject(OwnerSearchService);
  const storage = inject(LocalStorageService);
  const country = storage.getOwnCountry();
  const shop: QueryPair[] = [
    { key: 'shopId', value: String(storage.getShopId()) },
    { key: 'code', value: country?.phoneCode ?? '1' },
  ];
  const from =
    (path: string, key: string, more: () => QueryPair[] = () => []) =>
    (value: string) =>
      service.getOwnerVehiclesAutoComplete(path, [{ key, value }, ...more()]);

  return [
    {
      name: 'name',
      label: 'LBL.SELECT_SHOP_DIALOG.NAME',
      width: '13.5%',
      opens: true,
      filter: {
        name: 'ownerNameLast',
        label: 'LBL.OWNER_VEHICLE.LAST_NAME',
        minLength: 2,
        suggest: from('owner/lastNames', 'lastName'),
      },
    },
    {
      name: 'phone',
      label: 'LBL.SEARCH_CUSTOMER.PHONE',
      width: '13%',
      least: 104,
      filter: {
        name: 'ownerPhone',
        minLength: 5,
        keypad: 'tel',
        suggest: (value) =>
          service.getOwnerPhoneAutoCompleteFormat('owner/phonesForShop', [{ key: 'phone', value }, ...shop]),
      },
    },
    {
      name: 'year',
      label: 'LBL.SEARCH_CUSTOMER.YEAR',
      width: '6%',
      least: 56,
      cell: ({ vehicle }) => vehicle?.modelYear,
      filter: {
        name: 'vehicleModelYear',
        minLength: 3,
        keypad: 'numeric',
        suggest: from('refVehicle/years', 'year'),
      },
    },
    {
      name: 'make',
      label: 'LBL.SEARCH_CUSTOMER.MAKE',
      cell: ({ vehicle }) => vehicle?.modelMake,
      filter: { name: 'vehicleModelMake', suggest: from('refVehicle/makes', 'make') },
    },
    {
      name: 'model',
      label: 'LBL.SEARCH_CUSTOMER.MODEL',
      cell: ({ vehicle }) => vehicle?.modelName,
      filter: {
        name: 'vehicleModelName',
        minLength: 3,
        suggest: from('refVehicle/models', 'model', () => [{ key: 'make', value: filter().vehicleModelMake }]),
      },
    },
    {
      name: 'vin',
      label: 'LBL.SEARCH_CUSTOMER.VIN',
      width: '19%',
      least: 150,
      cell: ({ vehicle }) => vehicle?.vin,
      filter: { name: 'vehicleVin', minLength: 3, suggest: from('vehicle/vins', 'vin') },
    },
    {
      name: 'license',
      label: 'LBL.SEARCH_CUSTOMER.LICENSE',
      width: '12%',
      look: 'side',
      filter: { name: 'vehicleLicensePlate', minLength: 3, suggest: from('vehicle/licensePlates', 'licensePlate') },
    },
    { name: 'repairs', label: 'LBL.MAIN.REPAIRS', width: '11%', least: 88, look: 'side' },
  ];
}

export const phoneRow = `
  "name name name license repairs"
  "year make model model repairs"
  "phone phone vin vin repairs" / auto auto 1fr auto auto`;
