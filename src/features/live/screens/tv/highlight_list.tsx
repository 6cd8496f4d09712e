import { type KeyboardEvent, type MouseEvent, memo, type ReactNode } from 'react';
import { TvKeyHandler } from '#kit/focus/focus_area.tsx';
import { type FocusNode, useHasFocus } from '#kit/focus/focus_node.ts';
import { consume } from '#kit/focus/remote_keys.ts';
import { TvFocusable } from '#kit/focus/tv_focusable.tsx';
import { tvScaled, useTvScaleFactor } from '#kit/layout/tv_scale.ts';
import styles from './highlight_list.module.css';
import { useRowsInView } from './rows_in_view.ts';

interface HighlightListProps {
  node: FocusNode;
  /** The accessible name of the list. */
  label: string;
  count: number;
  /** The highlighted index, controlled by the parent. */
  highlighted: number;
  onHighlight: (index: number) => void;
  /** Identifies the content. When it changes, the list jumps to its position instead of animating. */
  contentKey: unknown;
  rowHeight: number;
  gap: number;
  /** Rows before and after the highlighted one that stay in view. */
  context: number;
  /** How many rows the page and channel keys move. */
  pageStep: number;
  /** `focused`: this row is highlighted, and the list has the focus. */
  rowBuilder: (index: number, focused: boolean) => ReactNode;
  onActivate: (index: number) => void;
  onLongPress?: ((index: number) => void) | undefined;
  onPlay?: ((index: number) => void) | undefined;
  onVisibleChange?: ((first: number, last: number) => void) | undefined;
}

/**
 * A virtual list of equal rows that is a single focus stop with a moving highlight. A key press animates and
 * a held key jumps. Up leaves the list at the first row when it is pressed anew, while Down stops at the last.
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
    if (!step) return false;
    // Who holds the key wants to get to the first row, not beyond it.
    if (key === 'ArrowUp' && highlighted < 1) return repeat;
    const next = Math.min(Math.max(highlighted + step, 0), count - 1);
    if (next === highlighted) return true;
    if (Math.abs(step) === 1 && !repeat) glideNext();
    onHighlight(next);
    return true;
  };
  /** The mouse acts on the row under it, not on the highlighted one. */
  const actUnderMouse = (event: MouseEvent, act: ((index: number) => void) | undefined) => {
    const row = (event.target as Element).closest<HTMLElement>('[data-row]');
    // The Menu key means what has the focus, and with it the highlighted row.
    if (event.type === 'contextmenu' && event.target === document.activeElement) return;
    consume(event);
    if (!row) return;
    onHighlight(Number(row.dataset.row));
    act?.(Number(row.dataset.row));
  };
  const on = (act: ((index: number) => void) | undefined) => act && (() => act(highlighted));

  return (
    <TvKeyHandler onKey={handleKey}>
      <div
        className={styles.list}
        data-scrolls-itself=""
        onClickCapture={(event) => actUnderMouse(event, onActivate)}
        onContextMenuCapture={(event) => actUnderMouse(event, onLongPress)}
      >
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

/** Memoised, so that moving the highlight renders only two rows. */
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
