import { numericId } from '#core/titles.ts';
import { type EpisodeNumber, isTmdbId, nameOfTitle } from '#features/catalogue';
import {
  episodeNumberOf,
  type PlayedPosition,
  versionIdsOf,
  type WatchProgressItem,
} from '#features/library';
import type { NamedTitle } from '#features/metadata';
import type { Film, Series } from '#provider/catalogue/records.ts';
import { isSavedTitle } from '#text/title_keys.ts';
import type { DownloadEntry, DownloadKind, DownloadRequest } from '../services/download_entry.ts';

/** What a download is looked for by. The title counts, because providers give its numbers to other titles. */
export interface WantedDownload {
  readonly kind: DownloadKind;
  readonly tmdbId: number | null | undefined;
  /** The playlist's name of the film or series. Without it only the TMDB id counts. */
  readonly title?: string;
  /** The ids of the film's versions, or of the episode. */
  readonly ids: readonly number[];
  readonly episode?: EpisodeNumber | null;
}

export const wantedFilm = (film: Film): WantedDownload => ({
  kind: 'movie',
  tmdbId: film.tmdbId,
  title: nameOfTitle(film),
  ids: versionIdsOf(film),
});

/** Finds the episode in any version of the series. */
export const wantedEpisode = (
  { tmdbId, name: title }: Series,
  episode: EpisodeNumber & { readonly id: string },
): WantedDownload => {
  const id = numericId(episode);
  return { kind: 'episode', tmdbId, title, ids: id === null ? [] : [id], episode };
};

export const wantedProgress = (entry: WatchProgressItem): WantedDownload => ({
  kind: entry.mediaType,
  tmdbId: entry.tmdbId,
  title: entry.title,
  ids: entry.elsewhere ? [] : [entry.streamId],
  episode: episodeNumberOf(entry),
});

type Downloaded = Pick<
  DownloadRequest,
  'kind' | 'contentId' | 'tmdbId' | 'title' | 'seasonNumber' | 'episodeNumber'
>;

export const wantedByRequest = (request: Downloaded): WantedDownload => ({
  kind: request.kind,
  tmdbId: request.tmdbId,
  title: listedNameOf(request),
  ids: [request.contentId],
  episode: episodeOf(request),
});

/** The playlist's name of the film or series. Behind that of a series stands the episode. */
export const listedNameOf = ({ kind, title }: Pick<Downloaded, 'kind' | 'title'>) =>
  kind === 'movie' ? title : title.replace(/ · S\d+E\d+(?: · .*)?$/s, '');

/** The film or series in it, for the name that all screens use. */
export const titleOfDownload = (entry: DownloadEntry): NamedTitle => ({
  kind: entry.kind === 'movie' ? 'movie' : 'series',
  tmdbId: entry.tmdbId || null,
  title: listedNameOf(entry),
  listedName: listedNameOf(entry),
  posterUrl: entry.posterUrl ?? null,
  savedFrom: entry.playlistId,
});

/** What stands behind that name: nothing, or the episode. */
export const episodeTextOf = (entry: DownloadEntry) => entry.title.slice(listedNameOf(entry).length);

export const episodeOf = ({ seasonNumber: season, episodeNumber: episodeNum }: Downloaded) =>
  season === undefined || episodeNum === undefined ? null : { season, episodeNum };

/** The film or episode as its progress is saved. */
export function playedDownload(entry: DownloadEntry): Omit<PlayedPosition, 'positionMs' | 'durationMs'> {
  const { kind, playlistId, contentId, stream, seasonNumber, episodeNumber } = entry;
  const episode = episodeOf(entry);
  return {
    item: stream?.item ?? { playlistId, id: `${contentId}` },
    mediaType: kind,
    title: listedNameOf(entry),
    subtitle: episode ? `S${episode.season} E${episode.episodeNum}` : undefined,
    posterUrl: entry.posterUrl ?? undefined,
    backdropUrl: entry.backdropUrl ?? undefined,
    seriesId: entry.seriesId,
    seasonNumber,
    episodeNumber,
    containerExtension: entry.containerExtension,
    tmdbId: entry.tmdbId ?? undefined,
  };
}

/** Whether a download holds what is wanted, in whichever version. Both have to be of one playlist. */
export function isDownloadOf(download: Downloaded, { kind, tmdbId, title, ids, episode }: WantedDownload) {
  if (download.kind !== kind) return false;
  const hasId = ids.includes(download.contentId);
  const own = episodeOf(download);
  const isEpisode = own && episode && own.season === episode.season && own.episodeNum === episode.episodeNum;
  if (kind === 'episode' && !hasId && !isEpisode) return false;
  if (isTmdbId(tmdbId) && isTmdbId(download.tmdbId)) return tmdbId === download.tmdbId;
  if (title === undefined) return false;
  const name = listedNameOf(download);
  return name === title || (hasId && isSavedTitle(name, title));
}
