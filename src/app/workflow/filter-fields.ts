import { computed, inject, type Signal } from '@angular/core';
import { OwnerSearchService, type QueryPair } from '#core/clients/owner-search.service';
import { RepairListService } from '#core/clients/repair-list.service';
import { ShopService } from '#core/clients/shop.service';
import { injectRead } from '#core/read';
import { LocalStorageService } from '#core/storage/local-storage.service';
import { TranslateService } from '#core/translate/translate.service';
import { repairOrderStatuses } from '#model/repair';
import type { RepairListFilter } from '#model/shop';
import type { Worker } from '#model/worker';
import type { FilterField, FilterOption } from '#shared/list/column';
import { OLDER_THAN_A_WEEK } from './filter';

/** By their first names, with those who have left. */
export function injectShopWorkers(): Signal<Worker[]> {
  const service = inject(ShopService);
  const workers = injectRead({ params: () => true, load: () => service.getStaff(), initial: [], isKept: true });
  const nameOf = ({ nameFirst }: Worker) => nameFirst.toLowerCase();
  return computed(() => workers.value().toSorted((one, other) => nameOf(one).localeCompare(nameOf(other))));
}

const days: FilterOption[] = [
  { value: 1, label: 'REPAIR.DATES.TODAY' },
  { value: 2, label: 'REPAIR.DATES.LAST_TWO_DAYS' },
  { value: 7, label: 'REPAIR.DATES.LAST_WEEK' },
  { value: OLDER_THAN_A_WEEK, label: 'REPAIR.DATES.AFTER_SEVEN_DAYS' },
  { value: 30, label: 'REPAIR.DATES.LAST_MONTH' },
  { value: 0, label: 'REPAIR.DATES.ALL_TIME', isAll: true },
];
const assignments: FilterOption[] = [
  { value: 'A', label: 'REPAIR.WORKERS.ASSIGNED_TO_ME' },
  { value: 'B', label: 'REPAIR.WORKERS.NOT_ASSIGNED_OR_TO_ME' },
  { value: 'C', label: 'REPAIR.WORKERS.NOT_ASSIGNED' },
  { value: 'D', label: 'REPAIR.WORKERS.ALL_WORKERS', isAll: true },
];
const stages: FilterOption[] = [
  { value: '!F', label: 'REPAIR.STATUS.NOT_F', isUsual: true },
  { value: 'FNP', label: 'REPAIR.STATUS.FNP' },
  { value: 'A', label: 'LBL.AUTOPART.ALL' },
  { value: 'Q', label: 'REPAIR.STATUS.Q' },
];

type Field = FilterField<RepairListFilter>;

/** What the lists of the shop floor are searched by. */
export function injectFilterFields(workers: Signal<Worker[]>) {
  const repairListService = inject(RepairListService);
  const ownerSearch = inject(OwnerSearchService);
  const storage = inject(LocalStorageService);
  const translate = inject(TranslateService);
  const country = storage.getOwnCountry();
  const shop: QueryPair[] = [
    { key: 'shopId', value: String(storage.getShopId()) },
    { key: 'code', value: country?.phoneCode ?? '1' },
  ];
  const from = (path: string, key: string) => (value: string) =>
    repairListService.getRepairOrdersAutoComplete(path, [{ key, value }]);
  const group = (key: string) => `${translate.translateRef(key)}:`;

  return {
    started: { name: 'startedTimeTo', options: () => days },
    lastName: {
      name: 'ownerNameLast',
      label: 'LBL.OWNER_VEHICLE.LAST_NAME',
      minLength: 2,
      suggest: from('owner/lastNames', 'lastName'),
    },
    phone: {
      name: 'ownerPhone',
      keypad: 'tel',
      minLength: 5,
      suggest: (value) =>
        ownerSearch.getOwnerPhoneAutoCompleteFormat('owner/phonesForShop', [{ key: 'phone', value }, ...shop]),
    },
    invoice: {
      name: 'invoice',
      label: 'LBL.RACES.NUMBER',
      keypad: 'numeric',
      minLength: 2,
      suggest: from('repair/invoice', 'invoice'),
    },
    license: {
      name: 'vehicleLicensePlate',
      minLength: 3,
      suggest: from('vehicle/licensePlates', 'licensePlate'),
    },
    worker: {
      name: 'repairWorker',
      options: () => [
        ...assignments,
        ...workers().map(({ id, nameFirst, nameLast }) => ({
          value: String(id),
          label: `${nameFirst} ${nameLast}`,
          group: group('LBL.REPORT.INVOICE.WORKER'),
        })),
      ],
    },
    status: {
      name: 'repairStatus',
      options: () => [
        ...stages,
        ...repairOrderStatuses.map((value) => ({
          value,
          label: `REPAIR.STATUS.${value}`,
          group: group('LBL.AUTOPART.STATUS'),
        })),
      ],
    },
  } satisfies Record<string, Field>;
}
