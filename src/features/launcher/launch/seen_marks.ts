import type { i18n } from 'i18next';
import { MINUTE_MS } from '#core/days.ts';
import { numericId, type PlaylistItem } from '#core/titles.ts';
import { durationMinutesFromText } from '#features/catalogue';
import { findEpisodeProgress, isCompleted, placeOf, progressOf } from '#features/library';
import { showInfoToast, showSuccessToast } from '#kit/overlays/toasts.ts';
import type { ScreenContext } from '#kit/screen_context.ts';
import type { Series } from '#provider/catalogue/records.ts';
import type { EpisodeItem } from '#provider/catalogue/series_detail.ts';
import { seriesIdIn } from './episode_choice.ts';
import { episodePosition } from './episode_launch.ts';
import type { LaunchContext } from './launch_parts.ts';

const USUAL_EPISODE_MINUTES = 45;

/**
 * Marks an episode as seen, or as unseen when the viewer saw it marked. `version` is the one that lists the episode.
 * `refresh` brings what other devices have done.
 */
export async function toggleEpisodeSeen(
  context: LaunchContext,
  screen: ScreenContext,
  t: i18n['t'],
  { series, version, episode }: { series: Series; version: PlaylistItem; episode: EpisodeItem },
  refresh: () => Promise<unknown>,
) {
  const { services, recorder } = context;
  const { watchProgress, episodeSeries } = services;
  const { playlistId } = version;
  const find = () => findEpisodeProgress(watchProgress.items, series, episode, playlistId);
  const isSeen = (entry = find()) => Boolean(entry && isCompleted(entry));
  const showsSeen = isSeen();
  await refresh();
  const saved = find();
  if (isSeen(saved) !== showsSeen)
    return showsSeen
      ? showInfoToast(screen, t('tvV2.detail.markedUnseen'))
      : showSuccessToast(screen, t('tvV2.detail.markedSeen'));
  if (saved && showsSeen) {
    const entries = progressOf(watchProgress.items, series);
    const next = placeOf(entries);
    const others = entries.filter((item) => item !== next);
    const hasAddedNext = next?.positionMs === 0 && placeOf(others) === saved;
    if (saved.elsewhere) watchProgress.forgetElsewhere(saved.elsewhere, 'episode');
    if (saved.elsewhere || (await watchProgress.removeItem(saved.streamId, 'episode'))) {
      // The backend has added the next episode because this one was seen.
      if (hasAddedNext) await watchProgress.removeItem(next.streamId, 'episode');
      showInfoToast(screen, t('tvV2.detail.markedUnseen'));
    }
    return;
  }
  const savedMinutes = Math.floor((saved?.durationMs ?? 0) / MINUTE_MS);
  const minutes = durationMinutesFromText(episode.duration) ?? (savedMinutes || USUAL_EPISODE_MINUTES);
  const end = { positionMs: minutes * MINUTE_MS, durationMs: minutes * MINUTE_MS };
  const versionId = seriesIdIn(series, version);
  const streamId = numericId(episode);
  if (streamId !== null) episodeSeries.rememberEpisodeSeries(playlistId, streamId, versionId);
  recorder.continueFrom(saved);
  recorder.save(episodePosition({ series, playlistId }, { versionId, episode }, end));
  showSuccessToast(screen, t('tvV2.detail.markedSeen'));
  await recorder.settled();
}
