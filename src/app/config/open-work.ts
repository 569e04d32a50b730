import type { TranslateService } from '#core/translate/translate.service';
import type { OpenWork } from '#model/worker';

const MOST = 6;
const listed = (values: (string | number)[]) =>
  [...values.slice(0, MOST), ...(values.length > MOST ? ['…'] : [])].join(', ');
/** Bookings are kept by the shop's clock, as if that were UTC. */
const momentOf = (time: number) => new Date(time).toISOString().slice(5, 16).replace('T', ' ');

/** What a worker or a bay leaves to others, to be known before it is removed. */
export function openWorkFacts({ orders, bookings, steps }: OpenWork, translate: TranslateService) {
  const names = steps.map((step) => translate.translateRef(`LBL.RACES.STEP.${step}`));
  return [
    { label: 'LBL.OPEN_WORK.ORDERS', value: listed(orders) },
    { label: 'LBL.OPEN_WORK.BOOKINGS', value: listed(bookings.map(momentOf)) },
    { label: 'LBL.OPEN_WORK.STEPS', value: listed(names) },
  ].filter(({ value }) => value);
}
