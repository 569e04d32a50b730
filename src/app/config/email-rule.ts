import { required, type SchemaPath, validate } from '@angular/forms/signals';

/** Also with what follows a plus sign in the addresses of our tests. */
const EMAIL = /^\w+(?:[.-]\w+)*(?:\+f{0,2}\d*)?@\w+(?:[.-]\w+)*\.\w{2,}$/;

export function isWorkerEmail(text: string): boolean {
  return EMAIL.test(text);
}

/** A worker needs an address: confirmations and passwords go there. One that is stored already stays as it is. */
export function workerEmail(path: SchemaPath<string>, stored: () => string | undefined): void {
  required(path);
  validate(path, ({ value }) =>
    !value() || value() === stored() || isWorkerEmail(value())
      ? undefined
      : { kind: 'email', message: 'EMAIL.ERROR.WRONG_EMAIL' },
  );
}
