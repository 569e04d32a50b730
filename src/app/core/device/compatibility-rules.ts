import type { DeviceInfo } from '#model/device';
import type { Integration } from '#model/integration';
import type { ReferenceEntry } from '#model/reference';
import type { Shop, ShopTimetable } from '#model/shop';
import type { Worker } from '#model/worker';
import stores from '../../../pages/stores.json';
import { AppConstants } from '../settings/app-constants';
import type { CompatibilityItem } from './compatibility-item';

/** The text of a label key. */
type Text = (key: string) => string;

const SLOWEST_ANSWER = 1500;
/** Inches; smaller ones are phones. */
const SMALLEST_TABLET = 9.7;
const OLDEST_SYSTEM: Record<string, number> = { Android: 5, iOS: 9 };
const POPUP_HELP: Record<string, string> = {
  Chrome: 'https://support.google.com/chrome/answer/95472',
  Firefox: 'https://support.mozilla.org/kb/pop-blocker-settings-exceptions-troubleshooting',
  Safari: 'https://support.apple.com/102524',
};

export function getPopupInstructionLink({ browser }: Pick<DeviceInfo, 'browser'>): string | undefined {
  return POPUP_HELP[browser];
}

/** The browser's name and version out of its own description. */
export function updateBrowserVersion<D extends Pick<DeviceInfo, 'browserVersion' | 'browserAgent'>>(
  device: D,
  userAgent: string,
): D {
  const name = ['Chrome', 'Firefox', 'Safari'].find((word) => userAgent.includes(word));
  const start = name ? userAgent.indexOf(name) + name.length + 1 : userAgent.length;
  const [version] = userAgent.slice(start).split(/[; )]/);
  return version ? { ...device, browserVersion: version, browserAgent: userAgent } : device;
}

/** -1 below the lowest supported version, 0 below the current one, else 1. */
export function checkVersion(versions: string[], version: string): -1 | 0 | 1 {
  // What is no number is never below.
  const isBelow = (bound = '') => parseFloat(version) < parseFloat(bound);
  if (isBelow(versions[0])) return -1;
  return isBelow(versions.at(-1)) ? 0 : 1;
}

function storeOf(edition: keyof typeof stores, isAndroid: boolean): string {
  return stores[edition][isAndroid ? 'google' : 'apple'];
}

export function location(text: Text, country: string | null, isAccepted: boolean): CompatibilityItem {
  const title = text('LBL.CONF.LOCATION');
  if (country === 'US') return { title, text: text('LBL.CONF.LOCATION_ALL_FEATURE'), isOk: true };
  return {
    title,
    text: text('LBL.CONF.LOCATION_SOME_FEATURE'),
    isOk: isAccepted,
    ...(isAccepted ? { acknowledge: text('LBL.CONF.ACKNOWLEDGE') } : { okWith: text('LBL.CONF.OK_WITH') }),
  };
}

export function emailOf(text: Text, { email, confirmEmail }: Worker): CompatibilityItem {
  const isOk = confirmEmail === 'CONFIRMED' || confirmEmail === '';
  const state = text(isOk ? 'LBL.CONF_PROFILE.CONFIRMED' : 'LBL.CONF_PROFILE.NOT_CONFIRMED');
  return {
    title: text('LBL.CONF_PROFILE.EMAIL'),
    text: `${email} - ${state}`,
    link: '/main/configs/my-profile',
    isOk,
    ...(!isOk && { warning: text('LBL.CONF_PROFILE.PLEASE_CONFIRM'), isCrit: confirmEmail === 'CRITICAL' }),
  };
}

export function tabletEdition(text: Text, { appType }: DeviceInfo): CompatibilityItem[] {
  if (appType !== 'SHOP-TABLET') return [];
  return [{ title: text('LBL.CONF.TABLET'), text: text('LBL.CONF.TABLET_FEATURE'), isOk: true }];
}

