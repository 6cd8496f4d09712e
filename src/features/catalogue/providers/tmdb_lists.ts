import { Resource } from '#core/resource.ts';
import type { TitleKind } from '#core/titles.ts';
import { waitAtMost } from '#core/wait_at_most.ts';
import type { TmdbClient, TmdbListItem } from '#features/metadata';
import { Failure } from '#platform/contract.ts';

const REQUEST_MS = 5000;
const NO_ITEMS: readonly TmdbListItem[] = [];

/** TMDB's trending and top-rated lists of one kind. A failed load leaves the previous list in place. */
export class TmdbLists {
  readonly #trending: Resource<readonly TmdbListItem[]>;
  readonly #topRated: Resource<readonly TmdbListItem[]>;

  constructor(
    kind: TitleKind,
    tmdb: Pick<TmdbClient, 'fetchTrending' | 'fetchTopRated'>,
    onChange: () => void,
  ) {
    const listOf = (fetchList: () => Promise<readonly TmdbListItem[]>) => {
      const list = new Resource<readonly TmdbListItem[]>({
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
        if (list.value === shown) return;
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
