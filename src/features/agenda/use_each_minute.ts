import { useEffect, useEffectEvent, useRef } from 'react';
import { MINUTE_MS } from '#core/days.ts';
import { useNow } from '#kit/use_now.ts';

/**
 * Calls `onMinute` every minute while the page is in front, and on return if a minute was missed. `signal` aborts with
 * the next call, and when the page closes.
 */
export function useEachMinute(onMinute: (signal: AbortSignal) => void) {
  const now = useNow(MINUTE_MS);
  const openedAt = useRef(now);
  const act = useEffectEvent(onMinute);
  useEffect(() => {
    if (now === openedAt.current) return;
    const turn = new AbortController();
    act(turn.signal);
    return () => turn.abort();
  }, [now]);
}
