import { buffer } from 'node:stream/consumers';
import { expect, it } from 'vitest';
import { Files } from './files.ts';
import { Store } from './store.ts';

const MB = 1024 * 1024;

it('reads any part of a long file, also of one that was kept whole before', async () => {
  const store = new Store(':memory:');
  const files = new Files(store);
  const data = Buffer.from(Uint8Array.from({ length: MB }, (_, place) => place % 251));
  data.write('\x89PNG\r\n\x1a\n', 'latin1');
  const name = files.add(1, '/a/', data);
  const keepWhole = store.prepare("INSERT INTO file (path, shopId, type, data) VALUES (?, 1, 'image/png', ?)");
  for (const path of ['/a/gone', '/a/old']) keepWhole.run(path, data);

  const check = async (name: string) => {
    const file = files.open('/a/', name)!;
    expect([file.size, files.read('/a/', name)!.data.equals(data)]).toEqual([MB, true]);
    for (const [from, to] of [
      [0, 9],
      [262_140, 262_150],
      [300_000, MB],
    ])
      expect((await buffer(file.read(from, to))).equals(data.subarray(from, to))).toBe(true);
  };
  await check(name);
  await check('old');
  const divided = files.divideLongOnes();
  files.remove(1, '/a/', 'gone');
  await divided;
  await check('old');
  files.move(1, '/a/old', '/b/old');
  files.remove(1, '/b/', 'old');
  files.remove(1, '/a/', name);
  expect(store.prepare('SELECT count(*) AS count FROM file_piece').get()).toEqual({ count: 0 });
});
