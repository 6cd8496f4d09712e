import {
  type CSSProperties,
  type FocusEvent,
  type KeyboardEvent,
  type ReactNode,
  useLayoutEffect,
  useRef,
  useState,
} from 'react';
import type { FocusNode } from './focus_node.ts';
import { focusNextRow } from './focus_rows.ts';
import { TvFocusSections } from './focus_sections.ts';
import { type Axis, consume, stepAlong } from './remote_keys.ts';

interface VirtualFocusListProps {
  itemCount: number;
  /** The whole content; the item at `index` gets `focusNode={nodeAt(index)}`. */
  children: (nodeAt: (index: number) => FocusNode) => ReactNode;
  axis?: Axis;
  sections: TvFocusSections;
  onFocusChange?: ((index: number) => void) | undefined;
  /** Tells a virtual list to render an item that is about to be focused. */
  onShowItem?: ((index: number) => void) | undefined;
  className?: string | undefined;
  style?: CSSProperties | undefined;
}

export const useTvFocusSections = (firstIndex = 0) => useState(() => new TvFocusSections(firstIndex))[0];

/** A `TvFocusList` whose items do not all exist at once, so that it has to know their number. */
export function VirtualFocusList({
  itemCount,
  children,
  axis = 'horizontal',
  sections,
  onFocusChange,
  onShowItem,
  className,
  style,
}: VirtualFocusListProps) {
  const root = useRef<HTMLDivElement>(null);

  useLayoutEffect(() => {
    sections.view = { element: root.current!, showItem: onShowItem };
  }, [sections, onShowItem]);
  useLayoutEffect(() => sections.keepFocus(itemCount), [sections, itemCount]);

  const handleKey = (event: KeyboardEvent<HTMLElement>) => {
    if (event.target !== root.current && !sections.anySectionFocused) return;
    const step = stepAlong(axis, event);
    const next = sections.currentIndex + step;
    if (step && next >= 0 && next < itemCount) sections.focusItem(next);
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
    if (target === root.current) return sections.passFocusOn(itemCount);
    const { element } = sections.sectionFocusNode(sections.currentIndex);
    const isNew = element?.contains(target) && !element.contains(relatedTarget);
    if (isNew) onFocusChange?.(sections.currentIndex);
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
      {children(sections.sectionFocusNode)}
    </div>
  );
}
