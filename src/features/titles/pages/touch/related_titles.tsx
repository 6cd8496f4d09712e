/*
 * Lays out poster cards for other titles in a section of their own, or renders nothing when there
 * are none. The outer component picks the layout and the number of cards, and gives each card
 * either a fixed width or none. The card gets its name and artwork from `useShownTitle` and calls
 * the item's own `open` on a tap, so navigation belongs to whoever built the items.
 */
import { useTranslation } from 'react-i18next';
import { useShownTitle } from '#features/metadata';
import { AvailabilityBadge } from '#features/posters';
import { TitlePicture } from '#kit/images/title_picture.tsx';
import { useLayoutMetrics } from '#kit/layout/layout_metrics.ts';
import { lightHaptic } from '#kit/motion/haptics.ts';
import { PressableSurface } from '#kit/pressable/pressable_surface.tsx';
import type { RelatedTitle } from '../../data/related_titles.ts';
import { Inset, Strip, TitleSection } from '../../parts/sections.tsx';
import styles from './related_titles.module.css';

/**
 * Also settles the poster height on phones, since the card multiplies its width by 1.5: 120 gives
 * 180.
 */
const CARD_WIDTH = 120;

/** Posters of other titles: a row on phones, and a grid of `mostInGrid` in wide windows. */
export function RelatedTitles({ items, mostInGrid }: { items: readonly RelatedTitle[]; mostInGrid: number }) {
  const { t } = useTranslation();
  const { isWideLayout } = useLayoutMetrics();
  if (items.length === 0) return null;
  // Only the grid is capped. With `mostInGrid` 8 and 20 items, a wide window draws 8 cards and the
  // phone strip draws all 20.
  const cards = (isWideLayout ? items.slice(0, mostInGrid) : items).map((item) => (
    <RelatedCard key={item.key} item={item} width={isWideLayout ? undefined : CARD_WIDTH} />
  ));
  return (
    <TitleSection title={t('vod.moreLikeThis')}>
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

function RelatedCard({
  item,
  width,
}: {
  item: RelatedTitle;
  /** Without it the card fills its grid cell. */
  width: number | undefined;
}) {
  const { t } = useTranslation();
  const shown = useShownTitle(item);
  // An item that leaves `isMissing` out counts as present. A missing one gets the badge and a
  // different label, but a tap still opens it.
  const { isMissing = false, open } = item;
  return (
    <PressableSurface
      cornerRadius={12}
      label={isMissing ? t('common.unavailableInPlaylist', { title: shown.label }) : shown.label}
      onTap={() => {
        lightHaptic();
        open();
      }}
    >
      {() => (
        <div className={styles.card} style={{ width }}>
          <div className={styles.poster}>
            <TitlePicture title={shown} frame="upright" width={width} height={width && width * 1.5} />
            {isMissing && (
              <i>
                <AvailabilityBadge title={item} size={24} />
              </i>
            )}
          </div>
          <span dir="auto">{shown.name}</span>
        </div>
      )}
    </PressableSurface>
  );
}
