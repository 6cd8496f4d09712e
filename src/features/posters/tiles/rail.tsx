import { type ReactNode, useEffect, useRef, useState } from 'react';
import { type DeviceRecord, isLowTierTv } from '#core/device_facts.ts';
import type { FocusNode } from '#kit/focus/focus_node.ts';
import { useKit } from '#kit/kit_services.ts';
import { useLayoutMetrics } from '#kit/layout/layout_metrics.ts';
import { useTvScaleFactor } from '#kit/layout/tv_scale.ts';
import { LazyList } from '#kit/lists/lazy_list.tsx';
import { tvRailSpace } from '#kit/tv_detail/tv_rail.tsx';
import styles from './tiles.module.css';

/** How far beyond the visible area a long list prepares its items, in pixels. */
export const listCacheExtent = (device: DeviceRecord) => (isLowTierTv(device) ? 400 : 1000);

/** `isNear` becomes true, and stays so, once the page has scrolled near the element that `box` refers to. */
export function useIsNear() {
  const { device } = useKit();
  const box = useRef<HTMLDivElement>(null);
  const [isNear, setIsNear] = useState(typeof IntersectionObserver === 'undefined');
  useEffect(() => {
    if (isNear) return;
    // `scrollMargin` extends the page's own scroller, which `rootMargin` does not.
    const margin = `${listCacheExtent(device)}px 0px`;
    const options = { rootMargin: margin, scrollMargin: margin };
    const observer = new IntersectionObserver(
      (changes) => setIsNear(changes.some((c) => c.isIntersecting)),
      options,
    );
    observer.observe(box.current!);
    return () => observer.disconnect();
  }, [isNear, device]);
  return { box, isNear };
}

/**
 * The space in and around a rail, in pixels. The television's is the same everywhere, and holds the ring of
 * the focused card; the one given here is for touch and mouse.
 */
export function useRailSpace(own: { gap: number; top: number; bottom: number }) {
  const { isTvDevice } = useKit().device;
  const { pageEdgePadding } = useLayoutMetrics();
  const scale = useTvScaleFactor();
  if (isTvDevice) return tvRailSpace(scale);
  const { gap, top, bottom } = own;
  return { gap, padding: { start: pageEdgePadding, end: pageEdgePadding, top, bottom } };
}

interface RailProps<Item> {
  items: readonly Item[];
  /** A function must keep its identity between renders. */
  itemWidth: number | ((index: number) => number);
  itemHeight: number;
  gap: number;
  /** Tells the items apart, whatever their order. The focus stays on its item. See `ItemKey`. */
  keyOf: (item: Item) => string;
  padding: { start: number; end: number; top?: number; bottom?: number };
  /** See `LazyList`. */
  onVisibleChange?: ((first: number, last: number) => void) | undefined;
  /** A television renders distant rails too, with `isNear` false, so that their pictures can wait. */
  children: (item: Item, index: number, focusNode: FocusNode, isNear: boolean) => ReactNode;
}

/**
 * A horizontal list of fixed height. It renders the items in view, and none until the
 * page has scrolled near it.
 */
export function Rail<Item>({
  items,
  itemWidth,
  itemHeight,
  gap,
  keyOf,
  padding,
  onVisibleChange,
  children,
}: RailProps<Item>) {
  const { device } = useKit();
  const { box, isNear } = useIsNear();
  const { top = 0, bottom = 0 } = padding;
  const height = top + itemHeight + bottom;
  return (
    <div ref={box} className={styles.rail} style={{ height }}>
      {/* A remote can only move into a rail whose items exist. */}
      {(isNear || device.isTvDevice) && (
        <LazyList
          axis="horizontal"
          itemCount={items.length}
          itemExtent={itemWidth}
          spacing={gap}
          padding={padding}
          height={height}
          itemKey={(index) => keyOf(items[index]!)}
          onVisibleChange={onVisibleChange}
          itemBuilder={(index, focusNode) => (
            <div style={{ paddingTop: top }}>{children(items[index]!, index, focusNode, isNear)}</div>
          )}
        />
      )}
    </div>
  );
}
