import type { FastifyRequest } from 'fastify';
import { notFound } from '../frame/failure.ts';
import type { OutgoingMessage } from '../frame/outbox.ts';
import type { Resource } from '../frame/resource.ts';

const STYLE = `
  body { max-width: 48rem; margin: 2rem auto; padding: 0 1rem; font: 1rem/1.5 system-ui, sans-serif; color-scheme: light dark }
  article { border-top: 1px solid #8884; padding: 1rem 0 }
  h2 { margin: 0; font-size: 1rem }
  p { margin: .25rem 0 0; white-space: pre-wrap; overflow-wrap: anywhere }
  small { opacity: .7 }`;

const mediaNames = { SMS: 'SMS', EMAIL: 'E-mail', PUSH_NTF: 'Push' } satisfies Record<
  OutgoingMessage['mediaType'],
  string
>;

/**
 * Temporary passcodes stand here, so a sign-in is not enough to read them: only who sits at the server's own machine
 * and could open its database as well.
 */
function isAtServer({ ip, hostname }: FastifyRequest): boolean {
  return /^(::ffff:)?127\.|^::1$/.test(ip) && /^(localhost|127(\.\d+){3}|\[?::1\]?)$/.test(hostname);
}

const resource: Resource = ({ page, outbox, settings }) => {
  page('/outbox', (request, reply) => {
    if (!settings.testMode && !isAtServer(request)) throw notFound();
    const articles = outbox.latest.map(
      ({ mediaType, to, subject, text, time }) => `<article>
  <h2>${mediaNames[mediaType]} to ${escape(to)}</h2>
  <small>${new Date(time).toLocaleString('en')}</small>
  ${subject ? `<p><strong>${escape(subject)}</strong></p>` : ''}
  <p>${escape(text)}</p>
</article>`,
    );
    return reply
      .headers({
        'cache-control': 'no-store',
        'content-security-policy': "default-src 'none'; style-src 'unsafe-inline'",
      })
      .type('text/html; charset=utf-8').send(`<!doctype html>
<html lang="en">
<meta name="viewport" content="width=device-width">
<title>Outbox</title>
<style>${STYLE}</style>
<h1>Outbox</h1>
${articles.join('\n') || '<p>No message has been sent since the server was started.</p>'}
</html>`);
  });
};
export default resource;

const entities: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;', '"': '&quot;', "'": '&#39;' };

function escape(text: string): string {
  return text.replace(/[&<>"']/g, (character) => entities[character]);
}
