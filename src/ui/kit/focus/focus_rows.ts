import { entryOf } from './directional_focus.ts';
import { focusablesIn, giveFocus } from './focusables.ts';

const SCOPE = '[data-focus-rows]';
const LIST = '[data-focus-list]';

/** A list or a marked row counts as one, any other element for itself. */
const rowOf = (element: Element) => element.closest<HTMLElement>(`${LIST}, [data-focus-row]`) ?? element;

/**
 * Moves the focus to the row above (-1) or below (1), in the order of the page. A list is entered where it was left.
 * Returns false if there is no further row in this `TvFocusScope`.
 */
export function focusNextRow(from: Element, step: number) {
  const scope = from.closest(SCOPE);
  if (!scope) return false;
  const row = rowOf(from);
  const items = focusablesIn(scope).filter((item) => item.closest(SCOPE) === scope);
  const isBeyond = (item: Element) => {
    const place = row.compareDocumentPosition(item);
    const isInside = place & Node.DOCUMENT_POSITION_CONTAINED_BY;
    return (
      !isInside &&
      !!(place & (step > 0 ? Node.DOCUMENT_POSITION_FOLLOWING : Node.DOCUMENT_POSITION_PRECEDING))
    );
  };
  const next = step > 0 ? items.find(isBeyond) : items.findLast(isBeyond);
  return !!next && enterRow(next, from);
}

/** Focuses the row that an item belongs to. */
export function enterRow(item: HTMLElement, from: Element) {
  const list = item.closest<HTMLElement>(LIST);
  return list
    ? giveFocus(list) || list.contains(document.activeElement)
    : giveFocus(entryOf(item, from) ?? item);
}
