import { createHash } from 'node:crypto';
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import type { FastifyRequest } from 'fastify';
import { isLabor, isText } from '#model/line-kinds';
import type { ChatMessage } from '#model/chat';
import type { VehicleInspection } from '#model/inspection';
import type { MediaAttachment } from '#model/media';
import type { Repair, RepairItem } from '#model/repair';
import { isOpenOrder, isQuote } from '#model/repair-status';
import { isReached, isWithoutHours } from '#model/status-moves';
import { Failure } from '../frame/failure.ts';
import { callable, count, figure, fineFigure, money, unitPrice } from '../frame/formats.ts';
import { languageOf, type Translate, translator } from '../frame/labels.ts';
import { amountOf, type Block, blocksOf, groupNotesOf, isOpen, noteOf, titleOf } from '../frame/lines.ts';
import { Markup, markup } from '../frame/markup.ts';
import { duesOf, sumsOf } from '../frame/sums.ts';
import { findingsOf } from '../rules/inspections.ts';
import { carName } from '../rules/letters.ts';
import type { House } from './frame/document.ts';

export interface CustomerPage {
  house: House;
  repair: Repair;
  messages: ChatMessage[];
  photos: MediaAttachment[];
  inspections: VehicleInspection[];
  /** What came with the messages. */
  files: MediaAttachment[];
  /** Where it is opened. */
  address: string;
  /** How long a quote holds, in milliseconds. */
  lifetime: number;
  /** A message is taken once, however often its form arrives. */
  formId: string;
}

export const LONGEST_MESSAGE = 2000;
/** Where the page opens for whoever has just written. */
export const NEWEST = 'newest';
const style = new Markup(readFileSync(join(import.meta.dirname, 'customer-page.css'), 'utf8'));
export const customerScript = readFileSync(join(import.meta.dirname, 'customer-page.js'), 'utf8');
const icon = (name: string) => {
  const file = `../../node_modules/@material-symbols/svg-400/outlined/${name}.svg`;
  return new Markup(readFileSync(join(import.meta.dirname, file), 'utf8').replace('<svg', '<svg aria-hidden="true"'));
};
const [callIcon, sendIcon] = ['call', 'send'].map(icon);

/** For a customer whose repair was deleted, or whose car was sold. */
export const noPage = (request: FastifyRequest) =>
  new Failure(404, 'SYSTEM.ERROR', 'NOT_FOUND', translator(languageOf(request))('LBL.CUSTOMER_PAGE.GONE'));

/**
 * What a customer opens from a message: made for a phone. It works without its script, too. `state` tells whether
 * something else is to be shown.
 */
export function customerPage(page: CustomerPage): { html: string; state: string } {
  const { shop, logo, text, language } = page.house;
  const title = text('LBL.CUSTOMER_PAGE.TITLE', { vehicle: carName(page.repair.vehicle, text) });
  const phone = callable(shop.phones[0], shop);
  const content = markup`${summary(page, title)}${results(page)}${photoList(page)}${work(page)}${conversation(page)}`;
  const state = createHash('sha256').update(content.text).digest('base64url');
  const { text: html } = markup`<!doctype html>
<html lang="${language}">
<head>
<meta charset="utf-8">
<meta name="viewport" content="width=device-width">
<link rel="icon" href="data:,">
<meta name="robots" content="noindex">
<title>${title} · ${shop.companyName}</title>
<style>${style}</style>
</head>
<body>
<header class="shop">
  <div>
    ${logo && markup`<img src="${logo}" alt="">`}
    <strong>${shop.companyName}</strong>
    ${phone && markup`<a class="call" href="tel:${phone}">${callIcon}${text('LBL.CUSTOMER_PAGE.CALL')}</a>`}
  </div>
</header>
<main data-state="${state}">${content}${answer(page)}</main>
<script>${new Markup(customerScript)}</script>
</body>
</html>`;
  return { html, state };
}

