import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { useAnimationsDisabled } from '#kit/motion/reduced_motion.ts';
import { useRoute } from '#kit/navigation/route_context.ts';
import { useIsInFront } from '#kit/navigation/use_is_in_front.ts';

/** What a progress bar needs to follow a carousel. */
export interface CarouselClock {
  readonly durationMs: number;
  readonly isRunning: boolean;
  /** Changes whenever the time starts again from zero. */
  readonly round: string;
}

/**
 * Calls `onElapsed` once a slide has been shown for `durationMs`, and `isNextReady` is true. Only the time counts in
 * which `isRunning` is true, and the page is in front without a dialog above it. A new `round` starts from zero. For
 * viewers who have turned movements off, every carousel stands still.
 */
export function useCarouselClock(
  { durationMs, round, ...clock }: CarouselClock,
  onElapsed: () => void,
  isNextReady = true,
): CarouselClock {
  const { isCurrent } = useRoute();
  const isInFront = useIsInFront();
  const isStill = useAnimationsDisabled();
  const isRunning = clock.isRunning && isCurrent && isInFront && !isStill;
  const spent = useRef({ round, ms: 0 });
  const [elapsedRound, setElapsedRound] = useState<string | null>(null);
  const elapse = useEffectEvent(onElapsed);
  useEffect(() => {
    if (spent.current.round !== round) spent.current = { round, ms: 0 };
    if (!isRunning) return;
    const counted = spent.current;
    const start = performance.now();
    const timer = setTimeout(() => setElapsedRound(round), durationMs - counted.ms);
    return () => {
      clearTimeout(timer);
      counted.ms += performance.now() - start;
    };
  }, [isRunning, round, durationMs]);
  const isDue = isRunning && isNextReady && elapsedRound === round;
  useEffect(() => {
    if (!isDue) return;
    // The same round may come again.
    setElapsedRound(null);
    elapse();
  }, [isDue]);
  return { durationMs, isRunning, round };
}
