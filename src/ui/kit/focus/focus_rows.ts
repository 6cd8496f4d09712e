import { enterRow, LIST, SCOPE } from './enter_row.ts';
import { COLUMN, isInOtherColumn, isPassedBy, nextFocusable } from './focusables.ts';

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
  const next = nextFocusable(
    scope,
    rowOf(from),
    step,
    (item) =>
      item.closest(SCOPE) === scope &&
      !isInOtherColumn(item, from) &&
      !(step > 0 && isPassedBy('down', item)),
  );
  if (next) return enterRow(next, from);
  const outer = scope.closest(COLUMN)?.closest(SCOPE);
  return !!outer && focusNextRowIn(outer, from, step);
}
