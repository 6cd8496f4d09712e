import type { HTMLAttributes, ReactNode } from 'react';
import { Rail } from '#features/posters';
import type { FocusNode } from '#kit/focus/focus_node.ts';
import { useKit } from '#kit/kit_services.ts';
import { useLayoutMetrics } from '#kit/layout/layout_metrics.ts';
import { useTvScaleFactor } from '#kit/layout/tv_scale.ts';
import { PressableSurface, type PressableSurfaceProps } from '#kit/pressable/pressable_surface.tsx';
import { AppIcon, type Glyph } from '#kit/theme/app_icon.tsx';
import { RailHeader } from './explorer_poster_rail.tsx';
import styles from './shelf.module.css';

interface ShelfProps<Item> {
  title: string;
  subtitle?: string | null;
  stacksSubtitle?: boolean;
  leading?: ReactNode;
  badge?: { glyph: Glyph; label: string; colour: string };
  items: readonly Item[];
  /** Of one item, in design units. */
  size: { width: number; height: number; gap: number };
  onItemFocus?: (index: number) => void;
  footer?: ReactNode;
  children: (item: Item, index: number, focusNode: FocusNode) => ReactNode;
}

/** A titled row of cards on the home. Takes no space without items. */
export function Shelf<Item>(shelf: ShelfProps<Item>) {
  const { title, subtitle, stacksSubtitle = false, leading, badge, items, size, onItemFocus, footer } = shelf;
  const { isTvDevice } = useKit().device;
  const scale = useTvScaleFactor();
  const edge = useLayoutMetrics().pageEdgePadding * scale;
  if (items.length === 0) return null;
  // A focused card grows, and the list would clip it.
  const [top, bottom] = isTvDevice ? [(8 + size.height / 10) * scale, 18 * scale] : [12, 4];
  return (
    <section
      aria-label={title}
      className={styles.shelf}
      style={{ '--edge': `${edge}px`, '--item-height': `${size.height * scale}px` }}
    >
      <header>
        {leading}
        <RailHeader title={title} subtitle={subtitle} stacked={stacksSubtitle} sidePadding={0} />
        {badge && (
          <span className={styles.badge} style={{ color: badge.colour }}>
            <AppIcon glyph={badge.glyph} size="1.15em" />
            {badge.label}
          </span>
        )}
      </header>
      <Rail
        items={items}
        itemWidth={size.width * scale}
        itemHeight={size.height * scale}
        gap={size.gap * scale}
        padding={{ start: edge, end: edge, top, bottom }}
      >
        {(item, index, focusNode) => (
          // biome-ignore lint/a11y/noStaticElementInteractions: it watches the card inside
          <div onFocus={() => onItemFocus?.(index)}>{shelf.children(item, index, focusNode)}</div>
        )}
      </Rail>
      {footer && <footer>{footer}</footer>}
    </section>
  );
}

type ShelfCardProps = Pick<PressableSurfaceProps, 'onTap' | 'onLongPress' | 'focusNode' | 'label'> &
  HTMLAttributes<HTMLDivElement>;

/** A landscape card that fills its place in a `Shelf`. Its face has `data-focused` while the remote is on it. */
export const ShelfCard = ({
  onTap,
  onLongPress,
  focusNode,
  label,
  className = '',
  ...face
}: ShelfCardProps) => (
  <PressableSurface
    shape="landscape"
    showRing
    onTap={onTap}
    onLongPress={onLongPress}
    focusNode={focusNode}
    label={label}
  >
    {(focused) => (
      <div {...face} className={`${styles.card} ${className}`} data-focused={focused || undefined} />
    )}
  </PressableSurface>
);
