/*
 * Draws the outlines of channels, an agenda and a shelf while their content loads. Each container
 * is marked `aria-busy`, and the boxes inside are hidden from screen readers by `ShimmerBox`. The
 * channel list asks the kit for the device itself, whereas the agenda is told by its caller.
 */
import type { CSSProperties } from 'react';
import { useKit } from '../kit_services.ts';
import { useLayoutMetrics } from '../layout/layout_metrics.ts';
import { tvScaled } from '../layout/tv_scale.ts';
import { ShimmerBox } from './shimmer.tsx';
import styles from './skeletons.module.css';

/**
 * `times(3)` gives 0, 1, 2, and 0 gives an empty list. The numbers can serve as keys because
 * placeholders never change places.
 */
const times = (count: number) => Array.from({ length: count }, (_, index) => index);
/**
 * Goes in through `style`, which `ShimmerBox` applies last, so it replaces the default width of
 * 100%.
 */
const line = (width: number): CSSProperties => ({ width: `${width}%` });

/** Placeholders for channels: rows, or tiles on a television. */
export function ChannelListSkeleton({ count }: { count: number }) {
  const { isTvDevice, performanceTier } = useKit().device;
  // Needed by the television grid only, but hooks must run in the same order on every render, so
  // it stays above the early return.
  const { cardGridColumns, gridUsableWidth } = useLayoutMetrics();
  if (!isTvDevice)
    return (
      <div className={styles.channels} aria-busy>
        {times(count).map((index) => (
          <div key={index} className={styles.channel}>
            <ShimmerBox width={52} height={52} radius={12} />
            <div className={styles.lines}>
              <ShimmerBox height={14} style={line(55)} />
              <ShimmerBox height={11} style={line(80)} />
            </div>
          </div>
        ))}
      </div>
    );
  // The tiles get the height of real ones, 176 on the low tier and 200 otherwise, so rows keep
  // their height when channels replace them.
  return (
    <div
      className={`${styles.channels} ${styles.tv}`}
      style={{ gridTemplateColumns: `repeat(${cardGridColumns(gridUsableWidth)}, 1fr)` }}
      aria-busy
    >
      {times(count).map((index) => (
        <div key={index} className={styles.tile} style={{ height: liveGridTileHeight(performanceTier) }}>
          <ShimmerBox width={64} height={48} radius={10} />
          <div className={styles.lines}>
            <ShimmerBox height={16} style={line(60)} />
            <ShimmerBox height={12} style={line(85)} />
          </div>
        </div>
      ))}
    </div>
  );
}

/** Shared by the television's channel tiles and their placeholders. */
export const liveGridTileHeight = (tier: 'low' | 'mid' | 'high') => (tier === 'low' ? 176 : 200);

export const AgendaSkeleton = ({ tv }: { tv: boolean }) => {
  // A television gets lengths a fifth larger before scaling: 180 becomes 216, then goes through
  // `tvScaled`.
  const length = (pixels: number) => tvScaled(tv ? pixels * 1.2 : pixels);
  // The same elements are drawn twice below, under each heading: six rows on touch, four on a
  // television. Keys need to be unique only within one list.
  const rows = times(tv ? 2 : 3).map((index) => <ShimmerBox key={index} height={length(76)} radius={16} />);
  return (
    <div className={`${styles.agenda} ${tv ? styles.tv : ''}`} aria-busy>
      <ShimmerBox width={length(180)} height={length(24)} />
      <ShimmerBox height={length(180)} radius={20} />
      {rows}
      <ShimmerBox width={length(130)} height={length(16)} />
      {rows}
    </div>
  );
};

/** A row of posters or other cards, for shelves. */
export const ShelfSkeleton = ({
  count = 6,
  width,
  height,
}: {
  count?: number;
  /**
   * Width and height are used as given, while the gap and corners are scaled here.
   */
  width: number | string;
  height: number | string;
}) => (
  <div style={{ display: 'flex', gap: tvScaled(14), overflow: 'hidden' }} aria-busy>
    {times(count).map((index) => (
      <ShimmerBox key={index} width={width} height={height} radius={tvScaled(14)} />
    ))}
  </div>
);
