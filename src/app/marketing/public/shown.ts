import { appSettings } from '#core/settings/app-settings';
import { AppConstants } from '#core/settings/app-constants';
import { personName } from '#model/names';
import type { PublicOwner, PublicShop } from './public-loyalty.service';

/** Where customers sign in to see their cars and repairs. */
export const CUSTOMER_SITE = appSettings.type === 'QA' ? 'https://test-my.korvex.example' : 'https://my.korvex.example';

export interface ShownShop {
  shopName: string;
  imageUrl: string | undefined;
}

export function shownShop({ name, logoHeader }: PublicShop): ShownShop {
  const { absoluteUrl, IMAGE_PATH } = AppConstants;
  return {
    shopName: name || 'Korvex',
    imageUrl: logoHeader ? `${absoluteUrl}${IMAGE_PATH.LOGO}${logoHeader}` : undefined,
  };
}

/** A label stands for who has no name. */
export const shownName = (owner: PublicOwner | null | undefined): string => personName(owner) || 'customer';

/** A day without a time, which is the same wherever the customer is: "1985-04-07". Empty when none is known. */
export function getDateString(date: PublicOwner['birthday']): string {
  if (!date) return '';
  const [day] = /^\d{4}-\d{2}-\d{2}/.exec(String(date)) ?? [];
  const time = new Date(Number(date));
  return day ?? (Number.isNaN(time.getTime()) ? '' : time.toISOString().slice(0, 10));
}
