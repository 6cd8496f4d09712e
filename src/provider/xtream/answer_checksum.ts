import { ByteBuffer } from '#text/byte_buffer.ts';

const PIECE_BYTES = 2 ** 20;

/**
 * Makes a checksum of an answer while it arrives. `crypto.subtle` takes no pieces, so each MB is hashed together with the
 * hash before it.
 */
export class AnswerChecksum {
  readonly #held = new ByteBuffer();

  /** `mark` stands for whatever else the result is to depend on. */
  constructor(mark: string) {
    this.#held.addText(mark);
  }

  async add(bytes: Uint8Array) {
    for (let at = 0; at < bytes.length; ) {
      const end = at + PIECE_BYTES - this.#held.bytes.length;
      this.#held.add(bytes.subarray(at, end));
      at = end;
      if (this.#held.bytes.length === PIECE_BYTES) await this.#hash();
    }
  }

  /** Called once, at the end. */
  async text() {
    await this.#hash();
    return Array.from(this.#held.bytes, (byte) => byte.toString(16).padStart(2, '0')).join('');
  }

  async #hash() {
    const hash = await crypto.subtle.digest('SHA-256', this.#held.bytes);
    this.#held.drop(this.#held.bytes.length);
    this.#held.add(new Uint8Array(hash));
  }
}
