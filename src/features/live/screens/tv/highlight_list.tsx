import { type KeyboardEvent, type MouseEvent, memo, type ReactNode } from 'react';
import { TvKeyHandler } from '#kit/focus/focus_area.tsx';
import { type FocusNode, useHasFocus } from '#kit/focus/focus_node.ts';
import { TvFocusable } from '#kit/focus/tv_focusable.tsx';
import { tvScaled, useTvScaleFactor } from '#kit/layout/tv_scale.ts';
import styles from './highlight_list.module.css';
import { useRowsInView } from './rows_in_view.ts';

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
  const { scroller, start, end, glideNext, handleScroll } = useRowsInView({
    count,
    pitch,
    highlighted,
    context,
    contentKey,
    onVisibleChange,
  });

  const handleKey = ({ key, repeat }: KeyboardEvent) => {
    const step = stepOf(key, props.pageStep);
    if (!step || (key === 'ArrowUp' && highlighted < 1)) return false;
    const next = Math.min(Math.max(highlighted + step, 0), count - 1);
    if (next === highlighted) return true;
    if (Math.abs(step) === 1 && !repeat) glideNext();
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
                  index={index}
                  rowHeight={rowHeight}
                  rowBuilder={rowBuilder}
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
