import { TestBed } from '@angular/core/testing';
import { AppSection, type Worker, type WorkerPermission } from '#model/worker';
import { HttpService } from '../http/http.service';
import { LocalStorageService } from '../storage/local-storage.service';
import { ToastService } from '../toast/toast.service';
import { PermissionService } from './permission.service';

it('opens what a manager has given since the refusal', async () => {
  localStorage.clear();
  const rights = (myGet: string) => [{ appSection: AppSection.REPORTS, workerId: 7, myGet }] as WorkerPermission[];
  const http = { get: vi.fn(async () => rights('y')) };
  TestBed.configureTestingModule({
    providers: [
      { provide: HttpService, useValue: http },
      { provide: ToastService, useValue: { warningToast: () => undefined } },
    ],
  });
  const storage = TestBed.inject(LocalStorageService);
  storage.setWorker({ id: 7, shopId: 1 } as Worker);
  storage.setPermissions(rights('n'));
  const permissions = TestBed.inject(PermissionService);
  expect(permissions.canRead(AppSection.REPORTS)).toBe(false);
  await vi.waitFor(() => expect(permissions.canRead(AppSection.REPORTS)).toBe(true));
  expect(http.get).toHaveBeenCalledTimes(1);
});
