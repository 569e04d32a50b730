import type { FastifyReply, FastifyRequest } from 'fastify';

// Many people may share an address: a device that somebody has signed in on is known by a sign of its own.

const COOKIE = /(?:^|;\s*)DEVICE=([A-Za-z0-9]+)/;
/** In seconds: no browser keeps one for longer. */
const KEPT = 400 * 86_400;

export const deviceOf = ({ headers }: Pick<FastifyRequest, 'headers'>): string | undefined =>
  COOKIE.exec(headers.cookie ?? '')?.[1];

export function signDevice(reply: FastifyReply, device: string): void {
  reply.header('set-cookie', `DEVICE=${device}; Path=/; HttpOnly; SameSite=Lax; Max-Age=${KEPT}`);
}
