import { computed, inject, signal, type Signal, type WritableSignal } from '@angular/core';
import { PermissionService } from '#core/permission/permission.service';
import { injectTask } from '#core/task';
import { AppSection } from '#model/worker';
import { injectUnsaved } from '#shared/leaving/unsaved';

export interface HasId {
  id?: number | null;
}

/** The form of a list whose rows are edited where they stand, one at a time. */
export interface RowForm<R, F> {
  value: WritableSignal<F>;
  /** The edited row; null is a new one, undefined none. */
  row: Signal<R | null | undefined>;
  /** The other rows wait. */
  isEdit: Signal<boolean>;
  /** Save was pressed: what is missing is marked from then on. */
  saveButtonClicked: Signal<boolean>;
  loading: Signal<boolean>;
  isEdited: (row: R) => boolean;
  startEdit: (row: R) => boolean;
  create: () => boolean;
  finishEdit: () => void;
  /** The stored row; what fails or is refused is told, and stays to be saved again. */
  save: (isValid: boolean, work: (form: F, row: R | null) => Promise<R | undefined>) => Promise<R | undefined>;
  /** Once the rows are there: what was typed when the sign-in ended. */
  resume: (rows: readonly R[]) => void;
}

/** The list with a row as it was just stored: nobody waits for the next read to see what they saved. */
export function withRow<R extends HasId>(rows: readonly R[], stored: R): R[] {
  const isKnown = rows.some(({ id }) => id === stored.id);
  return isKnown ? rows.map((row) => (row.id === stored.id ? stored : row)) : [...rows, stored];
}

/** `read` gives what the form shows of a row, and of a new one. */
export function injectRowForm<R extends HasId, F extends object>(
  name: string,
  read: (row: R | null) => F,
): RowForm<R, F> {
  const permissions = inject(PermissionService);
  const task = injectTask();
  const row = signal<R | null | undefined>(undefined);
  const value = signal(read(null));
  const isEdit = signal(false);
  const saveButtonClicked = signal(false);
  let rows: readonly R[] = [];

  const open = (wanted: R | null) => {
    row.set(wanted);
    value.set(read(wanted));
    saveButtonClicked.set(false);
  };
  const finishEdit = () => {
    row.set(undefined);
    isEdit.set(false);
  };
  const unsaved = injectUnsaved<{ id: number | null; typed: F }>(name, {
    isChanged: () => {
      const edited = row();
      return edited !== undefined && JSON.stringify(read(edited)) !== JSON.stringify(value());
    },
    // A row is saved by its own button: whoever leaves without it is asked.
    save: task.ended,
    isSent: task.loading,
    draft: () => ({ id: row()?.id ?? null, typed: value() }),
    resume: ({ id, typed }) => {
      const known = id === null ? null : rows.find((candidate) => candidate.id === id);
      if (known === undefined) return;
      open(known);
      isEdit.set(true);
      value.set(typed);
    },
  });

  return {
    value,
    row: row.asReadonly(),
    isEdit: isEdit.asReadonly(),
    saveButtonClicked: saveButtonClicked.asReadonly(),
    loading: computed(() => task.loading()),
    isEdited: ({ id }) => {
      const edited = row();
      return !!edited && edited.id === id;
    },
    startEdit: (wanted) => {
      if (!permissions.canUpdate(AppSection.CONFIGURATIONS)) return false;
      open(wanted);
      isEdit.set(true);
      return true;
    },
    create: () => {
      if (!permissions.canCreate(AppSection.CONFIGURATIONS)) return false;
      // Pressed again, it leaves what was typed.
      if (row() !== null) open(null);
      isEdit.set(permissions.canUpdate(AppSection.CONFIGURATIONS));
      return true;
    },
    finishEdit,
    save: async (isValid, work) => {
      saveButtonClicked.set(true);
      const edited = row();
      if (!isValid || edited === undefined || task.loading()) return undefined;
      const stored = await task.run(() => work(value(), edited));
      if (stored) finishEdit();
      return stored;
    },
    resume: (known) => {
      rows = known;
      unsaved.resume();
    },
  };
}
