import type { FastifyReply, FastifyRequest } from 'fastify';
import { randomText } from './access.ts';
import { denied } from './failure.ts';

const COOKIE = /(?:^|;\s*)XSRF-TOKEN=([A-Za-z0-9]+)/;

/**
 * A page of another site can send a request here, but can't read our cookie: whoever changes something
 * must repeat it in a header.
 */
export function checkOrigin(request: FastifyRequest, reply: FastifyReply): void {
  const cookie = COOKIE.exec(request.headers.cookie ?? '')?.[1];
  if (!cookie) giveCookie(reply);
  if (request.method !== 'GET' && (!cookie || request.headers['x-xsrf-token'] !== cookie)) throw denied();
}

function giveCookie(reply: FastifyReply): void {
  reply.header('set-cookie', `XSRF-TOKEN=${randomText(32)}; Path=/; SameSite=Lax; Max-Age=31536000`);
}
