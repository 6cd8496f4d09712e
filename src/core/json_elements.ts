const PIECE_CHARACTERS = 2 ** 14;

/**
 * The elements of a long JSON list, some at a time, so that those already used can go while the next are read. Fails
 * like `JSON.parse`, though perhaps after the first ones.
 */
export function* elementsOf(list: string): Generator<unknown[], void> {
  let from = list.indexOf('[') + 1;
  let length = PIECE_CHARACTERS;
  for (;;) {
    const end = list.indexOf('},{', from + length) + 1;
    if (end === 0) return yield JSON.parse(`[${list.slice(from)}`);
    const elements = parsed(`[${list.slice(from, end)}]`);
    // These characters can also stand in a text or deeper down. Then what is before them is no list.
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
