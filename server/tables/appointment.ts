import type { Appointment } from '#model/appointment';
import { AppSection } from '#model/worker';
import { workerTable } from '../frame/access.ts';
import { amount, type Fields, long, referenceTo, text } from '../frame/fields.ts';
import type { OfShop } from '../frame/resource.ts';
import { table } from '../frame/store.ts';
import { ownerTable } from './owner.ts';
import { shopBayTable } from './shop-bay.ts';

export const appointmentTable = table<OfShop<Appointment>>('appointment', ['ownerId'], {
  lists: [['shopId', 'timeEnd']],
  bin: { kind: 'appointment', fields: ['timeStart', 'timeEnd', 'workDesc'], section: AppSection.APPOINTMENTS },
});

export const appointmentFields: Fields<Omit<Appointment, 'id' | 'workerId'> & { workerId: number | null }> = {
  timeStart: amount,
  timeEnd: amount,
  workerId: referenceTo(workerTable),
  bayId: referenceTo(shopBayTable),
  calendarId: referenceTo(workerTable),
  workType: text,
  workDesc: long(text),
  status: text,
  confirmShop: text,
  confirmOwner: text,
  ownerId: referenceTo(ownerTable),
  ownerEmail: text,
  ownerNameFirst: text,
  ownerNameLast: text,
};
