import { Latest } from '#core/latest.ts';
import { Resource } from '#core/resource.ts';
import { ignoreExpectedFailure } from '#core/services/failure.ts';
import type { TitleKind } from '#core/titles.ts';
import { waitAtMost } from '#core/wait_at_most.ts';
import type { TmdbClient, TmdbListItem } from '#features/metadata';
import { Failure } from '#platform/contract.ts';
import { titleLookupKey } from '#text/title_keys.ts';
import type { KeyedTranslation } from '../matching/title_match.ts';

const REQUEST_MS = 5000;
const NO_ITEMS: readonly ListedTitle[] = [];

export interface ListedTitle extends TmdbListItem {
  /** Added after the list has been shown. */
  readonly translations?: readonly KeyedTranslation[];
}
type List = Resource<readonly ListedTitle[], TitleKind>;

/** TMDB's trending and top-rated lists of one kind. A failed load leaves the previous list in place. */
export class TmdbLists {
  readonly #trending: List;
  readonly #topRated: List;
  readonly #namings = new Latest();

  constructor(
    private readonly kind: TitleKind,
    private readonly tmdb: Pick<TmdbClient, 'fetchTrending' | 'fetchTopRated'>,
    onChange: () => void,
  ) {
    const listOf = (fetchList: () => Promise<readonly TmdbListItem[]>) => {
      const list: List = new Resource({
        scope: () => kind,
        // The client has a cache of its own.
        maxAgeMs: 0,
        async fetch() {
          const items = await waitAtMost(REQUEST_MS, fetchList(), null);
          if (!items?.length) throw new Failure('unavailable');
          return items;
        },
      });
      let shown = list.value;
      list.subscribe(() => {
        if (list.value === shown && list.state.kind !== 'failed') return;
        shown = list.value;
        onChange();
      });
      return list;
    };
    this.#trending = listOf(() => tmdb.fetchTrending(kind));
    this.#topRated = listOf(async () => shuffled(await tmdb.fetchTopRated(kind)));
  }

  get trending() {
    return this.#trending.value ?? NO_ITEMS;
  }
  /** True while one of them is loaded for the first time. */
  get isAwaited() {
    return [this.#trending, this.#topRated].some(({ state }) => state.kind === 'loading');
  }
  /** Null until it has been loaded. */
  get topRated() {
    return this.#topRated.value ?? null;
  }

  loadTrending() {
    return this.#trending.load();
  }
  loadTopRated() {
    return this.#topRated.load();
  }

  /** Loads the lists unless they are there. One that failed to load is tried again. */
  async loadMissing() {
    await Promise.all([
      this.trending.length === 0 && this.loadTrending(),
      this.topRated === null && this.loadTopRated(),
    ]);
  }

  /**
   * Learns what the listed titles are called in other languages, each of which costs one more load of the
   * list. The lists are shown without these names until then.
   */
  async addNames(languages: readonly string[]) {
    const naming = this.#namings.next();
    if (languages.length === 0) return;
    const { kind, tmdb } = this;
    const addTo = async (list: List, fetchIn: (language: string) => Promise<readonly TmdbListItem[]>) => {
      if (!list.value || list.value.some(({ translations }) => translations)) return;
      const lists = await Promise.all(languages.map(fetchIn)).catch(ignoreExpectedFailure);
      if (!lists || !naming.isCurrent) return;
      const names = lists.map((items) => new Map(items.map(({ tmdbId, title }) => [tmdbId, title])));
      const translationsOf = (id: number) =>
        languages.flatMap((language, at) => {
          const title = names[at]!.get(id);
          return title ? [{ language, title, key: titleLookupKey(title) }] : [];
        });
      list.update((items) =>
        items.map((listed) => ({ ...listed, translations: translationsOf(listed.tmdbId) })),
      );
    };
    await Promise.all([
      addTo(this.#trending, (language) => tmdb.fetchTrending(kind, language)),
      addTo(this.#topRated, (language) => tmdb.fetchTopRated(kind, language)),
    ]);
  }

  /** Drops both lists and loads again those that had been asked for. */
  async reload() {
    const requested = [this.#trending, this.#topRated].filter(({ state }) => state.kind !== 'idle');
    this.reset();
    await Promise.all(requested.map((list) => list.load()));
  }

  reset() {
    this.#trending.reset();
    this.#topRated.reset();
  }
}

const shuffled = <Item>(items: readonly Item[]) =>
  items
    .map((item) => ({ item, place: Math.random() }))
    .sort((a, b) => a.place - b.place)
    .map(({ item }) => item);
