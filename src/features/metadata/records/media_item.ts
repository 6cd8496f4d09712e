import {
  dayOf,
  objectsOf,
  type Row,
  realOf,
  textOf,
  textsOf,
  wholeNumberOf,
  yearOf,
} from '#core/read_values.ts';
import type { TitleKind } from '#core/titles.ts';
import { type ReaderContext, unknownTitle } from './reader_context.ts';
import { titleKindOf } from './title_kind.ts';

/** Everything that a title page shows. Times are milliseconds since 1970. */
export interface MediaItem {
  readonly id: string;
  readonly title: string;
  readonly year: number | null;
  readonly rating: number | null;
  readonly genres: readonly string[];
  readonly kind: TitleKind;
  readonly imageUrl: string | null;
  readonly backdropUrl: string | null;
  readonly overview: string | null;
  readonly releaseDate: string | null;
  /** In minutes. */
  readonly runtime: number | null;
  readonly voteAverage: number | null;
  readonly cast: readonly CastMember[];
  readonly director: string | null;
  readonly trailerUrl: string | null;
  readonly tmdbId: number | null;
  readonly isAvailableInPlaylist: boolean;
  /** The backend is still matching the title against the playlist. */
  readonly isChecking: boolean;
  readonly wasChecked: boolean;
  readonly availablePlaylists: readonly PlaylistAvailability[];
  readonly streamUrl: string | null;
  readonly streamName: string | null;
  readonly streamId: string | null;
  readonly playlistId: string | null;
  readonly estimatedArrival: number | null;
}

export interface CastMember {
  /** The TMDB person id, or null when the source has only a name. */
  readonly id: number | null;
  readonly name: string;
  readonly character: string | null;
  readonly profileUrl: string | null;
}

export interface PlaylistAvailability {
  readonly playlistId: string;
  readonly playlistName: string;
  readonly streamName: string;
  readonly streamId: string | null;
}

export const parseMediaItem = (row: Row, context: ReaderContext): MediaItem => ({
  id: textOf(row.id) ?? '',
  title: textOf(row.title) ?? unknownTitle(context),
  year: yearOf(row.year),
  rating: realOf(row.rating),
  genres: textsOf(row.genres),
  kind: titleKindOf(row.type),
  imageUrl: textOf(row.imageUrl),
  backdropUrl: textOf(row.backdropUrl),
  overview: textOf(row.overview),
  releaseDate: textOf(row.releaseDate),
  runtime: wholeNumberOf(row.runtime),
  voteAverage: realOf(row.voteAverage),
  cast: readCastList(row.cast, context),
  director: textOf(row.director),
  trailerUrl: textOf(row.trailerUrl),
  tmdbId: wholeNumberOf(row.tmdbId),
  isAvailableInPlaylist: row.isAvailableInPlaylist === true,
  isChecking: row.isChecking === true,
  wasChecked: row.wasChecked === true,
  availablePlaylists: objectsOf(row.availablePlaylists).map((entry) => ({
    playlistId: textOf(entry.playlistId) ?? '',
    playlistName: textOf(entry.playlistName) ?? '',
    streamId: textOf(entry.streamId),
    streamName: textOf(entry.streamName) ?? '',
  })),
  streamUrl: textOf(row.streamUrl),
  streamName: textOf(row.streamName),
  streamId: textOf(row.streamId),
  playlistId: textOf(row.playlistId),
  estimatedArrival: dayOf(row.estimatedArrival),
});

export const markMediaItemChecked = (item: MediaItem): MediaItem => ({
  ...item,
  isChecking: false,
  wasChecked: true,
});

/** The facts of a title together with the stream that plays it. */
export type StreamDetails = Pick<
  MediaItem,
  | 'title'
  | 'releaseDate'
  | 'overview'
  | 'backdropUrl'
  | 'imageUrl'
  | 'genres'
  | 'director'
  | 'cast'
  | 'runtime'
  | 'trailerUrl'
  | 'voteAverage'
  | 'tmdbId'
  | 'streamUrl'
>;

export const parseStreamDetails = (row: Row, context: ReaderContext): StreamDetails => ({
  ...parseMediaItem(row, context),
  title: textOf(row.title) ?? '',
});

const readCastList = (value: unknown, { artworkUrls }: ReaderContext) =>
  objectsOf(value).map(
    (row): CastMember => ({
      id: wholeNumberOf(row.id),
      name: textOf(row.name) ?? '',
      character: textOf(row.character),
      profileUrl: artworkUrls.tmdb(row.profilePath, 'w185'),
    }),
  );

/** Complete addresses, best first. */
export interface TmdbImages {
  readonly backdrops: readonly string[];
  readonly logos: readonly string[];
  readonly posters: readonly string[];
}

export function parseTmdbImages({ backdrops, logos, posters }: Row): TmdbImages {
  const urlsOf = (value: unknown) => objectsOf(value).flatMap(({ url }) => textOf(url) ?? []);
  return { backdrops: urlsOf(backdrops), logos: urlsOf(logos), posters: urlsOf(posters) };
}
