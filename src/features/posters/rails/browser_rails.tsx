import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { keyOfTitle } from '#core/titles.ts';
import {
  type CatalogueTitle,
  catalogueRatingScale,
  knownTitle,
  normalisedRating,
  type Titles,
} from '#features/catalogue';
import type { BackendTitle } from '#features/metadata';
import { SeeAllButton } from '#kit/controls/small_controls.tsx';
import { rowForm } from '#kit/images/choose_picture.ts';
import { useLayoutMetrics } from '#kit/layout/layout_metrics.ts';
import { useTvScaleFactor } from '#kit/layout/tv_scale.ts';
import { AppIcon, type Glyph } from '#kit/theme/app_icon.tsx';
import { useOffer } from '#kit/use_offer.ts';
import type { Film, Series } from '#provider/catalogue/records.ts';
import { usePosters } from '../poster_services.ts';
import { Rail, useRailSpace } from '../tiles/rail.tsx';
import styles from './browser_cards.module.css';
import { type CardProps, FilmLandscapeCard, PosterTileBody, SeriesLandscapeCard } from './browser_cards.tsx';
import { RailHeader } from './rail_header.tsx';
import { type UprightItem, UprightRail } from './upright_rail.tsx';

interface BrowserRailProps<Item> {
  title: string;
  items: readonly Item[];
  onTap: (item: Item) => void;
  onSeeAll?: (() => void) | undefined;
  ranked?: boolean;
  newBadge?: boolean;
  /** On the home, the titles of the list stand in for those of film data. */
  isStandIn?: boolean;
  /** See `UprightRail`. */
  isUnordered?: boolean;
}

export function FilmRail(rail: BrowserRailProps<Film>) {
  return (
    <LandscapeRail
      {...rail}
      texts="vod"
      itemOf={useEntryItem(usePosters().films)}
      keyOf={({ id }) => `${id}`}
      card={(film, card) => <FilmLandscapeCard film={film} {...card} />}
    />
  );
}

export function SeriesRail(rail: BrowserRailProps<Series>) {
  return (
    <LandscapeRail
      {...rail}
      texts="series"
      itemOf={useEntryItem(usePosters().series)}
      keyOf={({ id }) => `${id}`}
      card={(series, card) => <SeriesLandscapeCard series={series} {...card} />}
    />
  );
}

/** The rail of favourites. */
export function PosterRail(rail: Omit<BrowserRailProps<BackendTitle>, 'ranked' | 'newBadge'>) {
  return (
    <LandscapeRail
      {...rail}
      texts="vod"
      glyph="favouriteOn"
      itemOf={(item) => item}
      keyOf={keyOfTitle}
      card={(item, card) => <PosterTileBody item={item} {...card} />}
    />
  );
}

/** Returns what an upright tile shows of an entry of the list. */
function useEntryItem(titles: Titles & { readonly items: readonly CatalogueTitle[] }) {
  const { films } = usePosters();
  const scale = catalogueRatingScale(titles.items);
  return (entry: CatalogueTitle): UprightItem => ({
    ...knownTitle(entry, films.activePlaylistId ?? ''),
    posterUrl: titles.posterOf(entry),
    rating: normalisedRating(entry.rating, scale),
  });
}

/** A rail of wide tiles, or of posters where the titles have no wide pictures. Takes no space without items. */
function LandscapeRail<Item>({
  title,
  items,
  onTap,
  onSeeAll,
  ranked = false,
  newBadge = false,
  isStandIn = false,
  isUnordered = false,
  texts,
  glyph,
  itemOf,
  keyOf,
  card,
}: BrowserRailProps<Item> & {
  texts: 'vod' | 'series';
  glyph?: Glyph;
  itemOf: (item: Item) => UprightItem;
  keyOf: (item: Item) => string;
  card: (item: Item, props: CardProps) => ReactNode;
}) {
  const { t } = useTranslation();
  const { isWideLayout } = useLayoutMetrics();
  const scale = useTvScaleFactor();
  const space = useRailSpace({ gap: isWideLayout ? 16 : 12, top: 14, bottom: 10 });
  const hasFilmData = useOffer('filmData') && !isStandIn;
  if (items.length === 0) return null;
  const leading = glyph && <AppIcon glyph={glyph} size="0.9em" colour="#7b73ffcc" />;
  const seeAll = onSeeAll && <SeeAllButton label={t(`${texts}.seeAll`)} onTap={onSeeAll} />;
  const shown = items.map((entry) => ({ ...itemOf(entry), entry }));
  if (rowForm(shown, hasFilmData) === 'upright')
    return (
      <UprightRail
        title={title}
        leading={leading}
        items={shown}
        isUnordered={isUnordered}
        onTap={({ entry }) => onTap(entry)}
      >
        {seeAll}
      </UprightRail>
    );
  const width = (isWideLayout ? 280 : 220) * scale;
  const height = (isWideLayout ? 165 : 130) * scale;
  return (
    <section aria-label={title} className={styles.rail} data-wide={isWideLayout || undefined}>
      <RailHeader title={title} leading={leading}>
        {seeAll}
      </RailHeader>
      <Rail items={items} keyOf={keyOf} itemWidth={width} itemHeight={height} {...space}>
        {(item, index, focusNode) =>
          card(item, {
            width,
            height,
            focusNode,
            onTap: () => onTap(item),
            children: (
              <>
                {ranked && (
                  <span className={styles.rankNumber} aria-hidden>
                    {index + 1}
                  </span>
                )}
                {newBadge && (
                  <span className={`${styles.topEnd} ${styles.new}`}>{t(`${texts}.newBadge`)}</span>
                )}
              </>
            ),
          })
        }
      </Rail>
    </section>
  );
}
