/*
 * Lays out one titled row and its heading. Callers give sizes in design units; HubRow multiplies
 * them by the current scale and hands them to Rail, together with the children function that draws
 * an item from its index and focus node.
 */
import type { ReactNode } from 'react';
import { Rail } from '#features/posters';
import type { FocusNode } from '#kit/focus/focus_node.ts';
import { useTvScaleFactor } from '#kit/layout/tv_scale.ts';
import styles from './hub_cards.module.css';

/**
 * In design units, so it has to be multiplied by the scale. The grid of the filmography view uses
 * it too, which gives rows and grid the same side margin.
 */
export const HUB_MARGIN = 28;

export const HubHeading = ({ title, count }: { title: string; count?: number | undefined }) => (
  <h2 className={styles.heading}>
    {title}
    {count !== undefined && <small>{count}</small>}
  </h2>
);

/** A titled row of the filmography view, in design units. Without items it shows nothing. */
export function HubRow<Item>({
  section,
  title,
  showsCount = false,
  items,
  itemWidth,
  itemHeight,
  gap = 14,
  children,
}: {
  section: number;
  title: string;
  showsCount?: boolean;
  items: readonly Item[];
  itemWidth: number;
  itemHeight: number;
  gap?: number;
  children: (item: Item, index: number, focusNode: FocusNode) => ReactNode;
}) {
  // Has to stand before the early return, because React needs the same hooks in each render, also
  // when the list goes from empty to filled.
  const scale = useTvScaleFactor();
  if (items.length === 0) return null;
  return (
    <section aria-label={title}>
      <HubHeading title={title} count={showsCount ? items.length : undefined} />
      <Rail
        section={section}
        items={items}
        itemWidth={itemWidth * scale}
        itemHeight={itemHeight * scale}
        gap={gap * scale}
        padding={{ start: HUB_MARGIN * scale, end: HUB_MARGIN * scale, top: 16 * scale, bottom: 8 * scale }}
      >
        {children}
      </Rail>
    </section>
  );
}
