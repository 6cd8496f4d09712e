import { byteOf, hasByte, hasByteBelow, type TextBytes } from '#text/m3u/text_bytes.ts';

const QUOTE = byteOf('"');
const BACKSLASH = byteOf('\\');
const BLANK = byteOf(' ');
const ZERO = byteOf('0');
const encoder = new TextEncoder();

/** JSON that is put together as UTF-8, part after part. */
export class JsonBytes {
  #bytes = new Uint8Array(256);
  #view = new DataView(this.#bytes.buffer);
  #length = 0;

  get length() {
    return this.#length;
  }

  /** Valid only until the next change. */
  get bytes() {
    return this.#bytes.subarray(0, this.#length);
  }

  clear() {
    this.#length = 0;
  }

  /** Appends text that is already JSON. */
  raw(json: string) {
    this.#reserve(3 * json.length);
    const bytes = this.#bytes;
    let end = this.#length;
    // The text is nearly always short ASCII, for which this loop is faster than the encoder.
    for (let at = 0; at < json.length; at++) {
      const unit = json.charCodeAt(at);
      if (unit >= 0x80) {
        end += encoder.encodeInto(json.slice(at), bytes.subarray(end)).written;
        break;
      }
      bytes[end++] = unit;
    }
    this.#length = end;
    return this;
  }

  /** A whole number that is not negative; without a string, which saves 50 ms for 450,000 entries. */
  digits(number: number) {
    if (number >= 2 ** 30) return this.raw(String(number));
    let count = 1;
    for (let bound = 10; number >= bound; bound *= 10) count++;
    this.#reserve(count);
    this.#length += count;
    for (let at = 1, rest = number | 0; at <= count; at++, rest = (rest / 10) | 0)
      this.#bytes[this.#length - at] = ZERO + (rest % 10);
    return this;
  }

  value(value: string | object | null) {
    return this.raw(JSON.stringify(value));
  }

  /** Appends a JSON string. Copies four bytes at a time unless one of them needs escaping. */
  text(text: TextBytes) {
    this.#reserve(text.length + 2);
    const { view, to } = text;
    const own = this.#view;
    let at = text.from;
    let end = this.#length;
    own.setUint8(end++, QUOTE);
    for (; at + 4 <= to; at += 4, end += 4) {
      const word = view.getInt32(at, true);
      if (hasByteBelow(word, BLANK) || hasByte(word, QUOTE) || hasByte(word, BACKSLASH)) break;
      own.setInt32(end, word, true);
    }
    for (; at < to; at++) {
      const byte = view.getUint8(at);
      if (byte < BLANK || byte === QUOTE || byte === BACKSLASH) return this.value(text.toString());
      own.setUint8(end++, byte);
    }
    own.setUint8(end++, QUOTE);
    this.#length = end;
    return this;
  }

  /** Appends a range of another buffer. */
  part(other: JsonBytes, from: number, to: number) {
    this.#reserve(to - from);
    this.#bytes.set(other.#bytes.subarray(from, to), this.#length);
    this.#length += to - from;
    return this;
  }

  #reserve(more: number) {
    if (this.#length + more <= this.#bytes.length) return;
    const longer = new Uint8Array(Math.max(2 * this.#bytes.length, this.#length + more));
    longer.set(this.bytes);
    this.#bytes = longer;
    this.#view = new DataView(longer.buffer);
  }
}
