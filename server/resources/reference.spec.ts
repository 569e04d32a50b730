import { afterAll, expect, it } from 'vitest';
import type { Dictionary, ReferenceEntry } from '#model/reference';
import { startTestServer } from '../testing.ts';
import { labels } from '../frame/labels.ts';
import { nest } from './reference.ts';

const server = await startTestServer();
afterAll(() => server.stop());

const lookUp = (dictionary: Dictionary, key: string) =>
  key.split('.').reduce<Dictionary | string | undefined>((group, part) => (group as Dictionary)?.[part], dictionary);

it('loses no text on the way into a dictionary', () => {
  for (const texts of Object.values(labels)) {
    const dictionary = nest(texts);
    expect(Object.keys(texts).filter((key) => lookUp(dictionary, key) !== texts[key])).toEqual([]);
  }
});

it("sends a dictionary once, with the shop's own texts for its workers only", async () => {
  const grace = await server.signIn('Grace');
  const address = `${server.address}/deze-ravo/reference/byLanguage/ES?app=SA&auth=false`;
  const first = await fetch(address, { headers: { 'accept-encoding': 'br' } });
  expect(first.headers.get('content-encoding')).toBe('br');
  expect(lookUp((await first.json()) as Dictionary, 'LBL.MAIN.CLOSE_BTN')).toBe('Cerrar');
  const headers = { 'if-none-match': first.headers.get('etag')! };
  expect((await fetch(address, { headers })).status).toBe(304);

  const own = { type: 'LBL.MAIN', code: 'CLOSE_BTN', language: 'ES' };
  const save = (method: string, entry: Partial<ReferenceEntry>) =>
    grace.send(method, '/reference/shop/addTranslation/items', [{ ...own, ...entry }]);
  await save('PUT', { id: 0, label: 'Salir' });
  await save('POST', { label: 'Listo' });
  expect((await save('POST', { type: 'LBL', code: 'MAIN', label: 'all of it' })).status).toBe(400);

  const textFor = async (client: ReturnType<typeof server.as>) =>
    lookUp((await client.get<Dictionary>('/reference/byLanguage/ES')).body, 'LBL.MAIN.CLOSE_BTN');
  expect(await textFor(grace)).toBe('Listo');
  expect(await textFor(server.as())).toBe('Cerrar');
  expect((await grace.get('/reference/shop/100/byType?type=LBL.MAIN&language=')).body).toMatchObject([
    { label: 'Listo' },
  ]);
});
