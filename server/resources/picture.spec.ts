import sharp from 'sharp';
import { afterAll, expect, it } from 'vitest';
import { startTestServer } from '../testing.ts';

const server = await startTestServer();
afterAll(() => server.stop());
const grace = await server.signIn('Grace');

const picture = (width: number) =>
  sharp({ create: { width, height: 2, channels: 3, background: 'red' } })
    .png()
    .toBuffer();
const upload = (path: string, content: Buffer) => grace.send<string>('POST', path, content.toString('base64'));

async function setting(appArea: string, paramName: string): Promise<unknown> {
  const { body } = await grace.get<{ paramName: string; paramValue: unknown }[]>(
    `/shop/config/findByAppArea?appArea=${appArea}`,
  );
  return body.find((config) => config.paramName === paramName)?.paramValue;
}
const logoHeader = async () => (await grace.get<{ logoHeader: string }>('/shop/100')).body.logoHeader;

it.each([
  ['/shop/logo?', '/image/logo/', logoHeader],
  ['/shop/logo?isHomeImage=true', '/image/logo/big/', () => setting('CST.APP', 'IMAGE.1')],
  ['/image/shop?type=invoice', '/image/logo/invoice/', () => setting('SH.IMAGE', 'INVOICE')],
  ['/image/shop?type=cell_logo', '/image/logo/cell_logo/', () => setting('SH.IMAGE', 'CELL_LOGO')],
])('%s stores, replaces and removes a picture, and screens find it', async (path, folder, storedName) => {
  const { body: first } = await upload(path, await picture(20));
  const { body: second } = await upload(`${path}&shopId=100`, await picture(3000));
  expect(await storedName()).toBe(second);
  const shown = await fetch(server.address + folder + second);
  expect(shown.headers.get('content-type')).toBe('image/webp');
  expect(await sharp(await shown.arrayBuffer()).metadata()).toMatchObject({ width: 1200 });
  expect((await fetch(server.address + folder + first)).status).toBe(404);

  for (const other of ['<svg onload="alert(1)"/>', '\x89PNG\r\n\x1a\nbroken']) {
    expect((await upload(path, Buffer.from(other, 'latin1'))).status).toBe(400);
  }
  expect(await storedName()).toBe(second);

  await grace.send('DELETE', path);
  expect(await storedName()).toBeNull();
  expect((await fetch(server.address + folder + second)).status).toBe(404);
});
