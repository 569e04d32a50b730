import { TestBed } from '@angular/core/testing';
import { PartsService } from '#core/clients/parts.service';
import type { PartOrder } from '#model/part-order';
import { OrderPricing } from './order-pricing';
import { OrderStore } from './order-store';
import { PartDetails } from './part-details';

const known = { partNumber: 'KT-1', manufacturer: 'corvane', description: 'Brake pads' };
const parts = {
  getSpecExtended: vi.fn(async ({ partNumber }: { partNumber: string }) =>
    partNumber === known.partNumber ? [{ data: known, extra: {} }] : [],
  ),
  getInventories: vi.fn(async () => null),
};

it.each([
  ['Brake pads', { description: '', supplierNumber: 'KT-2 for 2017 Malibu' }],
  ['For Ann, by noon', { description: 'For Ann, by noon', supplierNumber: 'KT-2 for 2017 Malibu' }],
])('says nothing of a former part about the next, but keeps what was typed: %s', async (description, expected) => {
  TestBed.configureTestingModule({
    providers: [OrderPricing, OrderStore, PartDetails, { provide: PartsService, useValue: parts }],
  });
  const store = TestBed.inject(OrderStore);
  const details = TestBed.inject(PartDetails);
  const order = { partNumber: 'KT-1', manufacturer: 'Corvane', supplierNumber: 'KT-1 for 2017 Malibu' };
  await store.record.show({ ...order, description } as PartOrder);
  details.look();
  await vi.waitUntil(() => details.spec());

  store.form.update((form) => ({ ...form, partNumber: 'KT-2' }));
  expect(details.spec()).toBeNull();
  details.follow();
  expect(store.form()).toMatchObject({ ...expected, partNumber: 'KT-2' });
});
