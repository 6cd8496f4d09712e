import { DamagedList } from './list_file.ts';

const ABSENT = -1;

/** Many strings joined into one. Slicing them out is nearly free, because the engine does not copy them. */
export interface PackedTexts {
  joined: string;
  /** The expected length of `joined`. A decoder that dropped a character would shift every later string. */
  total: number;
  lengths: number[];
}

export function packTexts(texts: readonly (string | null)[]): PackedTexts {
  const joined = texts.join('');
  return { joined, total: joined.length, lengths: texts.map((text) => text?.length ?? ABSENT) };
}

export class TextsReader {
  #place = 0;
  #from = 0;

  constructor(private readonly texts: PackedTexts) {
    if (texts.joined.length !== texts.total) throw new DamagedList();
  }

  next() {
    const length = this.texts.lengths[this.#place++]!;
    if (length === ABSENT) return null;
    this.#from += length;
    return this.texts.joined.slice(this.#from - length, this.#from);
  }
}
