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
import type { PlaylistItem, TitleKind } from '#core/titles.ts';
import type { ArtworkUrls } from '../artwork/artwork_urls.ts';
import type { ReaderContext } from './reader_context.ts';
import { type ForYouFeed, parseForYouFeed } from './recommendation.ts';
import {
  type AvailabilityStatus,
  availabilityFromJson,
  parseRecommendationItem,
  type RecommendationItem,
} from './recommendation_item.ts';
import { type ActorSpotlight, type CuratedList, parseActorSpotlight, parseCuratedList } from './sections.ts';
import { readPlaylistItem, titleKindOf } from './title_kind.ts';

export interface HomeFeed {
  readonly hero: HeroItem | null;
  readonly heroes: readonly HeroItem[];
  readonly trending: readonly RecommendationItem[];
  readonly lists: readonly CuratedList[];
  readonly favoriteActors: readonly ActorSpotlight[];
  readonly forYou: ForYouFeed;
  /** `liveHero` and `tonight` are still JSON, because their readers belong to the agenda. */
  readonly liveHero: Row | null;
  readonly tonight: readonly Row[];
  readonly tonightEmptyReason: string | null;
}

/** The large card at the top of the home. */
export interface HeroItem {
  readonly id: string;
  readonly title: string;
  readonly year: number | null;
  readonly description: string;
  readonly genres: readonly string[];
  readonly tmdbId: number | null;
  readonly kind: TitleKind;
  /** The editors' picture, or else the TMDB poster. */
  readonly imageUrl: string | null;
  readonly availability: AvailabilityStatus;
  readonly item?: PlaylistItem | undefined;
  readonly tagline: string | null;
  readonly posterUrl: string | null;
  readonly backdropUrl: string | null;
  readonly logoUrl: string | null;
  readonly accentColor: string | null;
  readonly tmdbRating: number | null;
  readonly runtimeMinutes: number | null;
  readonly seasons: number | null;
  readonly personalized: boolean;
  readonly themeLabel: string | null;
}

/** Unreadable entries are left out; they never fail the feed. */
export function parseHomeFeed(data: Row, context: ReaderContext): HomeFeed {
  const urls = context.artworkUrls;
  const hero = isObject(data.hero) ? parseHeroItem(data.hero, urls) : null;
  const heroes = objectsOf(data.heroes).map((row) => parseHeroItem(row, urls));
  return {
    hero,
    heroes: heroes.length === 0 && hero ? [hero] : heroes,
    trending: objectsOf(data.trending).map((row) => parseRecommendationItem(row, urls)),
    lists: objectsOf(data.lists).flatMap((row) => parseCuratedList(row, context) ?? []),
    favoriteActors: objectsOf(data.favoriteActors).map((row) => parseActorSpotlight(row, context)),
    forYou: parseForYouFeed(data.forYou, context),
    liveHero: isObject(data.liveHero) ? data.liveHero : null,
    tonight: objectsOf(isObject(data.tonight) ? data.tonight.items : data.tonight),
    tonightEmptyReason: textOf(data.tonightEmptyReason),
  };
}

function parseHeroItem(row: Row, urls: ArtworkUrls): HeroItem {
  const customPath = row.useCustomImage === true ? textOf(row.customImagePath) : null;
  return {
    id: textOf(row.id) ?? '',
    title: textOf(row.title) ?? '',
    year: yearOf(row.year),
    description: textOf(row.description ?? row.descriptionFr ?? row.descriptionEn) ?? '',
    genres: textsOf(row.genres),
    tmdbId: wholeNumberOf(row.tmdbId),
    kind: titleKindOf(row.type),
    imageUrl: customPath ? urls.hosted('hero-images', customPath) : urls.tmdb(row.tmdbPosterPath, 'w500'),
    availability: availabilityFromJson(row),
    item: readPlaylistItem(row),
    tagline: textOf(row.tagline),
    posterUrl: textOf(row.posterUrl),
    backdropUrl: textOf(row.backdropUrl),
    logoUrl: textOf(row.logoUrl),
    accentColor: textOf(row.accentColor),
    tmdbRating: realOf(row.tmdbRating),
    runtimeMinutes: wholeNumberOf(row.runtimeMinutes),
    seasons: wholeNumberOf(row.seasons),
    personalized: row.personalized === true,
    themeLabel: textOf(row.themeLabel),
  };
}
