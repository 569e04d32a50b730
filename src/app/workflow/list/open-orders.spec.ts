import { TestBed } from '@angular/core/testing';
import { RepairListService } from '#core/clients/repair-list.service';
import { emptyRepairFilter } from '#model/shop';
import { OpenOrders } from './open-orders';

it('reads the open orders once for their list and their number, and goes on where that ended', async () => {
  const all = [{ repairId: 4 }, { repairId: 3 }, { repairId: 2, place: '[2]' }];
  const getRepairOrders = vi.fn(async (_filter: object, page: number) => (page === -1 ? all : [{ repairId: 1 }]));
  TestBed.configureTestingModule({
    providers: [OpenOrders, { provide: RepairListService, useValue: { getRepairOrders } }],
  });
  const orders = TestBed.inject(OpenOrders);
  const page = async (page: number, after?: string) =>
    (await orders.page(emptyRepairFilter(), { page, pageSize: 2, after })).map(({ repairId }) => repairId);
  const [counted, first] = await Promise.all([orders.read(), page(0)]);
  expect([counted.length, first, await page(1)]).toEqual([3, [4, 3], [2]]);
  expect(getRepairOrders).toHaveBeenCalledOnce();
  expect(await page(2, '[2]')).toEqual([1]);
});
