import type { Context } from 'hono';
import type * as Api from '#api/index.ts';
import { comparableWords } from '#text/plain_letters.ts';
import { HOUR_MS, MINUTE_MS } from '../../durations.ts';
import type { Texts } from '../../words.ts';
import { profileOf, type SignedIn } from '../calls.ts';
import { allFound, optional } from '../film_data/film_database.ts';
import { distinct, type Person, type Summary, titleKey } from '../film_data/film_records.ts';
import { ProgressRecords } from '../library/progress_records.ts';
import { type Playlist, playlistFor, streamOwner } from '../playlists.ts';
import { hiddenTitlesOf } from '../profiles.ts';
import { PLAYLIST_KINDS } from '../provider_clients/playlist_kinds.ts';
import { Refused } from '../refused.ts';
import { answer, queryOf, routes } from '../routes.ts';
import { curatedLists } from './curated_lists.ts';
import { filmDataOrList } from './film_data_or_list.ts';
import { HeroFacts } from './hero_facts.ts';
import {
  bestTitles,
  buildListFeed,
  describeHero,
  describe as describeListed,
  newestTitles,
} from './list_feed.ts';
import { ListHighlights } from './list_highlights.ts';
import { type OwnTitle, shownNameOf } from './own_title.ts';
import {
  allGenreNames,
  describeRecommendation,
  mostFrequent,
  type ProfileTaste,
  rank,
  rankForYou,
  readProfileTaste,
  watchedTitle,
} from './recommendations.ts';
import { shownTitlesOf } from './shown_titles.ts';
import { type ExplorerParts, filmsFor, openTitleView, type TitleView } from './title_view.ts';

/** Returns members that another feature adds to the feed, such as `liveHero`, `tonight` or `deviceEpg`. */
export type FeedPart = (context: Context<SignedIn>) => Partial<Api.Feed> | Promise<Partial<Api.Feed>>;

const ROW_LENGTH = 20;
const HEROES = 5;
const MOST_STORED_FEEDS = 20;
const COMMUNITY_PERIOD_MS = 48 * HOUR_MS;
const LEAST_COMMUNITY_TITLES = 5;
/** By then a device has sent the titles of its portal, if it can. */
const DEVICE_MS = 2 * MINUTE_MS;

