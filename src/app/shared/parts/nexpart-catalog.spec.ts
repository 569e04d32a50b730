import { TestBed } from '@angular/core/testing';
import { PartsService } from '#core/clients/parts.service';
import { ToastService } from '#core/toast/toast.service';
import { NexpartCatalog } from './nexpart-catalog.service';

it('fetches what was bought in a window that an earlier page had opened, once the user is back from there', async () => {
  const basket = { shopSupplierCode: 'VALLEY_NEXP', shopSupplierId: 4, repairId: 9, orderId: null };
  localStorage.clear();
  localStorage.setItem('workerInfo', '{"id":7}');
  localStorage.setItem('basket 7 4/9/', JSON.stringify({ basket, opened: Date.now() }));
  localStorage.setItem('basket 8 4/9/', JSON.stringify({ basket, opened: Date.now() }));
  const empty = { status: 'WARNING', type: 'NEXPART.ERROR', code: 'NO_RECORD_ORDER.ERROR', message: '' };
  const syncNexPart = vi.fn().mockRejectedValueOnce(empty).mockResolvedValue({ id: 5 });
  const successPopup = vi.fn();
  TestBed.configureTestingModule({
    providers: [
      { provide: PartsService, useValue: { syncNexPart } },
      { provide: ToastService, useValue: { successPopup } },
    ],
  });
  TestBed.inject(NexpartCatalog).resume();
  await vi.waitFor(() => expect(syncNexPart).toHaveBeenCalledTimes(1));
  await new Promise((resolve) => setTimeout(resolve));
  expect(successPopup).not.toHaveBeenCalled();
  dispatchEvent(new Event('focus'));
  await vi.waitFor(() => expect(successPopup).toHaveBeenCalled());
  expect(syncNexPart).toHaveBeenLastCalledWith({ ...basket, pageTransaction: true, isBought: true });
  await new Promise((resolve) => setTimeout(resolve));
  dispatchEvent(new Event('focus'));
  expect(syncNexPart).toHaveBeenCalledTimes(2);
  expect(Object.keys(localStorage).filter((key) => key.startsWith('basket'))).toEqual(['basket 8 4/9/']);
});
