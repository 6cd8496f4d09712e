import { catalogueIdOf, type KnownTitle, numericId, type PlaylistItem } from '#core/titles.ts';
import { type CatalogueServices, titlesOf, tmdbIdsConflict } from '#features/catalogue';
import { episodeNumberOf, titleOfProgress, type WatchProgressItem } from '#features/library';
import { placeholderFilm, placeholderSeries } from '#provider/catalogue/placeholders.ts';
import type { TitleRequest } from '../launch_request.ts';
import { isEpisodeEntry } from './watch_target_resolver.ts';

type Lists = Pick<CatalogueServices, 'films' | 'series'>;

/**
 * Builds the request for a version that the backend found in one of the user's playlists. Returns null when
 * that id is unusable or belongs to another title by now.
 */
export function requestForVersion(
  { films, series }: Lists,
  { playlistId, id }: PlaylistItem,
  wanted: Pick<KnownTitle, 'kind' | 'title' | 'tmdbId' | 'posterUrl' | 'backdropUrl'>,
): TitleRequest | null {
  if (!id) return null;
  const version = { playlistId, id };
  const listedId = catalogueIdOf(version, films.activePlaylistId);
  const titles = titlesOf({ films, series }, wanted.kind);
  const listed = listedId === null ? null : titles.byId(listedId);
  // The backend only compares names when the list has no ids.
  if (listed && tmdbIdsConflict(titles.sureTmdbIdOf(listed), wanted.tmdbId)) return null;
  const title = listed
    ? { ...listed, tmdbId: listed.tmdbId ?? wanted.tmdbId }
    : (wanted.kind === 'series' ? placeholderSeries : placeholderFilm)(numericId(version) ?? 0, wanted);
  if (!title) return null;
  return title.kind === 'series'
    ? { kind: 'episode', series: title, version }
    : { kind: 'film', film: title, version };
}

/** An entry of another playlist continues in the version that was played. */
export function requestElsewhere(lists: Lists, entry: WatchProgressItem, played: PlaylistItem) {
  const version = isEpisodeEntry(entry) ? { ...played, id: String(entry.seriesId) } : played;
  const request = requestForVersion(lists, version, titleOfProgress(entry));
  const episode = episodeNumberOf(entry) ?? undefined;
  return request?.kind === 'episode' ? { ...request, episode } : request;
}
