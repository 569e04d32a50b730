import { inject } from '@angular/core';
import { type SchemaPath, validate } from '@angular/forms/signals';
import { isPartialPhone, phoneDigits } from '#core/phone/phone-format';
import { LocalStorageService } from '#core/storage/local-storage.service';

/** Nobody is reached by half a number, nor signs in with it. One that is stored already stays as it is. */
export function wholePhone(path: SchemaPath<string>, stored: () => string | undefined = () => undefined): void {
  const countries = inject(LocalStorageService).getPhoneInfo() ?? [];
  validate(path, ({ value }) =>
    !value() || value() === stored() || !isPartialPhone(phoneDigits(value()), countries)
      ? undefined
      : { kind: 'phone', message: 'LBL.OWNER_VEHICLE.PHONE_TOO_SHORT' },
  );
}
