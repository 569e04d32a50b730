import { existsSync } from 'node:fs';
import { resolve } from 'node:path';
import fastifyStatic from '@fastify/static';
import type { FastifyInstance } from 'fastify';
import type { Settings } from '../settings.ts';

/** Files whose names carry a hash of their content never change. */
const HASHED = /-[A-Z0-9]{8}\.\w+(\.br)?$/;

/** The built client, from the files that the build compressed. */
export function serveClient(app: FastifyInstance, settings: Settings): void {
  const root = resolve(settings.client);
  if (!existsSync(root)) return;
  void app.register(fastifyStatic, {
    root,
    preCompressed: true,
    cacheControl: false,
    setHeaders: (reply, path) => {
      reply.header('cache-control', HASHED.test(path) ? 'public, max-age=31536000, immutable' : 'no-cache');
    },
  });
}
