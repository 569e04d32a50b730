import { type HasId, table } from '../frame/store.ts';
import { repairTable } from './repair.ts';

/** A payment page that a customer was sent to. */
interface Checkout extends HasId {
  repairId: number;
  /** What its address ends in. */
  key: string;
  total: number;
  /** What was paid when it was opened. */
  paid: number;
  isPaid: boolean;
}
export const checkoutTable = table<Checkout>('checkout', ['repairId', 'key'], { parent: ['repairId', repairTable] });
