import type { OrderStatus } from '#model/part-order';

/** Only what is still to come has a colour. */
export function orderLook(status: OrderStatus): string {
  const looks: { [status in OrderStatus]?: string } = {
    suggested: 'warn',
    paid: 'info',
    shipped: 'info',
    canceled: 'canceled',
  };
  return looks[status] ?? '';
}
