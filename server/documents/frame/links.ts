import type { FastifyRequest } from 'fastify';
import { reachableAt } from '../../frame/network.ts';
import type { Secrets } from '../../frame/secrets.ts';
import { CustomerKeys } from '../../rules/customer-keys.ts';
import type { Settings } from '../../settings.ts';
import type { Asked, Records } from './document.ts';

const DAY = 86_400_000;
export const LINKS = '/document/';
/** Where the invoice of a repair is opened. */
export const INVOICE = '/worker/invoice/view';
/** For a customer. */
export const DAYS_TO_READ = 365;

type Sealed = Asked & { until: number };

/** The address of one document, for whoever has it: on paper or in a letter it opens nothing else. */
export function linkTo(asked: Asked, secrets: Secrets, days: number): string {
  return LINKS + secrets.seal({ ...asked, until: Date.now() + days * DAY } satisfies Sealed);
}

export function openLink(link: string, records: Pick<Records, 'store' | 'secrets'>): Asked | undefined {
  const sealed = records.secrets.unseal<Sealed>(link);
  if (!sealed || sealed.until <= Date.now()) return undefined;
  // Only links for customers name them.
  const isEnded = sealed.until - DAYS_TO_READ * DAY < new CustomerKeys(records).since(sealed.ownerId);
  return isEnded ? undefined : sealed;
}

/** With the server that was asked, for the same device. */
export const fullAddress = ({ protocol, host }: Pick<FastifyRequest, 'protocol' | 'host'>, path: string) =>
  `${protocol}://${host}${path}`;

/** For a letter: whoever gets it is on another device. */
export const letterAddress = (
  { protocol, host }: Pick<FastifyRequest, 'protocol' | 'host'>,
  path: string,
  reached?: Pick<Settings, 'host' | 'address'>,
) => reachableAt(`${protocol}://${host}`, reached) + path;
