import { AsyncLocalStorage } from 'node:async_hooks';
import type { IncomingHttpHeaders } from 'node:http';

interface Work {
  /** The worker who has asked for it. */
  caller?: number;
  /** It asks for more than an answer. */
  isChange?: boolean;
  /** When that was, if it has waited on a device since. */
  moment?: number;
}

/** Goes with a request's work, whatever that waits for. */
export const atWork = new AsyncLocalStorage<Work>();

/** In milliseconds: what arrives sooner is done now, as far as anybody can tell. */
const AT_ONCE = 2000;
/** In milliseconds: no client keeps for longer what it could not send. */
const LONGEST_WAIT = 14 * 86_400_000;

/** By the server's clock, as far as the device knew it: its own may have been set since. */
export function momentOf(headers: IncomingHttpHeaders, now = Date.now()): number | undefined {
  const [done, deviceTime] = [headers['done-at'], headers['device-time']].map(Number);
  const moment = done > now ? done - (deviceTime - now) : done;
  return moment < now - AT_ONCE && moment > now - LONGEST_WAIT ? moment : undefined;
}
