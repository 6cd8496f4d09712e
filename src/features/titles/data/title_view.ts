import type { Availability, KnownFacts, TitleLink } from '#features/catalogue';
import { newBookmark } from '#features/library';
import { backendTitle, type MediaItem, tmdbLookupId } from '#features/metadata';
import type { TmdbTitleState } from './tmdb_title_store.ts';

/** The facts of a title that is known by its TMDB id. */
export interface TmdbTitleFacts extends KnownFacts {
  readonly tmdbId: number | null;
  readonly title: string;
  readonly genres: readonly string[];
  readonly overview: string | null | undefined;
  readonly cast: MediaItem['cast'];
  readonly trailerUrl: string | undefined;
  readonly posterUrl: string | null;
  readonly backdropUrl: string | null;
  readonly estimatedArrival: number | null;
}

/**
 * What is known of the title so far: the stream's details, else the loaded item, else what the opener knew.
 */
export function factsOf(
  link: TitleLink,
  { item, streamDetails: stream, chosenVersion }: TmdbTitleState,
): TmdbTitleFacts {
  const firstFilled = <Entry>(...lists: (readonly Entry[] | undefined)[]) =>
    lists.find((list) => list?.length) ?? [];
  return {
    kind: item?.kind ?? link.kind,
    tmdbId: item?.tmdbId ?? link.tmdbId ?? null,
    title: stream?.title || item?.title || link.title,
    year: item?.year ?? link.year ?? null,
    rating: stream?.rating ?? item?.rating ?? link.rating ?? null,
    minutes: stream?.runtime ?? item?.runtime ?? null,
    duration: null,
    seasonCount: null,
    episodeCount: null,
    genres: firstFilled(stream?.genres, item?.genres, link.genres),
    overview: stream?.overview || item?.overview || link.overview,
    quality: chosenVersion?.quality ?? null,
    director: stream?.director ?? item?.director ?? null,
    cast: firstFilled(item?.cast, stream?.cast),
    trailerUrl: stream?.trailerUrl ?? item?.trailerUrl ?? undefined,
    posterUrl: item?.posterUrl ?? link.posterUrl ?? null,
    backdropUrl: item?.backdropUrl ?? link.backdropUrl ?? null,
    estimatedArrival: item?.estimatedArrival ?? link.estimatedArrival ?? null,
  };
}

/** Why a title can be watched or not, which decides what its page says and what the first button does. */
export type TitleAvailability =
  | 'playable'
  /** Its data did not come, or nobody knows such a title. */
  | 'failed'
  | 'notFound'
  /** Something may still find it. */
  | 'loading'
  /** A playlist has it, but nobody knows a stream that plays it. */
  | 'streamless'
  | 'missing'
  /** The playlist could not be searched as a whole. */
  | 'unknown';

/** `inPlaylist` is what the list says of the title. */
export function availabilityOf(state: TmdbTitleState, inPlaylist: Availability): TitleAvailability {
  const { status, item } = state;
  if (canPlay(state)) return 'playable';
  if (status === 'failed' || status === 'notFound') return status;
  const isAwaited = status === 'loading' || state.copy !== null || state.isSearching || item?.isChecking;
  if (isAwaited) return 'loading';
  return inPlaylist === 'listed' ? 'streamless' : inPlaylist;
}

const canPlay = ({ item, versions, streamDetails }: TmdbTitleState) =>
  versions.length > 0 || (item?.kind === 'movie' && Boolean(streamDetails?.streamUrl));

/** A title without a stream in the active playlist is saved under its TMDB id, and none before its name is known. */
export const bookmarkOf = (facts: TmdbTitleFacts, ownStreamId: string | undefined) =>
  facts.tmdbId === null || !facts.title
    ? null
    : newBookmark(facts, /^\d+$/.test(ownStreamId ?? '') ? Number(ownStreamId) : facts.tmdbId);

export const favouriteOf = ({ kind, tmdbId, title, ...facts }: TmdbTitleFacts) =>
  tmdbId === null || !title
    ? null
    : backendTitle({
        id: tmdbLookupId(tmdbId),
        kind,
        tmdbId,
        title,
        listedName: title,
        year: facts.year,
        rating: facts.rating,
        genres: facts.genres,
        posterUrl: facts.posterUrl,
      });

export const linkToItem = (item: MediaItem): TitleLink => ({ ...item, itemId: item.id, sameKindOnly: true });
