import { codeAt, isWithinLetter, TextBytes, widthOf } from './text_bytes.ts';

const LINE_END = 10;
/** The encoding is found out for so much at a time, however the bytes arrive. */
const PIECE_BYTES = 2 ** 16;
/** By the number of bytes: no letter may be written with more than it needs. */
const LEAST_CODES = [0, 0, 0x80, 0x800, 0x10000];

const utf8 = new TextDecoder();
const windows = new TextDecoder('windows-1252');

/**
 * The text of a playlist in pieces of whole lines. Only the last one may lack its line end. Each is written over by the
 * next one: memory that is touched for the first time costs more than to read what stands in it.
 */
export async function* readPlaylistText(body: AsyncIterable<Uint8Array>) {
  let held = new Uint8Array(2 * PIECE_BYTES);
  let filled = 0;
  /** What lies before has no line end. */
  let pieceStart = 0;
  function* wholeLines() {
    const end = held.subarray(pieceStart, filled).lastIndexOf(LINE_END) + 1;
    if (end > 0) {
      yield asUtf8(held.subarray(0, pieceStart + end));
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
  yield asUtf8(held.subarray(0, filled));
}

function asUtf8(bytes: Uint8Array) {
  const asItIs = TextBytes.over(bytes);
  if (hasOnlyWholeLetters(asItIs)) return asItIs;
  const text = utf8.decode(bytes);
  // A list in UTF-8 with a broken title still has whole letters. Where none came through, an old program wrote it.
  return TextBytes.of(/[^\0-\x7f\ufffd]/.test(text) ? text : windows.decode(bytes));
}

/** Whether a decoder would find no U+FFFD to write. To ask one takes 600 ms for 90 MB, this 40. */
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
