import { afterAll, expect, it } from 'vitest';
import { startTestServer } from '../testing.ts';

const server = await startTestServer();
afterAll(() => server.stop());
const grace = await server.signIn('Grace');

const picture = (pixel: string) => Buffer.from(`\x89PNG\r\n\x1a\n${pixel}`, 'latin1');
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
  const { body: first } = await upload(path, picture('one'));
  const { body: second } = await upload(`${path}&shopId=100`, picture('two'));
  expect(await storedName()).toBe(second);
  const shown = await fetch(server.address + folder + second);
  expect(shown.headers.get('content-type')).toBe('image/png');
  expect(Buffer.from(await shown.arrayBuffer())).toEqual(picture('two'));
  expect((await fetch(server.address + folder + first)).status).toBe(404);

  expect((await upload(path, Buffer.from('<svg onload="alert(1)"/>'))).status).toBe(400);
  expect(await storedName()).toBe(second);

  await grace.send('DELETE', path);
  expect(await storedName()).toBeNull();
  expect((await fetch(server.address + folder + second)).status).toBe(404);
});
