import type { OrderStatus } from '#model/part-order';

/** Only what is still to come has a colour. */
export const orderLooks: Record<OrderStatus, string> = {
  suggested: 'warn',
  paid: 'info',
  shipped: 'info',
  received: '',
  canceled: 'canceled',
  noord_income: '',
};
