/*
 * Offers the three layouts an invoice can be printed in, keeps the shop's choice and draws a
 * preview of each. The choice is stored by name on the shop, and both listing and choosing answer
 * with the list that marks it. Previews aren't files: the image name just selects a layout, whose
 * SVG is drawn on each request.
 */
import type { InvoiceTemplate } from '#model/shop';
import { invalid, notFound } from '../frame/failure.ts';
import type { Resource } from '../frame/resource.ts';
import { UPDATE_SETTINGS } from '../frame/rights.ts';
import { shopTable } from '../tables/shop.ts';

/** The layouts an invoice can be printed in, each with what tells it from the others in a small picture. */
const layouts = [
  { nameInvoice: 'Classic', nameImg: 'classic.svg', head: '<path d="M14 46h92" stroke="#17212b"/>', columns: 4 },
  { nameInvoice: 'Modern', nameImg: 'modern.svg', head: '<path d="M0 0h120v40H0z" fill="#0b57a4"/>', columns: 1 },
  { nameInvoice: 'Compact', nameImg: 'compact.svg', head: '<path d="M14 38h92" stroke="#0b57a4"/>', columns: 2 },
];

function drawing({ head, columns }: (typeof layouts)[number]): string {
  const rows = Array.from({ length: 8 }, (_, row) => {
    const cells = Array.from({ length: columns }, (_, column) => {
      const width = 92 / columns;
      // With 4 columns a cell is 92 / 4 = 23 wide, so lines start at 14, 37, 60 and 83 and are 18
      // long, which leaves gaps of 5. The 8 rows run from 58 down to 121.
      return `M${14 + column * width} ${58 + row * 9}h${width - 5}`;
    });
    return cells.join('');
  });
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 120 160" width="240" height="320">
<path d="M0 0h120v160H0z" fill="#fff"/>${head}
<path d="M14 16h30v12H14z" fill="#9fb4cc"/><path d="M72 18h34M72 25h24" stroke="#9fb4cc" stroke-width="3"/>
<path d="${rows.join('')}" stroke="#dfe5ec" stroke-width="4"/><path d="M76 144h30" stroke="#17212b" stroke-width="4"/></svg>`;
}

const resource: Resource = ({ get, getAndChange, store }) => {
  const shops = store.open(shopTable);

  function list(shopId: number): InvoiceTemplate[] {
    // A shop that hasn't chosen gets the first layout, so the order of layouts matters.
    const chosen = shops.get(shopId)!.invoiceTemplate || layouts[0].nameInvoice;
    return layouts.map(({ nameInvoice, nameImg }) => ({ nameInvoice, nameImg, selected: nameInvoice === chosen }));
  }

  get('/shop/:shopId/invoice/all', 'ANY_WORKER', (call) => list(call.ownShop()));

  getAndChange('/invoice/choose', UPDATE_SETTINGS, (call) => {
    const layout = layouts.find(({ nameInvoice }) => nameInvoice === call.query.nameInvoice);
    // Refuses before the merge, so a shop's choice is one of the names above.
    if (!layout) throw invalid('There is no such invoice layout.');
    shops.merge({ id: call.shopId, invoiceTemplate: layout.nameInvoice });
    return list(call.shopId);
  });

  get('/invoice/img', 'ANY_WORKER', (call) => {
    const layout = layouts.find(({ nameImg }) => nameImg === call.query.imgName);
    if (!layout) throw notFound();
    // A Buffer doesn't say what it holds, so the type is set for the browser to show a picture.
    call.reply.type('image/svg+xml');
    return Buffer.from(drawing(layout));
  });
};
export default resource;
