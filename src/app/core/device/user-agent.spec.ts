import { isPhoneOrTablet, readBrowser, readPlatform } from './user-agent';

const APPLE = 'AppleWebKit/605.1.15 (KHTML, like Gecko)';
const CHROME = 'AppleWebKit/537.36 (KHTML, like Gecko) Chrome/139.0.0.0';

const cases = {
  [`Mozilla/5.0 (Windows NT 10.0; Win64; x64) ${CHROME} Safari/537.36`]: 'Chrome 139.0.0.0, Windows 10',
  [`Mozilla/5.0 (Linux; Android 10; K) ${CHROME} Mobile Safari/537.36`]: 'Chrome 139.0.0.0, Android 10, phone',
  [`Mozilla/5.0 (Macintosh; Intel Mac OS X 10_15_7) ${APPLE} Version/18.5 Safari/605.1.15`]:
    'Safari 18.5, Mac OS X 10_15_7',
  [`Mozilla/5.0 (iPhone; CPU iPhone OS 18_5 like Mac OS X) ${APPLE} Version/18.5 Mobile/15E148 Safari/604.1`]:
    'Safari 18.5, iOS 18.5.0, phone',
  'Mozilla/5.0 (X11; Linux x86_64; rv:141.0) Gecko/20100101 Firefox/141.0': 'Firefox 141.0, Linux -',
  'Mozilla/5.0 (Windows NT 6.3; WOW64; Trident/7.0; rv:11.0) like Gecko':
    'Microsoft Internet Explorer 11.0, Windows 8.1',
  'Opera/9.80 (Windows NT 5.2) Presto/2.12.388 Version/12.16': 'Opera 12.16, Windows Server 2003',
  'Mozilla/5.0 (Unheard) Lynxish/2.1;beta': 'Lynxish 2.1, - -',
  'Mozilla/5.0 (Unheard of)': 'Netscape 5, - -',
};

it.each(Object.entries(cases))('%s', (userAgent, expected) => {
  const texts = { userAgent, appName: 'Netscape', appVersion: userAgent.slice(userAgent.indexOf('/') + 1) };
  const { browser, browserVersion } = readBrowser(texts);
  const { platform, platformVersion } = readPlatform(texts);
  const phone = isPhoneOrTablet(texts) ? ', phone' : '';
  expect(`${browser} ${browserVersion}, ${platform} ${platformVersion}${phone}`).toBe(expected);
});
