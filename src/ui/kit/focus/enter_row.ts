import { COLUMN, focusablesIn, giveFocus } from './focusables.ts';

export const LIST = '[data-focus-list]';
/** A `TvFocusScope`. */
export const SCOPE = '[data-focus-rows]';

const entrances = new WeakMap<Element, () => void>();

/**
 * Lets Up and Down focus the item of a list at once. Focusing the list, which passes that on to its item, costs
 * twice the events. Returns a function that ends it.
 */
export function offerEntrance(list: Element, enter: () => void) {
  entrances.set(list, enter);
  return () => void entrances.delete(list);
}

/**
 * Focuses the row that an item belongs to: in a `TvFocusScope` or column, a list is
 * entered where it was left.
 */
export function enterRow(item: HTMLElement, from: Element) {
  const list = item.closest<HTMLElement>(LIST);
  if (list && !list.contains(from) && list.closest(`${SCOPE}, ${COLUMN}`)) {
    entrances.get(list)?.();
    return hasFocusIn(list) || giveFocus(list) || hasFocusIn(list);
  }
  return giveFocus(entryOf(item, from) ?? item);
}

const hasFocusIn = (list: Element) => list.contains(document.activeElement);

/**
 * A row marked `data-focus-row` is entered from above or below at its chosen item, or
 * else at its first or last.
 */
function entryOf(element: Element, focused: Element) {
  const row = element.closest<HTMLElement>('[data-focus-row]');
  if (!row || row.contains(focused)) return undefined;
  const items = focusablesIn(row);
  return (
    items.find((item) => item.matches('[aria-pressed="true"]')) ??
    items.at(row.dataset.focusRow === 'last' ? -1 : 0)
  );
}
