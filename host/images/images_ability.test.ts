import { once } from 'node:events';
import { createServer, type Server } from 'node:http';
import type { AddressInfo } from 'node:net';
import { join } from 'node:path';
import sharp from 'sharp';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { createTestPlatform } from '../testing/platform.ts';

const plain = (width: number, height: number) =>
  sharp({ create: { width, height, channels: 3, background: '#3366cc' } });
const drawing = (content: string) =>
  Buffer.from(`<svg xmlns="http://www.w3.org/2000/svg" width="40" height="20">${content}</svg>`);

const files: Record<string, () => Promise<Buffer> | Buffer> = {
  poster: () => plain(1000, 1500).jpeg().toBuffer(),
  small: () => plain(50, 60).png().toBuffer(),
  cut: async () => (await plain(1000, 1500).jpeg().toBuffer()).subarray(0, 8000),
  drawing: () => drawing('<script>alert(1)</script><circle r="9" cx="10" cy="10" fill="red"/>'),
  moving: () =>
    sharp([drawing(''), drawing('<rect width="9" height="9"/>')], {
      join: { animated: true },
    })
      .gif()
      .toBuffer(),
  page: () => Buffer.from('<html>Not found</html>'),
  huge: () => plain(8100, 8100).png({ compressionLevel: 1 }).toBuffer(),
  empty: () => Buffer.alloc(0),
};

let server: Server;
let platform: Awaited<ReturnType<typeof createTestPlatform>>;
beforeAll(async () => {
  server = createServer(async ({ url = '' }, response) => {
    const file = files[url.slice(1)];
    response.writeHead(file ? 200 : 404).end(await file?.());
  });
  await once(server.listen(0, '127.0.0.1'), 'listening');
  platform = await createTestPlatform();
});
afterAll(async () => {
  await platform.dispose();
  server.closeAllConnections();
  server.close();
});

it.each([
  ['poster', 'cover', '200 × 300 webp'],
  ['poster', 'contain', '133 × 200 webp'],
  ['small', 'cover', '50 × 60 webp'],
  ['cut', 'cover', '200 × 300 webp'],
  ['drawing', 'contain', '200 × 100 webp'],
  ['moving', 'contain', '40 × 20 webp'],
  ['page', 'cover', null],
  ['huge', 'cover', null],
  ['empty', 'cover', null],
  ['missing', 'cover', null],
] as const)('makes of "%s" (%s) a picture for the page: %s', async (name, fit, expected) => {
  const { port } = server.address() as AddressInfo;
  const place = await platform.prepareImage(`http://127.0.0.1:${port}/${name}`, {
    width: 200,
    height: 200,
    fit,
  });
  if (!expected) return expect(place).toBeNull();
  const file = join(platform.folders.cache, 'korvelloCardImages', place!.replace('/images/', ''));
  const { width, height, format, pages = 1 } = await sharp(file).metadata();
  expect(`${width} × ${height} ${format}`).toBe(expected);
  expect(pages).toBe(1);
});
