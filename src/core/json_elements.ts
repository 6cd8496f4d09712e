import { HeldBytes } from './held_bytes.ts';

/** Small pieces are parsed in memory that the engine reuses, which takes half the time of a long text. */
const PIECE_BYTES = 2 ** 16;
const [CLOSE, COMMA, OPEN] = [...'},{'].map((character) => character.charCodeAt(0));

/**
 * Parses a long JSON array while it arrives, and yields its elements in batches. Throws like `JSON.parse`, possibly after
 * the first batches.
 */
export async function* elementsOf(
  list: AsyncIterable<Uint8Array>,
  decode: (bytes: Uint8Array) => string,
): AsyncGenerator<unknown[], void> {
  const held = new HeldBytes();
  /** Where no element ends, more than a little has to arrive before another attempt is worth it. */
  let leastBytes = 0;
  let start = ''; // the first batch already starts with the bracket
  for await (const bytes of list)
    for (let at = 0; at < bytes.length; at += PIECE_BYTES) {
      held.add(bytes.subarray(at, at + PIECE_BYTES));
      if (held.bytes.length < leastBytes) continue;
      const end = endOfElement(held.bytes);
      // The separator can also occur inside a string or a nested value, in which case the text does not parse.
      const elements = end > 0 && parsed(`${start}${decode(held.bytes.subarray(0, end))}]`);
      leastBytes = elements ? 0 : 2 * held.bytes.length;
      if (!elements) continue;
      yield elements;
      held.drop(end + 1);
      start = '[';
    }
  yield JSON.parse(start + decode(held.bytes));
}

/** The end of the last object that another one follows; 0 when there is none. */
function endOfElement(json: Uint8Array) {
  for (let at = json.length - 3; at >= 0; at--)
    if (json[at] === CLOSE && json[at + 1] === COMMA && json[at + 2] === OPEN) return at + 1;
  return 0;
}

function parsed(list: string): unknown[] | null {
  try {
    return JSON.parse(list);
  } catch {
    return null;
  }
}
