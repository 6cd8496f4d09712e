/*
 * Draws two rows of poster cards for a title page, and both end in the same card component. One
 * row takes catalogue titles and turns into a grid in wide windows; the other takes metadata items
 * and checks each against the active playlist. Both render nothing for an empty list, so no
 * heading is left standing alone. A tap gives haptic feedback and then hands the item itself back
 * to the page.
 */
import { useTranslation } from 'react-i18next';
import { type CatalogueTitle, idOfTitle, useCatalogMatcher } from '#features/catalogue';
import { type MediaItem, useTmdbPoster } from '#features/metadata';
import { catalogDisplayTitle, kindOfTitle, posterOfTitle } from '#features/posters';
import { NetworkImage } from '#kit/images/network_image.tsx';
import { useDetailLayout } from '#kit/layout/detail_layout.ts';
import { useLayoutMetrics } from '#kit/layout/layout_metrics.ts';
import { tvScaled } from '#kit/layout/tv_scale.ts';
import { lightHaptic } from '#kit/motion/haptics.ts';
import { PressableSurface } from '#kit/pressable/pressable_surface.tsx';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import styles from './related_titles.module.css';
import { Inset, Strip, TitleSection } from './sections.tsx';

/** Other titles of the playlist: a row on phones, and a grid of `mostInGrid` in wide windows. */
export function RelatedTitles<Title extends CatalogueTitle>({
  title,
  items,
  mostInGrid,
  onOpen,
}: {
  title: string;
  items: readonly Title[];
  /**
   * Limits the wide grid only. The row on phones shows every item.
   */
  mostInGrid: number;
  onOpen: (item: Title) => void;
}) {
  const { isWideLayout } = useLayoutMetrics();
  if (items.length === 0) return null;
  // With 20 items and a `mostInGrid` of 12, a wide window shows 12 cards, but the count beside its
  // heading says 20. The row on phones gives its cards a fixed width of 120 and shows no count.
  const cards = (isWideLayout ? items.slice(0, mostInGrid) : items).map((item) => (
    <SimilarTitleCard
      key={idOfTitle(item)}
      title={catalogDisplayTitle(item)}
      artwork={{ tmdbId: item.tmdbId, kind: kindOfTitle(item), imageUrl: posterOfTitle(item) }}
      width={isWideLayout ? undefined : 120}
      onTap={() => onOpen(item)}
    />
  ));
  return (
    <TitleSection title={title} count={isWideLayout ? items.length : undefined}>
      {isWideLayout ? (
        <Inset>
          <div className={styles.grid}>{cards}</div>
        </Inset>
      ) : (
        <Strip gap={12}>{cards}</Strip>
      )}
    </TitleSection>
  );
}

/**
 * The fields needed to key a card, draw it and match it against the playlist. Callers may pass a
 * richer type and get that same type back in `onTap`.
 */
type SimilarTitle = Pick<
  MediaItem,
  'id' | 'title' | 'imageUrl' | 'kind' | 'tmdbId' | 'year' | 'isAvailableInPlaylist'
>;

/** Similar titles from TMDB. A dot marks those that the playlist lacks. */
export function SimilarTitlesRow<Item extends SimilarTitle>({
  items,
  onTap,
}: {
  items: readonly Item[];
  onTap: (item: Item) => void;
}) {
  const { t } = useTranslation();
  const { cardWidth } = useDetailLayout();
  const matcher = useCatalogMatcher();
  // This return has to stay below the hooks, since React needs them to run in the same order when
  // the list goes from empty to filled.
  if (items.length === 0) return null;
  // What the item already says about its availability goes along as `knownAvailable`, next to the
  // fields that identify it.
  const isInPlaylist = ({ kind, tmdbId, title, year, isAvailableInPlaylist }: Item) =>
    matcher.isInActivePlaylist({ kind, tmdbId, title, year, knownAvailable: isAvailableInPlaylist });
  // The gap grows with the cards: a width of 140 gives 20. The key joins kind and id, so a film
  // and a series with the same id don't clash.
  return (
    <TitleSection title={t('movieDetail.similar')}>
      <Strip gap={cardWidth / 7}>
        {items.map((item) => (
          <SimilarTitleCard
            key={`${item.kind} ${item.id}`}
            title={item.title}
            artwork={item}
            width={cardWidth}
            isMissing={!isInPlaylist(item)}
            onTap={() => onTap(item)}
          />
        ))}
      </Strip>
    </TitleSection>
  );
}

function SimilarTitleCard({
  title,
  artwork,
  width,
  isMissing = false,
  onTap,
}: {
  title: string;
  artwork: Pick<MediaItem, 'tmdbId' | 'kind' | 'imageUrl'>;
  /** Without it the card fills its grid cell. */
  width: number | undefined;
  isMissing?: boolean;
  onTap: () => void;
}) {
  const { t } = useTranslation();
  // TMDB is asked only for the posters that are missing.
  const posterUrl = useTmdbPoster({ ...artwork, tmdbId: artwork.imageUrl ? null : artwork.tmdbId });
  // The picture is half as tall again as it is wide, so 120 gives 180; without a width, its height
  // stays undefined too. A missing title is told by the label as well as by the dot.
  return (
    <PressableSurface
      shape="button"
      showRing={false}
      cornerRadius={12}
      label={isMissing ? t('common.unavailableInPlaylist', { title }) : title}
      onTap={() => {
        lightHaptic();
        onTap();
      }}
    >
      {(focused) => (
        <div className={styles.card} style={{ width }} data-focused={focused || undefined}>
          <div className={styles.poster}>
            <AppIcon glyph="filmPlaceholder" size={tvScaled(32)} colour="var(--muted-text-colour)" />
            <NetworkImage address={posterUrl} width={width} height={width && width * 1.5} />
            {isMissing && <i />}
          </div>
          <span dir="auto">{title}</span>
        </div>
      )}
    </PressableSurface>
  );
}
