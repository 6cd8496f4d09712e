import { recordOf } from '../../unknown.ts';
import { textOf } from './ask.ts';

/**
 * Yields the objects of a JSON list while it arrives. Parsing 150,000 films at once would stall this process, which also
 * answers the page. Throws when the body is cut off.
 */
export async function* jsonRows(body: AsyncIterable<Uint8Array>) {
  let [text, at, start, depth, isInString, hasStarted] = ['', 0, 0, 0, false, false];
  for await (const piece of textOf(body)) {
    text += piece;
    const rows: Record<string, unknown>[] = [];
    for (; at < text.length; at++) {
      const character = text[at];
      if (isInString) {
        if (character === '\\') at++;
        else if (character === '"') isInString = false;
      } else if (character === '"') isInString = true;
      else if (character === '{' || character === '[') {
        hasStarted = true;
        if (++depth === 2) start = at;
      } else if ((character === '}' || character === ']') && --depth === 1)
        rows.push(recordOf(JSON.parse(text.slice(start, at + 1))));
    }
    const used = depth >= 2 ? start : hasStarted ? text.length : 0;
    [text, at, start] = [text.slice(used), at - used, 0];
    yield rows;
  }
  // Some servers write an empty list as "false".
  const isEmpty = !hasStarted && text.trim() === 'false';
  if (depth !== 0 || !(hasStarted || isEmpty)) throw new Error('The list is incomplete');
}
