import { linkedSignal, type WritableSignal } from '@angular/core';
import { injectRead, type Read } from '#core/read';
import { injectTask } from '#core/task';
import { type HasId, injectRowForm, type RowForm, withRow } from './row-form';

export interface EditedList<R, F> extends RowForm<R, F> {
  rows: WritableSignal<R[]>;
  stored: Read<R[]>;
  /** True once the row is gone; what fails is told. */
  remove: (row: R, work: () => Promise<unknown>) => Promise<boolean>;
}

/**
 * A list of the server with the form of its edited row. After every change it is read anew. `takeOver` gets what was
 * typed into a row that somebody else has deleted; without it, it stays to be saved as a new row.
 */
export function injectEditedList<R extends HasId, F extends object>(
  name: string,
  read: (row: R | null) => F,
  load: () => Promise<R[] | null>,
  takeOver?: (typed: F) => void,
): EditedList<R, F> {
  const edit = injectRowForm(name, read, () => {
    takeOver?.(edit.value());
    if (takeOver) edit.finishEdit();
    else edit.renew();
    stored.reload();
  });
  const task = injectTask();
  const stored = injectRead<R[], boolean>({
    params: () => true,
    load: async () => {
      const rows = (await load()) ?? [];
      edit.resume(rows);
      return rows;
    },
    initial: [],
  });
  const rows = linkedSignal(() => stored.value());
  return {
    ...edit,
    rows,
    stored,
    save: async (isValid, work) => {
      const row = await edit.save(isValid, work);
      // What was refused may be so because of a colleague's change.
      if (!row && isValid) stored.reload();
      if (!row) return undefined;
      rows.update((all) => withRow(all, row));
      stored.reload();
      return row;
    },
    remove: async ({ id }, work) => {
      const isGone = await task.run(async () => {
        await work();
        return true;
      });
      if (!isGone) return false;
      if (edit.row()?.id === id) edit.finishEdit();
      rows.update((all) => all.filter((row) => row.id !== id));
      stored.reload();
      return true;
    },
  };
}
