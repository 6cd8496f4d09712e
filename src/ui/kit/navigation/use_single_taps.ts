import { useEffect } from 'react';
import type { AppNavigator, Route } from './navigator.ts';

const DOUBLE_TAP_MS = 500;
const DOUBLE_TAP_PIXELS = 40;

/**
 * Ignores the second tap of a double tap when the first one has opened or closed a page or dialog, because it would
 * press whatever that has brought under the finger. Keys are not concerned, and after typing the next tap counts.
 */
export function useSingleTaps(navigator: AppNavigator) {
  useEffect(() => {
    let first: { readonly at: number; readonly x: number; readonly y: number; readonly on: Route } | null =
      null;
    const listeners = new AbortController();
    const options = { capture: true, signal: listeners.signal };
    const handlePress = ({ timeStamp: at, clientX: x, clientY: y }: PointerEvent) => {
      const isSecond =
        first && at - first.at <= DOUBLE_TAP_MS && Math.hypot(x - first.x, y - first.y) <= DOUBLE_TAP_PIXELS;
      if (!isSecond) first = { at, x, y, on: navigator.current };
    };
    const handleClick = (click: MouseEvent) => {
      // Clicks from the keyboard have a `detail` of 0.
      if (click.detail === 0 || !first || navigator.isCurrent(first.on)) return;
      click.preventDefault();
      click.stopPropagation();
    };
    addEventListener('pointerdown', handlePress, options);
    addEventListener('click', handleClick, options);
    const forget = () => {
      first = null;
    };
    // Not every keyboard on a screen reports its keys.
    for (const type of ['keydown', 'input']) addEventListener(type, forget, options);
    return () => listeners.abort();
  }, [navigator]);
}
