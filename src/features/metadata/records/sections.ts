import {
  isObject,
  objectsOf,
  type Row,
  realOf,
  textOf,
  textsOf,
  wholeNumberOf,
  yearOf,
} from '#core/read_values.ts';
import type { TitleKind } from '#core/titles.ts';
import { type ReaderContext, unknownActor, unknownTitle } from './reader_context.ts';
import { parseRecommendations, type Recommendation } from './recommendation.ts';
import { parseRecommendationItem, type RecommendationItem } from './recommendation_item.ts';
import { type TmdbTitle, titleKindOf } from './title_kind.ts';

/** A collection chosen by the editors. */
export interface CuratedList {
  readonly id: string;
  readonly title: string;
  readonly titleEn: string;
  readonly source: string;
  readonly showRanking: boolean;
  readonly items: readonly RecommendationItem[];
  /** The home does not show lists of the type "PERSONALIZED". */
  readonly type: string | null;
  readonly backdropUrl: string | null;
  readonly tags: readonly string[];
}

/** Null when the list has no id or title, or when its items are not a list. */
export function parseCuratedList(row: Row, { artworkUrls }: ReaderContext): CuratedList | null {
  const [id, title] = [textOf(row.id), textOf(row.title)];
  if (!id || !title || !Array.isArray(row.items ?? [])) return null;
  return {
    id,
    title,
    titleEn: textOf(row.titleEn) ?? title,
    source: textOf(row.source) ?? '',
    showRanking: row.showRanking !== false,
    items: objectsOf(row.items).map((item) => parseRecommendationItem(item, artworkUrls)),
    type: textOf(row.type),
    backdropUrl: textOf(row.backdropUrl),
    tags: textsOf(row.tags),
  };
}

/** An actor whom the viewer likes, with one featured title. */
export interface ActorSpotlight {
  readonly actorId: number;
  readonly actorName: string;
  readonly actorPhoto: string | null;
  readonly featuredTitle: string;
  readonly featuredPoster: string | null;
  readonly featuredBackdrop: string | null;
  readonly featuredLogo: string | null;
  readonly featuredRating: number | null;
  readonly genres: readonly string[];
  readonly featuredTmdbId: number | null;
  readonly featuredKind: TitleKind;
  readonly isAvailableInPlaylist: boolean;
  readonly featuredTagline: string | null;
}

export const parseActorSpotlight = (row: Row, context: ReaderContext): ActorSpotlight => ({
  actorId: wholeNumberOf(row.actorId) ?? 0,
  actorName: textOf(row.actorName) ?? unknownActor(context),
  actorPhoto: textOf(row.actorPhoto),
  featuredTitle: textOf(row.featuredTitle) ?? unknownTitle(context),
  featuredPoster: textOf(row.featuredPoster),
  featuredBackdrop: textOf(row.featuredBackdrop),
  featuredLogo: textOf(row.featuredLogo),
  featuredRating: realOf(row.featuredRating),
  genres: textsOf(row.genres),
  featuredTmdbId: wholeNumberOf(row.featuredTmdbId),
  featuredKind: titleKindOf(row.featuredType),
  isAvailableInPlaylist: row.isAvailableInPlaylist === true,
  featuredTagline: textOf(row.featuredTagline),
});

export interface FavouriteActorRail {
  readonly actorName: string;
  readonly items: readonly Recommendation[];
}
export interface FavouriteActorsFeed {
  readonly actors: readonly FavouriteActorRail[];
}

export const parseFavouriteActorsFeed = (data: Row, context: ReaderContext): FavouriteActorsFeed => ({
  actors: objectsOf(data.actors).map((rail) => ({
    actorName: textOf(rail.actorName) ?? '',
    items: parseRecommendations(rail.items, context),
  })),
});

export interface TrendingItem extends TmdbTitle {
  readonly rank: number;
  readonly title: string;
  readonly year: number | null;
  readonly imageUrl: string | null;
  readonly rating: number | null;
  readonly overview: string | null;
  readonly isAvailableInPlaylist: boolean;
}
export interface TrendingFeed {
  readonly items: readonly TrendingItem[];
  /** "community" when the list comes from what viewers watch, else "tmdb". */
  readonly source: string;
}

export const parseTrendingFeed = (data: Row): TrendingFeed => ({
  source: textOf(data.source) ?? 'tmdb',
  items: objectsOf(data.items).map((row) => ({
    rank: wholeNumberOf(row.rank) ?? 0,
    tmdbId: wholeNumberOf(row.tmdbId) ?? 0,
    kind: titleKindOf(row.type),
    title: textOf(row.title) ?? '',
    year: yearOf(row.year),
    imageUrl: textOf(row.imageUrl),
    rating: realOf(row.rating),
    overview: textOf(row.overview),
    isAvailableInPlaylist: row.isAvailableInPlaylist === true,
  })),
});

export interface TasteProfile {
  readonly topGenres: readonly string[];
  readonly topDecades: readonly number[];
  readonly favoriteActorNames: readonly string[];
}
export interface WatchedTitle {
  readonly tmdbId: number;
  readonly title: string;
  readonly posterUrl: string | null;
}
export interface BecauseYouWatchedSection {
  readonly source: WatchedTitle;
  readonly items: readonly Recommendation[];
  readonly basedOn: TasteProfile;
}
export interface BecauseYouWatchedFeed {
  readonly sections: readonly BecauseYouWatchedSection[];
}

/** A section that does not say which title it starts from is left out. */
export const parseBecauseYouWatchedFeed = (data: Row, context: ReaderContext): BecauseYouWatchedFeed => ({
  sections: objectsOf(data.sections).flatMap(({ source, items, basedOn }) =>
    isObject(source)
      ? {
          source: {
            tmdbId: wholeNumberOf(source.tmdbId) ?? 0,
            title: textOf(source.title) ?? '',
            posterUrl: textOf(source.posterUrl),
          },
          items: parseRecommendations(items, context),
          basedOn: parseTasteProfile(isObject(basedOn) ? basedOn : {}),
        }
      : [],
  ),
});

const parseTasteProfile = (row: Row): TasteProfile => ({
  topGenres: textsOf(row.topGenres),
  topDecades: textsOf(row.topDecades).flatMap((decade) => yearOf(decade) ?? []),
  favoriteActorNames: textsOf(row.favoriteActorNames),
});
