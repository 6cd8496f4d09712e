import type { FilePath } from '../../platform/contract.ts';
import type { FileWrites } from './file_writes.ts';

/** Bounds the memory of a file, however long it gets. */
const PIECE_BYTES = 2 ** 18;
const encoder = new TextEncoder();

/** A list or an object that is written while it is made. Its entries are JSON texts. */
export class JsonFile {
  #text: string;
  #between = '';
  #piece = new Uint8Array(PIECE_BYTES);
  #filled = 0;

  constructor(
    private readonly writes: FileWrites,
    private readonly path: FilePath,
    private readonly brackets: '[]' | '{}',
  ) {
    this.#text = brackets[0]!;
  }

  add(json: string) {
    this.#text += this.#between + json;
    // Line ends between the entries let `readList` find them without looking at them.
    this.#between = ',\n';
  }

  /** Now and then: hundreds of thousands of texts that live long take the garbage collector most of the time. */
  encode() {
    while (this.#text !== '') {
      const { read, written } = encoder.encodeInto(this.#text, this.#piece.subarray(this.#filled));
      this.#text = this.#text.slice(read);
      this.#filled += written;
      if (this.#text !== '') this.#send();
    }
  }

  close() {
    this.#text += this.brackets[1];
    this.encode();
    this.#send();
  }

  #send() {
    this.writes.append(this.path, this.#piece.subarray(0, this.#filled));
    this.#piece = new Uint8Array(PIECE_BYTES);
    this.#filled = 0;
  }
}
