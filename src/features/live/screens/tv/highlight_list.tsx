import { useVirtualizer } from '@tanstack/react-virtual';
import {
  type KeyboardEvent,
  type MouseEvent,
  memo,
  type ReactNode,
  useEffectEvent,
  useLayoutEffect,
  useRef,
} from 'react';
import { scrollDownTo } from '../../../../ui/kit/focus/ensure_visible.ts';
import { TvKeyHandler } from '../../../../ui/kit/focus/focus_area.tsx';
import { type FocusNode, useHasFocus } from '../../../../ui/kit/focus/focus_node.ts';
import { TvFocusable } from '../../../../ui/kit/focus/tv_focusable.tsx';
import { tvScaled, useTvScaleFactor } from '../../../../ui/kit/layout/tv_scale.ts';
import { useVisibleRange } from '../../../../ui/kit/lists/visible_range.ts';
import styles from './highlight_list.module.css';

const GLIDE_MS = 150;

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
  const rows = useVirtualizer({
    count,
    getScrollElement: () => scroller.current,
    estimateSize: () => pitch,
    overscan: 3,
  });
  useVisibleRange(rows.range, onVisibleChange);
  // biome-ignore lint/correctness/useExhaustiveDependencies: rows are measured anew when their height changes
  useLayoutEffect(() => rows.measure(), [pitch]);

  const tellVisible = useEffectEvent((first: number, last: number) => onVisibleChange?.(first, last));
  const shown = useRef<{ contentKey: unknown; count: number; pitch: number } | null>(null);
  const isSinglePress = useRef(false);
  useLayoutEffect(() => {
    const view = scroller.current!;
    const before = shown.current;
    const isSame =
      !!before && before.contentKey === contentKey && before.count === count && before.pitch === pitch;
    shown.current = { contentKey, count, pitch };
    const top = Math.min(
      Math.max(0, placeFor({ highlighted, context, pitch, from: view.scrollTop, height: view.clientHeight })),
      Math.max(0, count * pitch - view.clientHeight),
    );
    if (Math.abs(top - view.scrollTop) > 0.5)
      scrollDownTo(view, top, isSame && isSinglePress.current ? GLIDE_MS : 0);
    isSinglePress.current = false;
    // The owner should not take what is being left for what is in view.
    tellVisible(Math.floor(top / pitch), Math.min(count, Math.ceil((top + view.clientHeight) / pitch)) - 1);
  }, [highlighted, contentKey, count, pitch, context]);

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
          <div ref={scroller} className={styles.scroller}>
            <div className={styles.rows} style={{ height: rows.getTotalSize() }}>
              {rows.getVirtualItems().map(({ index, start }) => (
                <Row
                  key={index}
                  {...{ index, start, rowHeight, rowBuilder }}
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
  start: number;
  isHighlighted: boolean;
  focused: boolean;
}

/** The others are not drawn again when the highlight moves. */
const Row = memo(({ index, start, rowHeight, rowBuilder, isHighlighted, focused }: RowProps) => (
  <div
    data-row={index}
    data-highlighted={isHighlighted || undefined}
    style={{ top: start, height: tvScaled(rowHeight) }}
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
