import type { CatalogueMatcher } from '#features/catalogue';
import {
  type BecauseYouWatchedFeed,
  type ChannelTrend,
  type FavouriteActorsFeed,
  type HomeFeed,
  kindOfItem,
  type RecommendationItem,
  type TrendingFeed,
} from '#features/metadata';
import type { MatchCandidate } from '../services/client_matches.ts';

/** The rails that are loaded after the feed, each by a request of its own. */
export interface SecondaryRails {
  readonly becauseYouWatched?: BecauseYouWatchedFeed;
  readonly communityTrending?: TrendingFeed;
  readonly favouriteActorRails?: FavouriteActorsFeed;
  readonly liveTrending?: readonly ChannelTrend[];
}

export const hasTitles = ({ heroes, trending, lists, forYou }: HomeFeed) =>
  [heroes, trending, lists, forYou.items].some(({ length }) => length > 0);

export const hasContent = (feed: HomeFeed) => hasTitles(feed) || feed.favoriteActors.length > 0;

export const withoutPersonalizedLists = (feed: HomeFeed): HomeFeed => ({
  ...feed,
  lists: feed.lists.filter(({ type }) => type !== 'PERSONALIZED'),
});

/** What can stay on screen while the feed of another playlist loads: the titles, without any claim to have them. */
export function withoutPlaylistFacts(feed: HomeFeed): HomeFeed {
  const unchecked = { availability: 'notChecked', item: undefined } as const;
  return {
    ...mapItems(feed, (item) => ({ ...item, ...unchecked, showUnavailableBadge: false })),
    hero: feed.hero && { ...feed.hero, ...unchecked },
    heroes: feed.heroes.map((hero) => ({ ...hero, ...unchecked })),
    favoriteActors: feed.favoriteActors.map((actor) => ({ ...actor, isAvailableInPlaylist: false })),
    forYou: { items: [] },
    liveHero: null,
    tonight: [],
    tonightEmptyReason: null,
  };
}

/** Marks the titles that the device finds in the playlist although the backend did not. */
export const refreshAvailability = (
  feed: HomeFeed,
  matcher: Pick<CatalogueMatcher, 'findCatalogueMatch'>,
  playlistId: string | null,
) =>
  mapItems(feed, (item) => {
    const kind = item.availability !== 'available' && kindOfItem(item);
    const match = kind && matcher.findCatalogueMatch(kind === 'series', item);
    if (!match) return item;
    return {
      ...item,
      availability: 'available',
      showUnavailableBadge: false,
      item: { playlistId: playlistId ?? '', id: match.streamId },
    };
  });

export const listedItems = ({ trending, lists }: HomeFeed) => [
  ...trending,
  ...lists.flatMap(({ items }) => items),
];

/** Every film and series on the home that has a TMDB id, apart from the heroes. */
export function collectMatchCandidates(feed: HomeFeed, rails: SecondaryRails): MatchCandidate[] {
  const listed = listedItems(feed).flatMap(({ title, year, tmdbId, availability, type }) => {
    const kind = kindOfItem({ type });
    const isAvailableInPlaylist = availability === 'available';
    return kind && tmdbId ? [{ kind, tmdbId, title, year, isAvailableInPlaylist }] : [];
  });
  return [
    ...listed,
    ...feed.forYou.items,
    ...(rails.becauseYouWatched?.sections.flatMap(({ items }) => items) ?? []),
    ...(rails.favouriteActorRails?.actors.flatMap(({ items }) => items) ?? []),
    ...(rails.communityTrending?.items ?? []),
  ].filter(({ tmdbId }) => tmdbId > 0);
}

/** What the feed calls its titles, in the viewer's language. */
export const collectTitles = (feed: HomeFeed, rails: SecondaryRails) =>
  [
    ...feed.heroes,
    ...listedItems(feed).map((item) => ({ ...item, kind: kindOfItem(item) ?? 'movie' })),
    ...feed.forYou.items,
    ...(rails.becauseYouWatched?.sections.flatMap(({ items }) => items) ?? []),
    ...(rails.favouriteActorRails?.actors.flatMap(({ items }) => items) ?? []),
    ...(rails.communityTrending?.items ?? []),
  ].map((item) => ({ ...item, posterUrl: item.imageUrl }));

const mapItems = (feed: HomeFeed, change: (item: RecommendationItem) => RecommendationItem): HomeFeed => ({
  ...feed,
  trending: feed.trending.map(change),
  lists: feed.lists.map((list) => ({ ...list, items: list.items.map(change) })),
});
