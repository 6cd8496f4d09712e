import { decodeWindows1252 } from '../decode_text.ts';
import { idOfCategory, idOfSeries } from './entry_ids.ts';

const FIRST_LETTER = 0xc0;
/** In Russian names 94% of the letters stand in such runs, in French, Portuguese, Polish and Turkish at most 11%. */
const SHORTEST_RUN = 3;
const ENOUGH_LETTERS = 100;

/** The encoding of a playlist that is not in UTF-8. It is the same for the whole list, which arrives in pieces. */
export class ListEncoding {
  /** What the server says of the list. It counts where the text is not in UTF-8. */
  contentType = '';
  #letters = 0;
  #lettersInRuns = 0;
  #decoder: TextDecoder | null = null;
  #formerLetters: ReadonlyMap<string, string> = new Map();

  decode(bytes: Uint8Array) {
    if (this.#letters < ENOUGH_LETTERS) this.#choose(bytes);
    return this.#decoder?.decode(bytes) ?? decodeWindows1252(bytes);
  }

  /**
   * The ids of a list's series and groups are stored. They are made of the text in Windows-1252, as which all such
   * lists were read at first.
   */
  idOfSeries(name: string, group: string) {
    return idOfSeries(this.#formerText(name), this.#formerText(group));
  }
  idOfCategory(group: string) {
    return idOfCategory(this.#formerText(group));
  }

  #formerText(text: string) {
    const letters = this.#formerLetters;
    return letters.size === 0
      ? text
      : text.replace(/[^\0-\x7f]/gu, (letter) => letters.get(letter) ?? letter);
  }

  #choose(bytes: Uint8Array) {
    let run = 0;
    for (const byte of bytes) {
      run = byte >= FIRST_LETTER ? run + 1 : 0;
      if (run > 0) this.#letters++;
      this.#lettersInRuns += run === SHORTEST_RUN ? SHORTEST_RUN : run > SHORTEST_RUN ? 1 : 0;
    }
    const isCyrillic = 2 * this.#lettersInRuns > this.#letters;
    const named = decoderOf(/charset\s*=\s*["']?([\w.:-]+)/i.exec(this.contentType)?.[1]);
    const decoder = named ?? (isCyrillic ? new TextDecoder('windows-1251') : null);
    if (decoder?.encoding === this.#decoder?.encoding) return;
    this.#decoder = decoder?.encoding === 'windows-1252' ? null : decoder;
    this.#formerLetters = this.#decoder ? formerLettersOf(this.#decoder) : new Map();
  }
}

/** Null for Unicode, which the list is not in, and for what nobody knows. */
function decoderOf(charset: string | undefined) {
  try {
    const decoder = charset ? new TextDecoder(charset) : null;
    return decoder && !decoder.encoding.startsWith('utf') ? decoder : null;
  } catch {
    return null;
  }
}

/** What Windows-1252 makes of the bytes of each letter. Chinese, Japanese and Korean ones have two. */
function formerLettersOf(decoder: TextDecoder) {
  const letters = new Map<string, string>();
  const add = (...bytes: number[]) => {
    const letter = decoder.decode(new Uint8Array(bytes));
    const isOne = !letter.includes('\ufffd') && [...letter].length === 1;
    if (isOne && !letters.has(letter)) letters.set(letter, decodeWindows1252(new Uint8Array(bytes)));
    return isOne;
  };
  for (let first = 0x80; first <= 0xff; first++)
    if (!add(first)) for (let second = 0x40; second <= 0xfe; second++) add(first, second);
  return letters;
}
