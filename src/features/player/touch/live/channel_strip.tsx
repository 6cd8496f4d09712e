/*
 * Renders a long row of channels with a virtualizer, so only the tiles near the visible part
 * exist, and keeps the playing one in the centre. Two refs coordinate this with the finger: one
 * says that the strip is touched, the other that a centring came due meanwhile. A change of
 * channel or list asks for centring, which runs at once or waits until the last finger lifts.
 */
import { useVirtualizer } from '@tanstack/react-virtual';
import { type ReactNode, useEffect, useEffectEvent, useRef } from 'react';
import type { LiveChannel } from '#provider/catalogue/records.ts';
import styles from './channel_strip.module.css';

const GAP = 10;
const PADDING = 16;
/** Beyond this distance the strip jumps instead of scrolling smoothly. */
const MOST_SCREENS = 3;

interface ChannelStripProps {
  channels: readonly LiveChannel[];
  /** The playing channel, which the strip centres. */
  currentId: number | undefined;
  /**
   * Sets both the virtualizer's estimate and the real width of each tile, which are not measured,
   * so the two must stay equal.
   */
  itemWidth: number;
  height: number;
  children: (channel: LiveChannel, isCurrent: boolean) => ReactNode;
  onTouch?: ((isTouched: boolean) => void) | undefined;
}

/** A horizontal list of channels. It never scrolls by itself while a finger is on it. */
export function ChannelStrip({
  channels,
  currentId,
  itemWidth,
  height,
  children,
  onTouch,
}: ChannelStripProps) {
  const scroller = useRef<HTMLDivElement>(null);
  const isTouched = useRef(false);
  // Remembers a centring that was put off because of a finger. A later one that does run clears
  // it.
  const isLate = useRef(false);
  const items = useVirtualizer({
    horizontal: true,
    isRtl: document.dir === 'rtl',
    count: channels.length,
    getScrollElement: () => scroller.current,
    estimateSize: () => itemWidth,
    gap: GAP,
    paddingStart: PADDING,
    paddingEnd: PADDING,
    overscan: 4,
  });

  const centre = useEffectEvent((isFirst: boolean) => {
    const index = channels.findIndex(({ streamId }) => streamId === currentId);
    // The playing channel need not be in the list, as with favourites, and the strip then stays
    // where it is.
    if (index < 0) return;
    isLate.current = isTouched.current;
    if (isLate.current) return;
    // Rough distance to the tile, without padding or centring, which is enough to choose the kind
    // of scroll. With tiles of 150 and index 30 it is 30 * 160 = 4800 from the start; on a strip
    // 400 wide the limit is 1200, so it jumps. Index 7 gives 1120 and scrolls smoothly. The
    // absolute value is needed because scrollLeft is negative in right-to-left pages.
    const way = index * (itemWidth + GAP) - Math.abs(scroller.current!.scrollLeft);
    const isFar = Math.abs(way) > MOST_SCREENS * scroller.current!.clientWidth;
    items.scrollToIndex(index, { align: 'center', behavior: isFirst || isFar ? 'auto' : 'smooth' });
  });
  // The first centring jumps, so that the strip opens in place instead of sliding there.
  const isFirst = useRef(true);
  // biome-ignore lint/correctness/useExhaustiveDependencies: another channel or another list
  useEffect(() => {
    centre(isFirst.current);
    isFirst.current = false;
  }, [currentId, channels]);

  // Several events can report the same release, so repeats are dropped here. The ref must change
  // before the late centring below, because centre reads it and would otherwise put itself off
  // again.
  const reportTouch = useEffectEvent((isNow: boolean) => {
    if (isNow === isTouched.current) return;
    isTouched.current = isNow;
    onTouch?.(isNow);
    if (!isNow && isLate.current) centre(false);
  });
  useEffect(() => {
    // Pointer events end once the browser starts scrolling, but touch events still
    // report when the finger lifts.
    const element = scroller.current!;
    const listening = new AbortController();
    const { signal } = listening;
    const leave = () => reportTouch(false);
    element.addEventListener('touchstart', () => reportTouch(true), { signal, passive: true });
    for (const type of ['touchend', 'touchcancel'] as const)
      element.addEventListener(type, ({ targetTouches }) => targetTouches.length === 0 && leave(), {
        signal,
      });
    // A finger may get no end event when the window loses focus or is hidden, and the strip would
    // then count as touched and stop centring.
    addEventListener('blur', leave, { signal });
    document.addEventListener('visibilitychange', leave, { signal });
    return () => {
      listening.abort();
      leave();
    };
  }, []);

  return (
    <div ref={scroller} className={styles.strip} style={{ height }}>
      <div style={{ width: items.getTotalSize() }}>
        {items.getVirtualItems().map(({ index, start }) => {
          const channel = channels[index]!;
          return (
            <div key={channel.streamId} style={{ insetInlineStart: start, width: itemWidth }}>
              {children(channel, channel.streamId === currentId)}
            </div>
          );
        })}
      </div>
    </div>
  );
}
