import { constants, readSync } from 'node:fs';
import { type FileHandle, open, rename, rm } from 'node:fs/promises';
import { crc32 } from 'node:zlib';
import { writeBytes } from '../files/write_bytes.ts';
import { syncFolderOf } from './sync_folder.ts';

/**
 * A record is a head, a name and a body. The head has five fields of four bytes: the mark, a checksum of the
 * rest of the head and the name, the lengths of name and body, and a checksum of the body.
 */
const MARK = Buffer.from('KRE2');
const HEAD_BYTES = 20;
/** Records of older files have no checksum of the body. */
const OLD_MARK = Buffer.from('KREC');
const OLD_HEAD_BYTES = 16;
const MARK_START = MARK.subarray(0, 3);
const WINDOW_BYTES = 2 ** 20;
/** A small file may hold this many outdated bytes before it is compacted. */
const SPARE_BYTES = 2 ** 20;

interface Place {
  at: number;
  bytes: number;
  /** Where the body begins in the file. */
  bodyAt: number;
}
export type Change = [name: string, body: readonly Uint8Array[] | null];

/**
 * Named bodies in one file that only grows, so that a write that breaks off can harm nothing older. The
 * newest undamaged record of a name counts; one without a body removes it. `compact` drops outdated records.
 */
export class RecordLog {
  readonly #path: string;
  readonly #places = new Map<string, Place>();
  #file: FileHandle;
  #end = 0;
  #usedBytes = 0;

  private constructor(path: string, file: FileHandle) {
    this.#path = path;
    this.#file = file;
  }

  static async open(path: string) {
    // Not in append mode, because the remains of a failed write must be overwritten.
    const file = await open(path, constants.O_RDWR | constants.O_CREAT, 0o600);
    const log = new RecordLog(path, file);
    try {
      await log.#readHeads();
    } catch (error) {
      await file.close();
      throw error;
    }
    return log;
  }

  names() {
    return this.#places.keys();
  }

  has(name: string) {
    return this.#places.has(name);
  }

