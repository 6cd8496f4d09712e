import { gzipSync } from 'node:zlib';
import { expect, it } from 'vitest';
import { inflatedIfGzip } from './inflated.ts';

it.each([
  ['a gzip file', gzipSync('#EXTM3U'), '#EXTM3U'],
  ['a text', Buffer.from('#EXTM3U'), '#EXTM3U'],
  ['a single byte', Buffer.from('#'), '#'],
])('reads %s that arrives byte by byte', async (_, bytes, expected) => {
  let sent = 0;
  const body = new ReadableStream<Uint8Array>({
    pull(controller) {
      if (sent === bytes.length) return controller.close();
      controller.enqueue(new Uint8Array(bytes.subarray(sent, ++sent)));
    },
  });
  let counted = 0;
  const text = await new Response(
    (await inflatedIfGzip(body, (length) => (counted += length))) as BodyInit,
  ).text();
  expect([text, counted]).toEqual([expected, bytes.length]);
});
