import { networkInterfaces } from 'node:os';

/** Only this machine knows itself by it. */
export const isOwnName = (host: string): boolean => /^(localhost|127\.[\d.]+|\[?::1\]?)$/.test(host);

/** By which tablets and phones in the same network reach this machine. */
export const networkAddress = (): string | undefined =>
  Object.values(networkInterfaces())
    .flatMap((addresses) => addresses ?? [])
    .find(({ family, internal }) => family === 'IPv4' && !internal)?.address;
