import { provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import type { RepairItem } from '#model/repair';
import { RepairItemService } from './repair-item.service';
import { RepairService } from './repair.service';

describe('repair clients', () => {
  let server: HttpTestingController;

  beforeEach(() => {
    localStorage.clear();
    TestBed.configureTestingModule({ providers: [provideHttpClient(), provideHttpClientTesting()] });
    server = TestBed.inject(HttpTestingController);
  });
  afterEach(() => server.verify());

  it('asks for the right to the records of the worker responsible', async () => {
    const own = {
      appSection: 'QUOTAS_AND_REPAIRS',
      workerId: 100,
      myCreate: 'y',
      notmyCreate: 'n',
      myUpdate: 'y',
      notmyUpdate: 'n',
    };
    localStorage.setItem('permissions', JSON.stringify([own]));
    const repairs = TestBed.inject(RepairService);
    await expect(repairs.createRepair({ workerId: 101 })).resolves.toBeUndefined();
    void repairs.createRepair({ workerId: 100 });
    server.expectOne('/repair');

    await expect(repairs.updateRepair({ id: 1, workerId: 100 }, {}, 101)).resolves.toBeUndefined();
    void repairs.updateRepair({ id: 1, notes: 'Call first' }, {}, 100);
    expect(server.expectOne('/repair').request.body).toEqual({ id: 1, notes: 'Call first' });
  });

  it('gives a recalculated repair its lines in order and with texts', async () => {
    localStorage.setItem('language', 'EN');
    localStorage.setItem('languageEN', '{"REPAIR_ITEM":{"STATUS":{"AP":"Approved"},"TYPE":{"L":"Labor"}}}');
    const repairs = TestBed.inject(RepairService);
    const full = repairs.recalculateRepair(1);
    const items = [7, 3, 5].map((id) => ({ id, status: 'AP', type: 'L' }));
    server.expectOne('/repair/recalculateRepair/1').flush({ id: 1, totalAmount: 90, items });
    expect(await full).toEqual({
      id: 1,
      totalAmount: 90,
      items: [3, 5, 7].map((id) => ({ id, status: 'AP', type: 'L', statusExt: 'Approved', typeExt: 'Labor' })),
    });

    const empty = repairs.recalculateRepair(2);
    server.expectOne('/repair/recalculateRepair/2').flush({ id: 2 });
    expect(await empty).toEqual({ id: 2, items: [] });
  });

  it('saves a line without the marks of its order', () => {
    const item = { id: 3, orderId: 9, isOrderSuggested: true, order: { id: 9 } } as unknown as RepairItem;
    void TestBed.inject(RepairItemService).update(item, {});
    expect(server.expectOne('/repairItem/').request.body).toEqual({ id: 3, orderId: 9 });
    expect(item).toEqual({ id: 3, orderId: 9 });
  });
});
