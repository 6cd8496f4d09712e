import type { HTMLAttributes, ReactNode } from 'react';
import { Rail, RailHeader, useRailSpace } from '#features/posters';
import type { FocusNode } from '#kit/focus/focus_node.ts';
import { useTvScaleFactor } from '#kit/layout/tv_scale.ts';
import { PressableSurface, type PressableSurfaceProps } from '#kit/pressable/pressable_surface.tsx';
import { AppIcon, type Glyph } from '#kit/theme/app_icon.tsx';
import { captionHeight } from '#kit/tv_detail/tv_card_caption.tsx';
import styles from './shelf.module.css';

export interface ShelfProps<Item> {
  title: string;
  subtitle?: string | null;
  stacksSubtitle?: boolean;
  leading?: ReactNode;
  badge?: { glyph: Glyph; label: string; colour: string };
  /** Stands at the end of the heading. */
  action?: ReactNode;
  items: readonly Item[];
  /** See `Rail`. */
  keyOf: (item: Item) => string;
  /**
   * Of one item, in design units. A television has its own gap, and adds the room
   * for a caption below the item.
   */
  size: { width: number; height: number; gap?: number; caption?: 'name' | 'detail' };
  onItemFocus?: (item: Item) => void;
  /** See `LazyList`. */
  onVisibleChange?: (first: number, last: number) => void;
  /** The row has nothing yet and only says how to fill it. */
  isInvitation?: boolean;
  footer?: ReactNode;
  children: (item: Item, index: number, focusNode: FocusNode) => ReactNode;
}

/** A titled row of cards on the home. Takes no space without items. */
export function Shelf<Item>(shelf: ShelfProps<Item>) {
  const {
    title,
    subtitle,
    stacksSubtitle = false,
    leading,
    badge,
    action,
    items,
    keyOf,
    size,
    onItemFocus,
    onVisibleChange,
    isInvitation,
    footer,
  } = shelf;
  const scale = useTvScaleFactor();
  const space = useRailSpace({ gap: size.gap ?? 0, top: 12, bottom: 4 });
  if (items.length === 0) return null;
  const textHeight = size.caption ? captionHeight({ hasDetail: size.caption === 'detail' }) : 0;
  return (
    <section
      aria-label={title}
      className={styles.shelf}
      data-invites={isInvitation || undefined}
      style={{ '--item-height': `${size.height * scale}px` }}
    >
      <RailHeader title={title} subtitle={subtitle} stacksSubtitle={stacksSubtitle} leading={leading}>
        {badge && (
          <span className={styles.badge} style={{ color: badge.colour }}>
            <AppIcon glyph={badge.glyph} size="1.15em" />
            {badge.label}
          </span>
        )}
        {action}
      </RailHeader>
      <Rail
        items={items}
        keyOf={keyOf}
        itemWidth={size.width * scale}
        itemHeight={(size.height + textHeight) * scale}
        onVisibleChange={onVisibleChange}
        {...space}
      >
        {(item, index, focusNode) => (
          // biome-ignore lint/a11y/noStaticElementInteractions: it watches the card inside
          <div onFocus={() => onItemFocus?.(item)}>{shelf.children(item, index, focusNode)}</div>
        )}
      </Rail>
      {footer && <footer data-focus-row>{footer}</footer>}
    </section>
  );
}

type ShelfCardProps = Pick<PressableSurfaceProps, 'onTap' | 'onLongPress' | 'focusNode' | 'label'> &
  HTMLAttributes<HTMLDivElement>;

/** A landscape card that fills its place in a `Shelf`. */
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
    onTap={onTap}
    onLongPress={onLongPress}
    focusNode={focusNode}
    label={label}
  >
    {() => <div {...face} className={`${styles.card} ${className}`} />}
  </PressableSurface>
);
