import { mkdir, open, readFile, rename, rm, stat, statfs, writeFile } from 'node:fs/promises';
import { dirname } from 'node:path';
import { writeBytes } from '../files/write_bytes.ts';

/** Bounds the memory of a transfer, and lets many small network chunks go out in one write. */
const MOST_WAITING_BYTES = 4 * 2 ** 20;

/** The bytes of a download so far (`NAME.part`), and the length of the file that they belong to. */
export class PartialFile {
  readonly #part: string;
  readonly #lengthNote: string;

  constructor(private readonly path: string) {
    this.#part = `${path}.part`;
    this.#lengthNote = `${path}.version`;
  }

  /** The size of the finished file; 0 if there is none. */
  finishedBytes = () => sizeOf(this.path);
  receivedBytes = () => sizeOf(this.#part);

  /** As the server named it, 'null' if it did not. */
  async announcedBytes() {
    const note = await readFile(this.#lengthNote, 'utf8').catch(() => '');
    // Earlier versions wrote a list with the ETag behind the length.
    return /\w+/.exec(note)?.[0];
  }

  async freeBytes() {
    const { bavail, bsize } = await statfs(dirname(this.path));
    return bavail * bsize;
  }

  async read(from: number, length: number) {
    const file = await open(this.#part);
    try {
      const { buffer, bytesRead } = await file.read(Buffer.alloc(length), 0, length, from);
      return buffer.subarray(0, bytesRead);
    } finally {
      await file.close();
    }
  }

  /** Empties the file before noting the length, so that a crash in between cannot label old bytes as new. */
  async restart(announcedBytes: number | null) {
    await mkdir(dirname(this.path), { recursive: true, mode: 0o700 });
    await writeFile(this.#part, '', { mode: 0o600 });
    await writeFile(this.#lengthNote, `${announcedBytes}`, { mode: 0o600 });
  }

  /** Resolves or rejects only when the last write has ended, so that the size on disk is final. */
  async append(chunks: AsyncIterable<Uint8Array>) {
    const file = await open(this.#part, 'r+');
    let { size: end } = await file.stat();
    let waiting: Uint8Array[] = [];
    let waitingBytes = 0;
    let writing = null as Promise<void> | null;
    function write() {
      const [pieces, at] = [waiting, end];
      end += waitingBytes;
      waiting = [];
      waitingBytes = 0;
      writing = writeBytes(file, pieces, at).then(() => {
        writing = null;
        if (waiting.length > 0) write();
      });
      writing.catch(() => {}); // whoever awaits it gets the error
    }
    try {
      // The next chunks arrive during a write. A stream would wait until all are
      // written, and the network with it.
      for await (const chunk of chunks) {
        waiting.push(chunk);
        waitingBytes += chunk.length;
        if (writing === null) write();
        else if (waitingBytes >= MOST_WAITING_BYTES) await writing;
      }
    } finally {
      try {
        while (writing !== null) await writing;
      } finally {
        await file.close();
      }
    }
  }

  /** The bytes reach the disk first. Otherwise a power cut could shorten a film that counts as complete. */
  async finish() {
    const file = await open(this.#part, 'r+');
    try {
      await file.datasync();
    } finally {
      await file.close();
    }
    await rename(this.#part, this.path);
    await rm(this.#lengthNote, { force: true });
  }

  async discard() {
    await Promise.all([this.#part, this.#lengthNote].map((path) => rm(path, { force: true })));
  }
}

const sizeOf = (path: string) =>
  stat(path).then(
    ({ size }) => size,
    () => 0,
  );