export function vehicleHistory(text: Text, link: Integration | null): CompatibilityItem[] {
  if (!link) return [];
  const isPending = !!link.status && link.status !== 'ACTIVE';
  const isAgreed = link.status === 'ACTIVE';
  return [
    {
      title: text('LBL.CONF.CARFAX_CHECK'),
      text: text(isAgreed ? 'LBL.CONF.CARFAX_RESULT_AGREED' : 'LBL.CONF.CARFAX_RESULT_NOT_AGREED'),
      link: '/main/configs/carfax-config',
      isAcknowledge: isPending,
      isCrit: false,
      isOk: !!link.id && !isPending,
    },
  ];
}

export function deviceApps(text: Text, { hardware }: DeviceInfo, known: DeviceInfo[]): CompatibilityItem[] {
  // Browsers on a computer are filed as apps, too.
  if (known.some((device) => device.hardware !== 'DESKTOP')) {
    const link = `${AppConstants.SITE_URL}/downloads.html`;
    return [{ title: text('LBL.CONF.MOBILE'), text: text('LBL.CONF.MOBILE_INSTALLED'), link, isOk: true }];
  }
  if (hardware !== 'DESKTOP') return [];
  return [{ title: text('LBL.CONF.TABLET'), text: text('LBL.CONF.TABLET_INSTALLED'), isOk: true }];
}

export function popups(text: Text, device: DeviceInfo, isAllowed: boolean): CompatibilityItem {
  const title = text('LBL.CONF.ENVIRONMENT');
  if (isAllowed) return { title, text: text('LBL.CONF.POPUPS_ALLOWED'), isOk: true };
  const reason = text(device.browser === 'Chrome' ? 'LBL.CONF.POPUP_ISSUE' : 'LBL.CONF.POPUPS_BLOCKED');
  return { title, text: reason, verify: text('LBL.CONF.VERIFY'), link: getPopupInstructionLink(device), isOk: false };
}

export function pdfViewer(text: Text, isEnabled: boolean): CompatibilityItem {
  const found = text(isEnabled ? 'LBL.CONF.PDF_VIEWER_ENABLED' : 'LBL.CONF.PDF_VIEWER_ENABLE');
  return { title: text('LBL.CONF.ENVIRONMENT'), text: found, isOk: isEnabled };
}

function screenText(text: Text, device: DeviceInfo, size: string): string {
  const { screenResolutionW, screenResolutionH, screenSizeW, screenSizeH, screenColor } = device;
  return [
    `${text('LBL.CONF.SCREEN_SIZE')}: ${screenResolutionW}x${screenResolutionH} (px)`,
    `${text(size)}: ${screenSizeW}x${screenSizeH} (in)`,
    `${text('LBL.CONF.COLOR_DEPTH')}: ${screenColor}`,
  ].join('; ');
}

/** The app serves better there than the page in a phone's browser. */
export function phoneBrowser(text: Text, device: DeviceInfo): CompatibilityItem {
  return {
    title: text('LBL.CONF.DEVICE'),
    text: screenText(text, device, 'LBL.CONF.SCREEN_SIZE'),
    link: storeOf('shopPhone', device.platform === 'Android'),
    warning: text('Please use app for mobile'),
    isOk: false,
    isCrit: true,
  };
}

export function connection(text: Text, { networkIp, responseLast = 0 }: DeviceInfo): CompatibilityItem {
  const isOk = responseLast < SLOWEST_ANSWER;
  const address = networkIp ? `${text('LBL.CONF.NETWORK_IP')}: ${networkIp}; ` : '';
  return {
    title: text('LBL.CONF.CONNECTION'),
    text: `${address}${text('LBL.CONF.RESPONSE_TIME')}: ${responseLast} (ms)`,
    isOk,
    ...(!isOk && { warning: text('LBL.CONF.CHECK_INTERNET_CONNECTION') }),
  };
}

