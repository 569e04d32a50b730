import { computed, type Signal } from '@angular/core';
import { injectDayText } from '#core/day-text';
import type { ProcessRepair, RepairListFilter } from '#model/shop';
import type { Worker } from '#model/worker';
import type { Column } from '#shared/list/column';
import { carText } from '../filter';
import { injectFilterFields } from '../filter-fields';

/** The columns of the quotes and repair orders; quotes have but one status. */
export function injectColumns(
  workers: Signal<Worker[]>,
  isQuotes: () => boolean,
): Signal<Column<ProcessRepair, RepairListFilter>[]> {
  const fields = injectFilterFields(workers);
  const writeDay = injectDayText();
  const names = computed(
    () => new Map(workers().map(({ id, nameFirst, nameLast }) => [id, `${nameFirst} ${nameLast}`])),
  );
  return computed(() => [
    {
      name: 'started',
      label: 'LBL.REPORT.INVOICE.REPAIR_DATE_STARTED',
      width: '10%',
      least: 98,
      cell: ({ timeStarted }) => timeStarted && writeDay(timeStarted),
      filter: fields.started,
    },
    {
      name: 'name',
      label: 'LBL.REPORT.DAILY_SALES.NAME',
      width: '13%',
      least: 120,
      opens: true,
      filter: fields.lastName,
    },
    { name: 'phone', label: 'LBL.REPORT.PHONE', width: '11.2%', least: 122, filter: fields.phone },
    {
      name: 'vehicle',
      label: 'LBL.REPORT.VEHICLE',
      cell: ({ modelYear, modelMake, modelName }) => carText(modelYear, modelMake, modelName),
      filterText: ({ vehicleModelYear, vehicleModelMake, vehicleModelName }) =>
        carText(vehicleModelYear, vehicleModelMake, vehicleModelName),
    },
    {
      name: 'invoice',
      label: 'LBL.RACES.RO_NUMBER',
      width: '7.6%',
      least: 70,
      cell: ({ invoice }) => invoice,
      filter: fields.invoice,
    },
    {
      name: 'license',
      label: 'LBL.VEHICLES_IN_SHOP.LICENSE',
      width: '8.6%',
      least: 98,
      look: 'side',
      filter: fields.license,
    },
    {
      name: 'worker',
      label: 'LBL.REPORT.INVOICE.WORKER',
      width: '10.2%',
      least: 100,
      cell: ({ workerId }) => workerId && names().get(workerId),
      filter: fields.worker,
    },
    {
      name: 'status',
      label: 'LBL.AUTOPART.STATUS',
      width: '14%',
      least: 184,
      look: 'side',
      filter: { ...fields.status, disabled: isQuotes() },
    },
    { name: 'chats', width: '5.4%', least: 66, look: 'side' },
    { name: 'arrow', width: '3.6%', least: 36, look: 'side' },
  ]);
}

export const phoneRow = `
  "name name status status status arrow"
  "vehicle vehicle vehicle license license arrow"
  "phone invoice started started chats arrow" / auto auto 1fr auto auto 24px`;

/** "Ruiz, Ana", or as much of it as is known. */
export function nameOf({ firstName, lastName }: ProcessRepair): string {
  return [lastName, firstName].filter(Boolean).join(', ');
}
