import type { TextBytes } from './text_bytes.ts';

const SLOT_BITS = 12;

/** Reads texts that come again and again, such as groups and folders, without making a string each time. */
export class RepeatedTexts<Meaning> {
  /** A text evicts the one with the same hash, which bounds the memory when no text repeats. */
  readonly #slots = new Array<{ text: TextBytes; meaning: Meaning } | undefined>(2 ** SLOT_BITS);

  constructor(private readonly read: (text: string) => Meaning) {}

  meaningOf(text: TextBytes) {
    const slot = hashOf(text) >>> (32 - SLOT_BITS);
    const known = this.#slots[slot];
    if (known?.text.length === text.length && text.hasAt(0, known.text)) return known.meaning;
    const meaning = this.read(text.toString());
    this.#slots[slot] = { text: text.copy(), meaning };
    return meaning;
  }
}

function hashOf({ view, from, to }: TextBytes) {
  let hash = 0;
  let at = from;
  for (; at + 4 <= to; at += 4) hash = Math.imul(hash ^ view.getInt32(at, true), 0x9e3779b1);
  for (; at < to; at++) hash = Math.imul(hash ^ view.getUint8(at), 0x9e3779b1);
  return hash;
}
