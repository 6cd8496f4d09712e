import { catalogueIdOf, numericId, type PlaylistItem } from '#core/titles.ts';
import { type CatalogueServices, isSeriesItem, tmdbIdsConflict } from '#features/catalogue';
import { episodeNumberOf, type WatchProgressItem } from '#features/library';
import type { MediaItem } from '#features/metadata';
import { placeholderMovie, placeholderSeries } from '#provider/catalogue/placeholders.ts';
import type { TitleRequest } from '../launch_request.ts';
import { isEpisodeEntry } from './watch_target_resolver.ts';

type Lists = Pick<CatalogueServices, 'films' | 'series'>;
export type SourceTitle = Pick<MediaItem, 'kind' | 'title' | 'tmdbId' | 'imageUrl' | 'backdropUrl'>;

/**
 * Builds the request for a version that the backend found in one of the user's playlists. Returns null when that id
 * is unusable or belongs to another title by now.
 */
export function requestForVersion(
  { films, series }: Lists,
  { playlistId, id }: PlaylistItem,
  item: SourceTitle,
): TitleRequest | null {
  if (!id) return null;
  const version = { playlistId, id };
  const isSeries = item.kind === 'series';
  const listedId = catalogueIdOf(version, films.activePlaylistId);
  const listed = listedId === null ? null : (isSeries ? series : films).byId(listedId);
  if (tmdbIdsConflict(listed?.tmdbId, item.tmdbId)) return null;
  const facts = { ...item, posterUrl: item.imageUrl };
  const title = listed
    ? { ...listed, tmdbId: listed.tmdbId ?? item.tmdbId }
    : (isSeries ? placeholderSeries : placeholderMovie)(numericId(version) ?? 0, facts);
  if (!title) return null;
  return isSeriesItem(title)
    ? { kind: 'episode', series: title, version }
    : { kind: 'film', movie: title, version };
}

/** An entry of another playlist continues in the version that was played. */
export function requestElsewhere(lists: Lists, entry: WatchProgressItem, played: PlaylistItem) {
  const { title, tmdbId = null, posterUrl = null, backdropUrl = null } = entry;
  const isEpisode = isEpisodeEntry(entry);
  const version = isEpisode ? { ...played, id: String(entry.seriesId) } : played;
  const kind = isEpisode ? 'series' : 'movie';
  const request = requestForVersion(lists, version, {
    kind,
    title,
    tmdbId,
    imageUrl: posterUrl,
    backdropUrl,
  });
  const episode = episodeNumberOf(entry) ?? undefined;
  return request?.kind === 'episode' ? { ...request, episode } : request;
}