function summary({ house, repair, lifetime }: CustomerPage, title: string): Markup {
  const { shop, text, dates } = house;
  const started = repair.timeStarted ?? Date.now();
  const about = { number: repair.invoice || repair.id, date: dates.long(started) };
  const until = lifetime ? text('LBL.CUSTOMER_PAGE.VALID_UNTIL', { date: dates.long(started + lifetime) }) : '';
  return markup`
<section class="summary">
  <h1>${title}</h1>
  <p>${text(`LBL.CUSTOMER_PAGE.${isQuote(repair) ? 'QUOTE' : 'ORDER'}`, about)}</p>
  <p class="price">
    ${!!repair.totalAmount && markup`<strong>${money(repair.totalAmount, shop)}</strong>`}
    <small>${isQuote(repair) ? until : text(`REPAIR.STATUS.${repair.status}`)}</small>
  </p>
</section>`;
}

/** What is urgent or will be soon; the rest is behind the link. */
function results({ house: { text }, inspections, address }: CustomerPage): Markup | undefined {
  if (!inspections.length) return undefined;
  const result = (inspection: VehicleInspection) => {
    const findings = findingsOf(inspection, text);
    const lists = Object.entries({ URGENT: 'R', SOON: 'Y' }).map(([title, mark]) => {
      const names = findings.filter((finding) => finding.mark === mark).map(({ name }) => markup`<li>${name}</li>`);
      return !!names.length && markup`<h3>${text(`LBL.LETTER.${title}`)}</h3><ul>${names}</ul>`;
    });
    const link = `${address}/inspection/${inspection.id}`;
    return markup`${lists}<p><a href="${link}">${text('LBL.CUSTOMER_PAGE.WHOLE_INSPECTION')}</a></p>`;
  };
  return markup`
<section class="results card"><h2>${text('LBL.CUSTOMER_PAGE.INSPECTION')}</h2>${inspections.map(result)}</section>`;
}

/** Such as "PDF 2". */
function nameOf({ descTitle, mediaType, sequenceNum }: MediaAttachment, text: Translate): string {
  if (descTitle) return descTitle;
  const kind = mediaType === 'pdf' ? 'PDF' : text(`LBL.MEDIA.KIND.${mediaType.toUpperCase()}`);
  return [kind[0].toUpperCase() + kind.slice(1), sequenceNum].filter(Boolean).join(' ');
}

function photoList({ photos, house }: CustomerPage): Markup | undefined {
  if (!photos.length) return undefined;
  const figures = photos.map(
    (photo) => markup`
<li><figure>
  <a href="${photo.fileLocation}"><img src="${photo.thumbnail ?? photo.fileLocation}" alt="${nameOf(photo, house.text)}"></a>
  ${photo.descTitle && markup`<figcaption>${photo.descTitle}</figcaption>`}
</figure></li>`,
  );
  return markup`
<section class="photos card"><h2>${house.text('LBL.CUSTOMER_PAGE.PHOTOS')}</h2><ul>${figures}</ul></section>`;
}

// The work, and what it costs

function work({ house, repair }: CustomerPage): Markup | undefined {
  const { shop, text } = house;
  const items = repair.items ?? [];
  // Before, the shop is still at work on them; a quote is nothing but a question.
  const isAsked = isOpenOrder(repair) && isReached('C', repair.status);
  const blocks = blocksOf(items);
  if (!blocks.length) return undefined;
  const note = noteOf(repair);
  const row = ([name, amount]: [string, number]) =>
    markup`<tr><th scope="row">${name}</th><td class="number">${figure(amount, shop)}</td></tr>`;
  return markup`
<section class="quote card">
  <h2>${text(`LBL.CUSTOMER_PAGE.${isQuote(repair) ? 'SUGGESTED' : 'WORK'}`)}</h2>
  <table>
    ${blocks.map((lines) => block(lines, house, isAsked))}
    <tfoot>
      ${sumsOf(repair, items, house).map(row)}
      <tr class="total">
        <th scope="row">${text('LBL.REPORT.INVOICE_CUSTOM.BODY_TOTAL')}</th>
        <td class="number">${money(repair.totalAmount, shop)}</td>
      </tr>
      ${duesOf(repair, items, { text, shop }).map(row)}
    </tfoot>
  </table>
  ${note && markup`<div class="note"><h3>${text('LBL.REPORT.INVOICE_CUSTOM.FOOTER_NOTES')}</h3>${note}</div>`}
</section>`;
}

