import {
  type KeyboardEvent,
  type MouseEvent,
  memo,
  type ReactNode,
  useDeferredValue,
  useEffect,
  useEffectEvent,
  useLayoutEffect,
  useRef,
  useState,
} from 'react';
import { scrollDown } from '../../../../ui/kit/focus/ensure_visible.ts';
import { TvKeyHandler } from '../../../../ui/kit/focus/focus_area.tsx';
import { type FocusNode, useHasFocus } from '../../../../ui/kit/focus/focus_node.ts';
import { TvFocusable } from '../../../../ui/kit/focus/tv_focusable.tsx';
import { tvScaled, useTvScaleFactor } from '../../../../ui/kit/layout/tv_scale.ts';
import styles from './highlight_list.module.css';

const GLIDE_MS = 150;
/** Rows drawn beyond the edges of the view: there before they are seen. */
const OVERSCAN = 3;

interface HighlightListProps {
  node: FocusNode;
  /** Read out for the list as a whole. */
  label: string;
  count: number;
  /** Kept by the owner. */
  highlighted: number;
  onHighlight: (index: number) => void;
  /** What the rows are of. Those of something else are there at once, without a glide. */
  contentKey: unknown;
  rowHeight: number;
  gap: number;
  /** Rows before and after the highlighted one that stay in view. */
  context: number;
  /** Rows that the keys for pages and channels go. */
  pageStep: number;
  /** `focused`: this row is highlighted, and the list has the focus. */
  rowBuilder: (index: number, focused: boolean) => ReactNode;
  onActivate: (index: number) => void;
  onLongPress?: ((index: number) => void) | undefined;
  onPlay?: ((index: number) => void) | undefined;
  onVisibleChange?: ((first: number, last: number) => void) | undefined;
}

/**
 * Rows of one height that are a single stop for the focus: the highlight in it moves, however many thousand rows there
 * are. One press glides, a held key jumps. Up leaves it at the first row; nothing leads out below the last one.
 */
