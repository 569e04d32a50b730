import { networkInterfaces } from 'node:os';
import { type Settings, settings } from '../settings.ts';

/** Only this machine knows itself by it. */
export const isOwnName = (host: string): boolean => /^(localhost|127\.[\d.]+|\[?::1\]?)$/.test(host);

/** By which tablets and phones in the same network reach this machine. */
export const networkAddress = (): string | undefined =>
  Object.values(networkInterfaces())
    .flatMap((addresses) => addresses ?? [])
    .find(({ family, internal }) => family === 'IPv4' && !internal)?.address;

/** Where somebody on another device finds what this one has at `origin`: its own name leads nowhere there. */
export function reachableAt(
  origin: string,
  { host: listened, address }: Pick<Settings, 'host' | 'address'> = settings,
): string {
  if (address) return address.replace(/\/+$/, '');
  const { protocol, hostname, port } = new URL(origin);
  const reached = isOwnName(hostname) && !isOwnName(listened) ? (networkAddress() ?? hostname) : hostname;
  return `${protocol}//${reached}${port && `:${port}`}`;
}
