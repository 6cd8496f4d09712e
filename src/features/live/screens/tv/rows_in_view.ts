import { useDeferredValue, useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react';
import { scrollDown } from '#kit/focus/ensure_visible.ts';

const GLIDE_MS = 150;
/** How many rows are rendered beyond each edge of the view. */
const OVERSCAN = 3;

interface RowsInView {
  count: number;
  /** From one row to the next, in pixels. */
  pitch: number;
  highlighted: number;
  /** Rows before and after the highlighted one that stay in view. */
  context: number;
  contentKey: unknown;
  onVisibleChange: ((first: number, last: number) => void) | undefined;
}

/** Keeps the highlighted row in view and returns the range of rows to render, from `start` up to `end`. */
export function useRowsInView({
  count,
  pitch,
  highlighted,
  context,
  contentKey,
  onVisibleChange,
}: RowsInView) {
  const scroller = useRef<HTMLDivElement>(null);
  const [height, setHeight] = useState(0);
  useLayoutEffect(() => {
    const observer = new ResizeObserver(([entry]) => setHeight(entry!.contentRect.height));
    observer.observe(scroller.current!);
    setHeight(scroller.current!.clientHeight);
    return () => observer.disconnect();
  }, []);

  /** The current and target scroll positions. */
  const place = useRef({ top: 0, goal: 0, isAnimating: false });
  const [inView, setInView] = useState({ first: 0, last: 0 });
  const showRowsAt = useEffectEvent((top: number) => {
    const first = Math.floor(top / pitch);
    const last = Math.min(count, Math.ceil((top + height) / pitch)) - 1;
    if (first !== inView.first || last !== inView.last) setInView({ first, last });
  });
  const shown = useRef<readonly unknown[]>([]);
  const isGlideWanted = useRef(false);
  useLayoutEffect(() => {
    if (!height) return;
    const now = [contentKey, count, pitch, height];
    const isSame = now.every((value, i) => value === shown.current[i]);
    shown.current = now;
    // New content, or hiding the page, can have changed the scroll position.
    if (!isSame) place.current.top = place.current.goal = scroller.current!.scrollTop;
    const to = Math.min(
      Math.max(0, placeFor({ highlighted, context, pitch, from: place.current.goal, height })),
      Math.max(0, count * pitch - height),
    );
    place.current.goal = to;
    if (Math.abs(to - place.current.top) > 0.5) {
      place.current.isAnimating = true;
      scrollDown(scroller.current!, place.current, to, isSame && isGlideWanted.current ? GLIDE_MS : 0);
    }
    isGlideWanted.current = false;
    showRowsAt(to);
  }, [highlighted, contentKey, count, pitch, context, height]);
  const handleScroll = () => {
    const { top, goal, isAnimating } = place.current;
    if (isAnimating) place.current.isAnimating = Math.abs(top - goal) > 1;
    else {
      // The viewer scrolled with a mouse or a finger.
      const { scrollTop } = scroller.current!;
      place.current.top = scrollTop;
      place.current.goal = scrollTop;
      showRowsAt(scrollTop);
    }
  };
  const tellVisible = useEffectEvent(({ first, last }: typeof inView) => onVisibleChange?.(first, last));
  useEffect(() => {
    if (height) tellVisible(inView);
  }, [inView, height]);

  // Deferred, so that the highlight moves before new rows are rendered.
  const drawn = useDeferredValue(inView);
  const isDrawn = drawn.first - OVERSCAN <= inView.first && inView.last <= drawn.last + OVERSCAN;
  const { first, last } = isDrawn ? drawn : inView;
  const start = Math.max(0, first - OVERSCAN);
  const end = Math.min(count, last + 1 + OVERSCAN);
  const glideNext = () => {
    isGlideWanted.current = true;
  };
  return { scroller, start, end, glideNext, handleScroll };
}

/**
 * Returns the scroll position that shows the row and its neighbours, or `from` when they are already visible.
 */
function placeFor({
  highlighted,
  context,
  pitch,
  from,
  height,
}: {
  highlighted: number;
  context: number;
  pitch: number;
  from: number;
  height: number;
}) {
  const first = (highlighted - context) * pitch;
  const end = (highlighted + context + 1) * pitch;
  if (from > first) return first;
  return end > from + height ? end - height : from;
}
