import { pipeline, Readable } from 'node:stream';
import zlib from 'node:zlib';

/** Undoes the compression that a server declares for the way. Bodies that turn out not to be compressed stay as they are. */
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
  // What goes wrong with the body reaches the reader through the decoder.
  yield* pipeline(Readable.from(all()), decoder, () => {});
}

function decoderFor(encoding: string, [first, second]: Buffer) {
  // A body that was cut gives what there is, as in browsers.
  const options = { finishFlush: zlib.constants.Z_SYNC_FLUSH };
  switch (encoding.trim().toLowerCase()) {
    case 'gzip':
    case 'x-gzip':
      return first === 0x1f && (second ?? 0x8b) === 0x8b ? zlib.createGunzip(options) : null;
    case 'deflate':
      // Some servers leave out the two bytes in front.
      return (first ?? 0) % 16 === 8 ? zlib.createInflate(options) : zlib.createInflateRaw(options);
    case 'br':
      return zlib.createBrotliDecompress({ finishFlush: zlib.constants.BROTLI_OPERATION_FLUSH });
    default:
      return null;
  }
}
