import { useNotifier } from '#kit/use_notifier.ts';
import type { PlayerScreenState } from './player_screen_state.ts';
import { useLasting } from './use_lasting.ts';

/** What is over sooner needs no sign. */
const LIVE_WAIT_MS = 1200;
const FILM_WAIT_MS = 300;

/** The picture has been waited for long enough to say so. */
export function useIsBusy(page: PlayerScreenState) {
  const { isLive } = page.launch;
  const isWaiting = useNotifier(
    page.engine,
    // A channel has no end: its sender has left, and it is about to be opened again.
    ({ state }) => state.isBuffering || (isLive ? state.isCompleted : state.durationSeconds === 0),
  );
  // The page says it by itself when it opens a channel again.
  const isOther = useNotifier(page, ({ view }) => view.errorMessage !== null || view.isReconnecting);
  return useLasting(isWaiting && !isOther, isLive ? LIVE_WAIT_MS : FILM_WAIT_MS);
}
