import { type KeyboardEvent, type MouseEvent, type PointerEvent, useEffect, useRef } from 'react';

const HOLD_MS = 500;
/** How far a resting finger may drift. */
export const TREMBLE_PX = 10;

/** Returns event handlers that detect a long press and suppress the click after it. */
export function useHold(onHold: (() => void) | undefined) {
  const held = useRef<{ x: number; y: number; timer: ReturnType<typeof setTimeout> } | null>(null);
  const isUsedUp = useRef(false);
  const release = () => {
    clearTimeout(held.current?.timer);
    held.current = null;
  };
  useEffect(() => () => clearTimeout(held.current?.timer), []);
  if (!onHold) return {};
  const fire = () => {
    release();
    if (isUsedUp.current) return;
    isUsedUp.current = true;
    ignoreClickOfRelease();
    onHold();
  };
  return {
    onPointerDown({ clientX: x, clientY: y, button }: PointerEvent) {
      release();
      isUsedUp.current = false;
      if (button === 0) held.current = { x, y, timer: setTimeout(fire, HOLD_MS) };
    },
    onPointerMove({ clientX, clientY }: PointerEvent) {
      const start = held.current;
      if (start && Math.hypot(clientX - start.x, clientY - start.y) > TREMBLE_PX) release();
    },
    /** A key opens the same menu as the right mouse button, each time anew. */
    onKeyDownCapture({ repeat }: KeyboardEvent) {
      if (!repeat) isUsedUp.current = false;
    },
    onPointerUp: release,
    /** Fires when the touch becomes a scroll. */
    onPointerCancel: release,
    onPointerLeave: release,
    /** Browsers on phones see the long press themselves, a little earlier or later. */
    onContextMenu(event: MouseEvent) {
      event.preventDefault();
      fire();
    },
  };
}

/** Lifting the finger must not click whatever the long press opened. The next touch works normally. */
export function ignoreClickOfRelease() {
  const release = new AbortController();
  const { signal } = release;
  const ignore = (event: Event) => {
    event.preventDefault();
    event.stopPropagation();
    release.abort();
  };
  addEventListener('click', ignore, { capture: true, signal });
  for (const type of ['pointerdown', 'keydown'])
    addEventListener(type, () => release.abort(), { capture: true, signal });
}
