/** Writes the bit fields of an H.264 slice. */
export class BitWriter {
  readonly #bytes: Buffer;
  #bits = 0;

  constructor(mostBytes: number) {
    this.#bytes = Buffer.alloc(mostBytes);
  }

  /** At most 32 bits. */
  write(value: number, bits: number) {
    for (let bit = bits - 1; bit >= 0; bit--) {
      // Bits are only ever set, not cleared. This relies on the zeroed buffer and on the position
      // never moving back.
      if ((value >>> bit) & 1) this.#bytes[this.#bits >> 3]! |= 0x80 >> (this.#bits & 7);
      this.#bits++;
    }
  }

  /** Writes an Exp-Golomb code. */
  writeNumber(value: number) {
    // Writes value + 1 behind one zero fewer than it has bits. For 3 that is 4, or 100 in binary,
    // so 00100 goes out.
    const bits = 32 - Math.clz32(value + 1);
    this.write(0, bits - 1);
    this.write(value + 1, bits);
  }

  align() {
    this.#bits = (this.#bits + 7) & ~7;
  }

  /** The writer must be at a byte boundary. */
  writeBytes(bytes: Uint8Array) {
    this.#bytes.set(bytes, this.#bits >> 3);
    this.#bits += bytes.length * 8;
  }

  end() {
    this.write(1, 1);
    this.align();
    return this.#bytes.subarray(0, this.#bits >> 3);
  }
}

export class BitReader {
  readonly #bytes: Uint8Array;
  position = 0;

  constructor(bytes: Uint8Array) {
    this.#bytes = bytes;
  }

  read(bits: number) {
    let value = 0;
    for (let n = 0; n < bits; n++, this.position++) {
      // Multiplying instead of shifting keeps a 32-bit value from turning negative.
      value = value * 2 + ((this.#bytes[this.position >> 3]! >> (7 - (this.position & 7))) & 1);
    }
    return value;
  }

  readNumber() {
    let zeros = 0;
    while (this.read(1) === 0) zeros++;
    // For 00100 there are two zeros, so this gives 3 plus the two bits 00, which is 3.
    return 2 ** zeros - 1 + this.read(zeros);
  }
}

const TWO_ZEROS = Buffer.alloc(2);

/** Inserts emulation prevention bytes, so that no data looks like a start code. */
export function escapeUnit(unit: Buffer): Buffer {
  const parts: Buffer[] = [];
  let from = 0;
  let at = unit.indexOf(TWO_ZEROS);
  while (at >= 0) {
    if ((unit[at + 2] ?? 4) <= 3) {
      parts.push(unit.subarray(from, at + 2), Buffer.of(3));
      from = at + 2;
    }
    // After an insertion the count of zeros starts afresh at the third byte. So 00 00 00 00 01
    // becomes 00 00 03 00 00 03 01.
    at = unit.indexOf(TWO_ZEROS, from > at ? from : at + 1);
  }
  return parts.length === 0 ? unit : Buffer.concat([...parts, unit.subarray(from)]);
}

export function unescapeUnit(unit: Buffer) {
  const bytes: number[] = [];
  for (let at = 0; at < unit.length; at++) {
    if (at >= 2 && unit[at] === 3 && unit[at - 1] === 0 && unit[at - 2] === 0) continue;
    bytes.push(unit[at]!);
  }
  return Buffer.from(bytes);
}
