import { orient } from './directional_focus.ts';
import { enterRow, LIST } from './enter_row.ts';
import { COLUMN, canHoldFocus, focusablesIn, giveFocus } from './focusables.ts';
import type { Direction } from './remote_keys.ts';

/** What had the focus when each column was left. */
const leftAt = new WeakMap<Element, HTMLElement>();

/**
 * Moves the focus from a part marked `data-focus-column` to the next one beside it, at the place where that
 * was left. Returns false if there is none in this area.
 */
export function moveToColumn(direction: Direction, area: Element): boolean {
  const focused = document.activeElement;
  const column = focused?.closest(COLUMN);
  if (!column || !(focused instanceof HTMLElement) || direction === 'up' || direction === 'down')
    return false;
  const from = orient[direction](column.getBoundingClientRect());
  const [next] = [...area.querySelectorAll(COLUMN)]
    .filter((other) => !other.contains(column) && !column.contains(other))
    .map((other) => ({ other, distance: orient[direction](other.getBoundingClientRect()).near - from.near }))
    .filter(({ distance }) => distance > 0)
    .sort((one, other) => one.distance - other.distance);
  if (!next || !enterColumn(next.other, focused)) return false;
  leftAt.set(column, focused);
  return true;
}

function enterColumn(column: Element, from: Element) {
  const last = leftAt.get(column);
  const isThere = last && column.contains(last) && canHoldFocus(last);
  // A list knows by itself where it was left.
  if (isThere && !last.closest(LIST)) return giveFocus(last);
  const start = isThere ? last : focusablesIn(column)[0];
  if (start) return enterRow(start, from);
  // While its content is loading, an area holds the focus itself.
  const rest = column.querySelector<HTMLElement>(':scope > [data-focus-rest]');
  return rest !== null && giveFocus(rest);
}
