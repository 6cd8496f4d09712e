import { ByteBuffer } from './byte_buffer.ts';

/** Small pieces are parsed in memory that the engine reuses, which takes half the time of a long text. */
const PIECE_BYTES = 2 ** 16;
const [CLOSE, COMMA, OPEN, QUOTE, ZERO, NINE] = [...'},{"09'].map((character) => character.charCodeAt(0));
/** What may stand before the JSON: blanks, line breaks and a byte order mark. */
const BLANKS: ReadonlySet<number | undefined> = new Set([9, 10, 13, 32, 0xef, 0xbb, 0xbf]);

/**
 * Parses a long JSON array while it arrives, and yields its elements in batches. Servers that took out some
 * rows of a list write it as an object whose keys are numbers; this comes in batches, too, each with some of
 * the keys. Any other value comes whole. Throws like `JSON.parse`, possibly after the first batches.
 */
export async function* elementsOf(
  list: AsyncIterable<Uint8Array>,
  decode: (bytes: Uint8Array) => string,
): AsyncGenerator<unknown, void> {
  const held = new ByteBuffer();
  /** Where no element ends, more than a little has to arrive before another attempt is worth it. */
  let leastBytes = 0;
  let first: number | undefined;
  let start = ''; // the first batch already starts with the bracket
  for await (const bytes of list)
    for (let at = 0; at < bytes.length; at += PIECE_BYTES) {
      held.add(bytes.subarray(at, at + PIECE_BYTES));
      first ??= held.bytes.find((byte) => !BLANKS.has(byte));
      if (held.bytes.length < leastBytes) continue;
      const isObject = first === OPEN;
      const end = endOfElement(held.bytes, isObject);
      // The separator can also occur inside a string or a nested value, in which
      // case the text does not parse.
      const elements =
        end > 0 && parsed(start + decode(held.bytes.subarray(0, end)) + (isObject ? '}' : ']'));
      leastBytes = elements ? 0 : 2 * held.bytes.length;
      if (!elements) continue;
      yield elements;
      held.drop(end + 1);
      start = isObject ? '{' : '[';
    }
  yield JSON.parse(start + decode(held.bytes));
}

/**
 * The end of the last object that another one follows; 0 when there is none. In an object, each has a number.
 */
function endOfElement(json: Uint8Array, isNumbered: boolean) {
  for (let at = json.length - 4; at >= 0; at--)
    if (json[at] === CLOSE && json[at + 1] === COMMA)
      if (isNumbered ? json[at + 2] === QUOTE && isDigit(json[at + 3]!) : json[at + 2] === OPEN)
        return at + 1;
  return 0;
}

const isDigit = (byte: number) => byte >= ZERO! && byte <= NINE!;

function parsed(json: string): unknown {
  try {
    return JSON.parse(json);
  } catch {
    return null;
  }
}