  async read(name: string) {
    const place = this.#places.get(name);
    return place ? readBytes(this.#file, place.bodyAt, place.at + place.bytes - place.bodyAt) : null;
  }

  readNow(name: string) {
    const place = this.#places.get(name);
    if (!place) return null;
    const body = Buffer.allocUnsafe(place.at + place.bytes - place.bodyAt);
    let filled = 0;
    while (filled < body.length) {
      const read = readSync(this.#file.fd, body, filled, body.length - filled, place.bodyAt + filled);
      if (read === 0) throw new Error('the file of the store was cut while it was open');
      filled += read;
    }
    return body;
  }

  /** Resolves when the records would survive the end of the process. After a failure none of them counts. */
  async append(changes: readonly Change[]) {
    if (changes.length === 0) return;
    const pieces: Uint8Array[] = [];
    const places: [string, Place | null][] = [];
    let end = this.#end;
    // A removal is written twice, because losing it to damage would bring the value back.
    for (const [name, body] of changes.flatMap((change) => (change[1] ? [change] : [change, change]))) {
      const nameBytes = Buffer.from(name);
      const bodyBytes = body?.reduce((sum, piece) => sum + piece.length, 0) ?? 0;
      const bodyAt = end + HEAD_BYTES + nameBytes.length;
      pieces.push(createHead(nameBytes, body ?? [], bodyBytes), nameBytes, ...(body ?? []));
      places.push([name, body && { at: end, bytes: bodyAt + bodyBytes - end, bodyAt }]);
      end = bodyAt + bodyBytes;
    }
    try {
      await writeBytes(this.#file, pieces, this.#end);
    } catch (error) {
      await this.#file.truncate(this.#end);
      throw error;
    }
    this.#end = end;
    for (const [name, place] of places) this.#place(name, place);
  }

  /** Asks the disk to keep what was written through a power cut. */
  flush() {
    return this.#file.datasync();
  }

  /**
   * True when more than half of the file is outdated, so that compacting costs no more than the writes did.
   */
  get isWasteful() {
    return this.#end - this.#usedBytes > this.#usedBytes + SPARE_BYTES;
  }

  /** Puts a copy without outdated records in the place of the file. Nothing may be appended meanwhile. */
  async compact() {
    const copy = await open(`${this.#path}.new`, 'w+', 0o600);
    const moved: [string, Place][] = [];
    let end = 0;
    try {
      for (const group of groupsOf(this.#places)) {
        const start = group[0]![1].at;
        const last = group.at(-1)![1];
        const bytes = await readBytes(this.#file, start, last.at + last.bytes - start);
        const groupAt = end;
        const pieces = group.map(([name, place]) => {
          moved.push([name, { at: end, bytes: place.bytes, bodyAt: end + place.bodyAt - place.at }]);
          end += place.bytes;
          return bytes.subarray(place.at - start, place.at - start + place.bytes);
        });
        await writeBytes(copy, pieces, groupAt);
      }
      await copy.datasync();
      await rename(`${this.#path}.new`, this.#path);
    } catch (error) {
      await copy.close();
      // A full disk needs the space.
      await rm(`${this.#path}.new`, { force: true });
      throw error;
    }
    const old = this.#file;
    this.#file = copy;
    this.#end = end;
    for (const [name, place] of moved) this.#places.set(name, place);
    // Waits for the reads that are under way.
    await old.close();
    await syncFolderOf(this.#path);
  }

  close() {
    return this.#file.close();
  }

  #place(name: string, place: Place | null) {
    this.#usedBytes += (place?.bytes ?? 0) - (this.#places.get(name)?.bytes ?? 0);
    // Deleted first, so that the order stays that of the file.
    this.#places.delete(name);
    if (place) this.#places.set(name, place);
  }

  async #readHeads() {
    const { size } = await this.#file.stat();
    let window = Buffer.alloc(0);
    let windowAt = 0;
    const bytesAt = async (at: number, length: number) => {
      if (at < windowAt || at + length > windowAt + window.length) {
        window = await readBytes(this.#file, at, Math.min(size - at, Math.max(length, WINDOW_BYTES)));
        windowAt = at;
      }
      return window.subarray(at - windowAt, at - windowAt + length);
    };
    let at = 0;
    let isDamaged = false;
    while (at + OLD_HEAD_BYTES <= size) {
      const head = await bytesAt(at, OLD_HEAD_BYTES);
      const isOld = OLD_MARK.equals(head.subarray(0, 4));
      const hasMark = isOld || MARK.equals(head.subarray(0, 4));
      const headBytes = isOld ? OLD_HEAD_BYTES : HEAD_BYTES;
      const bodyAt = at + headBytes + head.readUInt32LE(8);
      const end = bodyAt + head.readUInt32LE(12);
      const named = hasMark && end <= size ? await bytesAt(at, bodyAt - at) : null;
      if (named && checksumOf(named) === named.readUInt32LE(4)) {
        // A gap before this record means that a head was damaged.
        isDamaged ||= at > this.#end;
        const name = named.toString('utf8', headBytes);
        if (end === bodyAt) this.#place(name, null);
        else if (isOld || crc32(await bytesAt(bodyAt, end - bodyAt)) === named.readUInt32LE(16))
          this.#place(name, { at, bytes: end - at, bodyAt });
        else isDamaged = true;
        this.#end = at = end;
        continue;
      }
      // A last record that is merely cut short was never confirmed, so it does not count as damage.
      isDamaged ||= at === this.#end && (!hasMark || end <= size);
      // A damaged spot costs the records that it touches, not those behind it.
      const rest = await bytesAt(at + 1, Math.min(WINDOW_BYTES, size - at - 1));
      const next = rest.indexOf(MARK_START);
      at += 1 + (next >= 0 ? next : Math.max(rest.length - MARK_START.length + 1, 1));
    }
    if (isDamaged)
      console.warn(`${this.#path} has damaged records. Their previous values are used where they exist.`);
    // A record that was cut off would swallow the next one.
    if (size > this.#end) await this.#file.truncate(this.#end);
  }
}

function createHead(name: Buffer, body: readonly Uint8Array[], bodyBytes: number) {
  const head = Buffer.alloc(HEAD_BYTES);
  MARK.copy(head);
  head.writeUInt32LE(name.length, 8);
  head.writeUInt32LE(bodyBytes, 12);
  // zlib restarts the checksum when it is given an empty piece.
  head.writeUInt32LE(
    body.reduce((sum, piece) => (piece.length > 0 ? crc32(piece, sum) : sum), 0),
    16,
  );
  head.writeUInt32LE(crc32(name, crc32(head.subarray(8))), 4);
  return head;
}

const checksumOf = (headAndName: Buffer) => crc32(headAndName.subarray(8));

/** Groups adjacent records so that each group can be read in one call. */
function* groupsOf(places: Iterable<[string, Place]>) {
  let group: [string, Place][] = [];
  for (const entry of places) {
    const [, { at, bytes }] = entry;
    if (group.length && at + bytes - group[0]![1].at > WINDOW_BYTES) {
      yield group;
      group = [];
    }
    group.push(entry);
  }
  if (group.length) yield group;
}

async function readBytes(file: FileHandle, at: number, length: number) {
  const bytes = Buffer.allocUnsafe(length);
  let filled = 0;
  while (filled < length) {
    const { bytesRead } = await file.read(bytes, filled, length - filled, at + filled);
    if (bytesRead === 0) throw new Error('the file of the store was cut while it was open');
    filled += bytesRead;
  }
  return bytes;
}
