/*
 * Draws one platform as a coloured card. Its colours, wordmark and letter spacing come from
 * `platformStyles`, its size from the catalogue layout. The text offsets are given for the compact
 * card and grow with the card's width, while the height, the radius and the size of the count have
 * lengths of their own.
 */
import { useTranslation } from 'react-i18next';
import type { TitleKind } from '#core/titles.ts';
import { PosterFan, PressableCard, platformStyles, titleCountText } from '#features/posters';
import type { PlatformTile } from '../../hub_data/hub.ts';
import { useCatalogueLayout } from './catalogue_layout.ts';
import styles from './hub.module.css';

/** The width of the compact card, in which the lengths below are given. */
const DESIGN_WIDTH = 176;

/**
 * A platform's wordmark and title count beside a fan of posters. Televisions leave out `onTap` and wrap it.
 */
export function CataloguePlatformCard({
  tile,
  kind,
  onTap,
}: {
  tile: PlatformTile;
  kind: TitleKind;
  onTap?: (() => void) | undefined;
}) {
  const { t } = useTranslation();
  const metrics = useCatalogueLayout();
  const style = platformStyles[tile.platform];
  // A width of 270 gives about 1.53, which moves the count from 40 to about 61 pixels below the
  // top. The television factor is already in the width and must not be applied again.
  const scale = metrics.platformCardWidth / DESIGN_WIDTH;
  // A null count leaves the text empty, and `trim` then takes the trailing space off the label.
  // Zero is still a count and goes through `titleCountText`.
  const count = tile.count === null ? '' : titleCountText(t, tile.count, kind);
  return (
    <PressableCard
      label={`${style.displayName} ${count}`.trim()}
      onTap={onTap}
      liftOnHover
      className={styles.platform}
      style={{
        width: metrics.platformCardWidth,
        height: metrics.platformCardHeight,
        borderRadius: metrics.platformCardRadius,
        backgroundImage: `linear-gradient(to bottom right, ${style.background}, ${style.gradient})`,
      }}
    >
      <PosterFan titles={tile.titles} className={styles.fan} />
      <span
        className={styles.wordmark}
        style={{
          top: 13 * scale,
          insetInlineStart: 14 * scale,
          color: style.wordmarkColour,
          fontSize: style.tileWordmarkSize * metrics.wordmarkScale,
          letterSpacing: style.tileLetterSpacing,
        }}
      >
        <bdi>{style.wordmark}</bdi>
      </span>{' '}
      <span
        className={styles.platformCount}
        style={{ top: 40 * scale, insetInlineStart: 14 * scale, fontSize: metrics.platformCountSize }}
      >
        {count}
      </span>
    </PressableCard>
  );
}
