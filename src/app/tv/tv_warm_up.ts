import { useEffect } from 'react';
import { MINUTE_MS } from '#core/days.ts';
import { pause, waitAtMost } from '#core/wait_at_most.ts';
import { useServices } from '../services.ts';

/** Playback delays a stage by this much at most. */
const LONGEST_WAIT_MS = 5 * MINUTE_MS;

/** Runs the features' `tvWarmUp` stages one after the other while the shell is open, pausing for playback. */
export function useTvWarmUp(isEnabled: boolean) {
  const { lifeCycles, playback } = useServices();
  useEffect(() => {
    if (!isEnabled) return;
    let isGone = false;
    let stopWaiting = () => {};
    void (async () => {
      for (const { delayMs, load } of lifeCycles.tvWarmUp) {
        await pause(delayMs);
        if (isGone) return;
        const idle = new Promise<void>((resolve) => {
          stopWaiting = playback.whenIdle(resolve);
        });
        await waitAtMost(LONGEST_WAIT_MS, idle, undefined);
        if (isGone) return;
        await load();
      }
    })();
    return () => {
      isGone = true;
      stopWaiting();
    };
  }, [lifeCycles, playback, isEnabled]);
}
