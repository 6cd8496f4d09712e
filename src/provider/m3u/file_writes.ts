import type { FilePath } from '#platform/contract.ts';
import type { Files } from '#platform/platform.ts';
import { JsonBytes } from './json_bytes.ts';

const MOST_WAITING_BYTES = 2 ** 22;

/** Appends to many files in the background while the caller produces more data. */
export class FileWrites {
  /** The oldest first. */
  readonly #running: Promise<void>[] = [];
  readonly #written: JsonBytes[] = [];
  #waitingBytes = 0;

  constructor(private readonly files: Pick<Files, 'write'>) {}

  /** Reuses a buffer that has been written, if there is one, because allocating is slow. */
  emptyPiece() {
    return this.#written.pop() ?? new JsonBytes();
  }

  /** Takes ownership of the buffer. */
  append(path: FilePath, piece: JsonBytes) {
    const { bytes } = piece;
    this.#waitingBytes += bytes.length;
    const write = this.files.write(path, bytes, { append: true }).finally(() => {
      this.#waitingBytes -= bytes.length;
      piece.clear();
      this.#written.push(piece);
    });
    write.catch(() => {}); // reported by `room` or `done`
    this.#running.push(write);
  }

  /** Waits while too much is under way: the disk may be slower than we are. */
  async room() {
    while (this.#waitingBytes > MOST_WAITING_BYTES) await this.#running.shift();
  }

  async done() {
    await Promise.all(this.#running);
  }

  /** Resolves when all pending writes have finished or failed. */
  async ended() {
    await Promise.allSettled(this.#running);
  }
}
