import {
  type CSSProperties,
  createContext,
  type FocusEvent,
  type KeyboardEvent,
  type ReactNode,
  use,
  useCallback,
  useLayoutEffect,
  useRef,
  useState,
} from 'react';
import type { FocusNode } from './focus_node.ts';
import { TvFocusSectionChain, TvFocusSections } from './focus_sections.ts';
import { type Axis, consume, stepAlong } from './remote_keys.ts';

const ChainContext = createContext<TvFocusSectionChain | null>(null);

/** Links the lists inside to this chain, so that Up and Down move between them. */
export const TvFocusScope = ({ chain, children }: { chain: TvFocusSectionChain; children: ReactNode }) => (
  <ChainContext value={chain}>{children}</ChainContext>
);

/** A chain that lives as long as the page. */
export const useTvFocusSectionChain = () => useState(() => new TvFocusSectionChain())[0];
export const useTvFocusSections = (firstIndex = 0) => useState(() => new TvFocusSections(firstIndex))[0];

/** Returns a list's focus sections and registers them with the surrounding chain, if any. */
export function useChainedSections({
  section,
  itemCount,
  sections: given,
  firstIndex = 0,
}: Pick<TvFocusListProps, 'section' | 'itemCount' | 'sections' | 'firstIndex'>) {
  const own = useTvFocusSections(firstIndex);
  const sections = given ?? own;
  const chain = use(ChainContext);
  useLayoutEffect(() => chain?.add({ section, itemCount, sections }), [chain, section, itemCount, sections]);
  return { sections, chain };
}

interface TvFocusListProps {
  /** Its place in the chain. */
  section: number;
  itemCount: number;
  /** The whole content; the item at `index` gets `focusNode={nodeAt(index)}`. */
  children: (nodeAt: (index: number) => FocusNode) => ReactNode;
  axis?: Axis;
  /** Lets the page read or set the current item. */
  sections?: TvFocusSections | undefined;
  firstIndex?: number;
  /** A node for the whole list. Focusing it focuses the last used item. */
  sectionNode?: FocusNode | undefined;
  onFocusChange?: ((index: number) => void) | undefined;
  /** Tells a virtual list to render an item that is about to be focused. */
  onShowItem?: ((index: number) => void) | undefined;
  className?: string | undefined;
  style?: CSSProperties | undefined;
}

/** A row or column that the remote moves through. It remembers the last focused item. */
export function TvFocusList({
  section,
  itemCount,
  children,
  axis = 'horizontal',
  sections: given,
  firstIndex = 0,
  sectionNode,
  onFocusChange,
  onShowItem,
  className,
  style,
}: TvFocusListProps) {
  const { sections, chain } = useChainedSections({ section, itemCount, sections: given, firstIndex });
  const root = useRef<HTMLDivElement>(null);
  const attach = useCallback(
    (element: HTMLDivElement | null) => {
      root.current = element;
      return sectionNode?.attach(element);
    },
    [sectionNode],
  );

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
      if (!down || !chain?.focusAdjacentSection(section, down)) return;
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
      ref={attach}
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
