/*
 * Keeps the state behind the page of all categories, of one category and of one platform, and
 * hands it out as finished texts, chips and lists. Each page hook subscribes to its stores through
 * `useNotifier` and derives the rest while rendering. The category page has the longest path:
 * titles become entries, the shown ones are filtered and sorted in slices, and `useKeptOrder` then
 * settles their order against what the viewer has seen. All three pages take their `close` from
 * `usePlaylistPage`, which ties them to the playlist they were opened in.
 */
import { useCallback, useEffect, useEffectEvent, useMemo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { reportBug } from '#core/services/failure.ts';
import type { TitleKind } from '#core/titles.ts';
import { type CatalogueTitle, knownTitle, useMergedCopies } from '#features/catalogue';
import { platformStyles, titleCountText } from '#features/posters';
import { useKeptOrder } from '#kit/lists/use_kept_order.ts';
import { useRoute } from '#kit/navigation/route_context.ts';
import { useFormats } from '#kit/theme/formats.ts';
import { useNotifier } from '#kit/use_notifier.ts';
import type { CategoryFamily } from '#text/category_names.ts';
import type { PlatformKey } from '#text/platforms.ts';
import { presentIds } from '#text/present_categories.ts';
import { type FilmsOrSeries, useBrowse, useTitleStore } from '../../browse_services.ts';
import {
  type CategoryIndex,
  type CategoryIndexRow,
  categoryIndexSignature,
  categorySections,
  familyCounts,
} from '../../data/category_index.ts';
import { useSlicedWork } from '../../data/sliced_work.ts';
import { filterAndSortEntries, gridEntriesOf, offeredSorts } from '../../data/title_orders.ts';
import { type CategoryLink, catalogueItemKey, keyOfEntry, type PlatformPage } from '../../hub_data/hub.ts';
import { CATEGORY_SORTS, type CatalogueActions, familyLabels } from '../hub/hub_records.ts';
import { useOrder } from './use_order.ts';
import { usePagedCategory } from './use_paged_category.ts';
import { useProviderSearch } from './use_provider_search.ts';

/* The state of the pages that exist in a touch and in a television layout. */

export interface CataloguePageProps {
  kind: TitleKind;
  actions: CatalogueActions;
}

export interface FilterChip {
  readonly label: string;
  readonly count?: string;
  readonly selected: boolean;
  readonly onTap: () => void;
}

/**
 * One shared array, so an empty list keeps its identity from render to render. A fresh `[]` would
 * look like a change to the hooks that receive it.
 */
const NO_ENTRIES: readonly never[] = [];

/** Returns a function that closes the page. It also closes by itself when another playlist becomes active. */
function usePlaylistPage() {
  const { close } = useRoute();
  useMergedCopies();
  const playlistId = useNotifier(useBrowse().films, (films) => films.activePlaylistId ?? '');
  // Holds the playlist of the first render, as no setter is kept. No playlist reads as an empty
  // string, so going from none to one closes the page as well.
  const [openedFor] = useState(playlistId);
  // The effect event calls the latest `close` without making it a dependency, so a new `close`
  // alone does not run the effect again.
  const leave = useEffectEvent(() => close());
  useEffect(() => {
    if (playlistId !== openedFor) leave();
  }, [playlistId, openedFor]);
  return () => close();
}

/** `index` is null until the first build has ended, and stays while a later one runs. */
export function useCategoryIndex(store: FilmsOrSeries) {
  const { categoryIndexes } = useBrowse();
  // The value itself is not used further: a changed signature only runs the effect below again,
  // while the index built before stays in `state`.
  const signature = useNotifier(store, () => categoryIndexSignature(store));
  const [attempt, setAttempt] = useState(0);
  const [state, setState] = useState<CategoryIndex | 'loading' | 'failed'>('loading');
  // biome-ignore lint/correctness/useExhaustiveDependencies: a new signature or attempt asks for a new build
  useEffect(() => {
    // Cleanup sets this to false, so a build that ends after the store, signature or attempt has
    // changed cannot overwrite a newer result. Its error is still reported, but no longer shown.
    let isCurrent = true;
    categoryIndexes.ensureCategoryIndex(store).then(
      (index) => isCurrent && setState(index),
      (error) => {
        reportBug(error);
        if (isCurrent) setState('failed');
      },
    );
    return () => {
      isCurrent = false;
    };
  }, [categoryIndexes, store, signature, attempt]);
  // An index is an object, so a string in `state` means there is none. After a failed rebuild
  // `index` is therefore null, even if an earlier build had succeeded.
  return {
    index: typeof state === 'string' ? null : state,
    hasFailed: state === 'failed',
    // 'loading' clears the failure at once, and the raised attempt is what makes the effect run
    // again. Setting the state alone would leave the page waiting.
    retry: () => {
      setState('loading');
      setAttempt(attempt + 1);
    },
  };
}

const countKeys = { movie: 'catalog.categoriesSubFilms', series: 'catalog.categoriesSubSeries' } as const;

export function useCategoriesPage(kind: TitleKind) {
  const { t } = useTranslation();
  const { formatCount } = useFormats();
  const store = useTitleStore(kind);
  const { index, hasFailed, retry } = useCategoryIndex(store);
  const [query, setQuery] = useState('');
  const [selected, setSelected] = useState<CategoryFamily | null>(null);
  // A query of nothing but spaces counts as none. During a search this is empty and the family
  // chips go away, but `selected` keeps its value and is still passed to `categorySections`.
  const families = index && query.trim() === '' ? familyCounts(index) : [];
  // Null stands for all families, here as in `selected`, so the first chip is the marked one until
  // a family is tapped.
  const chipOf = (family: CategoryFamily | null, count: number): FilterChip => ({
    label: t(family ? familyLabels[family].chip : 'catalog.categoriesAll'),
    count: formatCount(count),
    selected: family === selected,
    onTap: () => setSelected(family),
  });
  return {
    close: usePlaylistPage(),
    query,
    setQuery,
    hasFailed,
    retry,
    subtitle: index
      ? t(index.total === null ? 'catalog.categoriesSub' : countKeys[kind], {
          count: index.rows.length,
          total: formatCount(index.total ?? 0),
        })
      : '\u00a0',
    chips:
      index && families.length > 1
        ? [chipOf(null, index.rows.length), ...families.map(({ family, count }) => chipOf(family, count))]
        : [],
    sections: index && categorySections(index, selected, query),
    // A count of 0 gives an empty text, just as an absent one does.
    tileCountText: ({ count }: CategoryIndexRow) => (count ? titleCountText(t, count, kind) : ''),
  };
}

/** `pagingMargin` says how many cells before the end a portal's next page is requested. */
export function useCategoryPage({ ids: openedIds }: CategoryLink, kind: TitleKind, pagingMargin: number) {
  const { t } = useTranslation();
  const store = useTitleStore(kind);
  const categories = useNotifier(store, (p) => p.categories);
  const [openedIn] = useState(categories);
  // The link's ids date from the category list at the time of opening. That list is kept in
  // `openedIn` and compared with the present one, so the page can follow its category when the
  // list changes.
  const ids = useMemo(() => presentIds(openedIds, openedIn, categories), [openedIds, openedIn, categories]);
  const [query, setQuery] = useState('');
  const titles: readonly CatalogueTitle[] = useNotifier(store, (p) => p.tiles(ids));
  const count = useNotifier(store, (p) => p.titleCount(ids));
  const { shownTitles, films } = useBrowse();
  // Tiles find out their names while the viewer looks at them. Search and order know these from the viewer's next
  // choice on, because the grid never moves by itself.
  const [namesKnown, setNamesKnown] = useState(shownTitles.revision);
  // A new revision changes the callback below, so the entries are built again with the names known
  // by then. Without a call the entries keep the names they were built with, until the titles
  // change.
  const readNames = () => setNamesKnown(shownTitles.revision);
  const entries = useSlicedWork(
    // biome-ignore lint/correctness/useExhaustiveDependencies: with more names, other titles are found
    useCallback(
      () =>
        gridEntriesOf(
          titles,
          (title) => shownTitles.of(knownTitle(title, films.activePlaylistId ?? '')).name,
        ),
      [titles, shownTitles, films, namesKnown],
    ),
  );
  // A portal's category may not have been opened yet, so its whole list tells.
  const known: readonly CatalogueTitle[] = useNotifier(store, (p) => (p.hasPages ? p.tiles() : titles));
  // Looks at the portal's whole list rather than this category, so the choice of sorts does not
  // depend on which pages have been loaded.
  const offered = useMemo(() => offeredSorts(known), [known]);
  const [sort, setSort] = useOrder(offered);
  const isSearching = query.trim() !== '';
  const search = useProviderSearch(store, ids, query);
  const { shown, paging, seen, keeps } = usePagedCategory(store, ids, {
    titles,
    sort,
    isSearching,
    margin: pagingMargin,
  });
  const sorted = useSlicedWork(
    useCallback(
      function* () {
        // Entries are matched by the identity of their title object, so `shown` must hold the same
        // objects as `titles`. While `entries` is still undefined, `items` is too, and the page's
        // `sorted` with it.
        const isShown = new Set(shown);
        const wanted = entries?.filter(({ entry }) => isShown.has(entry.entry));
        // `yield*` passes the pauses of the sorting on to `useSlicedWork`, so a long list does not
        // block in one piece.
        const items = wanted && (yield* filterAndSortEntries(wanted, sort ?? 'az', query));
        // The choice travels with the items it produced, because `sort` and `query` may already be
        // newer than the last finished work. Sorting by year with the query "war" gives "year
        // war".
        return { items, choice: `${sort} ${query}` };
      },
      [entries, shown, sort, query],
    ),
  );
  // What a further page brings follows behind what the viewer has seen.
  const kept = useKeptOrder(sorted?.items ?? NO_ENTRIES, {
    // Once there is something `seen`, `choice` changes only with another sort or query, so titles
    // from a further page do not count as a new choice. Before that the array of items is itself
    // the choice, and each new result counts as one.
    keyOf: ({ entry }) => keyOfEntry(entry),
    choice: seen ? sorted?.choice : sorted?.items,
    copyKeysOf: ({ entry }) => store.copiesOf(entry.entry as never).map(catalogueItemKey),
    keeps: ({ entry }) => keeps(entry.entry),
    seen,
  });
  return {
    close: usePlaylistPage(),
    /** The numbers of the category by now. */
    ids,
    query,
    // Names are read before the query is set, so the search that follows can find titles by names
    // learnt since the last choice.
    setQuery(text: string) {
      readNames();
      setQuery(text);
    },
    // The line is there from the start, so that nothing moves when a portal tells the number.
    countText: count === null ? '\u00a0' : titleCountText(t, count, kind),
    chips: CATEGORY_SORTS.filter((one) => offered.length > 1 && offered.includes(one.sort)).map(
      ({ sort: one, label }): FilterChip => ({
        label: t(label),
        selected: one === sort,
        onTap() {
          readNames();
          setSort(one);
        },
      }),
    ),
    /** Undefined until a long list has been sorted for the first time. */
    sorted: sorted?.items && kept,
    paging: {
      ...paging,
      ...(search.hasFailed && search),
      isLoading: paging.isLoading || search.isSearching,
    },
    seen,
  };
}

/**
 * A title with several genres is found under each of them, so the genre counts can add up to more
 * than the page has titles.
 */
const platformEntriesWithGenre = (page: PlatformPage, genreId: number) =>
  page.entries.filter(({ genreIds }) => genreIds.includes(genreId));

export function usePlatformPage(platform: PlatformKey, kind: TitleKind) {
  const { t } = useTranslation();
  const { formatCount } = useFormats();
  const { hubs } = useBrowse();
  const page = useNotifier(hubs, (m) => m.platformPage(platform, kind));
  // Without a numeric count no numbers appear: the page's count and the grid's subtitle are empty,
  // and the genre chips carry a label only.
  const isCounted = typeof page?.count === 'number';
  const genreNames = useNotifier(hubs, (m) => m.hubOf(kind).genreNames);
  const [genreId, setGenreId] = useState<number | null>(null);
  // Looked up anew on each render. If a later page no longer has the chosen genre, this is
  // undefined, so all entries and rows return and the chip for all is marked, although `genreId`
  // still holds the old number.
  const genre = page?.genres.find((one) => one.genreId === genreId);
  const entries = useMemo(
    () => (page && genre ? platformEntriesWithGenre(page, genre.genreId) : (page?.entries ?? NO_ENTRIES)),
    [page, genre],
  );
  const style = platformStyles[platform];
  const genreChips = (page?.genres ?? []).map(
    (one): FilterChip => ({
      label: one.name,
      ...(isCounted && { count: formatCount(one.count) }),
      selected: one === genre,
      onTap: () => setGenreId(one.genreId),
    }),
  );
  const allChip = { label: t('catalog.all'), selected: !genre, onTap: () => setGenreId(null) };
  return {
    close: usePlaylistPage(),
    style,
    hero: page?.hero,
    genreNames,
    unitText: t(kind === 'series' ? 'catalog.unitSeries' : 'catalog.unitFilms'),
    countText: isCounted ? t('catalog.hubCount', { count: page.count }) : '',
    chips: genreChips.length > 0 ? [allChip, ...genreChips] : [],
    rows: page && !genre ? page.rows : NO_ENTRIES,
    gridTitle: genre?.name ?? t('catalog.hubAll'),
    gridSubtitle: isCounted
      ? t(kind === 'series' ? 'catalog.gridSubSeries' : 'catalog.gridSubFilms', {
          count: entries.length,
          platform: style.displayName,
        })
      : '',
    entries,
  };
}
