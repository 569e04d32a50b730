import type { ShopBay } from './shop-bay.ts';
import type { Worker } from './worker.ts';

/**
 * A booking of a technician. Its times tell what the shop's clock shows as if it were UTC, so that it stands at the
 * same hour wherever it is looked at.
 */
export interface Appointment {
  id: number;
  timeStart: number;
  timeEnd: number;
  workerId: number;
  bayId: number | null;
  /** The technician's calendar, which goes by the technician's id. */
  calendarId: number | null;
  /** A code of the list APPOINTMENT.WORK_TYPE; only DC and GR are work for a customer. */
  workType: string;
  workDesc: string;
  /** A code of the list APPOINTMENT.STATUS. */
  status: string;
  /** Codes of the list APPOINTMENT.CONFIRM. */
  confirmShop: string;
  confirmOwner: string;
  /** Only of a customer on record. */
  ownerId?: number | null;
  ownerEmail: string;
  ownerNameFirst: string;
  ownerNameLast: string;
}

/** Canceled, or not kept: that visit won't take place. */
export const isCalledOff = ({ status }: Pick<Appointment, 'status'>): boolean => status === 'CA' || status === 'NE';

/** What stands in one column of the calendar on one day; either a technician's or a bay's. */
export interface AppointmentWeekColumn {
  worker?: Worker;
  shopBay?: ShopBay;
  appointments: Appointment[];
  sortIndex: number;
}

export interface AppointmentWeekDay {
  /** yyyy-MM-dd */
  date: string;
  data: AppointmentWeekColumn[];
}

export interface AppointmentWeek {
  workerWeek?: AppointmentWeekDay[];
  shopBayWeek?: AppointmentWeekDay[];
}

/** A technician who has a calendar on the day that was asked for. */
export interface WorkerCalendar {
  worker: Worker;
}
