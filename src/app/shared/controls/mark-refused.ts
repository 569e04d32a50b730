import { inject } from '@angular/core';
import { type SchemaPathTree, validate } from '@angular/forms/signals';
import type { Saving } from '#core/saving';
import { ToastService } from '#core/toast/toast.service';

export interface Refusal {
  kind: 'refused';
  message: string;
  /** What somebody else has written there meanwhile. */
  theirs?: unknown;
}

/** A rule for a record's form: what the server has refused is marked, with the reason, as long as it stands there. */
export function markRefused<R extends object, F extends object>(path: SchemaPathTree<F>, record: Saving<R, F>): void {
  const toast = inject(ToastService);
  for (const field of Object.keys(record.form.value()) as (keyof F)[]) {
    validate(path[field as keyof typeof path] as SchemaPathTree<unknown>, () => {
      const reason = record.reasonOf(field);
      if (!reason) return undefined;
      const { theirs, ...error } = reason;
      return {
        kind: 'refused',
        message: toast.errorText(error),
        theirs: Object.values(theirs ?? {})[0],
      } satisfies Refusal;
    });
  }
}
