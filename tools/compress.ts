import { readdirSync } from 'node:fs';
import { readFile, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { promisify } from 'node:util';
import { brotliCompress, constants } from 'node:zlib';

// Compresses the built client once and best, so that the server only hands files out.

const compress = promisify(brotliCompress);
const folder = process.argv[2] ?? 'dist';
const names = readdirSync(folder, { recursive: true, encoding: 'utf8' });
await Promise.all(
  names
    .filter((name) => /\.(js|css|html|svg|json|txt)$/.test(name))
    .map(async (name) => {
      const content = await readFile(join(folder, name));
      const options = { params: { [constants.BROTLI_PARAM_SIZE_HINT]: content.length } };
      await writeFile(join(folder, `${name}.br`), await compress(content, options));
    }),
);