function block(content: Block, house: House, isAsked: boolean): Markup {
  const { head, isShort, lines } = content;
  const waits = (items: RepairItem[]) =>
    isAsked &&
    items.some(isOpen) &&
    markup` <small><span class="waits">${house.text('LBL.CUSTOMER_PAGE.WAITS')}</span></small>`;
  const title =
    head &&
    markup`
<tr class="group"><th scope="rowgroup">${titleOf(head)}${isShort && waits(lines)}${groupNotesOf(content)}</th><td class="number">${figure(amountOf(lines, house.shop), house.shop)}</td></tr>`;
  return markup`<tbody>${title}${!isShort && lines.map((item, place) => line(item, house, !head && !place, waits([item])))}</tbody>`;
}

function line(item: RepairItem, { shop, text }: House, isFirst: boolean, waits: Markup | false): Markup {
  const look = isFirst ? 'alone' : '';
  if (isText(item)) return markup`<tr class="${look}"><td colspan="2">${item.workDescription}${noteOf(item)}</td></tr>`;
  const { qty, workHours, workPrice, status } = item;
  const units = (qty ?? 1) === 1 ? '' : `${count(qty, shop)} × ${unitPrice(workPrice, shop)}`;
  const hours = isWithoutHours(item) ? '' : `${fineFigure(workHours, shop)} h`;
  // A part's line with this status has its part, which isn't fitted yet.
  const isDone = isLabor(item) && status === 'CM';
  return markup`
<tr class="${look}">
  <td>
    ${item.workDescription}
    <small>${isLabor(item) ? hours : units}</small>
    ${isDone && markup`<small><span class="done">${text('REPAIR_ITEM.STATUS.CM')}</span></small>`}
    ${waits}
    ${noteOf(item)}
  </td>
  <td class="number">${figure(amountOf([item], shop), shop)}</td>
</tr>`;
}

// Messages

function conversation({ house, messages, files }: CustomerPage): Markup {
  const { shop, text, dates } = house;
  const items = messages.map(({ id, direction, message, timeSend }, place) => {
    const isMine = direction === 'TO_MECH';
    const writer = isMine ? text('LBL.CUSTOMER_PAGE.YOU') : shop.companyName;
    return markup`
<li class="${isMine && 'mine'}"${place === messages.length - 1 && markup` id="${NEWEST}"`}>
  ${message && markup`<p>${message}</p>`}
  ${fileLinks(
    files.filter(({ recordId }) => recordId === id),
    text,
  )}
  <small>${writer}, ${dates.moment(timeSend!)}</small>
</li>`;
  });
  return markup`
<section class="conversation card">
  <h2>${text('LBL.COMMC_PAGE.HEADER_TITLE')}</h2>
  <ol class="messages">${items}</ol>
</section>`;
}

/** Somebody who says "Yes" means the total that stands on the page. */
function answer({ house: { shop, text }, repair, formId }: CustomerPage): Markup {
  return markup`
<form class="write" method="post" enctype="text/plain" action="?form=${formId}&total=${String(repair.totalAmount)}">
  <label for="message">${text('LBL.CUSTOMER_PAGE.MESSAGE_TO', { shop: shop.companyName })}</label>
  <textarea id="message" name="message" rows="1" maxlength="${String(LONGEST_MESSAGE)}" required placeholder="${text('LBL.CUSTOMER_PAGE.WRITE')}"></textarea>
  <strong class="sum" role="status" hidden>${text('LBL.CUSTOMER_PAGE.TOTAL_NOW', { total: money(repair.totalAmount, shop) })}</strong>
  <button class="send">${sendIcon}${text('LBL.COMMC_PAGE.SEND_MSG')}</button>
</form>`;
}

function fileLinks(files: MediaAttachment[], text: Translate): Markup | undefined {
  if (!files.length) return undefined;
  const links = files.map((file) => {
    const name = nameOf(file, text);
    const content = file.thumbnail ? markup`<img src="${file.thumbnail}" alt="${name}">` : name;
    return markup`<a href="${file.fileLocation}">${content}</a>`;
  });
  return markup`<div class="files">${links}</div>`;
}
