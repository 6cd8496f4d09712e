import type { FilePath } from '#platform/contract.ts';
import type { Files } from '#platform/platform.ts';
import { JsonBytes } from './json_bytes.ts';

const MOST_WAITING_BYTES = 2 ** 22;

/** Appends to many files while more is being made for them. */
export class FileWrites {
  /** The oldest first. */
  readonly #running: Promise<void>[] = [];
  readonly #written: JsonBytes[] = [];
  #waitingBytes = 0;

  constructor(private readonly files: Pick<Files, 'write'>) {}

  /** One that is on the disk by now, where there is one: new memory is slow. */
  emptyPiece() {
    return this.#written.pop() ?? new JsonBytes();
  }

  /** The piece is ours from now on. */
  append(path: FilePath, piece: JsonBytes) {
    const { bytes } = piece;
    this.#waitingBytes += bytes.length;
    const write = this.files.write(path, bytes, { append: true }).finally(() => {
      this.#waitingBytes -= bytes.length;
      piece.clear();
      this.#written.push(piece);
    });
    write.catch(() => {}); // told by `room` or `done`
    this.#running.push(write);
  }

  /** Waits while too much is under way: the disk may be slower than we are. */
  async room() {
    while (this.#waitingBytes > MOST_WAITING_BYTES) await this.#running.shift();
  }

  async done() {
    await Promise.all(this.#running);
  }

  /** Afterwards nothing is written any more, whether or not all went well. */
  async ended() {
    await Promise.allSettled(this.#running);
  }
}
