/*
 * Serves drawings, a supplier's page for a part and service bulletins, all looked up in the
 * example catalogue by what the path names. Each handler throws notFound if its lookup fails. The
 * two pages are put together as HTML here, with the catalogue's texts escaped as they are
 * inserted.
 */
import { bulletinById } from '../catalogue/codes.ts';
import { DRAWINGS, readDrawing } from '../catalogue/drawings.ts';
import { exampleNote } from '../catalogue/example.ts';
import { offerOf } from '../catalogue/offers.ts';
import { partByNumber } from '../catalogue/parts.ts';
import { notFound } from '../frame/failure.ts';
import { sendFile } from '../frame/files.ts';
import { escapeHtml, sendPage } from '../frame/html.ts';
import type { Resource } from '../frame/resource.ts';
import { suppliers } from '../rules/suppliers.ts';

const resource: Resource = ({ page }) => {
  /** Pictures of parts, places and steps. */
  page(`${DRAWINGS}:name`, (request, reply) => {
    const { name } = request.params as { name: string };
    // The ending is required and cut off: filter.svg looks for the drawing filter, while plain
    // filter isn't found.
    const drawing = name.endsWith('.svg') ? readDrawing(name.slice(0, -4)) : undefined;
    if (!drawing) throw notFound();
    // Browsers and shared caches may keep a drawing for 86,400 seconds, one day.
    return sendFile(reply, { type: 'image/svg+xml', data: Buffer.from(drawing) }, 'public, max-age=86400');
  });

  /** A part in a supplier's own store. */
  page(`${DRAWINGS}part/:supplierId/:number`, (request, reply) => {
    const { supplierId, number } = request.params as { supplierId: string; number: string };
    const supplier = suppliers.find(({ id }) => id === supplierId);
    const part = partByNumber(number);
    // Without a part there is no offer either, so the check below covers an unknown number as
    // well.
    const offer = part && offerOf(supplierId, part);
    if (!supplier || !offer) throw notFound();
    // Plain text, escaped only when the paragraphs are made. A cost of 12.5 with 3 for the core
    // reads "$12.50 and $3.00 for the old part", and without a core the second half is left out.
    // Stock is the sum of both places: 2 and 5 give 7.
    const facts = [
      `${part.manufacturer} ${part.number}`,
      [part.specification, part.quality].filter(Boolean).join(', '),
      `$${offer.cost.toFixed(2)}${offer.core ? ` and $${offer.core.toFixed(2)} for the old part` : ''}`,
      `${offer.qty + offer.warehouseQty} in stock, ${offer.delivery.toLowerCase()}`,
    ];
    return sendPage(
      reply,
      part.name,
      `<p><small>${escapeHtml(supplier.nameFull)}</small></p>
<img src="${part.picture}" alt="" width="200" height="200" style="background: #fff; border-radius: .5rem">
${facts.map((fact) => `<p>${escapeHtml(fact)}</p>`).join('\n')}
<p><small>${escapeHtml(exampleNote())}</small></p>`,
    );
  });

  /** What a maker wrote about its cars. */
  page(`${DRAWINGS}bulletin/:id`, (request, reply) => {
    const bulletin = bulletinById((request.params as { id: string }).id);
    if (!bulletin) throw notFound();
    const { number, issued, name, symptom, cause, remedy } = bulletin;
    // The keys become the headings, in this order. They are fixed words, so only the texts beside
    // them need escaping.
    const parts = { Symptom: symptom, Cause: cause, Remedy: remedy };
    return sendPage(
      reply,
      name,
      `<p><small>Service bulletin ${escapeHtml(number)}, ${escapeHtml(issued)}</small></p>
${Object.entries(parts)
  .map(([heading, text]) => `<h2>${heading}</h2><p>${escapeHtml(text)}</p>`)
  .join('\n')}
<p><small>${escapeHtml(exampleNote())}</small></p>`,
    );
  });
};
export default resource;
