import { openPageWindow } from '#core/device/page-window';
import { AppConstants } from '#core/settings/app-constants';
import type { SquareAccess } from '#model/payment';
import { webAddress } from '#shared/outside-window/web-address';

const DAY = 86_400_000;
const PAGE = 'https://connect.squareup.com/oauth2/authorize';
const SCOPE = 'PAYMENTS_WRITE%20PAYMENTS_READ%20MERCHANT_PROFILE_READ';

/** What is to be done before the shop's token can take payments. */
export function squareStep(
  { merchant_id, access_token, expires_at }: SquareAccess,
  now = Date.now(),
): { renew: boolean; authorise: boolean; use: boolean } {
  const expires = Date.parse(expires_at);
  const days = Math.ceil((expires - now) / DAY);
  if (!merchant_id || !access_token || Number.isNaN(days)) return { renew: false, authorise: true, use: false };
  // After two weeks Square renews nothing.
  if (days <= -15) return { renew: false, authorise: true, use: true };
  return days < 3 ? { renew: true, authorise: false, use: false } : { renew: false, authorise: false, use: true };
}

const isOurs = (address: string) =>
  new URL(webAddress(address) ?? 'about:blank').origin === new URL(AppConstants.REST_URL).origin;

/** True once Square has handed its token to our server; false when the window ended otherwise. */
export function authoriseSquare(workerId: number): Promise<boolean> {
  const address = `${PAGE}?client_id=${encodeURIComponent(AppConstants.SquareId)}&scope=${SCOPE}&state=${workerId}`;
  const page = openPageWindow(address);
  if (!page) {
    window.open(address, '_blank', 'noopener');
    return Promise.resolve(false);
  }
  return new Promise((resolve) => {
    const end = (isDone: boolean) => (event: { url: string }) => {
      if (!isOurs(event.url)) return;
      page.close();
      resolve(isDone);
    };
    page.addEventListener('loadstop', end(true));
    page.addEventListener('loaderror', end(false));
    page.addEventListener('exit', () => resolve(false));
  });
}
