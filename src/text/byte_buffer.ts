/**
 * Collects bytes until they can be parsed or written. The memory is used again, because allocating new memory
 * for each piece takes longer than parsing or encoding it.
 */
export class ByteBuffer {
  #buffer = new Uint8Array(2 ** 17);
  #length = 0;

  /** Valid only until the next change. */
  get bytes() {
    return this.#buffer.subarray(0, this.#length);
  }

  add(piece: Uint8Array) {
    this.#makeRoom(piece.length);
    this.#buffer.set(piece, this.#length);
    this.#length += piece.length;
  }

  addText(text: string) {
    this.#makeRoom(3 * text.length);
    this.#length += new TextEncoder().encodeInto(text, this.#buffer.subarray(this.#length)).written;
  }

  /** Forgets the first bytes. */
  drop(count: number) {
    this.#buffer.copyWithin(0, count, this.#length);
    this.#length -= count;
  }

  #makeRoom(count: number) {
    const length = this.#length + count;
    if (length <= this.#buffer.length) return;
    const longer = new Uint8Array(2 * length);
    longer.set(this.bytes);
    this.#buffer = longer;
  }
}
