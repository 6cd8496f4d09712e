import { joinBytes } from '../../core/join_bytes.ts';
import type { FilePath } from '../../platform/contract.ts';
import type { Files } from '../../platform/platform.ts';

/** Bounds the memory of a file, however long it gets. */
const MOST_BUFFERED_BYTES = 2 ** 18;
/** Short texts that live long take the garbage collector more time than all else here. */
const MOST_BUFFERED_CHARACTERS = 2 ** 13;
const encoder = new TextEncoder();

/** A list or an object that is written while it is made. Its entries are JSON texts. */
export class JsonFile {
  #text: string;
  #between = '';
  #pieces: Uint8Array[] = [];
  #bytes = 0;

  constructor(
    private readonly files: Pick<Files, 'write'>,
    private readonly path: FilePath,
    private readonly brackets: '[]' | '{}',
  ) {
    this.#text = brackets[0]!;
  }

  add(json: string) {
    this.#text += this.#between + json;
    // Line ends between the entries let `readList` find them without looking at them.
    this.#between = ',\n';
    if (this.#text.length > MOST_BUFFERED_CHARACTERS) this.#encode();
  }

  get isFull() {
    return this.#bytes > MOST_BUFFERED_BYTES;
  }

  async close() {
    this.#text += this.brackets[1];
    this.#encode();
    await this.flush();
  }

  #encode() {
    const piece = encoder.encode(this.#text);
    this.#text = '';
    this.#pieces.push(piece);
    this.#bytes += piece.length;
  }

  async flush() {
    const bytes = joinBytes(this.#pieces);
    this.#pieces = [];
    this.#bytes = 0;
    await this.files.write(this.path, bytes, { append: true });
  }
}
