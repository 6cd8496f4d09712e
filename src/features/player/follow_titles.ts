import type { FilmStore, SeriesStore } from '#features/catalogue';
import type { Preferences } from '#platform/platform.ts';
import type { MeasuredQualities } from './measured_qualities.ts';
import { delayedFilms, moveFilmDelays } from './tracks/track_delays.ts';

/**
 * Providers give the numbers of films and series away. Delays then go with their films, and qualities are measured again.
 * No names are stored for this, so it needs the former list. The delays of episodes stay, because their keys can hold TMDB
 * ids instead of numbers.
 */
export function followTitles(
  titles: Pick<FilmStore | SeriesStore, 'kind' | 'activePlaylistId' | 'keptNumber' | 'followNumbers'>,
  measured: MeasuredQualities,
  preferences: Preferences,
) {
  const { kind } = titles;
  const delayed = () => (kind === 'movie' ? delayedFilms(preferences, titles.activePlaylistId) : []);
  titles.followNumbers({
    kept: () =>
      [...new Set([...measured.idsOf(kind), ...delayed()])].flatMap((id) => titles.keptNumber(id) ?? []),
    onMoved(moved) {
      measured.forget(kind, moved.keys());
      if (kind === 'movie') void moveFilmDelays(preferences, titles.activePlaylistId, moved);
    },
  });
}
