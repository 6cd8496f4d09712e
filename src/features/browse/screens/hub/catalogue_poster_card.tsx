/*
 * Shows hub entries as upright posters, one card at a time or in a lazy grid. The grid works out
 * its columns and text room from the layout, asks `entryAt` for the entry of a cell, and gives the
 * card that cell's size. The card gets its name and label through `useShownHubEntry` and passes
 * taps up; the grid turns a tap into `onOpen` with the catalogue title inside the entry.
 */
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import type { CatalogueTitle } from '#features/catalogue';
import { BadgeBox, PressableCard, RatingChip, usePosters } from '#features/posters';
import { TitlePicture } from '#kit/images/title_picture.tsx';
import { useLayoutMetrics } from '#kit/layout/layout_metrics.ts';
import { LazyGrid } from '#kit/lists/lazy_grid.tsx';
import type { SeenItems } from '#kit/lists/seen_items.ts';
import { type HubEntry, keyOfEntry } from '../../hub_data/hub.ts';
import { posterGridColumns, useCatalogueLayout } from './catalogue_layout.ts';
import styles from './hub.module.css';
import { useShownHubEntry } from './use_shown_hub_entry.ts';

/** The room that `showTitle` needs below the poster. */
export const POSTER_TITLE_HEIGHT = 30;

export function CataloguePosterCard({
  entry,
  width,
  height,
  cornerRadius,
  showTitle,
  onTap,
}: {
  entry: HubEntry;
  width: number;
  /**
   * The height of the picture alone. A caller that sets `showTitle` has to reserve
   * `POSTER_TITLE_HEIGHT` on top of it.
   */
  height: number;
  cornerRadius: number;
  showTitle: boolean;
  onTap: () => void;
}) {
  const { t } = useTranslation();
  const { artworkPrefetcher } = usePosters();
  const shown = useShownHubEntry(entry);
  // `PressableCard` decides when to call this and whether the artwork is wanted at once. The id
  // and kind come from the entry itself.
  const prefetch = (immediate: boolean) =>
    artworkPrefetcher.prefetchTitleArt(entry.tmdbId, entry.kind, immediate);
  // The two badges exclude each other: a new episode hides the rating. The `!!` matters for a
  // rating of 0, which React would otherwise print as a bare "0".
  return (
    <div style={{ width }}>
      <PressableCard
        label={shown.label}
        onTap={onTap}
        onPrefetch={prefetch}
        liftOnHover
        style={{ width, borderRadius: cornerRadius }}
      >
        <TitlePicture
          title={shown}
          frame="upright"
          width={width}
          height={height}
          className={styles.rounded}
        />
        {entry.isNewEpisode && (
          <BadgeBox
            colour="var(--selection-colour)"
            fontSize={10}
            padding={[7, 3]}
            className={styles.newEpisode}
          >
            {t('catalog.newEpisodeBadge')}
          </BadgeBox>
        )}
        {!entry.isNewEpisode && !!entry.rating && (
          <BadgeBox colour="#000000b8" className={styles.topEnd}>
            <RatingChip rating={entry.rating} fontSize={12} />
          </BadgeBox>
        )}
        {showTitle && (
          <span className={styles.posterTitle} dir="auto">
            {shown.name}
          </span>
        )}
      </PressableCard>
    </div>
  );
}

/**
 * A scrolling grid as wide as the window, with the page margin at both sides. It is the page's scroller, so
 * whatever scrolls with it goes into `header`. Entries are asked for as they come into view.
 */
export function CataloguePosterGrid({
  count,
  entryAt,
  onOpen,
  bottomPadding = 24,
  ...grid
}: {
  count: number;
  /**
   * Called for the key as well as for the cell, so the same index must lead to the same title in
   * both calls.
   */
  entryAt: (index: number) => HubEntry;
  onOpen: (title: CatalogueTitle) => void;
  header?: ReactNode;
  footer?: ReactNode;
  bottomPadding?: number;
  onVisibleChange?: (first: number, last: number) => void;
  seen?: SeenItems | undefined;
}) {
  // `textHeight` and the cards' `showTitle` both follow `metrics.wide`. They have to change
  // together, or the names would have no room of their own.
  const metrics = useCatalogueLayout();
  // The grid spans the window, so both page margins come off before the columns are counted. At
  // 1000 pixels with margins of 20, 960 remain, and (960 + 16) / (168 + 16) gives 5 columns in a
  // wide window.
  const { width, pageEdgePadding } = useLayoutMetrics();
  return (
    <LazyGrid
      {...grid}
      columns={posterGridColumns(metrics, width - 2 * pageEdgePadding)}
      mainSpacing={metrics.tileGap}
      crossSpacing={metrics.tileGap}
      aspectRatio={2 / 3}
      textHeight={metrics.wide ? POSTER_TITLE_HEIGHT : 0}
      padding={{ horizontal: pageEdgePadding, top: metrics.wide ? 24 : 12, bottom: bottomPadding }}
      itemCount={count}
      itemKey={(index) => keyOfEntry(entryAt(index))}
      itemBuilder={(index, _, cell) => {
        const entry = entryAt(index);
        return (
          <CataloguePosterCard
            entry={entry}
            {...cell}
            cornerRadius={metrics.cornerRadius}
            showTitle={metrics.wide}
            onTap={() => onOpen(entry.entry)}
          />
        );
      }}
    />
  );
}
