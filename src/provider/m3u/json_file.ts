import type { FilePath } from '#platform/contract.ts';
import type { FileWrites } from './file_writes.ts';
import { JsonBytes } from './json_bytes.ts';

/** Bounds the memory of a file, however long it gets. With its last entry a piece mostly fits into 64 kB. */
const PIECE_BYTES = 60_000;

/** A list or an object that is written while it is made. */
export class JsonFile {
  #piece = new JsonBytes();
  #between = '';

  constructor(
    private readonly writes: FileWrites,
    private readonly path: FilePath,
    private readonly brackets: '[]' | '{}',
  ) {
    this.#piece.raw(brackets[0]!);
  }

  /** Returns the buffer to write the next entry into. */
  next() {
    if (this.#piece.length > PIECE_BYTES) {
      this.writes.append(this.path, this.#piece);
      this.#piece = this.writes.emptyPiece();
    }
    this.#piece.raw(this.#between);
    // Line ends between the entries let `readList` find them without looking at them.
    this.#between = ',\n';
    return this.#piece;
  }

  close() {
    this.writes.append(this.path, this.#piece.raw(this.brackets[1]!));
  }
}
