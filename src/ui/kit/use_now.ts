import { useEffect, useRef, useState } from 'react';
import { useIsInFront } from './navigation/use_is_in_front.ts';

/**
 * The time, in steps of `everyMs`. It stands still while the page is not in front, and moves at once on return if a
 * step was missed. Whatever a screen does regularly is an effect that depends on it.
 */
export function useNow(everyMs: number) {
  const isInFront = useIsInFront();
  const [now, setNow] = useState(Date.now);
  const shownAt = useRef(now);
  useEffect(() => {
    if (!isInFront) return;
    let timer: ReturnType<typeof setTimeout> | undefined;
    const step = () => {
      const time = Date.now();
      const leftMs = shownAt.current + everyMs - time;
      // More than a whole step is left if the clock was set back.
      if (leftMs > 0 && leftMs <= everyMs) {
        timer = setTimeout(step, leftMs);
        return;
      }
      shownAt.current = time;
      setNow(time);
      timer = setTimeout(step, everyMs);
    };
    step();
    return () => clearTimeout(timer);
  }, [isInFront, everyMs]);
  return now;
}

/** How often `everyMs` has passed while the page was in front. For what takes turns by itself. */
export function useTurns(everyMs: number) {
  const now = useNow(everyMs);
  const [turn, setTurn] = useState({ count: 0, now });
  if (turn.now !== now) setTurn({ count: turn.count + 1, now });
  return turn.count;
}
