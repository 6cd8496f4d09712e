import type { FilePath } from '../../platform/contract.ts';
import type { Files } from '../../platform/platform.ts';

const MOST_WAITING_BYTES = 2 ** 24;

/** Appends to many files while more is being made for them. */
export class FileWrites {
  /** The oldest first. */
  readonly #running: Promise<void>[] = [];
  #waitingBytes = 0;

  constructor(private readonly files: Pick<Files, 'write'>) {}

  append(path: FilePath, bytes: Uint8Array) {
    this.#waitingBytes += bytes.length;
    const write = this.files.write(path, bytes, { append: true }).finally(() => {
      this.#waitingBytes -= bytes.length;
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
