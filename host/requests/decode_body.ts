import { pipeline, Readable } from 'node:stream';
import zlib from 'node:zlib';

/**
 * Decodes the declared content encoding. A body that turns out not to be compressed passes through unchanged.
 */
export async function* decodeBody(body: AsyncIterable<Buffer>, encoding: string): AsyncGenerator<Buffer> {
  const pieces = body[Symbol.asyncIterator]();
  const first = await pieces.next();
  if (first.done) return;
  async function* all() {
    yield first.value;
    yield* { [Symbol.asyncIterator]: () => pieces };
  }
  const decoder = decoderFor(encoding, first.value);
  if (!decoder) return yield* all();
  // Errors of the body reach the reader through the decoder.
  yield* pipeline(Readable.from(all()), decoder, () => {});
}

function decoderFor(encoding: string, [first, second]: Buffer) {
  // A truncated body yields what it has, as in browsers.
  const options = { finishFlush: zlib.constants.Z_SYNC_FLUSH };
  switch (encoding.trim().toLowerCase()) {
    case 'gzip':
    case 'x-gzip':
      return first === 0x1f && (second ?? 0x8b) === 0x8b ? zlib.createGunzip(options) : null;
    case 'deflate':
      // Some servers omit the two-byte zlib header.
      return (first ?? 0) % 16 === 8 ? zlib.createInflate(options) : zlib.createInflateRaw(options);
    case 'br':
      return zlib.createBrotliDecompress({ finishFlush: zlib.constants.BROTLI_OPERATION_FLUSH });
    default:
      return null;
  }
}
