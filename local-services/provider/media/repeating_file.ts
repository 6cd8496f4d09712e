import type { Readable } from '../answers.ts';

interface Parts {
  /** The sizes of the first pieces. Those that follow have the same sizes again, from the first on. */
  sizes: readonly number[];
  pieces: number;
  /** Its length must not depend on the places, which count from the start of the file. */
  writeHead: (placeOf: (piece: number) => number) => Buffer;
  makePiece: (piece: number, bytes: number) => Buffer;
}

/** To learn the length of a head. */
const ANY_PLACE = 1000;

/** A long file that is made while it is read, from any place on. Only the sizes of its pieces are held. */
export class RepeatingFile implements Readable {
  readonly bytes: number;
  readonly #parts: Parts;
  readonly #headBytes: number;
  /** Where each piece begins within one round, and at the end how long a round is. */
  readonly #starts = [0];

  constructor(parts: Parts) {
    this.#parts = parts;
    for (const size of parts.sizes) this.#starts.push(this.#starts.at(-1)! + size);
    this.#headBytes = parts.writeHead(() => ANY_PLACE).length;
    this.bytes = this.#placeOf(parts.pieces);
  }

  *read(from: number, to: number) {
    const { sizes, pieces, writeHead, makePiece } = this.#parts;
    if (from < this.#headBytes) yield writeHead(this.#placeOf).subarray(from, to);
    for (let piece = this.#pieceAt(from); piece < pieces; piece++) {
      const start = this.#placeOf(piece);
      if (start >= to) return;
      const bytes = makePiece(piece, sizes[piece % sizes.length]!);
      yield bytes.subarray(Math.max(0, from - start), to - start);
    }
  }

  readonly #placeOf = (piece: number) => {
    const { length } = this.#parts.sizes;
    return (
      this.#headBytes + Math.floor(piece / length) * this.#starts[length]! + this.#starts[piece % length]!
    );
  };

  #pieceAt(byte: number) {
    const { length } = this.#parts.sizes;
    const inside = Math.max(0, byte - this.#headBytes);
    const round = Math.floor(inside / this.#starts[length]!);
    const rest = inside - round * this.#starts[length]!;
    return round * length + this.#starts.findLastIndex((start) => start <= rest);
  }
}
