/** One known deployment of the client: where its server is and what it offers. */
export interface AppSettings {
  type: 'PROD' | 'QA' | 'DEV' | 'DEV_DEBUG' | 'DEV_75_DEBUG' | 'DEV_76_DEBUG' | 'LOCAL_DEV';
  /** Server base without a closing slash; empty means the page's own origin. */
  urlREST: string;
  absoluteUrl: string;
  /** Broker of the live notifications. */
  urlNotification: { host: string; port: number };
  /** The server's own: the links hold a customer's token, which no other host may see. */
  urlShortener: string;
  SquareId: string;
  isZopimShowForDebug: boolean;
  isCarfax: boolean;
  isSpecification: boolean;
  version: string;
  /** Accounts of our own tests: their e-mail codes are filled in, where the server gives them away. */
  testAccountEmails: readonly string[];
  /** Attribute that the maker's browser extension sets on the root element. */
  extensionText: string;
}

const PRODUCTION_HOST = 'app.korvex.example';
const TEST_HOST = 'test.korvex.example';
const pageOrigin = globalThis.location?.origin ?? '';
const pageHost = globalThis.location?.hostname ?? '';

type Profile = Pick<AppSettings, 'type' | 'urlREST' | 'isZopimShowForDebug' | 'isCarfax'> & {
  absoluteUrl?: string;
  brokerHost: string;
};

const profiles: Record<string, Profile> = {
  // Served by the production host itself, which is also the broker.
  PROD_WEB: {
    type: 'PROD',
    urlREST: '',
    absoluteUrl: pageOrigin,
    brokerHost: pageHost,
    isZopimShowForDebug: false,
    isCarfax: false,
  },
  PROD_PA3: {
    type: 'PROD',
    urlREST: 'https://app3.korvex.example',
    brokerHost: PRODUCTION_HOST,
    isZopimShowForDebug: false,
    isCarfax: false,
  },
  PROD_APP: {
    type: 'PROD',
    urlREST: `https://${PRODUCTION_HOST}`,
    brokerHost: PRODUCTION_HOST,
    isZopimShowForDebug: true,
    isCarfax: false,
  },
  QA: {
    type: 'QA',
    urlREST: `https://${TEST_HOST}`,
    brokerHost: TEST_HOST,
    isZopimShowForDebug: false,
    isCarfax: true,
  },
  QA3: {
    type: 'QA',
    urlREST: 'https://test3.korvex.example',
    brokerHost: TEST_HOST,
    isZopimShowForDebug: true,
    isCarfax: true,
  },
  DEV: {
    type: 'DEV',
    urlREST: 'http://dev.korvex.example:8080',
    brokerHost: TEST_HOST,
    isZopimShowForDebug: false,
    isCarfax: true,
  },
  DEV_DEBUG: {
    type: 'DEV_DEBUG',
    urlREST: 'http://dev.korvex.example:8181',
    brokerHost: TEST_HOST,
    isZopimShowForDebug: true,
    isCarfax: true,
  },
  DEV_75_DEBUG: {
    type: 'DEV_75_DEBUG',
    urlREST: 'http://dev75.korvex.example:8080',
    brokerHost: TEST_HOST,
    isZopimShowForDebug: false,
    isCarfax: true,
  },
  DEV_76_DEBUG: {
    type: 'DEV_76_DEBUG',
    urlREST: 'http://dev76.korvex.example:8080',
    brokerHost: TEST_HOST,
    isZopimShowForDebug: false,
    isCarfax: true,
  },
  LOCAL_DEV: {
    type: 'LOCAL_DEV',
    urlREST: 'http://localhost:8080',
    brokerHost: TEST_HOST,
    isZopimShowForDebug: false,
    isCarfax: true,
  },
};

function settingsOf({ brokerHost, ...profile }: Profile): AppSettings {
  return {
    absoluteUrl: profile.urlREST,
    ...profile,
    urlNotification: { host: brokerHost, port: 1884 },
    urlShortener: `${profile.urlREST || pageOrigin}/deze-ravo/`,
    SquareId: 'sq0idpKorvexLocal00000',
    isSpecification: true,
    version: `P-12.2.200810 ${profile.type}`,
    testAccountEmails: [],
    extensionText: 'korvex-opener-extension-installed',
  };
}

export const appSettings = settingsOf(profiles[typeof PROFILE === 'string' ? PROFILE : 'PROD_WEB']);
