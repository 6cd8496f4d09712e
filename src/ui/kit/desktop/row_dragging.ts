import { useEffect } from 'react';
import { ignoreClickOfRelease, TREMBLE_PX } from '../pressable/hold.ts';
import { followWheel, isRightToLeft, pageAround, settle, sidewaysRowOf } from './sideways_rows.ts';

interface Drag {
  readonly row: HTMLElement;
  readonly x: number;
  readonly y: number;
  readonly left: number;
  readonly top: number;
  isMoving: boolean;
}

/**
 * Lets the mouse drag every row that scrolls sideways. Lets the wheel move such a row where the page itself does not scroll,
 * and whatever lies under a bar.
 */
export function useRowDragging() {
  useEffect(() => {
    let drag: Drag | null = null;
    const begin = ({ pointerType, button, target, clientX: x, clientY: y }: PointerEvent) => {
      const row = pointerType === 'mouse' && button === 0 ? sidewaysRowOf(target) : null;
      drag =
        row && !hasOwnDrags(target as Element, row)
          ? { row, x, y, left: row.scrollLeft, top: row.scrollTop, isMoving: false }
          : null;
    };
    const move = ({ clientX, clientY }: PointerEvent) => {
      if (!drag) return;
      const { row, left, top } = drag;
      const [x, y] = [clientX - drag.x, clientY - drag.y];
      if (!drag.isMoving) {
        if (Math.hypot(x, y) <= TREMBLE_PX) return;
        drag.isMoving = true;
        row.style.scrollSnapType = 'none';
        ignoreClickOfRelease();
      }
      row.scrollTo({ left: left - x, top: top - y, behavior: 'instant' });
    };
    const end = ({ clientX }: PointerEvent) => {
      if (drag?.isMoving) settle(drag.row, (drag.x - clientX) * (isRightToLeft(drag.row) ? -1 : 1));
      drag = null;
    };
    const turnWheel = ({ target, deltaX, deltaY, ctrlKey, clientX: x, clientY: y }: WheelEvent) => {
      const isUpOrDown = Math.abs(deltaY) > Math.abs(deltaX) && !ctrlKey;
      // The browser moves a page by itself, unless a bar or an arrow lies above it.
      if (!isUpOrDown || pageAround(target)) return;
      const below = document.elementsFromPoint(x, y).find(scrollerOf);
      if (below) followWheel(scrollerOf(below)!, deltaY);
    };
    /** The browser would select text, or drag a picture or a link. */
    const prevent = (event: Event) => drag && event.preventDefault();

    const listening = new AbortController();
    const options = { capture: true, signal: listening.signal };
    addEventListener('pointerdown', begin, options);
    addEventListener('pointermove', move, options);
    addEventListener('pointerup', end, options);
    addEventListener('pointercancel', end, options);
    addEventListener('wheel', turnWheel, { ...options, passive: true });
    addEventListener('selectstart', prevent, options);
    addEventListener('dragstart', prevent, options);
    return () => listening.abort();
  }, []);
}

const scrollerOf = (element: Element) => sidewaysRowOf(element) ?? pageAround(element);

/** True for text that can be selected, and for controls that follow the pointer themselves. */
function hasOwnDrags(target: Element, row: Element) {
  if (getComputedStyle(target).userSelect === 'text') return true;
  for (let around: Element | null = target; around && around !== row; around = around.parentElement)
    if (getComputedStyle(around).touchAction === 'none') return true;
  return false;
}
