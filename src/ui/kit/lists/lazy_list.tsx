import { useVirtualizer } from '@tanstack/react-virtual';
import { memo, type ReactNode, useCallback, useEffect, useLayoutEffect, useRef } from 'react';
import type { FocusNode } from '../focus/focus_node.ts';
import { type ItemKey, useVirtualListFocus, type VirtualListFocus } from '../focus/virtual_list_focus.ts';
import styles from './lists.module.css';
import { uniqueKeys } from './unique_keys.ts';
import { useFollowedItem } from './use_followed_item.ts';
import { VirtualFocusList } from './virtual_focus_list.tsx';
import { useVisibleRange } from './visible_range.ts';
import { withFocusedRow } from './with_focused_row.ts';

interface LazyListProps {
  axis?: 'vertical' | 'horizontal';
  itemCount: number;
  /** Length of an item along the axis, in pixels; a function where they differ. */
  itemExtent: number | ((index: number) => number);
  spacing?: number;
  /** Free space before the first and after the last item. */
  padding?: { start: number; end: number };
  /** On a television, pass the node to the item's card. */
  itemBuilder: (index: number, focusNode: FocusNode) => ReactNode;
  /** The focus stays on its item when the order changes. */
  itemKey: ItemKey;
  /** This item is scrolled into view at first, and whenever another one takes its place. */
  shownItem?: number;
  focus?: VirtualListFocus;
  onFocusChange?: (index: number) => void;
  /** Called with the first and last visible item whenever they change. */
  onVisibleChange?: ((first: number, last: number) => void) | undefined;
  /** The height of a horizontal list. A vertical list fills its parent. */
  height?: number;
}

/** A scrolling list that renders only the visible items. */
export function LazyList({
  axis = 'vertical',
  itemCount,
  itemExtent,
  spacing = 0,
  padding = { start: 0, end: 0 },
  itemBuilder,
  itemKey,
  shownItem,
  focus: given,
  onFocusChange,
  onVisibleChange,
  height,
}: LazyListProps) {
  const own = useVirtualListFocus();
  const focus = given ?? own;
  focus.follow(itemCount, itemKey);
  const scroller = useRef<HTMLDivElement>(null);
  const isHorizontal = axis === 'horizontal';
  const extentOf = typeof itemExtent === 'number' ? () => itemExtent : itemExtent;
  const items = useVirtualizer({
    horizontal: isHorizontal,
    isRtl: isHorizontal && document.dir === 'rtl',
    count: itemCount,
    getScrollElement: () => scroller.current,
    estimateSize: extentOf,
    gap: spacing,
    paddingStart: padding.start,
    paddingEnd: padding.end,
    overscan: 2,
    // Scrolling is painted first. New items render just afterwards, which is still
    // before they become visible.
    useFlushSync: false,
    rangeExtractor: withFocusedRow(focus, 1),
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: items are measured anew when their length changes
  useLayoutEffect(() => items.measure(), [itemExtent]);
  useVisibleRange(items.range, onVisibleChange);
  useFollowedItem(focus, { onFocusChange });
  const showItem = useCallback((index: number) => items.scrollToIndex(index, { align: 'auto' }), [items]);
  useEffect(() => {
    if (shownItem !== undefined && shownItem >= 0 && shownItem < itemCount) showItem(shownItem);
  }, [shownItem, itemCount, showItem]);

  const whole = items.getTotalSize();
  const keyOf = uniqueKeys(itemKey);
  return (
    <div ref={scroller} className={isHorizontal ? styles.sideways : styles.scroller} style={{ height }}>
      <VirtualFocusList
        axis={axis}
        focus={focus}
        itemCount={itemCount}
        onShowItem={showItem}
        onFocusChange={onFocusChange}
        className={styles.content}
        style={isHorizontal ? { width: whole, height: '100%' } : { height: whole }}
      >
        {items.getVirtualItems().map(({ index, start, size }) => (
          <Item
            key={keyOf(index)}
            isHorizontal={isHorizontal}
            start={start}
            extent={size}
            index={index}
            itemBuilder={itemBuilder}
            focus={focus}
          />
        ))}
      </VirtualFocusList>
    </div>
  );
}

interface ItemProps extends Pick<LazyListProps, 'itemBuilder'> {
  isHorizontal: boolean;
  start: number;
  extent: number;
  index: number;
  focus: VirtualListFocus;
}

/** Items that stay in view are not drawn again while the list scrolls. */
const Item = memo(({ isHorizontal, start, extent, index, itemBuilder, focus }: ItemProps) => (
  <div
    className={styles.item}
    style={
      isHorizontal
        ? { insetInlineStart: start, width: extent, height: '100%' }
        : { top: start, height: extent, width: '100%' }
    }
  >
    {itemBuilder(index, focus.nodeAt(index))}
  </div>
));
