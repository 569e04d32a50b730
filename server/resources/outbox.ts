import type { FastifyRequest } from 'fastify';
import { notFound } from '../frame/failure.ts';
import { escapeHtml, sendPage } from '../frame/html.ts';
import type { OutgoingMessage } from '../frame/outbox.ts';
import type { Resource } from '../frame/resource.ts';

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
<h2>${mediaNames[mediaType]} to ${escapeHtml(to)}</h2>
<small>${new Date(time).toLocaleString('en')}</small>
${subject ? `<p><strong>${escapeHtml(subject)}</strong></p>` : ''}
<p>${escapeHtml(text)}</p>
</article>`,
    );
    return sendPage(
      reply,
      'Outbox',
      articles.join('\n') || '<p>No message has been sent since the server was started.</p>',
    );
  });
};
export default resource;
