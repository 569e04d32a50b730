import type { ChatMessage, MessageMediaType } from '#model/chat';
import { fold } from '#model/names';

export const ONE_DAY_MS = 24 * 60 * 60 * 1000;

export const DATES_PERIOD = {
  ONE_DAY: ONE_DAY_MS,
  TWO_DAYS: 2 * ONE_DAY_MS,
  SEVEN_DAY: 7 * ONE_DAY_MS,
  AFTER_SEVEN_DAY: 7 * ONE_DAY_MS,
  MONTH: 30 * ONE_DAY_MS,
};

/** How long ago something was, counted back from now. */
export const periods: Record<number, { label: string; passes: (age: number) => boolean }> = {
  0: { label: 'REPAIR.DATES.ALL_TIME', passes: () => true },
  1: { label: 'REPAIR.DATES.TODAY', passes: (age) => age <= DATES_PERIOD.ONE_DAY },
  2: { label: 'REPAIR.DATES.LAST_TWO_DAYS', passes: (age) => age <= DATES_PERIOD.TWO_DAYS },
  7: { label: 'REPAIR.DATES.LAST_WEEK', passes: (age) => age <= DATES_PERIOD.SEVEN_DAY },
  8: { label: 'REPAIR.DATES.AFTER_SEVEN_DAYS', passes: (age) => age >= DATES_PERIOD.AFTER_SEVEN_DAY },
  30: { label: 'REPAIR.DATES.LAST_MONTH', passes: (age) => age <= DATES_PERIOD.MONTH },
};

export interface DataFilter {
  type: 'ALL' | MessageMediaType;
  /** The chosen repair's id. */
  repairStatus: number;
  send: number;
  received: number;
  fromTo: 'ALL' | ChatMessage['direction'];
  text: string;
  attachment: boolean;
}

export const emptyFilter = (repairId: number): DataFilter => ({
  type: 'ALL',
  repairStatus: repairId,
  send: 0,
  received: 0,
  fromTo: 'ALL',
  text: '',
  attachment: false,
});

export function isInPeriod(time: number | null, code: number, now = Date.now()): boolean {
  return time === null || !!periods[code]?.passes(now - time);
}

/** Pictures are only shown on the page of their repair. */
export function passes(message: ChatMessage, filter: DataFilter, now = Date.now()): boolean {
  return (
    !message.image &&
    fold(message.message).includes(fold(filter.text)) &&
    isInPeriod(message.timeSend, filter.send, now) &&
    isInPeriod(message.timeRead, filter.received, now) &&
    (filter.fromTo === 'ALL' || message.direction === filter.fromTo) &&
    (filter.type === 'ALL' || !message.mediaType || message.mediaType === filter.type)
  );
}
