import { createContext, use, useMemo } from 'react';
import { useKit } from '../kit_services.ts';
import { useWindowSize } from './window_size.ts';

const MEDIUM_WIDTH = 600;
const WIDE_WIDTH = 1200;
const TV_RAIL_WIDTH = 65;
/**
 * Every page of a wide window begins at the same line. Rows and heroes reach the edges of any window, and
 * begin and end where the content does.
 */
export const LEAST_WIDE_MARGIN = 64;
/** As wide as they are in Full HD. In wider windows tiles keep this size, and grids get more columns. */
const [WIDE_POSTER, WIDE_CARD, MOST_CARDS] = [440, 384, 5];

/** Set by `OwnMargin`. */
export const PageMarginContext = createContext<number | undefined>(undefined);

/**
 * Layout values derived from the window size: `const { isCompactWidth, posterGrid } = useLayoutMetrics()`.
 */
export function useLayoutMetrics() {
  const { isTvDevice } = useKit().device;
  const { width } = useWindowSize();
  const margin = use(PageMarginContext);
  return useMemo(
    () => layoutMetrics({ width, isTvDevice, margin, bottomInset: readBottomInset }),
    [width, isTvDevice, margin],
  );
}

const readBottomInset = () =>
  Number.parseFloat(getComputedStyle(document.documentElement).getPropertyValue('--bottom-inset')) || 0;

export function layoutMetrics({
  width,
  isTvDevice,
  margin,
  bottomInset = () => 0,
}: {
  width: number;
  isTvDevice: boolean;
  margin?: number | undefined;
  /** A function, because reading the inset forces a style recalculation of the whole page. */
  bottomInset?: () => number;
}) {
  const isCompactWidth = width < MEDIUM_WIDTH;
  const isMediumWidth = !isCompactWidth && width < WIDE_WIDTH;
  /** Televisions are also classified by width. */
  const responsiveValue = <Value>(compact: Value, medium: Value, wide: Value) =>
    isCompactWidth ? compact : isMediumWidth ? medium : wide;
  /** The same as `--page-margin` in styles, but for the television's scale. */
  const pageEdgePadding = isTvDevice
    ? 44
    : isCompactWidth
      ? 16
      : (margin ?? Math.max(LEAST_WIDE_MARGIN, width / 30));
  const gridUsableWidth = isTvDevice ? width - TV_RAIL_WIDTH : width;
  return {
    width,
    isCompactWidth,
    isMediumWidth,
    isWideLayout: isTvDevice || width >= WIDE_WIDTH,
    responsiveValue,
    pageEdgePadding,
    /** The bottom padding that keeps a page's content clear of the navigation bar. */
    get bottomBarClearance() {
      return isTvDevice ? bottomInset() + 48 : (bottomInset() || 20) + 85;
    },
    gridUsableWidth,
    cardGridColumns: (available: number) =>
      isTvDevice
        ? available >= 1500
          ? 4
          : 3
        : Math.max(2, Math.min(MOST_CARDS, Math.floor(available / 340)), Math.floor(available / WIDE_CARD)),
    posterGrid: {
      columnCount: isTvDevice
        ? gridUsableWidth >= 1500
          ? 4
          : 3
        : responsiveValue(2, 3, Math.max(4, Math.floor((width - 2 * pageEdgePadding) / WIDE_POSTER))),
      columnSpacing: isTvDevice ? 10 : responsiveValue(12, 14, 16),
      rowSpacing: isTvDevice ? 10 : responsiveValue(16, 18, 20),
      horizontalPadding: pageEdgePadding,
      verticalPadding: 12,
    },
  };
}
