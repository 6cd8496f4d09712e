import { randomUUID } from 'node:crypto';
import { type FileHandle, mkdir, open, rename, rm } from 'node:fs/promises';
import { dirname, join } from 'node:path';

/** A file that grows out of sight and gets to its place in one step. */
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

  add(bytes: Uint8Array) {
    return this.file.writeFile(bytes); // goes on where the last one ended
  }

  /** Afterwards it is at its place, or gone when that failed. */
  async finish(place: string) {
    try {
      await this.file.datasync();
      await this.file.close();
      await mkdir(dirname(place), { recursive: true, mode: 0o700 });
      await rename(this.path, place);
    } catch (error) {
      await this.drop();
      throw error;
    }
  }

  async drop() {
    await this.file.close();
    await rm(this.path, { force: true });
  }
}
