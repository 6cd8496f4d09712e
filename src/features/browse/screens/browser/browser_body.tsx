import { useMemo } from 'react';
import { useTranslation } from 'react-i18next';
import { useMergedCopies } from '#features/catalogue';
import { titleCountText } from '#features/posters';
import { TvFocusScope } from '#kit/focus/tv_focus_list.tsx';
import { useKit } from '#kit/kit_services.ts';
import { useLayoutMetrics } from '#kit/layout/layout_metrics.ts';
import { OwnMargin } from '#kit/layout/own_margin.tsx';
import { PullToRefresh } from '#kit/lists/pull_to_refresh.tsx';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { useNotifier } from '#kit/use_notifier.ts';
import { labelCategories } from '#text/category_labels.ts';
import type { CategoryTab } from '../hub/hub_records.ts';
import { useCategoryIndex } from '../shared/page_state.ts';
import styles from './browser.module.css';
import { GenreTabRow, SideNavItem } from './browser_controls.tsx';
import { FavouritesGrid, TitlesGrid } from './browser_grids.tsx';
import { DiscoverRows } from './discover_rows.tsx';
import { TvGenreBar } from './tv_genre_bar.tsx';
import { ALL_TAB, type BodyProps, FAVOURITES_TAB } from './use_browser.tsx';

/** The browser's own content: its tabs, and the discover rows or the grid of the selected one. */
export function BrowserBody(props: BodyProps) {
  const { store, actions, tab, onSelectTab, favourites } = props;
  const { t } = useTranslation();
  const { isTvDevice } = useKit().device;
  const { isWideLayout } = useLayoutMetrics();
  const { kind } = store;
  const visible = useNotifier(store, (p) => p.visibleCategories());
  const titleCount = useNotifier(store, () => store.tiles().length);
  const { index } = useCategoryIndex(store);
  useMergedCopies(tab);

  const filled = index && new Set(index.rows.map(({ ids }) => ids));
  // A category may turn out to be empty when the viewer opens it.
  const categories = visible.filter(({ id }) => !filled || filled.has(id) || id === tab);
  const counts = new Map(index?.rows.map(({ ids, count }) => [ids, count ?? undefined]));
  const all = useNotifier(store, (p) => p.categories);
  const labelOf = useMemo(() => labelCategories(all), [all]);
  const categoryTabs = categories.map((category) => ({
    id: category.id,
    label: labelOf(category),
    count: counts.get(category.id),
  }));
  const discover = { id: null, label: t('playerControls.discover'), icon: 'explorer', pinned: true } as const;
  const favouritesTab = {
    id: FAVOURITES_TAB,
    label: t('playerControls.favorites'),
    icon: 'favouriteOn',
    count: favourites.length,
    pinned: true,
  } as const;
  const allTab = {
    id: ALL_TAB,
    label: t(kind === 'series' ? 'series.allSeries' : 'vod.allMovies'),
    icon: 'all',
    count: titleCount,
  } as const;
  const ifFavourites = favourites.length > 0 ? [favouritesTab] : [];
  const ifAll = store.hasPages ? [] : [allTab];
  const title = [favouritesTab, allTab, ...categoryTabs].find(({ id }) => id === tab)?.label ?? '';

  const tabRow = !isWideLayout && (
    <GenreTabRow
      tabs={[...ifFavourites, ...ifAll, ...categoryTabs]}
      selectedId={tab}
      leadingLabel={discover.label}
      onSelected={onSelectTab}
    />
  );
  const content = (
    <div key={tab} className={styles.content}>
      <PullToRefresh onRefresh={async () => actions.refreshCatalogue()}>
        {tab === null ? (
          <DiscoverRows {...props} tabRow={tabRow} />
        ) : tab === FAVOURITES_TAB ? (
          <FavouritesGrid {...props} title={title} />
        ) : (
          <TitlesGrid {...props} title={title} categoryIds={tab === ALL_TAB ? null : tab} />
        )}
      </PullToRefresh>
    </div>
  );

  if (isTvDevice)
    return (
      <TvFocusScope>
        <div className={styles.body}>
          <div className={styles.genreBar}>
            <TvGenreBar
              // Without categories, nothing else leads to all titles.
              tabs={[...ifFavourites, discover, ...(categoryTabs.length > 0 ? categoryTabs : ifAll)]}
              selectedId={tab}
              onSelect={onSelectTab}
            />
          </div>
          {content}
        </div>
      </TvFocusScope>
    );
  const kindLabel = t(kind === 'series' ? 'contentMessages.series' : 'contentMessages.movies');
  const entry = ({ id, label, icon, count }: CategoryTab) => (
    <SideNavItem
      key={id ?? ''}
      label={label}
      icon={icon}
      count={count}
      selected={id === tab}
      onTap={() => onSelectTab(id)}
    />
  );
  const sidePanel = isWideLayout && (
    <nav className={styles.sidePanel} aria-label={kindLabel}>
      <header>
        <AppIcon glyph={kind === 'series' ? 'seriesOn' : 'filmOn'} size={28} />
        <strong>
          {kindLabel}
          {/* Of a portal's titles only those of the opened categories are known. */}
          {!store.hasPages && <small>{titleCountText(t, titleCount, kind)}</small>}
        </strong>
      </header>
      {[...ifFavourites, discover, ...ifAll].map(entry)}
      {categoryTabs.length > 0 && <h2>{t('common.genresHeader')}</h2>}
      <div className={styles.categories}>{categoryTabs.map(entry)}</div>
    </nav>
  );
  return (
    <div className={`${styles.body} ${isWideLayout ? styles.beside : ''}`}>
      {sidePanel || (tab !== null && <div>{tabRow}</div>)}
      {/* The same elements at any width, so that a grid keeps its place when a tablet is turned. */}
      <OwnMargin>{content}</OwnMargin>
    </div>
  );
}
