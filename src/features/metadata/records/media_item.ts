/*
 * Turns an untyped title row from the backend into the full record behind a title page, and
 * derives a smaller record for one stream from the same reader. `parseMediaItem` starts from what
 * `parseBackendTitle` returns, then adds or overrides the fields that need more of the context or
 * the active playlist. `parseStreamDetails` runs that whole reader and replaces just the title.
 * The reader for images stands apart and flattens three lists of pictures into plain addresses.
 */
import type * as Api from '#api/index.ts';
import { objectsOf, realOf, textOf, wholeNumberOf } from '#core/read_values.ts';
import type { PlaylistItem } from '#core/titles.ts';
import { type BackendTitle, parseBackendTitle } from './backend_title.ts';
import { type ReaderContext, unknownTitle } from './reader_context.ts';
import { readPlaylistItem } from './title_kind.ts';

/** Everything that a title page shows. */
export interface MediaItem extends BackendTitle {
  /** In minutes. */
  readonly runtime: number | null;
  readonly cast: readonly CastMember[];
  readonly director: string | null;
  readonly trailerUrl: string | null;
  /** The backend is still matching the title against the playlist. */
  readonly isChecking: boolean;
  readonly availablePlaylists: readonly PlaylistAvailability[];
  readonly streamUrl: string | null;
  readonly streamName: string | null;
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
  /**
   * Undefined when the entry has no stream id, or when neither the entry nor the caller names a
   * playlist.
   */
  readonly item?: PlaylistItem | undefined;
}

/** A stream without its playlist belongs to the active one. */
export function parseMediaItem(
  row: Api.Unread<Api.TitleItem>,
  context: ReaderContext,
  activePlaylistId: string | null = null,
): MediaItem {
  // Spread first in the result, so the fields read below win over its own. Its rating still serves
  // when `voteAverage` cannot be read.
  const title = parseBackendTitle(row, context.artworkUrls);
  // With "home" active, stream 8 with the playlist "" becomes { playlistId: "home", id: "8" },
  // while a stream of "attic" keeps its playlist. `||` rather than `??` lets an empty text fall
  // back too.
  const streamOf = ({ streamId, playlistId }: Pick<Api.Unread<Api.TitleItem>, 'streamId' | 'playlistId'>) =>
    readPlaylistItem({ streamId, playlistId: textOf(playlistId) || activePlaylistId });
  return {
    ...title,
    item: streamOf(row),
    title: title.title || unknownTitle(context),
    rating: realOf(row.voteAverage) ?? title.rating,
    runtime: wholeNumberOf(row.runtime),
    cast: readCastList(row.cast, context),
    director: textOf(row.director),
    trailerUrl: textOf(row.trailerUrl),
    isChecking: row.isChecking === true,
    availablePlaylists: objectsOf(row.availablePlaylists).map((entry: Api.Unread<Api.AvailablePlaylist>) => ({
      playlistId: textOf(entry.playlistId) ?? '',
      playlistName: textOf(entry.playlistName) ?? '',
      streamName: textOf(entry.streamName) ?? '',
      item: streamOf(entry),
    })),
    streamUrl: textOf(row.streamUrl),
    streamName: textOf(row.streamName),
  };
}

/** The facts of a title together with the stream that plays it. */
export type StreamDetails = Pick<
  MediaItem,
  'title' | 'overview' | 'genres' | 'director' | 'cast' | 'runtime' | 'trailerUrl' | 'rating' | 'streamUrl'
>;

/**
 * Passes no active playlist. A missing title stays empty here instead of becoming the
 * unknown-title text. The other `MediaItem` fields are still on the object at run time; the type
 * merely hides them.
 */
export const parseStreamDetails = (
  row: Api.Unread<Api.StreamDetails>,
  context: ReaderContext,
): StreamDetails => ({
  ...parseMediaItem(row, context),
  title: textOf(row.title) ?? '',
});

/**
 * A member without a readable name is kept with an empty one, so the cast may hold nameless
 * entries.
 */
const readCastList = (value: unknown, { artworkUrls }: ReaderContext) =>
  objectsOf(value).map(
    (row: Api.Unread<Api.CastMember>): CastMember => ({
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

export function parseTmdbImages({ backdrops, logos, posters }: Api.Unread<Api.TitleImages>): TmdbImages {
  // A picture without an address yields an empty array, which `flatMap` drops without leaving a
  // gap.
  const urlsOf = (value: unknown) =>
    objectsOf(value).flatMap(({ url }: Api.Unread<Api.Picture>) => textOf(url) ?? []);
  return { backdrops: urlsOf(backdrops), logos: urlsOf(logos), posters: urlsOf(posters) };
}
