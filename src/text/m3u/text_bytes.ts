const encoder = new TextEncoder();
const decoder = new TextDecoder('utf-8', { ignoreBOM: true });
/** Short texts are decoded by hand, which saves a microsecond each: 200 ms for 150,000 episodes. */
const MOST_BYTES_BY_HAND = 200;

export const byteOf = (letter: string) => letter.charCodeAt(0);
export const isDigit = (byte: number) => byte >= 0x30 && byte <= 0x39;

/** Whether one of the four bytes of a word is below `limit`, which is at most 128. */
export const hasByteBelow = (word: number, limit: number) =>
  ((word - Math.imul(limit, 0x01010101)) & ~word & 0x80808080) !== 0;
export const hasByte = (word: number, byte: number) => hasByteBelow(word ^ Math.imul(byte, 0x01010101), 1);

/**
 * A string kept as UTF-8 bytes; offsets count bytes. Most of a playlist is only copied, and decoding and
 * re-encoding 90 MB took 1.3 s, about as long as everything else.
 */
export class TextBytes {
  static readonly EMPTY = TextBytes.of('');

  constructor(
    readonly view: DataView,
    readonly from: number,
    readonly to: number,
  ) {}

  static of(text: string) {
    return TextBytes.over(encoder.encode(text));
  }

  /** Wraps well-formed UTF-8 without copying it. */
  static over({ buffer, byteOffset, length }: Uint8Array) {
    return new TextBytes(new DataView(buffer, byteOffset, length), 0, length);
  }

  get length() {
    return this.to - this.from;
  }

  at(place: number) {
    return this.view.getUint8(this.from + place);
  }

  slice(from: number, to = this.length) {
    return new TextBytes(this.view, this.from + from, this.from + to);
  }

  /** Skips four bytes at a time. */
  indexOf(byte: number, start = 0) {
    const { view, from, to } = this;
    let at = from + start;
    while (at + 4 <= to && !hasByte(view.getInt32(at, true), byte)) at += 4;
    for (; at < to; at++) if (view.getUint8(at) === byte) return at - from;
    return -1;
  }

  lastIndexOf(byte: number) {
    let place = this.length - 1;
    while (place >= 0 && this.at(place) !== byte) place--;
    return place;
  }

  /** Whether `part` occurs at this offset. */
  hasAt(place: number, part: TextBytes) {
    const { length } = part;
    if (place < 0 || place + length > this.length) return false;
    const start = this.from + place;
    let at = 0;
    for (; at + 4 <= length; at += 4)
      if (this.view.getInt32(start + at, true) !== part.view.getInt32(part.from + at, true)) return false;
    for (; at < length; at++) if (this.view.getUint8(start + at) !== part.at(at)) return false;
    return true;
  }

  /** Trims the same characters as `String.trim`. */
  trim() {
    const { view } = this;
    let { from, to } = this;
    while (from < to && isBlankAt(view, from)) from += widthOf(view.getUint8(from));
    while (from < to) {
      let last = to - 1;
      while (isWithinLetter(view.getUint8(last))) last--;
      if (!isBlankAt(view, last)) break;
      to = last;
    }
    return to - from === this.length ? this : new TextBytes(view, from, to);
  }

  /** Returns a copy that survives when these bytes are overwritten. */
  copy() {
    return TextBytes.over(this.#bytes().slice());
  }

  toString() {
    if (this.length > MOST_BYTES_BY_HAND) return decoder.decode(this.#bytes());
    const { view, from, to } = this;
    const codes: number[] = [];
    for (let at = from; at < to; at += widthOf(view.getUint8(at))) codes.push(codeAt(view, at));
    return String.fromCodePoint(...codes);
  }

  #bytes() {
    return new Uint8Array(this.view.buffer, this.view.byteOffset + this.from, this.length);
  }
}

/** Returns the length of the UTF-8 sequence that starts with this byte. */
export const widthOf = (first: number) => (first < 0x80 ? 1 : first < 0xe0 ? 2 : first < 0xf0 ? 3 : 4);
export const isWithinLetter = (byte: number) => (byte & 0xc0) === 0x80;

/** The code point of the letter that begins there. */
export function codeAt(view: DataView, at: number) {
  const first = view.getUint8(at);
  if (first < 0x80) return first;
  const width = widthOf(first);
  let code = first & (0x7f >> width);
  for (let next = 1; next < width; next++) code = (code << 6) | (view.getUint8(at + next) & 0x3f);
  return code;
}

function isBlankAt(view: DataView, at: number) {
  const code = codeAt(view, at);
  // Most letters lie between the blank and the no-break space.
  return (code <= 0x20 || code >= 0xa0) && /\s/.test(String.fromCodePoint(code));
}
