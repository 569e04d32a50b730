import type { DeviceInfo } from '#model/device';

/** What a browser tells of itself. */
export type BrowserTexts = Pick<Navigator, 'userAgent' | 'appName' | 'appVersion'>;

/** In order of trial, since most browsers also name the ones they are like. */
const browsers: { word: string; name: string; versionAfter: string[] }[] = [
  { word: 'OPR', name: 'Opera', versionAfter: ['OPR/'] },
  { word: 'Edge', name: 'Microsoft Edge', versionAfter: ['Edge/'] },
  { word: 'MSIE', name: 'Microsoft Internet Explorer', versionAfter: ['MSIE '] },
  { word: 'Chrome', name: 'Chrome', versionAfter: ['Chrome/'] },
  { word: 'Safari', name: 'Safari', versionAfter: ['Version/', 'Safari/'] },
  { word: 'Firefox', name: 'Firefox', versionAfter: ['Firefox/'] },
  { word: 'Trident/', name: 'Microsoft Internet Explorer', versionAfter: ['rv:'] },
  { word: 'Opera', name: 'Opera', versionAfter: ['Version/', 'Opera/'] },
];

const systems: [name: string, pattern: RegExp][] = [
  ['Windows 10', /Windows 10.0|Windows NT 10.0/],
  ['Windows 8.1', /Windows 8.1|Windows NT 6.3/],
  ['Windows 8', /Windows 8|Windows NT 6.2/],
  ['Windows 7', /Windows 7|Windows NT 6.1/],
  ['Windows Vista', /Windows NT 6.0/],
  ['Windows Server 2003', /Windows NT 5.2/],
  ['Windows XP', /Windows NT 5.1|Windows XP/],
  ['Windows 2000', /Windows NT 5.0|Windows 2000/],
  ['Windows ME', /Win 9x 4.90|Windows ME/],
  ['Windows 98', /Windows 98|Win98/],
  ['Windows 95', /Windows 95|Win95|Windows_95/],
  ['Windows NT 4.0', /Windows NT 4.0|WinNT4.0|WinNT|Windows NT/],
  ['Windows CE', /Windows CE/],
  ['Windows 3.11', /Win16/],
  ['Android', /Android/],
  ['Open BSD', /OpenBSD/],
  ['Sun OS', /SunOS/],
  ['Linux', /Linux|X11/],
  ['iOS', /iPhone|iPad|iPod/],
  ['Mac OS X', /Mac OS X/],
  ['Mac OS', /MacPPC|MacIntel|Mac_PowerPC|Macintosh/],
  ['QNX', /QNX/],
  ['UNIX', /UNIX/],
  ['BeOS', /BeOS/],
  ['OS/2', /OS\/2/],
  ['Search Bot', /nuhk|Googlebot|Yammybot|Openbot|Slurp|MSNBot|Ask Jeeves\/Teoma|ia_archiver/],
];

export function readBrowser(texts: BrowserTexts): Pick<DeviceInfo, 'browser' | 'browserVersion'> {
  const { name, version } = nameAndVersion(texts);
  const short = version.split(/[; )]/)[0];
  return { browser: name, browserVersion: /^\d/.test(short) ? short : String(parseFloat(texts.appVersion)) };
}

function nameAndVersion({ userAgent, appName }: BrowserTexts): { name: string; version: string } {
  const known = browsers.find(({ word }) => userAgent.includes(word));
  if (known) {
    const before = known.versionAfter.find((text) => userAgent.includes(text));
    return { name: known.name, version: before ? userAgent.slice(userAgent.indexOf(before) + before.length) : '' };
  }
  // An unknown one usually names itself last: "Name/version".
  const [, name, version] = /([^ ]*)\/([^ /]*)$/.exec(userAgent) ?? [];
  return { name: /\p{L}/u.test(name ?? '') ? name : appName, version: version ?? '' };
}

export function readPlatform({
  userAgent,
  appVersion,
}: BrowserTexts): Pick<DeviceInfo, 'platform' | 'platformVersion'> {
  const platform = systems.find(([, pattern]) => pattern.test(userAgent))?.[0] ?? '-';
  if (platform.startsWith('Windows ')) return { platform: 'Windows', platformVersion: platform.slice(8) };
  return { platform, platformVersion: platformVersion(platform, userAgent, appVersion) ?? '-' };
}

function platformVersion(platform: string, userAgent: string, appVersion: string): string | undefined {
  if (platform === 'Mac OS X') return /Mac OS X (10[._\d]+)/.exec(userAgent)?.[1];
  if (platform === 'Android') return /Android ([._\d]+)/.exec(userAgent)?.[1];
  if (platform !== 'iOS') return undefined;
  const [, major, minor, patch = '0'] = /OS (\d+)_(\d+)_?(\d+)?/.exec(appVersion) ?? [];
  return major && `${major}.${minor}.${patch}`;
}

export function isPhoneOrTablet({ appVersion }: BrowserTexts): boolean {
  return /Mobile|mini|Fennec|Android|iPad|iPod|iPhone/.test(appVersion);
}
