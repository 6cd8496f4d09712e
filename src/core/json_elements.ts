const PIECE_CHARACTERS = 2 ** 14;

/**
 * Parses a long JSON array in batches, so that used elements can be freed early. Throws like `JSON.parse`, possibly
 * after the first batches.
 */
export function* elementsOf(list: string): Generator<unknown[], void> {
  let from = list.indexOf('[') + 1;
  let length = PIECE_CHARACTERS;
  for (;;) {
    const end = list.indexOf('},{', from + length) + 1;
    if (end === 0) return yield JSON.parse(`[${list.slice(from)}`);
    const elements = parsed(`[${list.slice(from, end)}]`);
    // The separator can also occur inside a string or a nested value, in which case the slice does not parse.
    if (!elements) length *= 2;
    else {
      yield elements;
      from = end + 1;
      length = PIECE_CHARACTERS;
    }
  }
}

function parsed(list: string): unknown[] | null {
  try {
    return JSON.parse(list);
  } catch {
    return null;
  }
}
