import { globSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { invalid, notFound } from '../frame/failure.ts';
import { sendFile } from '../frame/files.ts';
import { fromPicture } from '../frame/pictures.ts';
import { type Call, type Resource, UPLOAD } from '../frame/resource.ts';
import { DELETE_SETTINGS, UPDATE_SETTINGS } from '../frame/rights.ts';
import { ShopConfigs } from '../rules/shop-configs.ts';
import { isLogoOnInvoices, noteFirstTerms } from '../rules/terms.ts';
import { shopTable } from '../tables/shop.ts';

interface Kind {
  folder: string;
  /** Area and name of the setting that screens read the file's name from; the web site's logo stands in the shop record. */
  setting?: [area: string, name: string];
}
const logo: Kind = { folder: '/image/logo/' };
const homeImage: Kind = { folder: '/image/logo/big/', setting: ['CST.APP', 'IMAGE.1'] };
const kinds = new Map<string, Kind>([
  ['invoice', { folder: '/image/logo/invoice/', setting: ['SH.IMAGE', 'INVOICE'] }],
  ['cell_logo', { folder: '/image/logo/cell_logo/', setting: ['SH.IMAGE', 'CELL_LOGO'] }],
]);

/** In pixels: on a screen or on paper no logo is wider. */
const WIDEST = 1200;

const damaged = () => invalid('This is no picture that can be shown: PNG, JPEG and WebP are.');

/** Each page of a customer brings the logo with it. */
const madeSmall = (shopId: number, data: Buffer) =>
  fromPicture({ shopId, data, damaged }, async (picture) => {
    const { format } = await picture.metadata();
    if (!['png', 'jpeg', 'webp'].includes(format)) throw damaged();
    const size = { width: WIDEST, height: WIDEST, fit: 'inside', withoutEnlargement: true } as const;
    return picture.resize(size).webp({ quality: 85 }).toBuffer();
  });

const resource: Resource = ({ post, delete: remove, page, store, secrets, files }) => {
  const shops = store.open(shopTable);
  const configs = new ShopConfigs({ store, secrets });

  const logoKind = (call: Call) => (call.query.isHomeImage === 'true' ? homeImage : logo);
  const typedKind = (call: Call) => {
    const kind = kinds.get(call.query.type);
    if (!kind) throw notFound();
    return kind;
  };

  /** Puts the file in the former one's place. */
  function replace({ shopId, query }: Call, { folder, setting }: Kind, name: string | null): void {
    if (query.shopId !== undefined && Number(query.shopId) !== shopId) throw notFound();
    const former = setting ? configs.get(shopId, ...setting)?.paramValue : shops.get(shopId)!.logoHeader;
    noteFirstTerms(store, shopId);
    if (setting) configs.set(shopId, ...setting, name);
    else shops.merge({ id: shopId, logoHeader: name });
    if (former && !isLogoOnInvoices(store, shopId, former)) files.remove(shopId, folder, former);
  }

  const upload = (kindOf: (call: Call) => Kind) => async (call: Call) => {
    const kind = kindOf(call);
    const picture = await madeSmall(call.shopId, call.file());
    return () => {
      const name = files.add(call.shopId, kind.folder, picture);
      replace(call, kind, name);
      return name;
    };
  };
  const removal = (kindOf: (call: Call) => Kind) => (call: Call) => {
    replace(call, kindOf(call), null);
    return true;
  };

  post('/shop/logo', UPDATE_SETTINGS, upload(logoKind), UPLOAD);
  post('/image/shop', UPDATE_SETTINGS, upload(typedKind), UPLOAD);
  remove('/shop/logo', DELETE_SETTINGS, removal(logoKind));
  remove('/image/shop', DELETE_SETTINGS, removal(typedKind));

  for (const { folder } of [logo, homeImage, ...kinds.values()]) {
    page(`${folder}:name`, (request, reply) => {
      const file = files.read(folder, (request.params as { name: string }).name);
      if (!file) throw notFound();
      return sendFile(reply, file);
    });
  }

  // Pictures that come with the server
  const system = join(import.meta.dirname, '../system/');
  for (const path of globSync('**/*.{png,PNG}', { cwd: system })) {
    const data = readFileSync(system + path);
    page(`/system/${path.replaceAll('\\', '/')}`, (_request, reply) =>
      sendFile(reply, { type: 'image/png', data }, 'public, max-age=86400'),
    );
  }
};
export default resource;
