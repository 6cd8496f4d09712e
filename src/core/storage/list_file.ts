import type { FilePath } from '#platform/contract.ts';
import type { Files } from '#platform/platform.ts';
import { piecesOf } from '../pieces_of.ts';

/** Small parts are put together in memory that the engine reuses, which takes half the time. */
const PART_CHARACTERS = 2 ** 16;
const MOST_PARTS_UNDER_WAY = 32;
/** Encoded JSON contains no line breaks, so a reader can split the elements without parsing them. */
const BETWEEN = ',\n';

/** Writes a list as one JSON array. While its parts are written, the caller can make the next. */
export class ListWriter {
  #text = '[';
  #isEmpty = true;
  readonly #cleared: Promise<void>;
  readonly #writes: Promise<void>[] = [];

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

  /** Rejects when any part could not be written. */
  async finish() {
    this.#text += ']';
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
    // Half the time of `encode`, which makes a second copy.
    const buffer = new Uint8Array(3 * this.#text.length);
    const bytes = buffer.subarray(0, new TextEncoder().encodeInto(this.#text, buffer).written);
    this.#text = '';
    await this.#cleared;
    const write = this.files.write(this.path, bytes, { append: true });
    write.catch(() => {}); // `finish` reports it
    this.#writes.push(write);
    await this.#writes.at(-MOST_PARTS_UNDER_WAY)?.catch(() => {});
  }
}

/** Yields the elements while the file is read. Throws a DamagedList when it is not a list or is cut off. */
export async function* readList(files: Files, path: FilePath) {
  const { body } = await files.open(path);
  const decoder = new TextDecoder('utf-8', { fatal: true });
  let start = ''; // the first chunk already starts with the bracket
  let text = '';
  for await (const bytes of smallPiecesOf(body)) {
    const piece = orDamaged(() => decoder.decode(bytes, { stream: true }));
    const cut = piece.lastIndexOf(BETWEEN);
    if (cut < 0) {
      text += piece;
      continue;
    }
    yield parseList(`${start}${text}${piece.slice(0, cut)}]`);
    start = '[';
    text = piece.slice(cut + BETWEEN.length);
  }
  yield parseList(start + text + orDamaged(() => decoder.decode()));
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

async function* smallPiecesOf(body: ReadableStream<Uint8Array>) {
  for await (const piece of piecesOf(body))
    for (let at = 0; at < piece.length; at += PIECE_BYTES) yield piece.subarray(at, at + PIECE_BYTES);
}
