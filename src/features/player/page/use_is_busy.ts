import { useNotifier } from '#kit/use_notifier.ts';
import type { PlayerScreenState } from './player_screen_state.ts';
import { useLasting } from './use_lasting.ts';

/** Shorter waits show no spinner. */
const LIVE_WAIT_MS = 1200;
const FILM_WAIT_MS = 300;

/** True once buffering has lasted long enough to show a spinner. */
export function useIsBusy(page: PlayerScreenState) {
  const { isLive } = page;
  const isWaiting = useNotifier(
    page.engine,
    // A channel that "completes" has lost its connection and is about to be reopened.
    ({ state }) => state.isBuffering || (isLive ? state.isCompleted : state.durationSeconds === 0),
  );
  // Errors and reconnections have their own covers.
  const isOther = useNotifier(page, ({ view }) => view.errorMessage !== null || view.isReconnecting);
  return useLasting(isWaiting && !isOther, isLive ? LIVE_WAIT_MS : FILM_WAIT_MS);
}
