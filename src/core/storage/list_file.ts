import type { FilePath } from '#platform/contract.ts';
import type { Files } from '#platform/platform.ts';
import { ByteBuffer } from '#text/byte_buffer.ts';
import { piecesOf } from '../pieces_of.ts';

/** Small parts are put together in memory that the engine reuses, which takes half the time. */
const PART_CHARACTERS = 2 ** 16;
const MOST_PARTS_UNDER_WAY = 32;
/** Encoded JSON contains no line breaks, so a reader can split the elements without parsing them. */
const BETWEEN = ',\n';
const LINE_END = BETWEEN.charCodeAt(1);

/** Writes a list as one JSON array. While its parts are written, the caller can make the next. */
export class ListWriter {
  #text = '[';
  #isEmpty = true;
  readonly #cleared: Promise<void>;
  readonly #writes: Promise<void>[] = [];
  /** Empty buffers to use again. Each write that is running needs one of its own. */
  readonly #idle: ByteBuffer[] = [];

  constructor(
    private readonly files: Files,
    private readonly path: FilePath,
  ) {
    this.#cleared = files.delete(path);
  }

  async add(object: object) {
    this.#text += (this.#isEmpty ? '' : BETWEEN) + JSON.stringify(object);
    this.#isEmpty = false;
    if (this.#text.length > PART_CHARACTERS) await this.#write();
  }

  /** Rejects when any part could not be written. An open list gets its last element from `endList`. */
  async finish({ isOpen = false } = {}) {
    if (!isOpen) this.#text += ']';
    await this.#write();
    await Promise.all(this.#writes);
  }

  async drop() {
    // A write that is under way would make the file again.
    await Promise.allSettled(this.#writes);
    await this.files.delete(this.path).catch(() => {
      // The next sweep of the folder removes abandoned files.
    });
  }

  async #write() {
    const held = this.#idle.pop() ?? new ByteBuffer();
    held.addText(this.#text);
    this.#text = '';
    await this.#cleared;
    const write = this.files.write(this.path, held.bytes, { append: true });
    write
      .then(() => {
        held.drop(held.bytes.length);
        this.#idle.push(held);
      })
      .catch(() => {}); // `finish` reports it
    this.#writes.push(write);
    await this.#writes.at(-MOST_PARTS_UNDER_WAY)?.catch(() => {});
  }
}

/** Ends a list that was left open. */
export const endList = (files: Files, path: FilePath, last: object) =>
  files.write(path, new TextEncoder().encode(`${BETWEEN}${JSON.stringify(last)}]`), { append: true });

export async function* readList(files: Files, path: FilePath) {
  yield* listElements(piecesOf((await files.open(path)).body));
}

/**
 * Yields the elements of a list's file while it is read. Throws a DamagedList when it
 * is not a list or is cut off.
 */
export async function* listElements(file: AsyncIterable<Uint8Array>) {
  const decoder = new TextDecoder('utf-8', { fatal: true });
  const parse = (open: string, bytes: Uint8Array, close: string) =>
    parseList(open + orDamaged(() => decoder.decode(bytes)) + close);
  let start = ''; // the first elements already start with the bracket
  const held = new ByteBuffer();
  for await (const bytes of smallPiecesOf(file)) {
    held.add(bytes);
    // Cut at a line end, because decoding a stream takes twice as long.
    const lineEnd = bytes.lastIndexOf(LINE_END);
    if (lineEnd < 0) continue;
    const end = held.bytes.length - bytes.length + lineEnd;
    yield parse(start, held.bytes.subarray(0, end - 1), ']'); // without the comma
    start = '[';
    held.drop(end + 1);
  }
  yield parse(start, held.bytes, '');
}

export class DamagedList extends Error {}

function parseList(text: string): unknown[] {
  const value: unknown = orDamaged(() => JSON.parse(text));
  if (!Array.isArray(value)) throw new DamagedList();
  return value;
}

function orDamaged<T>(decode: () => T) {
  try {
    return decode();
  } catch (error) {
    throw new DamagedList(String(error));
  }
}

/** Files arrive in pieces of up to 2 MB. This much is parsed in memory that the engine reuses. */
const PIECE_BYTES = 2 ** 16;

async function* smallPiecesOf(file: AsyncIterable<Uint8Array>) {
  for await (const piece of file)
    for (let at = 0; at < piece.length; at += PIECE_BYTES) yield piece.subarray(at, at + PIECE_BYTES);
}
