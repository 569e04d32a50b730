import { randomBytes } from 'node:crypto';

/** Every setting of the local server, read from the environment. */
export interface Settings {
  /** The local machine only, unless told otherwise. */
  host: string;
  port: number;
  /** By which customers reach it, such as https://shop.example; else that of the machine in its network. */
  address: string;
  /** The address of a proxy in front, or several with commas: whom it speaks for, it says itself. */
  proxy: string;
  brokerPort: number;
  /** Database file; ":memory:" keeps nothing. */
  data: string;
  /** In megabytes: what the files of one shop may take. No real one comes near. */
  shopFiles: number;
  /** Folder of the built client. */
  client: string;
  /** Key for secrets that must be read back, such as supplier passwords; made at the first start when not given. */
  secret: string;
  /** Passcode of the demonstration shop's workers. */
  demoPasscode: string;
  /** Opens the page of the messages that would leave the house; new at every start when not given. */
  outboxKey: string;
  /** Answers codes that otherwise only leave by message. For tests of the client. */
  testMode: boolean;
  /** Suppliers in a bad mood (SLOW, SILENT, FAILING, TWICE), to see what a part search makes of them: "NAPA=SLOW". */
  suppliers: string;
}

const environment = process.env;

export const settings: Settings = {
  host: environment.KORVEX_HOST ?? '127.0.0.1',
  address: environment.KORVEX_ADDRESS ?? '',
  port: Number(environment.KORVEX_PORT ?? 8080),
  proxy: environment.KORVEX_PROXY ?? '',
  brokerPort: Number(environment.KORVEX_BROKER_PORT ?? 1884),
  data: environment.KORVEX_DATA ?? '.korvex/korvex.db',
  shopFiles: Number(environment.KORVEX_SHOP_FILES_MB ?? 50_000),
  client: environment.KORVEX_CLIENT ?? 'dist',
  secret: environment.KORVEX_SECRET ?? '',
  demoPasscode: environment.KORVEX_DEMO_PASSCODE ?? 'northside',
  outboxKey: environment.KORVEX_OUTBOX_KEY || randomBytes(18).toString('base64url'),
  testMode: environment.KORVEX_TEST_MODE === 'true',
  suppliers: environment.KORVEX_SUPPLIERS ?? '',
};
