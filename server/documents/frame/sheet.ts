import { createHash } from 'node:crypto';
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import type { FastifyReply } from 'fastify';
import { personName } from '#model/names';
import { type Owner, PLACEHOLDER_OWNER_ID } from '#model/owner';
import { addressLines, phone } from '../../frame/formats.ts';
import { cssString, Markup, markup } from '../../frame/markup.ts';
import type { House, Sheet } from './document.ts';
import { fontFaces } from './fonts.ts';

const style = new Markup(readFileSync(join(import.meta.dirname, 'document.css'), 'utf8'));

/** Whose document it is, and which one. */
export function letterhead({ shop, logo, text }: House, title: string, date: string): Markup {
  const registration = text('LBL.REPORT.INVOICE_CUSTOM.HEADER_REGISTRATION');
  return markup`
<header class="letterhead">
  <div class="shop">
    ${logo && markup`<img src="${logo}" alt="">`}
    <address>
      <strong>${shop.companyName}</strong>
      ${addressLines(shop, shop).join(', ')}<br>
      ${shop.phones
        .map((number) => phone(number, shop))
        .filter(Boolean)
        .join(' · ')}
      ${shop.registrationNumber && markup`<br><small>${registration} ${shop.registrationNumber}</small>`}
    </address>
  </div>
  <div class="title"><h1>${title}</h1><p>${date}</p></div>
</header>`;
}

/** Names and what they stand for; what is unknown is left out. */
export function facts(rows: [name: string, value: Markup | string | null | undefined | false][]): Markup {
  return markup`<dl>${rows.map(([name, value]) => value && markup`<dt>${name}</dt><dd>${value}</dd>`)}</dl>`;
}

/** Nothing for a car that nobody owns. */
export const customerFacts = (owner: Owner | null | undefined, { shop, text }: House) =>
  owner &&
  owner.id !== PLACEHOLDER_OWNER_ID &&
  markup`
  <div>
    <h2>${text('LBL.DOCUMENT.CUSTOMER')}</h2>
    <strong>${personName(owner) || owner.companyName}</strong>
    <p>${phone(owner.phone, shop)}</p>
  </div>`;

/** A page by itself, to be printed, sent or kept: it loads nothing. */
function writePage({ title, about, look, body, house }: Sheet, script: string): string {
  const { shop, language, text } = house;
  const head = cssString([title, ...about].filter(Boolean).join(' · '));
  const foot = cssString([shop.companyName, phone(shop.phones[0], shop)].filter(Boolean).join(' · '));
  const page = cssString(`${text('LBL.REPORT.INVOICE_CUSTOM.FOOTER_PAGE')} `);
  const margins = new Markup(`
@page {
  @top-left { content: ${head} }
  @bottom-left { content: ${foot} }
  @bottom-right { content: ${page} counter(page) ' / ' counter(pages) }
}
@page :first { @top-left { content: '' } }`);
  return markup`<!doctype html>
<html lang="${language}">
<head>
<meta charset="utf-8">
<meta name="viewport" content="width=device-width">
<link rel="icon" href="data:,">
<title>${title} · ${shop.companyName}</title>
<style>${style}${margins}${fontFaces(body.text)}</style>
</head>
<body class="${look}"><main>${body}</main>${script && markup`<script>${new Markup(script)}</script>`}</body>
</html>`.text;
}

/** As the header writes it. */
export function fileName(name: string): string {
  // A field may have cut a character in half; this mends it.
  const whole = Buffer.from(name).toString();
  return `filename*=UTF-8''${encodeURIComponent(whole).replace(/['()*]/g, '')}`;
}

/** Tells the page's own address that somebody prints it. */
const WATCH = "addEventListener('beforeprint', () => navigator.sendBeacon(location.href))";
const watching = `; script-src 'sha256-${createHash('sha256').update(WATCH).digest('base64')}'; connect-src 'self'`;

/** `isWatched`: the shop wants to know whether it was printed. */
export function sendSheet(reply: FastifyReply, sheet: Sheet, isFile: boolean, isWatched = false): FastifyReply {
  const rules = "default-src 'none'; style-src 'unsafe-inline'; img-src data:; font-src data:";
  return reply
    .headers({
      'cache-control': 'no-store',
      'content-security-policy': isWatched ? rules + watching : rules,
      'referrer-policy': 'no-referrer',
      ...(isFile ? { 'content-disposition': `attachment; ${fileName(`${sheet.title}.html`)}` } : {}),
    })
    .type('text/html; charset=utf-8')
    .send(writePage(sheet, isWatched ? WATCH : ''));
}
