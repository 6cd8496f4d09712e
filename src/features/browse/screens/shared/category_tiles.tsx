/*
 * Draws category tiles and lays them out in a grid, line by line. The grid cuts its categories
 * into slices of `columns`, and a line calls `children` for its cells only when `useIsNear`
 * reports it near, so the caller decides what a cell holds. A tile with a platform style shows
 * that platform's wordmark and gradient, and any other shows its own label over a tinted colour.
 */
import type { ReactNode } from 'react';
import { PosterFan, platformStyles, useArtworkAccent, useIsNear } from '#features/posters';
import { useKit } from '#kit/kit_services.ts';
import { formatLine } from '#kit/theme/formats.ts';
import { titleArtPalette } from '#kit/tv_detail/title_art.ts';
import { labelBesidesPlatform } from '#text/category_labels.ts';
import type { CategoryIndexRow } from '../../data/category_index.ts';
import styles from './shared.module.css';

export function CategoryTile({
  category: { label, badge, platform, newest },
  countText,
  height,
  scale,
}: {
  category: CategoryIndexRow;
  countText: string;
  height: number;
  scale: number;
}) {
  const isSlow = useKit().device.performanceTier === 'low';
  const style = platform && platformStyles[platform];
  // Several categories can be those of one platform.
  const details = formatLine([style && labelBesidesPlatform(label), countText]);
  // The platform's gradient is painted over this colour and a slow device is spared the artwork,
  // so both pass null. The hook itself must still run on every render. When it gives nothing, the
  // first palette colour of the label is used.
  const accent = useArtworkAccent(style || isSlow ? null : newest[0], 'fan') ?? titleArtPalette(label)[0];
  return (
    <span
      className={styles.tile}
      style={{
        height,
        '--unit': `${scale}px`,
        backgroundColor: `color-mix(in srgb, ${accent} 55%, #0f1419)`,
        backgroundImage: style
          ? `linear-gradient(to bottom right, ${style.background}, ${style.gradient})`
          : undefined,
      }}
    >
      <PosterFan titles={newest} className={styles.fan} />
      <span className={styles.caption}>
        {badge && <b>{badge}</b>}
        <strong
          style={
            style
              ? {
                  color: style.wordmarkColour,
                  fontSize: style.tileWordmarkSize * 0.9 * scale,
                  fontWeight: 700,
                  letterSpacing: style.tileLetterSpacing,
                }
              : undefined
          }
        >
          <bdi>{style ? style.wordmark : label}</bdi>
        </strong>
        {details && <small>{details}</small>}
      </span>
    </span>
  );
}

interface TileGridProps {
  categories: readonly CategoryIndexRow[];
  columns: number;
  height: number;
  gap: number;
  children: (category: CategoryIndexRow) => ReactNode;
}

/** A grid of category tiles. A line of it is rendered when the page scrolls near it. */
export function CategoryTileGrid({ categories, ...grid }: TileGridProps) {
  const { columns } = grid;
  // Seven categories in 3 columns give ceil(7 / 3) = 3 lines, the last with one tile, as `slice`
  // stops at the end.
  return Array.from({ length: Math.ceil(categories.length / columns) }, (_, line) => (
    <Line key={line} categories={categories.slice(line * columns, (line + 1) * columns)} {...grid} />
  ));
}

function Line({ categories, columns, height, gap, children }: TileGridProps) {
  const { box, isNear } = useIsNear();
  // The fixed height holds the place of a line that is still empty, so the page keeps its length
  // when the tiles appear.
  return (
    <div ref={box} className={styles.line} style={{ height, gap, marginBottom: gap, '--columns': columns }}>
      {isNear && categories.map((category) => <div key={category.ids}>{children(category)}</div>)}
    </div>
  );
}
