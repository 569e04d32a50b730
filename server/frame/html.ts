import { createHash } from 'node:crypto';
import type { FastifyReply, FastifyRequest } from 'fastify';
import { languageOf, translator } from './labels.ts';

const STYLE = `
  body { max-width: 40rem; margin: 2rem auto; padding: 0 1rem; font: 1rem/1.5 system-ui, sans-serif; color-scheme: light dark }
  article { margin: 1rem 0; padding: .75rem 1rem; border: 1px solid #8884; border-radius: .5rem }
  article p { margin: 0; white-space: pre-wrap; overflow-wrap: anywhere }
  h2 { margin: 0; font-size: 1rem }
  small { opacity: .7 }
  textarea { box-sizing: border-box; width: 100%; font: inherit }
  button { min-height: 2.75rem; padding: 0 1.25rem; font: inherit }`;

const entities: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;', '"': '&quot;', "'": '&#39;' };

export function escapeHtml(text: unknown): string {
  return String(text ?? '').replace(/[&<>"']/g, (character) => entities[character]);
}

/** A whole page, whose address nobody else learns. No script runs in it but the one that is named. */
export function sendDocument(reply: FastifyReply, document: string, script?: string): FastifyReply {
  const hash = script && createHash('sha256').update(script).digest('base64');
  const scripts = hash ? `; script-src 'sha256-${hash}'; connect-src 'self'` : '';
  return reply
    .headers({
      'cache-control': 'no-store',
      'content-security-policy':
        "default-src 'none'; style-src 'unsafe-inline'; img-src 'self' data:; form-action 'self'" + scripts,
      'referrer-policy': 'no-referrer',
    })
    .type('text/html; charset=utf-8')
    .send(document);
}

/** A plain page; `body` is markup, `title` text. */
export function sendPage(reply: FastifyReply, title: string, body: string): FastifyReply {
  return sendDocument(
    reply,
    `<!doctype html>
<html lang="en">
<meta name="viewport" content="width=device-width">
<title>${escapeHtml(title)}</title>
<style>${STYLE}</style>
<h1>${escapeHtml(title)}</h1>
${body}
</html>`,
  );
}

/** Behind a link that is too old, or to something deleted. */
export function sendGone(request: FastifyRequest, reply: FastifyReply): FastifyReply {
  const text = translator(languageOf(request));
  return sendPage(reply.code(404), text('LBL.DOCUMENT.GONE'), `<p>${text('LBL.DOCUMENT.GONE_ASK')}</p>`);
}

/** The field of a form sent as plain text. */
export function formText(body: unknown, field: string): string {
  const text = typeof body === 'string' ? body : '';
  return text.startsWith(`${field}=`) ? text.slice(field.length + 1).trim() : '';
}
