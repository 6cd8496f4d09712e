import { type KeyboardEvent, useEffect, useRef } from 'react';

interface OkPress {
  isOk: (key: string) => boolean;
  onPress: () => void;
  onLongPress?: (() => void) | undefined;
  /** After how long a press is a long one; 'repeat': when the key first repeats. */
  longPressAt: number | 'repeat';
}

/**
 * OK on one element: at once when it has no long press, else when the key is let go. A release counts only for the
 * element that saw the key go down, because a press may have brought a new page under the viewer's thumb.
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
    /** All three answer whether the key was theirs. */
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
    /** The focus has gone. */
    release,
  };
}
