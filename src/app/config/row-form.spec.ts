import { TestBed } from '@angular/core/testing';
import { takeSeen } from '#core/http/request-id';
import { PermissionService } from '#core/permission/permission.service';
import { ToastService } from '#core/toast/toast.service';
import { injectRowForm } from './row-form';

it("shows a colleague's change of the edited row, and saves over it only what was typed and is saved again", async () => {
  const stored = { id: 7, title: 'Lift 1', desc: 'Trucks' };
  const news = { title: 'Lift 2', desc: 'Vans' };
  TestBed.overrideProvider(PermissionService, { useValue: { canUpdate: () => true } });
  const tell = vi.spyOn(TestBed.inject(ToastService), 'errorPopupApi');
  const edit = TestBed.runInInjectionContext(() =>
    injectRowForm<typeof stored, Omit<typeof stored, 'id'>>('bay', (row) => ({
      title: row?.title ?? '',
      desc: row?.desc ?? '',
    })),
  );
  const clash = { status: 'WARNING', type: 'RECORD.ERROR', code: 'CHANGED_MEANWHILE', stored: news };
  const seen: unknown[] = [];
  const work = vi.fn(async (typed: object) => {
    seen.push(takeSeen());
    if (seen.length === 1) throw clash;
    return { ...stored, ...typed };
  });
  edit.startEdit(stored);
  edit.value.update((form) => ({ ...form, title: 'Pit' }));
  expect(await edit.save(true, work)).toBeUndefined();
  expect(tell).toHaveBeenCalledWith(clash);
  expect(edit.value()).toEqual({ title: 'Pit', desc: 'Vans' });
  await edit.save(true, work);
  expect(seen).toEqual([stored, { ...stored, ...news }]);
  expect(work.mock.lastCall).toMatchObject([{ title: 'Pit' }, {}, { title: 'Pit' }]);
});