export function application(
  text: Text,
  device: DeviceInfo,
  versions: ReferenceEntry[],
  isAndroid: boolean,
): CompatibilityItem[] {
  const { appType, hardware, platform } = device;
  // A browser runs the version that the server has just sent.
  const appVersion = device.appVersion ?? AppConstants.version;
  const title = text('LBL.CONF.APPLICATION');
  const found = `${text('LBL.CONF.TYPE')}: ${appType}; ${text('LBL.CONF.VERSION')}: ${appVersion}`;
  if (hardware !== 'DESKTOP' && appType === 'SHOP-WEB') {
    const warning = `${text('LBL.CONF.DOWNLOAD_APP_FROM')} ${isAndroid ? 'Google Play' : 'App Store'}`;
    return [{ title, text: found, warning, link: storeOf('shopTablet', isAndroid), isOk: false, isCrit: true }];
  }
  return versions
    .filter(({ code }) => code.replaceAll('_', '-') === appType)
    .map(({ label }) => {
      const result = checkVersion(label.split(', '), appVersion.slice(0, 3));
      if (result === 1) return { title, text: found, isOk: true };
      const warning = text('LBL.CONF.OUTDATED_APP_VERSION');
      const link = storeOf('shopTablet', platform === 'Android');
      return { title, text: found, warning, link, isOk: false, isCrit: result === -1 };
    });
}

export function address(text: Text, shop: Shop): CompatibilityItem {
  const { addressStreet, addressCity, addressState, addressZip, latitude, longtitude } = shop;
  const street = addressStreet ? `${addressStreet}, ` : '';
  return {
    title: text('LBL.CONF.ADDRESS'),
    text: `${text('LBL.CONF.COMPANY_ADDRESS')}: ${street}${addressCity} ${addressState} ${addressZip}`,
    link: '/main/configs/company-profile',
    isOk: !!latitude && !!longtitude,
  };
}

export function workingHours(text: Text, { workHours }: ShopTimetable): CompatibilityItem {
  const isOk = workHours.some(({ openTime, closeTime }) => openTime && closeTime);
  return {
    title: text('LBL.CONF.TIMETABLE'),
    text: text(isOk ? 'LBL.CONF.HAVE_WORKING_HOURS' : 'LBL.CONF.NOT_HAVE_WORKING_HOURS'),
    link: '/main/configs/working-hours',
    isOk,
  };
}

export function machine(text: Text, device: DeviceInfo): CompatibilityItem[] {
  const { browser, browserVersion, platform, platformVersion } = device;
  const screen = { title: text('LBL.CONF.SCREEN'), text: screenText(text, device, 'LBL.CONF.SIZE'), isOk: true };
  const system = {
    title: text('LBL.CONF.PLATFORM'),
    text: `${text('LBL.CONF.OS')}: ${platform} ${platformVersion}`,
    isOk: true,
  };
  if (device.hardware !== 'DESKTOP')
    return [outdated(text, system, device), small(text, screen, device), ...model(text, device)];
  if (browser in POPUP_HELP) return [screen, system];
  const known = `${browser} ${browserVersion}`;
  const warning = text('LBL.CONF.RECOMMENDED_BROWSER');
  return [{ title: text('LBL.CONF.BROWSER'), text: known, warning, isCrit: true, isOk: false }, screen, system];
}

function outdated(text: Text, item: CompatibilityItem, { platform, platformVersion }: DeviceInfo): CompatibilityItem {
  const isOld = parseInt(platformVersion) < OLDEST_SYSTEM[platform];
  return isOld ? { ...item, warning: text('LBL.CONF.OS_OUTDATED'), isOk: false } : item;
}

function small(text: Text, item: CompatibilityItem, { screenDiagonal }: DeviceInfo): CompatibilityItem {
  const diagonal = Number(screenDiagonal);
  if (diagonal >= SMALLEST_TABLET) return item;
  const size = diagonal > 1 ? `; Diagonal: ${diagonal.toFixed(1)} (in)` : '';
  const warning = text('LBL.CONF.USE_APP');
  return { ...item, text: item.text + size, warning, edit: true, isOk: false, isCrit: true };
}

function model(text: Text, device: DeviceInfo): CompatibilityItem[] {
  const { hardwareBrand, hardwareModel, hardwareVersion, hardwareUuid } = device;
  if (!hardwareVersion) return [];
  const name = `${hardwareBrand} ${hardwareModel || hardwareVersion}`;
  return [{ title: text('LBL.CONF.HARDWARE'), text: `${name}; UUID: ${hardwareUuid}`, isOk: true }];
}