/** The home's feed and its secondary rows. */
export function feedRoutes(parts: ExplorerParts, feedParts: readonly FeedPart[]) {
  const storedFeeds = new Map<string, Api.Feed>();
  const open = async (context: Context<SignedIn>) => readViewer(context, await openTitleView(context, parts));
  const readViewer = async (context: Context<SignedIn>, view: TitleView) => {
    const { failures } = view.films;
    const hasFailed = () => view.films.failures > failures;
    const [taste, genreNames] = await Promise.all([readProfileTaste(context, view), allGenreNames(view)]);
    const describe = (ranked: ReturnType<typeof rank>, most = ROW_LENGTH) =>
      ranked.slice(0, most).map((each) => describeRecommendation(view, genreNames, each));
    /** Without an answer of film data, an empty row does not mean that there is none. */
    const checkRow = (row: readonly unknown[]) => {
      if (row.length === 0 && hasFailed()) throw new Refused(502, 'The film database does not answer');
    };
    return { view, taste, genreNames, describe, hasFailed, checkRow };
  };

  const heroFacts = new HeroFacts();
  async function buildFeed(context: Context<SignedIn>): Promise<Api.Feed> {
    await parts.filmKey.known();
    const playlist = playlistFor(context);
    if (playlist && context.req.header('x-force-refresh') === 'true') parts.matchings.of(playlist).retry();
    const { answer, isStandIn } = await filmDataOrList<Api.Feed>(context, parts, {
      filmData: (view) => feedOfFilmData(context, view),
      list: async (own, titles) => feedOfList(context, own, await titles?.highlights()),
    });
    return isStandIn ? { ...answer, isPartial: true, isStandIn } : answer;
  }

  /** Until then the feed is partial. Nobody reads the lists of portals. */
  const isRead = (playlist: Playlist) =>
    PLAYLIST_KINDS[playlist.type].isReadByDevices || !!parts.matchings.of(playlist).titles;

  async function feedOfList(
    context: Context<SignedIn>,
    playlist: Playlist,
    highlights: ListHighlights | undefined,
  ): Promise<Api.Feed> {
    const matching = parts.matchings.of(playlist);
    const language = filmsFor(context, parts).shortLanguage as keyof Texts;
    const feed = await buildListFeed(playlist, highlights ?? new ListHighlights(), heroFacts, language);
    const { isReadByDevices } = PLAYLIST_KINDS[playlist.type];
    const hasFailed = isReadByDevices
      ? !highlights && Date.now() - matching.since > DEVICE_MS
      : matching.hasFailed;
    return {
      ...feed,
      isPartial: !highlights || !isRead(playlist) || feed.isPartial,
      isProviderSilent: hasFailed,
    };
  }

  async function feedOfFilmData(context: Context<SignedIn>, view: TitleView): Promise<Api.Feed> {
    const [{ taste, genreNames, describe, hasFailed }, trending, topRated = []] = await Promise.all([
      readViewer(context, view),
      trendingTitles(view, ROW_LENGTH + HEROES),
      optional(view.films.topRated('movie')),
    ]);
    const findTitles = async () => {
      const forYou = (await optional(rankForYou(view, taste))) ?? [];
      const personal = forYou
        .filter(({ actor, genreId }) => actor || genreId)
        .slice(0, 2)
        .map(({ title }) => title);
      const heroTitles = distinct([...personal, ...view.availableFirst(trending)]).filter(
        (title) => title.backdropPath,
      );
      const heroDetails = await allFound(
        heroTitles.slice(0, HEROES).map((title) => view.films.details(title)),
      );
      return { forYou, personal, heroDetails };
    };
    const [{ forYou, personal, heroDetails }, lists, favoriteActors] = await Promise.all([
      findTitles(),
      curatedLists(view, genreNames, [...trending.filter(({ kind }) => kind === 'movie'), ...topRated]),
      allFound(taste.actors.map((actor) => describeSpotlight(view, actor, taste))),
    ]);
    const heroKeys = heroDetails.map(titleKey);
    const isHero = (title: Summary) => heroKeys.includes(titleKey(title));
    const featured = trending.filter((title) => !isHero(title)).slice(0, ROW_LENGTH);
    const own = await ownTitles(context, view, [...heroDetails, ...featured]);
    const heroes = [
      ...heroDetails.map((title) => view.hero(title, personal.map(titleKey).includes(titleKey(title)))),
      ...own.heroes,
    ].slice(0, HEROES);
    return {
      // A row whose request has failed is missing. The device asks again for it.
      isPartial: hasFailed() || (!!view.playlist && !isRead(view.playlist)),
      hero: heroes[0],
      heroes,
      trending: [...featured.map((title) => view.recommendationItem(title, genreNames)), ...own.featured]
        .slice(0, ROW_LENGTH)
        .map((title, at) => ({ ...title, rank: at + 1 })),
      lists,
      favoriteActors,
      forYou: { items: describe(forYou.filter(({ title }) => !isHero(title))) },
      tonight: [],
    };
  }

  /** What the list has to fill up a home of film data with, such as a child's. It is none of the `given` titles. */
  async function ownTitles(
    context: Context<SignedIn>,
    { playlist, versionsOf, films }: TitleView,
    given: readonly Summary[],
  ) {
    const highlights = playlist && (await shownTitlesOf(context, playlist, parts.matchings)?.highlights());
    if (!highlights) return { heroes: [], featured: [] };
    const language = films.shortLanguage as keyof Texts;
    const streamIds = new Set(given.flatMap(versionsOf).map(({ streamId }) => streamId));
    const names = new Set(given.map(({ title }) => comparableWords(title)));
    const isOther = (title: OwnTitle) =>
      !names.has(comparableWords(shownNameOf(title))) &&
      !title.namesakes.some(({ streamId }) => streamIds.has(streamId));
    const heroes = newestTitles(highlights, language)
      .filter((title) => title.picture && isOther(title))
      .slice(0, HEROES);
    return {
      heroes: heroes.map((title) => describeHero(playlist, title, language)),
      featured: bestTitles(highlights, language, heroes)
        .filter(isOther)
        .map((title) => describeListed(playlist, title)),
    };
  }

  return routes()
    .get('/explorer/all', async (context) => {
      const { id } = profileOf(context);
      const playlist = playlistFor(context);
      const hidden = playlist && hiddenTitlesOf(context.var.household, id, playlist.id);
      const language = context.req.header('Accept-Language');
      const key = JSON.stringify([id, streamOwner(context), language, hidden]);
      if (context.req.header('x-cache-only') === 'true') {
        const stored = storedFeeds.get(key);
        if (!stored) throw new Refused(404, 'No feed is stored yet');
        return answer(context, stored);
      }
      const [feed, added] = await Promise.all([
        buildFeed(context),
        allFound(feedParts.map(async (part) => part(context))),
      ]);
      if (!feed.isPartial) storedFeeds.set(key, feed);
      if (storedFeeds.size > MOST_STORED_FEEDS) storedFeeds.delete(storedFeeds.keys().next().value!);
      return answer(context, Object.assign({}, feed, ...added));
    })
    .get('/explorer/for-you', async (context) => {
      const { view, taste, describe } = await open(context);
      const limit = Math.max(1, Number(queryOf(context).limit) || ROW_LENGTH);
      return answer(context, { items: describe(await rankForYou(view, taste), limit) });
    })
    .get('/explorer/because-you-watched', async (context) => {
      const { view, taste, genreNames, describe, checkRow } = await open(context);
      const basedOn = {
        topGenres: taste.genreIds.flatMap((id) => genreNames.get(id) ?? []),
        topDecades: taste.decades,
        favoriteActorNames: taste.actors.map(({ name }) => name),
        sampleCount: taste.samples.length,
      };
      const sections = await Promise.all(
        taste.watched.slice(0, 3).map(async (title) => ({
          source: {
            tmdbId: title.tmdbId,
            title: title.title,
            posterUrl: view.films.image(title.posterPath, 'w500'),
          },
          items: describe(rank(view, taste, await view.films.similar(title))),
          basedOn,
        })),
      );
      const found = sections.filter(({ items }) => items.length > 0);
      checkRow(found);
      return answer(context, { sections: found });
    })
    .get('/explorer/with-favorite-actors', async (context) => {
      const { view, taste, describe, checkRow } = await open(context);
      const actors = taste.actors
        .map((actor) => ({
          actorName: actor.name,
          items: describe(rank(view, { ...taste, actors: [actor] }, actor.credits)),
        }))
        .filter(({ items }) => items.length > 0);
      checkRow(actors);
      return answer(context, { actors });
    })
    .get('/explorer/community-trending', async (context) => {
      const view = await openTitleView(context, parts);
      const watched = await watchedInHousehold(context, view);
      const isCommunity = watched.length >= LEAST_COMMUNITY_TITLES;
      const items = (isCommunity ? watched : await trendingTitles(view)).map((title, at) => ({
        ...view.card(title),
        rank: at + 1,
        year: title.year?.toString(),
      }));
      return answer(context, { source: isCommunity ? 'community' : 'tmdb', items });
    });
}

