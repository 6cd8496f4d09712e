import { enterRow, LIST, SCOPE } from './enter_row.ts';
import { COLUMN, focusablesIn, isInOtherColumn, isPassedBy } from './focusables.ts';

/** A list or a marked row counts as one, any other element for itself. */
const rowOf = (element: Element) => element.closest<HTMLElement>(`${LIST}, [data-focus-row]`) ?? element;

/**
 * Moves the focus to the row above (-1) or below (1), in the order of the page. A list is entered where it
 * was left. Returns false if there is no further row in this `TvFocusScope`. From the scope of a column, it
 * goes on in the next one outside of that.
 */
export function focusNextRow(from: Element, step: number): boolean {
  const scope = from.closest(SCOPE);
  return !!scope && focusNextRowIn(scope, from, step);
}

function focusNextRowIn(scope: Element, from: Element, step: number): boolean {
  const row = rowOf(from);
  const items = focusablesIn(scope).filter(
    (item) => item.closest(SCOPE) === scope && !isInOtherColumn(item, from),
  );
  const isBeyond = (item: Element) => {
    const place = row.compareDocumentPosition(item);
    const isInside = place & Node.DOCUMENT_POSITION_CONTAINED_BY;
    return (
      !isInside &&
      !!(place & (step > 0 ? Node.DOCUMENT_POSITION_FOLLOWING : Node.DOCUMENT_POSITION_PRECEDING))
    );
  };
  const next =
    step > 0 ? items.find((item) => isBeyond(item) && !isPassedBy('down', item)) : items.findLast(isBeyond);
  if (next) return enterRow(next, from);
  const outer = scope.closest(COLUMN)?.closest(SCOPE);
  return !!outer && focusNextRowIn(outer, from, step);
}
