import { effect } from '@angular/core';
import type { FieldState } from '@angular/forms/signals';

type Field = () => Pick<FieldState<unknown>, 'dirty' | 'errors' | 'markAsTouched'>;

/** Tells what is wrong with a field of the form as soon as it was changed; with others not before they are left. */
export function tellAtOnce(form: Iterable<[string, Field]>): void {
  effect(() => {
    for (const [, field] of form) {
      // Half a phone number is right until the field is left.
      const isWrong = field()
        .errors()
        .some(({ kind }) => kind !== 'phone');
      if (field().dirty() && isWrong) field().markAsTouched();
    }
  });
}
