import { isBackKey, isPlayKey } from '#kit/focus/remote_keys.ts';
import type { PlayerScreenState } from './player_screen_state.ts';

const PROMPT_KEEPS: ReadonlySet<string> = new Set([
  ...['Info', 'ContextMenu', 'ArrowLeft', 'ArrowRight'],
  ...['MediaFastForward', 'MediaRewind', 'MediaTrackNext', 'MediaTrackPrevious'],
  ...['MediaSkipForward', 'MediaSkipBackward', 'MediaStepForward', 'MediaStepBackward'],
]);

/** Routes a key of the remote that the focused element did not handle. Returns true if it was consumed. */
export function handleTvPlayerKey(page: PlayerScreenState, event: KeyboardEvent): boolean {
  const { controls, isLive, view } = page;
  if (event.type === 'keyup') return !isLive && (controls?.handleKeyUp?.(event) ?? false);
  if (isLive) return controls?.handleKey?.(event) ?? false;
  // Back arrives through the route's back interceptor instead.
  if (isBackKey(event.key)) return false;
  if (view.errorMessage !== null || view.nextSeason !== null) return false;
  if (view.intro) return true;
  if (upNextOwnsKeys(page) || skipPromptOwnsKeys(page)) {
    const isToggle = togglesPlayback(page, event.key);
    if (isToggle) page.engine.togglePlay();
    return isToggle || PROMPT_KEEPS.has(event.key);
  }
  return controls?.handleKey?.(event) ?? false;
}

export function handleTvPlayerBack(page: PlayerScreenState): boolean {
  const { controls, isLive, view } = page;
  const isOver = view.errorMessage !== null || view.nextSeason !== null || view.intro !== null;
  if (isLive || !isOver) {
    if (upNextOwnsKeys(page)) {
      page.parts.upNext.dismiss();
      return true;
    }
    if (skipPromptOwnsKeys(page)) {
      page.parts.upNext.skip();
      return true;
    }
    if (controls?.handleBack?.()) return true;
  }
  page.exitPlayer();
  return true;
}

/** Some remotes have a key for the pause alone, which never resumes. */
export const togglesPlayback = ({ engine }: PlayerScreenState, key: string) =>
  isPlayKey(key) || (key === 'MediaPause' && engine.state.isPlaying);

/** The up-next card and the skip button are visible on a television exactly while they own the keys. */
export const upNextOwnsKeys = ({ engine, view }: PlayerScreenState) =>
  view.isUpNextShown && isPictureFree(view) && engine.state.isPlaying;

export const skipPromptOwnsKeys = ({ view }: PlayerScreenState) =>
  view.skipSegment !== null && isPictureFree(view);

const isPictureFree = (view: PlayerScreenState['view']) =>
  !view.isSidePanelOpen && !view.areTvControlsShown && view.intro === null;
