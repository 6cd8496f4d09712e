import { useEffect, useEffectEvent, useRef, useSyncExternalStore } from 'react';
import { useRoute } from '#kit/navigation/route_context.ts';

/** What a progress bar needs to follow a carousel. */
export interface CarouselClock {
  readonly durationMs: number;
  readonly isRunning: boolean;
  /** Changes whenever the time starts again from zero. */
  readonly round: string;
}

/**
 * Calls `onElapsed` once a slide has been shown for `durationMs`. Only the time counts in which `isRunning`
 * is true, the window is visible and no page covers this one. A new `round` starts from zero.
 */
export function useCarouselClock(clock: CarouselClock, onElapsed: () => void): CarouselClock {
  const { durationMs, round } = clock;
  const { isCurrent } = useRoute();
  const isVisible = useSyncExternalStore(followVisibility, () => document.visibilityState === 'visible');
  const isRunning = clock.isRunning && isCurrent && isVisible;
  const spent = useRef({ round, ms: 0 });
  const elapse = useEffectEvent(onElapsed);
  useEffect(() => {
    if (spent.current.round !== round) spent.current = { round, ms: 0 };
    if (!isRunning) return;
    const counted = spent.current;
    const start = performance.now();
    const timer = setTimeout(() => elapse(), durationMs - counted.ms);
    return () => {
      clearTimeout(timer);
      counted.ms += performance.now() - start;
    };
  }, [isRunning, round, durationMs]);
  return { durationMs, isRunning, round };
}

function followVisibility(listener: () => void) {
  document.addEventListener('visibilitychange', listener);
  return () => document.removeEventListener('visibilitychange', listener);
}
