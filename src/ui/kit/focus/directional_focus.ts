import { focusablesIn, giveFocus } from './focusables.ts';
import type { Direction } from './remote_keys.ts';

/** A rectangle as seen by somebody who looks in the direction of the arrow. */
interface Seen {
  near: number;
  far: number;
  start: number;
  end: number;
}

const seen: Record<Direction, (rectangle: DOMRect) => Seen> = {
  right: ({ left, right, top, bottom }) => ({ near: left, far: right, start: top, end: bottom }),
  left: ({ left, right, top, bottom }) => ({ near: -right, far: -left, start: top, end: bottom }),
  down: ({ left, right, top, bottom }) => ({ near: top, far: bottom, start: left, end: right }),
  up: ({ left, right, top, bottom }) => ({ near: -bottom, far: -top, start: left, end: right }),
};

/** Gives the focus to the nearest element of the area in this direction; false when there is none. */
export function moveFocus(direction: Direction, area: Element): boolean {
  const focused = document.activeElement;
  if (!focused) return false;
  const from = seen[direction](focused.getBoundingClientRect());
  const isSideways = direction === 'left' || direction === 'right';
  const next = focusablesIn(area)
    .filter((element) => !element.contains(focused) && !focused.contains(element))
    .map((element) => ({
      element,
      cost: costOf(from, seen[direction](element.getBoundingClientRect()), isSideways),
    }))
    .filter(({ cost }) => cost < Number.POSITIVE_INFINITY)
    .sort((one, other) => one.cost - other.cost)
    .find(({ element }) => !isScrolledAway(element, focused));
  return !!next && giveFocus(next.element);
}

/** Distance counts once, being off the line twice; of several that are level the one in the middle wins. */
function costOf(from: Seen, to: Seen, isSideways: boolean) {
  if (to.near === to.far || (to.near + to.far) / 2 < from.far) return Number.POSITIVE_INFINITY;
  const along = Math.max(0, to.near - from.far);
  const aside = Math.max(0, to.start - from.end, from.start - to.end);
  // Left and right stay in the row: what lies rather above or below is for the other two arrows.
  if (isSideways && aside > along) return Number.POSITIVE_INFINITY;
  const offCentre = Math.abs((to.start + to.end) / 2 - (from.start + from.end) / 2);
  return along + 2 * aside + offCentre / 10;
}

/** In a row of its own that was scrolled, the element lies outside of what can be seen. */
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
