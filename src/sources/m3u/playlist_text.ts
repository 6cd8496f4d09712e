import { joinBytes } from '../../core/join_bytes.ts';

const LINE_END = 10;
/** Much longer texts outlive the quick part of garbage collection, which doubles the time. */
const PIECE_BYTES = 2 ** 16;

const utf8 = new TextDecoder();
const windows = new TextDecoder('windows-1252');

/** The text of a playlist in pieces of whole lines. Only the last one may lack its line end. */
export async function* readPlaylistText(body: ReadableStream<Uint8Array>) {
  const reader = body.getReader();
  let rest: Uint8Array[] = [];
  try {
    for (let read = await reader.read(); !read.done; read = await reader.read())
      for (let from = 0; from < read.value.length; from += PIECE_BYTES) {
        const piece = read.value.subarray(from, from + PIECE_BYTES);
        const end = piece.lastIndexOf(LINE_END) + 1;
        if (end > 0) yield decodeLines(joinBytes([...rest, piece.subarray(0, end)]));
        rest = end > 0 ? [piece.subarray(end)] : [...rest, piece];
      }
    yield decodeLines(joinBytes(rest));
  } finally {
    await reader.cancel();
  }
}

function decodeLines(bytes: Uint8Array) {
  const text = utf8.decode(bytes);
  if (!text.includes('\ufffd')) return text;
  // A list in UTF-8 with a broken title still has whole letters. Where none came through, an old program wrote it.
  return /[^\0-\x7f\ufffd]/.test(text) ? text : windows.decode(bytes);
}
