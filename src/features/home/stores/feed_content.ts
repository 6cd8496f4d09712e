import type { CatalogueMatcher } from '#features/catalogue';
import type {
  BackendTitle,
  BecauseYouWatchedRail,
  ChannelTrend,
  FavouriteActorRail,
  HomeFeed,
  TrendingFeed,
} from '#features/metadata';

/** The rails that are loaded after the feed, each by a request of its own. */
export interface SecondaryRails {
  readonly becauseYouWatched?: readonly BecauseYouWatchedRail[];
  readonly communityTrending?: TrendingFeed;
  readonly favouriteActorRails?: readonly FavouriteActorRail[];
  readonly liveTrending?: readonly ChannelTrend[];
}

export const hasTitles = ({ heroes, trending, lists, forYou }: HomeFeed) =>
  [heroes, trending, lists, forYou].some(({ length }) => length > 0);

export const hasContent = (feed: HomeFeed) => hasTitles(feed) || feed.favoriteActors.length > 0;

export const withoutPersonalizedLists = (feed: HomeFeed): HomeFeed => ({
  ...feed,
  lists: feed.lists.filter(({ type }) => type !== 'PERSONALIZED'),
});

/**
 * What can stay on screen while the feed of another playlist loads: the titles,
 * without any claim to have them.
 */
export function withoutPlaylistFacts(feed: HomeFeed): HomeFeed {
  const unchecked = { isAvailableInPlaylist: null, item: undefined };
  return {
    ...mapItems(feed, (item) => ({ ...item, ...unchecked })),
    heroes: feed.heroes.map((hero) => ({ ...hero, ...unchecked })),
    newReleases: [],
    forYou: [],
    liveHero: null,
    tonight: [],
    tonightEmptyReason: null,
  };
}

/** Marks the titles that the device finds in the playlist although the backend did not. */
export const refreshAvailability = (
  feed: HomeFeed,
  matcher: Pick<CatalogueMatcher, 'tileFor'>,
  playlistId: string | null,
) =>
  mapItems(feed, (item) => {
    if (item.isAvailableInPlaylist) return item;
    const tile = matcher.tileFor(item.kind, item);
    if (!tile) return item;
    return {
      ...item,
      isAvailableInPlaylist: true,
      item: { playlistId: playlistId ?? '', id: String(tile.id) },
    };
  });

type Shown = Pick<CatalogueMatcher, 'hides' | 'shown' | 'shownIn'>;

/** The home offers nothing that the viewer has hidden. A backend may not know of that. */
export const withoutHidden = (feed: HomeFeed, matcher: Shown): HomeFeed => ({
  ...feed,
  heroes: matcher.shown(feed.heroes),
  trending: matcher.shown(feed.trending),
  newReleases: matcher.shown(feed.newReleases),
  forYou: matcher.shown(feed.forYou),
  lists: matcher.shownIn(feed.lists),
  favoriteActors: feed.favoriteActors.filter(({ title }) => !matcher.hides(title)),
});

/** The same for the rails that are loaded after the feed. */
export const railsWithoutHidden = (
  { becauseYouWatched, communityTrending, favouriteActorRails, ...rails }: SecondaryRails,
  matcher: Shown,
): SecondaryRails => ({
  ...rails,
  ...(becauseYouWatched && { becauseYouWatched: matcher.shownIn(becauseYouWatched) }),
  ...(communityTrending && {
    communityTrending: { ...communityTrending, items: matcher.shown(communityTrending.items) },
  }),
  ...(favouriteActorRails && { favouriteActorRails: matcher.shownIn(favouriteActorRails) }),
});

const listedItems = ({ trending, lists }: HomeFeed) => [...trending, ...lists.flatMap(({ items }) => items)];

/** Every film and series on the home, apart from the heroes. */
export const titlesOnHome = (feed: HomeFeed, rails: SecondaryRails) => [
  ...listedItems(feed),
  ...feed.forYou,
  ...(rails.becauseYouWatched?.flatMap(({ items }) => items) ?? []),
  ...(rails.favouriteActorRails?.flatMap(({ items }) => items) ?? []),
  ...(rails.communityTrending?.items ?? []),
];

const mapItems = (feed: HomeFeed, change: (item: BackendTitle) => BackendTitle): HomeFeed => ({
  ...feed,
  trending: feed.trending.map(change),
  lists: feed.lists.map((list) => ({ ...list, items: list.items.map(change) })),
});
