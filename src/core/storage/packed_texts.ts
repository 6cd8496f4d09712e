import { DamagedList } from './list_file.ts';

const ABSENT = -1;

/** Many texts as one. Cut out of it they cost next to nothing, because the engine does not copy them. */
export interface PackedTexts {
  joined: string;
  /** Of `joined`: a decoder that drops a character would shift all texts behind it. */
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
