import { enterRow } from './enter_row.ts';
import { focusablesIn, giveFocus, isInOtherColumn, isPassedBy } from './focusables.ts';
import type { Direction } from './remote_keys.ts';

/** A rectangle in coordinates along and across the arrow's direction. */
interface OrientedRect {
  near: number;
  far: number;
  start: number;
  end: number;
}

export const orient: Record<Direction, (rectangle: DOMRect) => OrientedRect> = {
  right: ({ left, right, top, bottom }) => ({ near: left, far: right, start: top, end: bottom }),
  left: ({ left, right, top, bottom }) => ({ near: -right, far: -left, start: top, end: bottom }),
  down: ({ left, right, top, bottom }) => ({ near: top, far: bottom, start: left, end: right }),
  up: ({ left, right, top, bottom }) => ({ near: -bottom, far: -top, start: left, end: right }),
};

/**
 * Focuses the area's nearest element in this direction. Returns false if there is none. Left and Right stay
 * in their row, and all arrows in their column.
 */
export function moveFocus(direction: Direction, area: Element): boolean {
  const focused = document.activeElement;
  if (!focused) return false;
  const from = orient[direction](focused.getBoundingClientRect());
  const isSideways = direction === 'left' || direction === 'right';
  const next = focusablesIn(area)
    .filter(
      (element) =>
        !element.contains(focused) &&
        !focused.contains(element) &&
        !isInOtherColumn(element, focused) &&
        !isPassedBy(direction, element),
    )
    .map((element) => ({
      element,
      cost: costOf(from, orient[direction](element.getBoundingClientRect()), isSideways),
    }))
    .filter(({ cost }) => cost < Number.POSITIVE_INFINITY)
    .sort((one, other) => one.cost - other.cost)
    .find(({ element }) => !isScrolledAway(element, focused));
  if (!next) return false;
  return isSideways ? giveFocus(next.element) : enterRow(next.element, focused);
}

/**
 * Sideways offset costs twice as much as distance. Among equals, the best aligned element wins, by an edge or by its
 * centre: from a wide text field, Down leads to the first tile below it.
 */
function costOf(from: OrientedRect, to: OrientedRect, staysInRow: boolean) {
  if (to.near === to.far || (to.near + to.far) / 2 < from.far) return Number.POSITIVE_INFINITY;
  const along = Math.max(0, to.near - from.far);
  const aside = Math.max(0, to.start - from.end, from.start - to.end);
  if (staysInRow && aside > 0) return Number.POSITIVE_INFINITY;
  const [atStart, atEnd] = [to.start - from.start, to.end - from.end];
  const offset = Math.min(...[atStart, (atStart + atEnd) / 2, atEnd].map(Math.abs));
  return along + 2 * aside + offset / 10;
}

/** True if the element is scrolled out of sight in another row. */
function isScrolledAway(element: Element, focused: Element) {
  const { left, right, top, bottom } = element.getBoundingClientRect();
  for (
    let around = element.parentElement;
    around && !around.contains(focused);
    around = around.parentElement
  ) {
    if (around.scrollWidth <= around.clientWidth && around.scrollHeight <= around.clientHeight) continue;
    if (getComputedStyle(around).overflow === 'visible') continue;
    const view = around.getBoundingClientRect();
    if (right <= view.left || left >= view.right || bottom <= view.top || top >= view.bottom) return true;
  }
  return false;
}
