/**
 * Bytes that are kept until they can be used. They share one buffer, because the system takes longer to hand out new memory
 * for each piece than the engine to parse it.
 */
export class HeldBytes {
  #buffer = new Uint8Array(2 ** 17);
  #length = 0;

  /** Valid only until the next change. */
  get bytes() {
    return this.#buffer.subarray(0, this.#length);
  }

  add(piece: Uint8Array) {
    const length = this.#length + piece.length;
    if (length > this.#buffer.length) {
      const longer = new Uint8Array(2 * length);
      longer.set(this.bytes);
      this.#buffer = longer;
    }
    this.#buffer.set(piece, this.#length);
    this.#length = length;
  }

  /** Forgets the first bytes. */
  drop(count: number) {
    this.#buffer.copyWithin(0, count, this.#length);
    this.#length -= count;
  }
}
