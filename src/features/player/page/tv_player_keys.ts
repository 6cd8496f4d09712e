import { isBackKey } from '#kit/focus/remote_keys.ts';
import type { PlayerScreenState } from './player_screen_state.ts';

const PROMPT_KEEPS: ReadonlySet<string> = new Set([
  ...['Info', 'ContextMenu', 'ArrowLeft', 'ArrowRight'],
  ...['MediaFastForward', 'MediaRewind', 'MediaTrackNext', 'MediaTrackPrevious'],
  ...['MediaSkipForward', 'MediaSkipBackward', 'MediaStepForward', 'MediaStepBackward'],
]);

/** Who acts on a key of the remote that nothing on the page took. True: the event ends here. */
export function handleTvPlayerKey(page: PlayerScreenState, event: KeyboardEvent): boolean {
  const { controls, launch, view } = page;
  if (event.type === 'keyup') return !launch.isLive && (controls?.handleKeyUp?.(event) ?? false);
  if (launch.isLive) return controls?.handleKey?.(event) ?? false;
  // Comes by the page's way of dealing with Back.
  if (isBackKey(event.key)) return false;
  if (view.errorMessage !== null || view.isSeasonCompleted) return false;
  if (view.intro) return true;
  if (upNextOwnsKeys(page) || skipPromptOwnsKeys(page)) {
    if (event.key === 'MediaPlayPause') page.engine.togglePlay();
    return event.key === 'MediaPlayPause' || PROMPT_KEEPS.has(event.key);
  }
  return controls?.handleKey?.(event) ?? false;
}

/** Back on a television. */
export function handleTvPlayerBack(page: PlayerScreenState): boolean {
  const { controls, launch, view } = page;
  const isOver = view.errorMessage !== null || view.isSeasonCompleted || view.intro !== null;
  if (launch.isLive || !isOver) {
    if (upNextOwnsKeys(page)) {
      page.show({ isUpNextShown: false });
      return true;
    }
    if (skipPromptOwnsKeys(page)) {
      page.engine.seek(view.skipToSeconds!);
      return true;
    }
    if (controls?.handleBack?.()) return true;
  }
  page.exitPlayer();
  return true;
}

/** The keys belong to the card with the next episode. */
export const upNextOwnsKeys = ({ engine, view }: PlayerScreenState) =>
  view.isUpNextShown && !view.isSidePanelOpen && engine.state.isPlaying;

export const skipPromptOwnsKeys = ({ launch, view }: PlayerScreenState) =>
  !launch.isLive && view.skipToSeconds !== null && !view.isSidePanelOpen;
