import { useEffect } from 'react';
import { toFailure } from '#core/services/failure.ts';
import { pause, waitAtMost } from '#core/wait_at_most.ts';
import { type Services, useServices } from '../services.ts';

interface WarmUpStage {
  /** After the stage before. */
  delayMs: number;
  load: (services: Services) => unknown;
}

const SHOW_STORED = { mode: 'swr' } as const;
/** A film does not keep the lists back for longer. */
const LONGEST_WAIT_MS = 5 * 60_000;

/** What the pages of the rail will show. One after the other, because televisions are slow; features add theirs. */
const STAGES: readonly WarmUpStage[] = [
  {
    delayMs: 3000,
    load: ({ films, playlists }) => playlists.activePlaylist && films.loadMovies(SHOW_STORED),
  },
  {
    delayMs: 3000,
    load: ({ series, playlists }) => playlists.activePlaylist && series.loadSeries(SHOW_STORED),
  },
];

/** Fills the lists behind the viewer's back while the shell is there, and not while he watches something. */
export function useTvWarmUp(isEnabled: boolean) {
  const services = useServices();
  useEffect(() => {
    if (!isEnabled) return;
    let isGone = false;
    let stopWaiting = () => {};
    void (async () => {
      for (const { delayMs, load } of STAGES) {
        await pause(delayMs);
        if (isGone) return;
        const idle = new Promise<void>((resolve) => {
          stopWaiting = services.playback.whenIdle(resolve);
        });
        await waitAtMost(LONGEST_WAIT_MS, idle, undefined);
        if (isGone) return;
        await Promise.resolve(load(services)).catch(toFailure);
      }
    })().catch(toFailure);
    return () => {
      isGone = true;
      stopWaiting();
    };
  }, [services, isEnabled]);
}
