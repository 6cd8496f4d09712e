import { randomUUID } from 'node:crypto';
import { type FileHandle, mkdir, open, rename, rm } from 'node:fs/promises';
import { dirname, join } from 'node:path';

/** A file that is written in a hidden folder and renamed into place when it is complete. */
export class UnfinishedFile {
  private constructor(
    readonly path: string,
    private readonly file: FileHandle,
  ) {}

  static async create(folder: string) {
    await mkdir(folder, { recursive: true, mode: 0o700 });
    const path = join(folder, randomUUID());
    return new UnfinishedFile(path, await open(path, 'wx', 0o600));
  }

  /** Appends a chunk. */
  add(bytes: Uint8Array) {
    return this.#orDrop(() => this.file.writeFile(bytes));
  }

  finish(place: string) {
    return this.#orDrop(async () => {
      await this.file.datasync();
      await this.file.close();
      await mkdir(dirname(place), { recursive: true, mode: 0o700 });
      await rename(this.path, place);
    });
  }

  async drop() {
    await this.file.close();
    await rm(this.path, { force: true });
  }

  /** Deletes the file when `work` fails: it is useless with a chunk missing, and a full disk needs the space. */
  async #orDrop(work: () => Promise<void>) {
    try {
      await work();
    } catch (error) {
      await this.drop();
      throw error;
    }
  }
}
