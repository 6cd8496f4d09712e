import { Resource } from '#core/resource.ts';
import { orNull } from '#core/services/failure.ts';
import { shuffled } from '#core/shuffled.ts';
import { curatedFilmIds, curatedPeopleIds, curatedSeriesIds } from '../services/curated_ids.ts';
import type { FavouriteItem, FavouriteKind } from '../services/favourite_item.ts';
import type { CuratedKind, FavouritesService } from '../services/favourites_service.ts';
import type { TeamResult } from '../services/teams.ts';
import type { FavouritesStore } from './favourites_store.ts';

const SAMPLED_STARS = 10;
const PICKS = { films: 30, series: 15, shown: 24 };

type Titles = Resource<readonly FavouriteItem[]>;

/** What is offered as new favourites: trending lists and curated candidates. */
export class FavouriteSuggestions {
  readonly trending: { readonly [Kind in FavouriteKind]: Titles } & {
    readonly team: Resource<readonly TeamResult[]>;
  };

  constructor(
    private readonly service: FavouritesService,
    private readonly favourites: Pick<FavouritesStore, 'isFavourite'>,
    language: () => string,
  ) {
    const listOf = <Item>(fetch: (signal: AbortSignal) => Promise<readonly Item[]>) =>
      new Resource({ scope: language, fetch: (_, signal) => fetch(signal) });
    this.trending = {
      team: listOf((signal) => service.getPopularTeams(signal)),
      movie: listOf((signal) => service.getTrending('movie', signal)),
      series: listOf((signal) => service.getTrending('series', signal)),
      actor: listOf((signal) => this.#fetchStars(signal)),
    };
  }

  /** Fetches only a list that is missing or empty. */
  loadTrending(kind: FavouriteKind | 'team') {
    const list = this.trending[kind];
    if (list.value?.length === 0) list.invalidate();
    return list.load();
  }

  /** Resolves to null if the request fails. */
  async loadCuratedItems(ids: readonly number[], kind: CuratedKind) {
    return this.service.getCuratedItems(ids, kind).catch(orNull);
  }

  /**
   * Curated titles that are no favourites yet: two films, then a series, and so on. Rejects if neither could be loaded.
   */
  async loadPicksRail() {
    const lists = await Promise.allSettled([
      this.service.getCuratedItems(curatedFilmIds.slice(0, PICKS.films), 'movie'),
      this.service.getCuratedItems(curatedSeriesIds.slice(0, PICKS.series), 'tv'),
    ]);
    const [first, second] = lists;
    if (first.status === 'rejected' && second.status === 'rejected') throw first.reason;
    const [films = [], series = []] = lists.map((list) =>
      (list.status === 'fulfilled' ? list.value : []).filter(
        ({ tmdbId, kind }) => tmdbId && !this.favourites.isFavourite(tmdbId, kind),
      ),
    );
    const picks: FavouriteItem[] = [];
    while (films.length + series.length > 0) picks.push(...films.splice(0, 2), ...series.splice(0, 1));
    return picks.slice(0, PICKS.shown);
  }

  reset() {
    for (const list of Object.values(this.trending)) list.reset();
  }

  dispose() {
    for (const list of Object.values(this.trending)) list.dispose();
  }

  /** A random sample of well-known actors, then the trending ones. Either half is enough. */
  async #fetchStars(signal: AbortSignal) {
    const sample = shuffled(curatedPeopleIds).slice(0, SAMPLED_STARS);
    const halves = await Promise.allSettled([
      this.service.getCuratedItems(sample, 'person', signal),
      this.service.getTrending('actor', signal),
    ]);
    if (halves[0].status === 'rejected' && halves[1].status === 'rejected') throw halves[1].reason;
    const stars = halves.flatMap((half) => (half.status === 'fulfilled' ? half.value : []));
    return stars.filter(
      (star, at) => star.tmdbId && stars.findIndex(({ tmdbId }) => tmdbId === star.tmdbId) === at,
    );
  }
}