/** Films and series in turn. */
async function trendingTitles({ films, shown }: TitleView, most = ROW_LENGTH): Promise<Summary[]> {
  const lists = (await Promise.all([films.trending('movie'), films.trending('tv')])).map(shown);
  const turns = Array.from({ length: most }, (_, at) => lists.flatMap((list) => list[at] ?? []));
  return turns.flat().slice(0, most);
}

/** A call reaches only its own account, so the community is that account's profiles. */
async function watchedInHousehold({ var: { household } }: Context<SignedIn>, view: TitleView) {
  const since = new Date(Date.now() - COMMUNITY_PERIOD_MS).toISOString();
  const views = household.profiles().flatMap(({ id }) => {
    const rows = new ProgressRecords(household, id).all().filter((row) => row.updated_at > since);
    return distinct(rows.flatMap((row) => watchedTitle(view, row)));
  });
  const byKey = new Map(views.map((title) => [titleKey(title), title]));
  const keys = mostFrequent(views.map(titleKey)).slice(0, 2 * ROW_LENGTH);
  const titles = await allFound(keys.map((key) => view.films.details(byKey.get(key)!)));
  return view.shown(titles).slice(0, ROW_LENGTH);
}

/** An actor with their best title, if possible one that is new to the profile. */
async function describeSpotlight(
  view: TitleView,
  actor: Person,
  taste: ProfileTaste,
): Promise<Api.Spotlight | undefined> {
  const best = rank(view, taste, actor.credits)[0]?.title ?? view.shown(actor.credits)[0];
  const title = best && (await view.films.details(best));
  if (!title) return undefined;
  const card = view.card(title);
  return {
    actorId: actor.id,
    actorName: actor.name,
    actorPhoto: view.films.image(actor.profilePath, 'w500'),
    featuredTitle: card.title,
    featuredPoster: card.imageUrl,
    featuredBackdrop: card.backdropUrl,
    featuredLogo: view.films.image(title.logos[0], 'w500'),
    featuredRating: card.rating,
    featuredTmdbId: card.tmdbId,
    featuredType: card.type,
    featuredTagline: title.tagline,
    genres: title.genres,
    isAvailableInPlaylist: card.isAvailableInPlaylist,
  };
}
