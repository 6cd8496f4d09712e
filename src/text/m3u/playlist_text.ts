import { ListEncoding } from './list_encoding.ts';
import { codeAt, isWithinLetter, TextBytes, widthOf } from './text_bytes.ts';

const LINE_END = 10;
/** The text comes in chunks of this size, however the bytes arrive. */
const PIECE_BYTES = 2 ** 16;
/** The lowest code point for each sequence length. UTF-8 forbids overlong sequences. */
const LEAST_CODES = [0, 0, 0x80, 0x800, 0x10000];

const utf8 = new TextDecoder();

/**
 * Yields a playlist's text in chunks of whole lines; only the last may lack its line break. Each chunk
 * overwrites the previous one, because touching new memory costs more than parsing it.
 */
export async function* readPlaylistText(body: AsyncIterable<Uint8Array>, encoding = new ListEncoding()) {
  let held = new Uint8Array(2 * PIECE_BYTES);
  let filled = 0;
  /** The bytes before this offset contain no line break. */
  let pieceStart = 0;
  function* wholeLines() {
    const end = held.subarray(pieceStart, filled).lastIndexOf(LINE_END) + 1;
    if (end > 0) {
      yield asUtf8(held.subarray(0, pieceStart + end), encoding);
      held.copyWithin(0, pieceStart + end, filled);
      filled -= pieceStart + end;
    }
    pieceStart = filled;
    if (filled + PIECE_BYTES <= held.length) return;
    const longer = new Uint8Array(2 * held.length);
    longer.set(held);
    held = longer;
  }
  for await (const bytes of body)
    for (let from = 0; from < bytes.length; ) {
      const part = bytes.subarray(from, from + pieceStart + PIECE_BYTES - filled);
      held.set(part, filled);
      filled += part.length;
      from += part.length;
      if (filled === pieceStart + PIECE_BYTES) yield* wholeLines();
    }
  yield* wholeLines();
  yield asUtf8(held.subarray(0, filled), encoding);
}

function asUtf8(bytes: Uint8Array, encoding: ListEncoding) {
  const asItIs = TextBytes.over(bytes);
  if (hasOnlyWholeLetters(asItIs)) return asItIs;
  const text = utf8.decode(bytes);
  // UTF-8 with one broken title has more letters that are whole.
  const letters = text.match(/[^\0-\x7f\ufffd]/g)?.length ?? 0;
  const isUtf8 = 2 * letters >= (text.match(/[^\0-\x7f]/g)?.length ?? 0);
  return TextBytes.of(isUtf8 ? text : encoding.decode(bytes));
}

/** Checks that the bytes decode without U+FFFD. A decoder takes 600 ms for 90 MB; this takes 40. */
function hasOnlyWholeLetters({ view, from, to }: TextBytes) {
  for (let at = from; at < to; ) {
    while (at + 4 < to && (view.getInt32(at, true) & 0x80808080) === 0) at += 4;
    const first = view.getUint8(at);
    const width = widthOf(first);
    if (width > 1) {
      if (isWithinLetter(first) || first > 0xf4 || at + width > to) return false;
      for (let next = 1; next < width; next++) if (!isWithinLetter(view.getUint8(at + next))) return false;
      const code = codeAt(view, at);
      const isSurrogate = code >= 0xd800 && code <= 0xdfff;
      if (code < LEAST_CODES[width]! || code > 0x10ffff || isSurrogate || code === 0xfffd) return false;
    }
    at += width;
  }
  return true;
}
