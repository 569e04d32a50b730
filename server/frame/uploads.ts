import type { IncomingMessage } from 'node:http';
import type { FastifyInstance } from 'fastify';

/** In milliseconds: however slow a line is, something of a long video comes in each. */
const STANDSTILL = 60_000;
const LOOK = 5000;
/** From one address, which a whole shop may share. */
const MOST_OPEN = 50;

interface Upload {
  request: IncomingMessage;
  sender: string;
  received: number;
  /** When something last came, by a clock that nobody sets. */
  time: number;
}

const isOpen = ({ request }: Upload) => !request.complete && !request.destroyed;

/** Ends what nobody goes on sending: as much as has come of it stays in memory. */
export function watchUploads(app: FastifyInstance): void {
  let uploads: Upload[] = [];

  const timer = setInterval(() => {
    uploads = uploads.filter(isOpen);
    for (const upload of uploads) {
      const { bytesRead } = upload.request.socket;
      if (bytesRead > upload.received) Object.assign(upload, { received: bytesRead, time: performance.now() });
      else if (performance.now() - upload.time >= STANDSTILL) upload.request.destroy();
    }
  }, LOOK).unref();
  app.addHook('onClose', (_app, done) => {
    clearInterval(timer);
    done();
  });

  app.addHook('onRequest', ({ raw: request, headers, ip: sender }, _reply, done) => {
    if (Number(headers['content-length']) || headers['transfer-encoding']) {
      uploads = uploads.filter(isOpen);
      uploads.push({ request, sender, received: request.socket.bytesRead, time: performance.now() });
      const own = uploads.filter((upload) => upload.sender === sender);
      // What has stood still the longest gives way: the client sends it again.
      if (own.length > MOST_OPEN) own.sort((one, other) => one.time - other.time)[0].request.destroy();
    }
    done();
  });
}
