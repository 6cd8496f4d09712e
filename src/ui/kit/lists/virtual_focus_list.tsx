import {
  type CSSProperties,
  type FocusEvent,
  type KeyboardEvent,
  type ReactNode,
  useLayoutEffect,
  useRef,
} from 'react';
import { offerEntrance } from '../focus/enter_row.ts';
import { focusNextRow } from '../focus/focus_rows.ts';
import { type Axis, consume, stepAlong } from '../focus/remote_keys.ts';
import type { VirtualListFocus } from '../focus/virtual_list_focus.ts';

interface VirtualFocusListProps {
  itemCount: number;
  /** The item at `index` gets `focusNode={focus.nodeAt(index)}`. */
  children: ReactNode;
  axis?: Axis;
  focus: VirtualListFocus;
  onFocusChange?: ((index: number) => void) | undefined;
  /** Tells a virtual list to render an item that is about to be focused. */
  onShowItem?: ((index: number) => void) | undefined;
  className?: string | undefined;
  style?: CSSProperties | undefined;
}

/** A `TvFocusList` whose items do not all exist at once, so that it has to know their number. */
export function VirtualFocusList({
  itemCount,
  children,
  axis = 'horizontal',
  focus,
  onFocusChange,
  onShowItem,
  className,
  style,
}: VirtualFocusListProps) {
  const root = useRef<HTMLDivElement>(null);

  useLayoutEffect(() => {
    focus.view = { element: root.current!, showItem: onShowItem };
  }, [focus, onShowItem]);
  useLayoutEffect(() => {
    focus.keepFocus(itemCount);
    return offerEntrance(root.current!, () => focus.passFocusOn(itemCount));
  }, [focus, itemCount]);

  const handleKey = (event: KeyboardEvent<HTMLElement>) => {
    if (event.target !== root.current && !focus.hasFocus) return;
    const step = stepAlong(axis, event);
    const next = focus.currentIndex + step;
    if (step && next >= 0 && next < itemCount) focus.focusItem(next);
    else if (step && axis === 'horizontal') {
      // The focus stops at the end of a row, but can leave at its start.
      if (step < 0) return;
    } else {
      const down = stepAlong('vertical', event);
      if (!down || !focusNextRow(event.currentTarget, down)) return;
    }
    consume(event);
  };
  const handleFocus = ({ target, relatedTarget }: FocusEvent) => {
    if (target === root.current) return focus.passFocusOn(itemCount);
    const { element } = focus.nodeAt(focus.currentIndex);
    const isNew = element?.contains(target) && !element.contains(relatedTarget);
    if (isNew) onFocusChange?.(focus.currentIndex);
  };

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the items are what a viewer deals with
    <div
      ref={root}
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
