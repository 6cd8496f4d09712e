import { type KeyboardEvent, useEffect, useRef } from 'react';

interface OkPress {
  isOk: (key: string) => boolean;
  onPress: () => void;
  onLongPress?: (() => void) | undefined;
  /** The delay in milliseconds before a press counts as long, or 'repeat' for the first key repeat. */
  longPressAt: number | 'repeat';
}

/**
 * Handles OK on one element: on key down if it has no long press, otherwise on key up. A key up counts only
 * if this element saw the key down, because the press may have opened a new page.
 */
export function useOkPress({ isOk, onPress, onLongPress, longPressAt }: OkPress) {
  const held = useRef<{ timer?: ReturnType<typeof setTimeout> } | null>(null);
  const release = () => {
    clearTimeout(held.current?.timer);
    held.current = null;
  };
  useEffect(() => () => clearTimeout(held.current?.timer), []);
  const pressLong = () => {
    release();
    onLongPress?.();
  };

  return {
    /** The key handlers return true if they handled the key. */
    keyDown({ key, repeat }: KeyboardEvent) {
      if (!isOk(key)) return false;
      if (repeat) {
        if (held.current && longPressAt === 'repeat') pressLong();
      } else if (!onLongPress) onPress();
      else {
        release();
        held.current = longPressAt === 'repeat' ? {} : { timer: setTimeout(pressLong, longPressAt) };
      }
      return true;
    },
    keyUp({ key }: KeyboardEvent) {
      if (!isOk(key)) return false;
      const isShort = held.current !== null;
      release();
      if (isShort) onPress();
      return true;
    },
    /** Does what holding OK does, for the Menu key and the right mouse button. */
    hold: pressLong,
    /** Call this when the element loses the focus. */
    release,
  };
}
