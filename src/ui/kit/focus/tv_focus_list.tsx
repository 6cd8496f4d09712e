import {
  type CSSProperties,
  type FocusEvent,
  type KeyboardEvent,
  type ReactNode,
  useLayoutEffect,
  useState,
} from 'react';
import { followFocused } from './ensure_visible.ts';
import { offerEntrance } from './enter_row.ts';
import { focusNextRow } from './focus_rows.ts';
import { gridStep } from './grid_step.ts';
import { ListFocus } from './list_focus.ts';
import { type Axis, consume, stepAlong } from './remote_keys.ts';

/** In here Up and Down lead from row to row, in the order of the page. */
export const TvFocusScope = ({ children }: { children: ReactNode }) => (
  <div style={{ display: 'contents' }} data-focus-rows>
    {children}
  </div>
);

/** A list's focus that lives as long as the page. */
export const useListFocus = (firstIndex = 0) => useState(() => new ListFocus(firstIndex))[0];

interface TvFocusListProps {
  /** The remote reaches whatever in here can have the focus. */
  children: ReactNode;
  axis?: Axis;
  /** Of a grid. */
  columns?: number;
  /** Where the list is entered at first. */
  firstIndex?: number;
  /** Tells which item has the focus, and moves it. */
  focus?: ListFocus | undefined;
  onFocusChange?: ((index: number) => void) | undefined;
  className?: string | undefined;
  style?: CSSProperties | undefined;
}

/** A row, column or grid that the remote moves through, item by item. It is entered where it was left. */
export function TvFocusList({
  children,
  axis = 'horizontal',
  columns,
  firstIndex,
  focus: given,
  onFocusChange,
  className,
  style,
}: TvFocusListProps) {
  const own = useListFocus(firstIndex);
  const focus = given ?? own;
  useLayoutEffect(() => {
    // The list holds the focus itself while it is empty.
    if (focus.element && document.activeElement === focus.element) return void focus.focusItem();
    if (!focus.follow()) return;
    followFocused();
    onFocusChange?.(focus.currentIndex);
  });

  useLayoutEffect(() => offerEntrance(focus.element!, () => void focus.focusItem()), [focus]);

  const handleKey = (event: KeyboardEvent<HTMLElement>) => {
    const { items } = focus;
    const index = items.findIndex((item) => item.contains(document.activeElement));
    if (index < 0) return;
    const [across, down] = [stepAlong('horizontal', event), stepAlong('vertical', event)];
    const next = columns
      ? gridStep({ index, columns, itemCount: items.length, across, down })
      : index + (axis === 'horizontal' ? across : down);
    if (next !== null && next !== index && items[next]) focus.focusItem(next);
    else if (across && (columns || axis === 'horizontal')) {
      // The focus stops at the end of a row, but can leave at its start.
      if (across < 0) return;
    } else if (!down || !focusNextRow(event.currentTarget, down)) return;
    consume(event);
  };
  const handleFocus = ({ target, relatedTarget }: FocusEvent) => {
    if (target === focus.element) return void focus.focusItem();
    const { items } = focus;
    const index = items.findIndex((item) => item.contains(target));
    if (index < 0) return;
    focus.currentIndex = index;
    if (!items[index]!.contains(relatedTarget as Node | null)) onFocusChange?.(index);
  };
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the items are what a viewer deals with
    <div
      ref={focus.attach}
      className={className}
      style={{ outline: 'none', ...style }}
      tabIndex={-1}
      data-focus-list
      onKeyDown={handleKey}
      onFocus={handleFocus}
    >
      {children}
    </div>
  );
}
