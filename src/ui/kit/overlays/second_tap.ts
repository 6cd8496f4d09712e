import { type MouseEvent, useState } from 'react';

const DOUBLE_TAP_MS = 300;
const DOUBLE_TAP_PIXELS = 40;

/** Where the viewer pressed last. */
const press = { x: 0, y: 0 };
globalThis.addEventListener?.(
  'pointerdown',
  ({ clientX, clientY }) => {
    Object.assign(press, { x: clientX, y: clientY });
  },
  { capture: true },
);

/**
 * Detects the second tap of a double tap, which should not hit what the first tap opened under the finger.
 */
export function useIsSecondTap() {
  const [first] = useState(() => ({ ...press, openedAt: performance.now() }));
  return ({ timeStamp, clientX, clientY }: MouseEvent) =>
    timeStamp - first.openedAt <= DOUBLE_TAP_MS &&
    Math.hypot(clientX - first.x, clientY - first.y) <= DOUBLE_TAP_PIXELS;
}