export function HighlightList(props: HighlightListProps) {
  const { node, label, count, highlighted, contentKey, rowHeight, gap, context, rowBuilder } = props;
  const { onHighlight, onActivate, onLongPress, onPlay, onVisibleChange } = props;
  const hasFocus = useHasFocus(node);
  const scale = useTvScaleFactor();
  const pitch = (rowHeight + gap) * scale;
  const scroller = useRef<HTMLDivElement>(null);
  const [height, setHeight] = useState(0);
  useLayoutEffect(() => {
    const observer = new ResizeObserver(([entry]) => setHeight(entry!.contentRect.height));
    observer.observe(scroller.current!);
    setHeight(scroller.current!.clientHeight);
    return () => observer.disconnect();
  }, []);

  /** Where the view is, and where it is going. */
  const place = useRef({ top: 0, goal: 0, isOnItsWay: false });
  const [inView, setInView] = useState({ first: 0, last: 0 });
  const showRowsAt = useEffectEvent((top: number) => {
    const first = Math.floor(top / pitch);
    const last = Math.min(count, Math.ceil((top + height) / pitch)) - 1;
    if (first !== inView.first || last !== inView.last) setInView({ first, last });
  });
  const shown = useRef<readonly unknown[]>([]);
  const isSinglePress = useRef(false);
  useLayoutEffect(() => {
    if (!height) return;
    const now = [contentKey, count, pitch, height];
    const isSame = now.every((value, i) => value === shown.current[i]);
    shown.current = now;
    // Other rows, and a page that was hidden, can have moved the view.
    if (!isSame) place.current.top = place.current.goal = scroller.current!.scrollTop;
    const to = Math.min(
      Math.max(0, placeFor({ highlighted, context, pitch, from: place.current.goal, height })),
      Math.max(0, count * pitch - height),
    );
    place.current.goal = to;
    if (Math.abs(to - place.current.top) > 0.5) {
      place.current.isOnItsWay = true;
      scrollDown(scroller.current!, place.current, to, isSame && isSinglePress.current ? GLIDE_MS : 0);
    }
    isSinglePress.current = false;
    showRowsAt(to);
  }, [highlighted, contentKey, count, pitch, context, height]);
  const handleScroll = () => {
    const { scrollTop } = scroller.current!;
    const { goal, isOnItsWay } = place.current;
    if (isOnItsWay) place.current.isOnItsWay = Math.abs(scrollTop - goal) > 1;
    else {
      // With a mouse or a finger.
      place.current.top = scrollTop;
      place.current.goal = scrollTop;
      showRowsAt(scrollTop);
    }
  };
  const tellVisible = useEffectEvent(({ first, last }: typeof inView) => onVisibleChange?.(first, last));
  useEffect(() => {
    if (height) tellVisible(inView);
  }, [inView, height]);

  // A key is answered first: the row that comes near is drawn after that.
  const drawn = useDeferredValue(inView);
  const isDrawn = drawn.first - OVERSCAN <= inView.first && inView.last <= drawn.last + OVERSCAN;
  const { first, last } = isDrawn ? drawn : inView;
  const start = Math.max(0, first - OVERSCAN);
  const end = Math.min(count, last + 1 + OVERSCAN);

  const handleKey = ({ key, repeat }: KeyboardEvent) => {
    const step = stepOf(key, props.pageStep);
    if (!step || (key === 'ArrowUp' && highlighted < 1)) return false;
    const next = Math.min(Math.max(highlighted + step, 0), count - 1);
    if (next === highlighted) return true;
    isSinglePress.current = Math.abs(step) === 1 && !repeat;
    onHighlight(next);
    return true;
  };
  /** With a mouse it is the row under it that counts. */
  const handleClick = (event: MouseEvent) => {
    event.stopPropagation();
    const row = (event.target as Element).closest<HTMLElement>('[data-row]');
    if (!row) return;
    onHighlight(Number(row.dataset.row));
    onActivate(Number(row.dataset.row));
  };
  const on = (act: ((index: number) => void) | undefined) => act && (() => act(highlighted));

  return (
    <TvKeyHandler onKey={handleKey}>
      <div className={styles.list} data-scrolls-itself="" onClickCapture={handleClick}>
        <TvFocusable
          focusNode={node}
          label={label}
          onActivate={on(onActivate)}
          onLongPress={on(onLongPress)}
          onPlay={on(onPlay ?? onActivate)}
        >
          <div ref={scroller} className={styles.scroller} onScroll={handleScroll}>
            <div className={styles.rows} style={{ height: count * pitch }}>
              {Array.from({ length: end - start }, (_, i) => start + i).map((index) => (
                <Row
                  key={index}
                  {...{ index, rowHeight, rowBuilder }}
                  top={index * pitch}
                  isHighlighted={index === highlighted}
                  focused={hasFocus && index === highlighted}
                />
              ))}
            </div>
          </div>
        </TvFocusable>
      </div>
    </TvKeyHandler>
  );
}

interface RowProps extends Pick<HighlightListProps, 'rowHeight' | 'rowBuilder'> {
  index: number;
  top: number;
  isHighlighted: boolean;
  focused: boolean;
}

/** The others are not drawn again when the highlight moves. */
const Row = memo(({ index, top, rowHeight, rowBuilder, isHighlighted, focused }: RowProps) => (
  <div
    data-row={index}
    data-highlighted={isHighlighted || undefined}
    style={{ top, height: tvScaled(rowHeight) }}
  >
    {rowBuilder(index, focused)}
  </div>
));

function stepOf(key: string, pageStep: number) {
  switch (key) {
    case 'ArrowUp':
      return -1;
    case 'ArrowDown':
      return 1;
    case 'ChannelUp':
    case 'PageUp':
      return -pageStep;
    case 'ChannelDown':
    case 'PageDown':
      return pageStep;
    default:
      return 0;
  }
}

/** Where the view has to begin; `from`, when the row can be seen with those around it. */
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
