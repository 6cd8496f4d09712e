import { type MouseEvent, type PointerEvent, useRef } from 'react';

const LEAST_DISTANCE = 24;
const LEAST_PIXELS_PER_SECOND = 200;

/**
 * Handlers for an element that is paged by a quick horizontal drag. A step of 1
 * follows the reading direction.
 */
export function useSwipe(onSwipe: (step: 1 | -1) => void) {
  const start = useRef<{ x: number; y: number; time: number } | null>(null);
  const hasDragged = useRef(false);
  return {
    onPointerDown({ clientX, clientY, timeStamp }: PointerEvent) {
      start.current = { x: clientX, y: clientY, time: timeStamp };
      hasDragged.current = false;
    },
    onPointerUp({ clientX, clientY, timeStamp }: PointerEvent) {
      const from = start.current;
      start.current = null;
      if (!from) return;
      const distance = Math.abs(clientX - from.x);
      hasDragged.current = distance >= Math.max(LEAST_DISTANCE, Math.abs(clientY - from.y));
      if (!hasDragged.current || (1000 * distance) / (timeStamp - from.time) < LEAST_PIXELS_PER_SECOND)
        return;
      const isLeftwards = clientX < from.x;
      onSwipe(isLeftwards === (document.dir === 'rtl') ? -1 : 1);
    },
    /** A mouse drag that ends on a button is not a click on it. */
    onClickCapture(event: MouseEvent) {
      if (hasDragged.current && event.detail > 0) event.stopPropagation();
    },
  };
}
