import { useEffect, useRef } from 'react';
import styles from './gesture_layer.module.css';
import type { TouchControls } from './touch_controls.ts';
import { TouchGestures } from './touch_gestures.ts';

/** Lies under the controls and receives the touches that they do not take. */
export function PhoneGestureLayer({ controls }: { controls: TouchControls }) {
  const surface = useRef<HTMLDivElement>(null);
  useEffect(() => {
    const element = surface.current!;
    const gestures = new TouchGestures(
      () => controls.situation({ width: innerWidth, height: innerHeight }),
      controls,
    );
    const pointOf = ({ clientX: x, clientY: y }: PointerEvent) => ({ x, y });
    const listening = new AbortController();
    const { signal } = listening;
    const listen = (
      type: 'pointerdown' | 'pointermove' | 'pointerup',
      handler: (event: PointerEvent) => void,
    ) => element.addEventListener(type, handler, { signal });
    listen('pointerdown', (event) => {
      if (event.button !== 0) return;
      // Keep receiving the pointer's events when it leaves the element.
      element.setPointerCapture(event.pointerId);
      gestures.down(event.pointerId, pointOf(event), event.timeStamp, event.isPrimary);
    });
    listen('pointermove', (event) => gestures.move(event.pointerId, pointOf(event)));
    listen('pointerup', (event) => gestures.up(event.pointerId, pointOf(event), event.timeStamp));
    for (const type of ['pointercancel', 'lostpointercapture'] as const)
      element.addEventListener(type, ({ pointerId }) => gestures.cancel(pointerId), { signal });
    // The browser sends no end event for fingers that are down when the window loses focus.
    const forget = () => gestures.cancelAll();
    addEventListener('blur', forget, { signal });
    document.addEventListener('visibilitychange', forget, { signal });
    // A swipe that the browser takes for a fling of its own swallows the next tap, on whatever button.
    element.addEventListener('touchstart', (event) => event.preventDefault(), { signal, passive: false });
    // A long press doubles the speed here, so it must not open the context menu.
    element.addEventListener('contextmenu', (event) => event.preventDefault(), { signal });
    return () => {
      listening.abort();
      gestures.dispose();
    };
  }, [controls]);
  return <div ref={surface} className={styles.surface} data-picture />;
}
