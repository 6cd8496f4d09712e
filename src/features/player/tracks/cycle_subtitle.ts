import type { PlayerScreenState } from '../page/player_screen_state.ts';
import { trackLabels } from './track_labels.ts';
import { ownSubtitles } from './track_memory.ts';

/**
 * Selects the stream's next subtitle track, and "off" after the last. Returns its
 * label, or null without tracks.
 */
export function cycleSubtitleTrack({ engine, parts, services }: PlayerScreenState) {
  const { subtitleTracks, selected } = engine.state;
  if (subtitleTracks.length === 0) return null;
  const own = ownSubtitles({ subtitleTracks });
  const next = own[own.findIndex(({ id }) => id === selected.subtitle) + 1] ?? null;
  parts.tracks.chooseSubtitle(next);
  return next ? trackLabels(own)[own.indexOf(next)]! : services.texts.t('playerControls.subtitlesOff');
}
