import { useVirtualizer } from '@tanstack/react-virtual';
import { type ReactNode, useLayoutEffect, useRef, useState } from 'react';
import styles from './lazy_grid.module.css';

interface LazyGridProps {
  columns: number;
  /** Between the rows. */
  mainSpacing: number;
  /** Between the columns. */
  crossSpacing: number;
  /** Width by height of a cell. */
  aspectRatio: number;
  padding?: { horizontal: number; top: number; bottom: number };
  itemCount: number;
  itemBuilder: (index: number) => ReactNode;
}

const NO_PADDING = { horizontal: 0, top: 0, bottom: 0 };

/** Scrolls by itself and builds only the cells in view. */
export function LazyGrid({
  columns,
  mainSpacing,
  crossSpacing,
  aspectRatio,
  padding = NO_PADDING,
  itemCount,
  itemBuilder,
}: LazyGridProps) {
  const scroller = useRef<HTMLDivElement>(null);
  const [width, setWidth] = useState(0);
  useLayoutEffect(() => {
    const element = scroller.current!;
    const measure = () => setWidth(element.clientWidth);
    measure();
    const observer = new ResizeObserver(measure);
    observer.observe(element);
    return () => observer.disconnect();
  }, []);

  const cellWidth = (width - 2 * padding.horizontal - (columns - 1) * crossSpacing) / columns;
  const rowHeight = Math.max(1, cellWidth / aspectRatio);
  const rows = useVirtualizer({
    count: width ? Math.ceil(itemCount / columns) : 0,
    getScrollElement: () => scroller.current,
    estimateSize: () => rowHeight,
    gap: mainSpacing,
    paddingStart: padding.top,
    paddingEnd: padding.bottom,
    overscan: 2,
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: rows are measured anew when their height changes
  useLayoutEffect(() => rows.measure(), [rowHeight]);

  return (
    <div ref={scroller} className={styles.scroller}>
      <div style={{ position: 'relative', height: rows.getTotalSize() }}>
        {rows.getVirtualItems().map(({ index: row, start }) => (
          <div
            key={row}
            className={styles.row}
            style={{
              top: start,
              height: rowHeight,
              paddingInline: padding.horizontal,
              gap: crossSpacing,
              gridTemplateColumns: `repeat(${columns}, minmax(0, 1fr))`,
            }}
          >
            {Array.from({ length: Math.min(columns, itemCount - row * columns) }, (_, column) => (
              <div key={column}>{itemBuilder(row * columns + column)}</div>
            ))}
          </div>
        ))}
      </div>
    </div>
  );
}
