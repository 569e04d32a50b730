import { existsSync } from 'node:fs';
import { resolve } from 'node:path';
import fastifyStatic from '@fastify/static';
import type { FastifyInstance } from 'fastify';
import type { Settings } from '../settings.ts';

/** Built files carry a hash of their content in their names, so they never change; assets don't. */
const HASHED = /-[\w-]{8}\.\w+(\.br)?$/;

/** The built client, from the files that the build compressed. */
export function serveClient(app: FastifyInstance, settings: Settings): void {
  const root = resolve(settings.client);
  if (!existsSync(root)) return;
  void app.register(fastifyStatic, {
    root,
    preCompressed: true,
    cacheControl: false,
    setHeaders: (reply, path) => {
      reply.header(
        'cache-control',
        HASHED.test(path) && !path.includes('/assets/') ? 'public, max-age=31536000, immutable' : 'no-cache',
      );
    },
  });
  // Whoever saves data fetches what is opened, and nothing ahead.
  app.get('/files.json', ({ headers }, reply) =>
    headers['save-data'] === 'on' ? reply.send([]) : reply.sendFile('files.json'),
  );
}
