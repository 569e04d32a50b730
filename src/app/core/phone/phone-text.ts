import { inject } from '@angular/core';
import { LocalStorageService } from '../storage/local-storage.service';
import { phoneText } from './phone-format';

/** Writes stored phones as people in the shop's country dial them. */
export function injectPhoneText(): <T extends string | null | undefined>(phone: T) => T | string {
  const storage = inject(LocalStorageService);
  return (phone) => phoneText(phone, storage.getCountry());
}
