import { numericId } from '#core/titles.ts';
import type { EpisodeNumber } from '#features/catalogue';
import {
  episodeNumberOf,
  isSameTitle,
  listedTitle,
  type PlayedPosition,
  type SavedTitle,
  type WatchProgressItem,
  watchedTitle,
} from '#features/library';
import type { NamedTitle } from '#features/metadata';
import type { Film, Series } from '#provider/catalogue/records.ts';
import type { DownloadEntry, DownloadKind, DownloadRequest } from '../services/download_entry.ts';

/** What a download is looked for by: the film, or the series and its episode. */
export interface WantedDownload extends SavedTitle {
  readonly kind: DownloadKind;
  /** The ids of the film's versions, or of the episode. */
  readonly ids: readonly number[];
  readonly episode?: EpisodeNumber | null;
}

export const wantedFilm = (film: Film): WantedDownload => ({ ...listedTitle(film), kind: 'movie' });

/** Finds the episode in any version of the series. */
export const wantedEpisode = (
  series: Series,
  episode: EpisodeNumber & { readonly id: string },
): WantedDownload => {
  const id = numericId(episode);
  return { ...listedTitle(series), kind: 'episode', ids: id === null ? [] : [id], episode };
};

export const wantedProgress = (entry: WatchProgressItem): WantedDownload => ({
  ...watchedTitle(entry),
  kind: entry.mediaType,
  ids: entry.elsewhere ? [] : [entry.streamId],
  episode: episodeNumberOf(entry),
});

type Downloaded = Pick<
  DownloadRequest,
  'kind' | 'contentId' | 'tmdbId' | 'year' | 'title' | 'seasonNumber' | 'episodeNumber'
>;

export const wantedByRequest = (request: Downloaded): WantedDownload => ({
  kind: request.kind,
  tmdbId: request.tmdbId,
  name: listedNameOf(request),
  year: request.year,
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

/** The number that the film's version, or the series of the episode, had when the download began. */
export const versionIdOf = ({
  seriesId,
  stream,
  contentId,
}: Pick<DownloadRequest, 'seriesId' | 'stream' | 'contentId'>) =>
  seriesId ?? (stream && numericId(stream.item)) ?? contentId;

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
    year: entry.year ?? undefined,
  };
}

/** Whether a download holds what is wanted, in whichever version. Both have to be of one playlist. */
export function isDownloadOf(download: Downloaded, wanted: WantedDownload) {
  const held = wantedByRequest(download);
  const [own, episode] = [held.episode, wanted.episode];
  // Providers give the number of an episode to its neighbour.
  const isEpisode =
    own && episode
      ? own.season === episode.season && own.episodeNum === episode.episodeNum
      : wanted.ids.includes(download.contentId);
  const isThatOne = held.kind === 'movie' || isEpisode;
  return held.kind === wanted.kind && isThatOne && isSameTitle(held, wanted);
}
