import type * as Api from '#api/index.ts';
import { isObject, objectsOf, realOf, rowOf, textOf, wholeNumberOf } from '#core/read_values.ts';
import type { ArtworkUrls } from '../artwork/artwork_urls.ts';
import { type BackendTitle, parseBackendTitle, parseBackendTitles } from './backend_title.ts';
import type { ReaderContext } from './reader_context.ts';
import {
  type ActorSpotlight,
  type CuratedList,
  parseActorSpotlight,
  parseCuratedList,
  parseRecommendations,
} from './sections.ts';

export interface HomeFeed {
  /** The backend is still reading the playlist, and will know more titles in a few seconds. */
  readonly isPartial: boolean;
  /** Made of the playlist's own titles while film data do not answer. */
  readonly isStandIn: boolean;
  /** The playlist could not be read so far. */
  readonly isProviderSilent: boolean;
  readonly heroes: readonly HeroItem[];
  readonly trending: readonly BackendTitle[];
  /** Films of the playlist, for when it does not say what was added lately. */
  readonly newReleases: readonly BackendTitle[];
  readonly lists: readonly CuratedList[];
  readonly favoriteActors: readonly ActorSpotlight[];
  readonly forYou: readonly BackendTitle[];
  /** `liveHero` and `tonight` are still JSON, because their readers belong to the agenda. */
  readonly liveHero: Api.Unread<Api.LiveHero> | null;
  readonly tonight: readonly Api.Unread<Api.TonightItem>[];
  readonly tonightEmptyReason: string | null;
}

/** The large card at the top of the home. */
export interface HeroItem extends BackendTitle {
  readonly tagline: string | null;
  readonly logoUrl: string | null;
  readonly accentColor: string | null;
  readonly runtimeMinutes: number | null;
  readonly seasons: number | null;
  readonly personalized: boolean;
  readonly themeLabel: string | null;
}

/** Unreadable entries are left out; they never fail the feed. */
export function parseHomeFeed(data: Api.Unread<Api.Feed>, context: ReaderContext): HomeFeed {
  const urls = context.artworkUrls;
  const heroes = objectsOf(data.heroes);
  const forYou: Api.Unread<Api.Feed['forYou']> = rowOf(data.forYou);
  return {
    isPartial: data.isPartial === true,
    isStandIn: data.isStandIn === true,
    isProviderSilent: data.isProviderSilent === true,
    heroes: (heroes.length > 0 ? heroes : objectsOf([data.hero])).map((row) => parseHeroItem(row, urls)),
    trending: parseBackendTitles(data.trending, urls),
    newReleases: parseBackendTitles(data.newReleases, urls),
    lists: objectsOf(data.lists).flatMap((row) => parseCuratedList(row, context) ?? []),
    favoriteActors: objectsOf(data.favoriteActors).map((row) => parseActorSpotlight(row, context)),
    forYou: parseRecommendations(forYou.items, context),
    liveHero: isObject(data.liveHero) ? data.liveHero : null,
    tonight: objectsOf(isObject(data.tonight) ? data.tonight.items : data.tonight),
    tonightEmptyReason: textOf(data.tonightEmptyReason),
  };
}

function parseHeroItem(row: Api.Unread<Api.Hero>, urls: ArtworkUrls): HeroItem {
  const customPath = row.useCustomImage === true && textOf(row.customImagePath);
  const title = parseBackendTitle(row, urls);
  return {
    ...title,
    posterUrl:
      textOf(row.posterUrl) || (customPath ? urls.hosted('hero-images', customPath) : title.posterUrl),
    overview: textOf(row.description ?? row.descriptionFr ?? row.descriptionEn),
    rating: realOf(row.tmdbRating),
    tagline: textOf(row.tagline),
    logoUrl: textOf(row.logoUrl),
    accentColor: textOf(row.accentColor),
    runtimeMinutes: wholeNumberOf(row.runtimeMinutes),
    seasons: wholeNumberOf(row.seasons),
    personalized: row.personalized === true,
    themeLabel: textOf(row.themeLabel),
  };
}
