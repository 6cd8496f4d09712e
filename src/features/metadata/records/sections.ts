import type * as Api from '#api/index.ts';
import {
  isObject,
  objectsOf,
  positiveIntOf,
  realOf,
  rowOf,
  textOf,
  textsOf,
  wholeNumberOf,
  yearOf,
} from '#core/read_values.ts';
import type { KnownTitle } from '#core/titles.ts';
import { type BackendTitle, parseBackendTitles } from './backend_title.ts';
import { type ReaderContext, unknownActor, unknownTitle } from './reader_context.ts';
import { contentKey, titleKindOf } from './title_kind.ts';

/** The titles of a rail that is made for this viewer. */
export const parseRecommendations = (rows: unknown, context: ReaderContext) =>
  parseBackendTitles(rows, context.artworkUrls).map((title) => ({
    ...title,
    title: title.title || unknownTitle(context),
  }));

/** A collection chosen by the editors. */
export interface CuratedList {
  readonly id: string;
  readonly title: string;
  readonly titleEn: string;
  readonly source: string;
  readonly showRanking: boolean;
  /** Each title once. */
  readonly items: readonly BackendTitle[];
  /** The home does not show lists of the type "PERSONALIZED". */
  readonly type: string | null;
  readonly backdropUrl: string | null;
  readonly tags: readonly string[];
}

/** Null when the list has no id or title, or when its items are not a list. */
export function parseCuratedList(
  row: Api.Unread<Api.TitleList>,
  { artworkUrls }: ReaderContext,
): CuratedList | null {
  const [id, title] = [textOf(row.id), textOf(row.title)];
  if (!id || !title || !Array.isArray(row.items ?? [])) return null;
  return {
    id,
    title,
    titleEn: textOf(row.titleEn) ?? title,
    source: textOf(row.source) ?? '',
    showRanking: row.showRanking !== false,
    items: oneOfEach(parseBackendTitles(row.items, artworkUrls)),
    type: textOf(row.type),
    backdropUrl: textOf(row.backdropUrl),
    tags: textsOf(row.tags),
  };
}

function oneOfEach(items: readonly BackendTitle[]) {
  const seen = new Set<string>();
  return items.filter(({ kind, tmdbId }) => {
    const key = tmdbId && contentKey(kind, tmdbId);
    return !key || (!seen.has(key) && seen.add(key));
  });
}

/** An actor whom the viewer likes, with one of their titles. */
export interface ActorSpotlight {
  readonly actorId: number;
  readonly actorName: string;
  readonly actorPhoto: string | null;
  readonly title: KnownTitle;
  readonly logoUrl: string | null;
  readonly rating: number | null;
  readonly tagline: string | null;
}

export const parseActorSpotlight = (
  row: Api.Unread<Api.Spotlight>,
  context: ReaderContext,
): ActorSpotlight => ({
  actorId: wholeNumberOf(row.actorId) ?? 0,
  actorName: textOf(row.actorName) ?? unknownActor(context),
  actorPhoto: textOf(row.actorPhoto),
  title: {
    kind: titleKindOf(row.featuredType),
    tmdbId: positiveIntOf(row.featuredTmdbId),
    title: textOf(row.featuredTitle) ?? unknownTitle(context),
    year: null,
    posterUrl: textOf(row.featuredPoster),
    backdropUrl: textOf(row.featuredBackdrop),
  },
  logoUrl: textOf(row.featuredLogo),
  rating: realOf(row.featuredRating),
  tagline: textOf(row.featuredTagline),
});

export interface FavouriteActorRail {
  readonly actorName: string;
  readonly items: readonly BackendTitle[];
}

export const parseFavouriteActorRails = (rows: unknown, context: ReaderContext) =>
  objectsOf(rows).map(
    (rail: Api.Unread<Api.ActorRail>): FavouriteActorRail => ({
      actorName: textOf(rail.actorName) ?? '',
      items: parseRecommendations(rail.items, context),
    }),
  );

export interface TrendingFeed {
  readonly items: readonly BackendTitle[];
  /** "community" when the list comes from what viewers watch, else "tmdb". */
  readonly source: string;
}

export const parseTrendingFeed = (
  data: Api.Unread<Api.CommunityTrending>,
  { artworkUrls }: ReaderContext,
): TrendingFeed => ({
  source: textOf(data.source) ?? 'tmdb',
  items: parseBackendTitles(data.items, artworkUrls),
});

export interface TasteProfile {
  readonly topGenres: readonly string[];
  readonly topDecades: readonly number[];
  readonly favoriteActorNames: readonly string[];
}
export interface BecauseYouWatchedRail {
  /** The title that was watched; "aggregated" when the rail starts from several. */
  readonly source: Pick<KnownTitle, 'title' | 'posterUrl'>;
  readonly items: readonly BackendTitle[];
  readonly basedOn: TasteProfile;
}

/** A rail that does not say which title it starts from is left out. */
export const parseBecauseYouWatchedRails = (rows: unknown, context: ReaderContext) =>
  objectsOf(rows).flatMap((rail: Api.Unread<Api.BecauseYouWatched>): BecauseYouWatchedRail[] => {
    if (!isObject(rail.source)) return [];
    const { title, posterUrl }: Api.Unread<Api.BecauseYouWatched['source']> = rail.source;
    return [
      {
        source: { title: textOf(title) ?? '', posterUrl: textOf(posterUrl) },
        items: parseRecommendations(rail.items, context),
        basedOn: parseTasteProfile(rowOf(rail.basedOn)),
      },
    ];
  });

const parseTasteProfile = (row: Api.Unread<Api.TasteProfile>): TasteProfile => ({
  topGenres: textsOf(row.topGenres),
  topDecades: textsOf(row.topDecades).flatMap((decade) => yearOf(decade) ?? []),
  favoriteActorNames: textsOf(row.favoriteActorNames),
});
