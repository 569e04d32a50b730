import { takeOrders } from './choice';

it.each([
  [5, [3, 4, 6], [3, 2]],
  [2, [5], [2]],
  [5, [1, 2], [1, 2]],
  [0.5, [0.3, 1], [0.3, 0.2]],
])('takes %d from purchases of %j as %j', (qtyMin, left, taken) => {
  const orders = left.map((qtyCurrent, id) => ({ id, qtyCurrent, priceCost: 1, priceList: 2 }));
  expect(takeOrders({ orders, qtyMin }).map(({ qty }) => qty)).toEqual(taken);
});
