import { useEffect, useEffectEvent } from 'react';
import { MINUTE_MS } from '#core/days.ts';
import { useAgenda } from './agenda_services.ts';

const TICK_MS = MINUTE_MS;

/** Calls `onTick` every minute, except during playback and in a hidden window. `signal` aborts when the ticking ends. */
export function useLiveTick(isRunning: boolean, onTick: (signal: AbortSignal) => void) {
  const { playback } = useAgenda();
  const tick = useEffectEvent(onTick);
  useEffect(() => {
    if (!isRunning) return;
    const ticking = new AbortController();
    const timer = setInterval(() => playback.isPlaying || document.hidden || tick(ticking.signal), TICK_MS);
    return () => {
      clearInterval(timer);
      ticking.abort();
    };
  }, [isRunning, playback]);
}
