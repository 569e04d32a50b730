import type { InfoSheetDevice } from '#model/shop';
import { openHouse } from '../documents/frame/document.ts';
import { letterAddress } from '../documents/frame/links.ts';
import { sendPdf } from '../documents/frame/pdf-file.ts';
import { Failure, notFound } from '../frame/failure.ts';
import { oneOf } from '../frame/fields.ts';
import type { Call, Resource } from '../frame/resource.ts';
import { ShopConfigs } from '../rules/shop-configs.ts';

/** Where customers get the app of a shop. */
const APP_PAGE = 'https://www.korvex.example/app/';
const SENT = '/info-sheet/';
const DAYS_TO_FETCH = 30 * 86_400_000;
const device = oneOf<InfoSheetDevice>(['CELL', 'TABLET'], 'CELL');

interface Sheet {
  shopId: number;
  typeDevice: InfoSheetDevice;
  language: string;
}

const noEmail = () => new Failure(400, 'WORKER.ERROR', 'NO_EMAIL', 'You have no e-mail address in your profile.');

/** The sheets by which a shop tells its customers about the app. */
const resource: Resource = ({ get, getAndChange, page, store, secrets, files, outbox }) => {
  function sheetOf({ shopId, typeDevice, language }: Sheet) {
    const house = openHouse({ store, secrets, files }, shopId, language);
    const own = new ShopConfigs({ store, secrets }).get(shopId, 'MARKETING', `${typeDevice}_BARCODE_TEXT`);
    const text = own?.paramValue ?? house.text(`LBL.REPORT.BARCODE_${typeDevice}.CONTENT_1`);
    const address = `${APP_PAGE}${typeDevice.toLowerCase()}/${house.shop.subdomain ?? shopId}`;
    return {
      title: house.text(`LBL.APP_SHEET.${typeDevice}`),
      house,
      page: house.text('LBL.REPORT.INVOICE_CUSTOM.FOOTER_PAGE'),
      content: [
        {
          text,
          fontSize: 18,
          alignment: 'center' as const,
          margin: [24, 36, 24, 36] as [number, number, number, number],
        },
        { qr: address, fit: 260, alignment: 'center' as const },
        { text: address, alignment: 'center' as const, margin: [0, 16, 0, 0] as [number, number, number, number] },
      ],
    };
  }

  /** Without a device it is the one for phones, which all customers have. */
  function wanted(call: Call): Sheet {
    const { language = '', typeDevice = 'CELL' } = call.query;
    return { shopId: call.ownShop(), language, typeDevice: device.read(typeDevice, 'typeDevice') };
  }

  const show = (call: Call) => sendPdf(call.reply, sheetOf(wanted(call)), { isFile: call.query.download === 'true' });
  get('/shop/:shopId/downloadAppInfoSheet', 'ANY_WORKER', show);
  get('/shop/:shopId/viewBarcode', 'ANY_WORKER', show);

  function mail(call: Call): boolean {
    const sheet = wanted(call);
    const { email } = call.worker;
    if (!email) throw noEmail();
    const sealed = secrets.seal({ infoSheet: sheet, until: Date.now() + DAYS_TO_FETCH });
    const { title, house } = sheetOf(sheet);
    outbox.send({
      mediaType: 'EMAIL',
      to: email,
      subject: title,
      text: house.text('LBL.APP_SHEET.LETTER'),
      attachments: [letterAddress(call.reply.request, SENT + sealed)],
    });
    return true;
  }
  getAndChange('/shop/:shopId/sendAppInfoSheet', 'ANY_WORKER', mail);
  getAndChange('/shop/:shopId/sendInfoSheet', 'ANY_WORKER', mail);

  page(`${SENT}:sealed`, (request, reply) => {
    const { sealed } = request.params as { sealed: string };
    const sent = secrets.unseal<{ infoSheet?: Sheet; until: number }>(sealed);
    if (!sent?.infoSheet || sent.until < Date.now()) throw notFound();
    return sendPdf(reply, sheetOf(sent.infoSheet), { isFile: true });
  });
};
export default resource;
